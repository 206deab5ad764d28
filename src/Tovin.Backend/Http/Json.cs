using System.Globalization;
using System.Text.Encodings.Web;
using System.Text.Json;
using System.Text.Json.Serialization;

namespace Tovin.Backend;

/// <summary>
/// How records travel: <c>TokenTtlSeconds</c> is <c>token_ttl_seconds</c>. A key of a request that is missing
/// although its parameter has no default, or null although its type is not, ends the request with 400.
/// </summary>
static class Json
{
    public static readonly JsonSerializerOptions Options = Configure(new JsonSerializerOptions());

    public static JsonSerializerOptions Configure(JsonSerializerOptions options)
    {
        options.PropertyNamingPolicy = JsonNamingPolicy.SnakeCaseLower;
        options.PropertyNameCaseInsensitive = false;
        options.NumberHandling = JsonNumberHandling.Strict;
        options.RespectNullableAnnotations = true;
        options.RespectRequiredConstructorParameters = true;
        options.Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping; // the program shows some error bodies as they are
        options.Converters.Add(new TimeConverter());
        options.Converters.Add(new NumberConverter());
        options.Converters.Add(new OptionalConverter());
        return options;
    }

    /// <summary>Moments in UTC, to the second.</summary>
    private sealed class TimeConverter : JsonConverter<DateTime>
    {
        public override DateTime Read(ref Utf8JsonReader reader, Type type, JsonSerializerOptions options) =>
            reader.TokenType == JsonTokenType.String
            && DateTimeOffset.TryParse(reader.GetString(), CultureInfo.InvariantCulture, DateTimeStyles.AssumeUniversal, out var time)
                ? time.UtcDateTime
                : throw new JsonException();

        public override void Write(Utf8JsonWriter writer, DateTime value, JsonSerializerOptions options)
        {
            Span<byte> text = stackalloc byte[20];
            value.TryFormat(text, out _, "s", CultureInfo.InvariantCulture); // a pattern of our own would be read anew for each moment
            text[^1] = (byte)'Z';
            writer.WriteStringValue(text);
        }
    }

    /// <summary>Three decimals at most, never an exponent, which the program cannot read.</summary>
    private sealed class NumberConverter : JsonConverter<double>
    {
        public override double Read(ref Utf8JsonReader reader, Type type, JsonSerializerOptions options) => reader.GetDouble();

        public override void Write(Utf8JsonWriter writer, double value, JsonSerializerOptions options) =>
            writer.WriteRawValue(value.ToString("0.###", CultureInfo.InvariantCulture));
    }
}
