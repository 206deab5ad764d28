using System.Globalization;
using System.Text.Json;
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Http;
using Microsoft.AspNetCore.Http.HttpResults;
using Microsoft.AspNetCore.Routing;

namespace Tovin.Backend;

/// <summary>
/// Texts that replace those of the program, from <c>texts.json</c> in the data folder:
/// <c>{"version": 3, "texts": {"Global_Ok": {"fr": "…", "en": "…", "ru": "…"}}}</c>. They are as new as the file.
/// </summary>
static class TextsRoutes
{
    public static void Map(IEndpointRouteBuilder routes) => routes.MapGet("/api/texts", GetAsync);

    internal sealed record TextsFile(int Version, JsonElement Texts);

    internal sealed record TextsAnswer(JsonElement Texts, DateTime UpdatedAt, int Version);

    private static async Task<Results<Ok<TextsAnswer>, NoContent>> GetAsync(string? since, DataFolder folder)
    {
        var file = new FileInfo(folder.Texts);
        if (!file.Exists || (ReadTime(since) is { } known && Days.ToSecond(file.LastWriteTimeUtc) <= known))
            return TypedResults.NoContent();
        await using var stream = file.OpenRead();
        var (version, texts) = (await JsonSerializer.DeserializeAsync<TextsFile>(stream, Json.Options))!;
        return TypedResults.Ok(new TextsAnswer(texts, file.LastWriteTimeUtc, version));
    }

    private static DateTime? ReadTime(string? text) =>
        DateTimeOffset.TryParse(text, CultureInfo.InvariantCulture, DateTimeStyles.AssumeUniversal, out var time) ? time.UtcDateTime : null;
}
