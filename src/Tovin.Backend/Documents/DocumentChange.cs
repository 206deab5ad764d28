/*
 * Turns the body of a request into one DocumentChange, whichever way it was sent. BindAsync
 * chooses by the content type: a form is read field by field, and anything else is taken for JSON.
 * Fields that were not sent stay null or default, and DocumentEditor decides what that means for
 * each.
 */
using System.Text.Json;
using Microsoft.AspNetCore.Http;

namespace Tovin.Backend;

/// <summary>What is sent for a new or an edited document: JSON for a text or a link, a form for a file.</summary>
sealed record DocumentChange(
    string? Type = null,
    string? Name = null,
    string? Description = null,
    string? Context = null,
    Optional<int?> CampusId = default,
    Optional<int?> EstablishmentId = default,
    string? TextContent = null,
    string? ExternalUrl = null,
    Optional<string?> PreviewImageUrl = default,
    Optional<string?> PreviewTitle = default,
    Optional<string?> PreviewDescription = default)
{
    public const int MaxFileBytes = 20_000_000;

    internal IFormFile? File { get; private init; }

    public static async ValueTask<DocumentChange?> BindAsync(HttpContext context) => context.Request.HasFormContentType
        ? Of(await context.Request.ReadUploadAsync(MaxFileBytes))
        : await ReadJsonAsync(context);

    /// <summary>
    /// Reads no type, text or link, so a form can bring no content but a file. A missing number
    /// leaves the Optional at its default, which is not the same as one that holds null.
    /// </summary>
    private static DocumentChange Of(IFormCollection form) => new DocumentChange
    {
        Name = form.Text("name"),
        Description = form.Text("description"),
        Context = form.Text("context"),
        CampusId = form.Number("campus_id") is { } campus ? new(campus) : default,
        EstablishmentId = form.Number("establishment_id") is { } establishment ? new(establishment) : default,
        File = form.Files["file"],
    };

    private static async Task<DocumentChange?> ReadJsonAsync(HttpContext context)
    {
        try
        {
            // A body that is just the JSON word null gives null here and raises no JsonException.
            return await JsonSerializer.DeserializeAsync<DocumentChange>(context.Request.Body, Json.Options, context.RequestAborted);
        }
        catch (JsonException)
        {
            throw Failure.Invalid();
        }
    }
}
