/*
 * Maps the public voice manifest and voice files, which need no sign-in, and the rendering of
 * speech, which works for a caller. The manifest merges the voices spoken by Speech, those in
 * VoiceFolders and the published ones; files come from VoiceFolders and audio from Speech.
 */
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Http;
using Microsoft.AspNetCore.Http.HttpResults;
using Microsoft.AspNetCore.Routing;

namespace Tovin.Backend;

/// <summary>The list of voices, their files, and speech made on the server.</summary>
static class VoiceRoutes
{
    private const int MaxText = 2000;

    public static void Map(IEndpointRouteBuilder routes)
    {
        routes.MapGet("/api/public/tts/voices/manifest.json", GetManifest).AllowAnonymous();
        routes.MapGet(VoiceFolders.FilesPath + "/{voice}/{name}", GetFile).AllowAnonymous();
        routes.MapPost("/api/tts/voices/{id}/render", RenderAsync).WithMetadata(new AnsweredAnew());
    }

    internal sealed record RenderRequest(string Text);

    /// <summary>A folder with the id of a published voice takes its place, so a server can keep its own copy.</summary>
    private static JsonHttpResult<VoiceManifest> GetManifest(VoiceFolders folders)
    {
        var published = VoiceManifest.Published;
        // DistinctBy keeps the first voice of each id, so the order of the Concat calls sets
        // precedence: spoken, then folder, then published. Sorting comes last and only affects
        // display.
        var voices = Speech.Voices.Concat(folders.List()).Concat(published.Voices).DistinctBy(voice => voice.Id).OrderBy(voice => voice.DisplayIndex);
        return TypedResults.Json(published with { Voices = [.. voices] }, VoiceManifest.Format);
    }

    private static FileStreamHttpResult GetFile(string voice, string name, VoiceFolders folders) =>
        TypedResults.File((folders.Find(voice, name) ?? throw Failure.NotFound()).OpenRead(), "application/octet-stream");

    private static async Task<FileContentHttpResult> RenderAsync(string id, RenderRequest request, Caller caller, Speech speech, CancellationToken cancellationToken)
    {
        // Blank text is refused before it takes a turn or starts a program.
        if (string.IsNullOrWhiteSpace(request.Text))
            throw Failure.Invalid("Il faut un texte.");
        return TypedResults.File(await speech.RenderAsync(id, request.Text.AtMost(MaxText), caller, cancellationToken), "audio/mpeg");
    }
}
