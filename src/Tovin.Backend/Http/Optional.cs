using System.Text.Json;
using System.Text.Json.Serialization;

namespace Tovin.Backend;

/// <summary>
/// A key of a change that may be missing (the value stays) or null (the value is cleared):
/// <c>record ListChange(string? Title = null, Optional&lt;string?&gt; Description = default)</c>, then
/// <c>list.Title = change.Title ?? list.Title; list.Description = change.Description.Or(list.Description);</c>.
/// </summary>
readonly record struct Optional<T>(T Value)
{
    public bool IsGiven { get; } = true;

    public T Or(T current) => IsGiven ? Value : current;
}

sealed class OptionalConverter : JsonConverterFactory
{
    public override bool CanConvert(Type type) => type.IsGenericType && type.GetGenericTypeDefinition() == typeof(Optional<>);

    public override JsonConverter CreateConverter(Type type, JsonSerializerOptions options) =>
        (JsonConverter)Activator.CreateInstance(typeof(Converter<>).MakeGenericType(type.GetGenericArguments()))!;

    private sealed class Converter<T> : JsonConverter<Optional<T>>
    {
        public override bool HandleNull => true;

        public override Optional<T> Read(ref Utf8JsonReader reader, Type type, JsonSerializerOptions options) =>
            new(JsonSerializer.Deserialize<T>(ref reader, options)!);

        public override void Write(Utf8JsonWriter writer, Optional<T> value, JsonSerializerOptions options) =>
            JsonSerializer.Serialize(writer, value.Value, options);
    }
}
