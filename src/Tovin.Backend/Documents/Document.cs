/*
 * Keeps one document of an account as a row and gives the form in which it is answered. The kind
 * is not stored: Type works it out from which of MediaUrl, ExternalUrl and TextContent is set, so
 * a change of kind has to clear the old content first. DocumentAnswer.Of copies a row once it has
 * a content.
 */
using Microsoft.EntityFrameworkCore;

namespace Tovin.Backend;

/// <summary>Something a user keeps at hand: a file, a link or a text, never two of them.</summary>
[Index(nameof(AccountId), nameof(Name), IsUnique = true)]
sealed class Document : IOwned
{
    public const string Personal = "personal";
    public const string CampusInfo = "campus_info";

    public int Id { get; set; }

    public int AccountId { get; set; }

    public string Name { get; set; } = "";

    public string Description { get; set; } = "";

    public string Context { get; set; } = Personal;

    public string? MediaUrl { get; set; }

    public string? MediaMime { get; set; }

    public string? ExternalUrl { get; set; }

    public string? PreviewImageUrl { get; set; }

    public string? PreviewTitle { get; set; }

    public string? PreviewDescription { get; set; }

    public string? TextContent { get; set; }

    public int? CampusId { get; set; }

    public int? EstablishmentId { get; set; }

    public DateTime UpdatedAt { get; set; }

    /// <summary>Null until the document has a content.</summary>
    public string? Type => MediaUrl is not null ? "file" : ExternalUrl is not null ? "url" : TextContent is not null ? "text" : null;

    /// <summary>
    /// Leaves name, description, context and place alone. Type looks for a file first, then a link,
    /// then a text: a text set beside a former MediaUrl would still count as a file.
    /// </summary>
    public void ClearContent() => MediaUrl = MediaMime = ExternalUrl = PreviewImageUrl = PreviewTitle = PreviewDescription = TextContent = null;
}

partial class Database
{
    public DbSet<Document> Documents => Set<Document>();
}

sealed record DocumentAnswer(
    int Id,
    string Name,
    string Description,
    string Type,
    string Context,
    string? MediaUrl,
    string? MediaMime,
    string? MediaThumbnailUrl,
    string? ExternalUrl,
    string? PreviewImageUrl,
    string? PreviewTitle,
    string? PreviewDescription,
    string? TextContent,
    int? CampusId,
    int? EstablishmentId,
    DateTime UpdatedAt)
{
    /// <summary>
    /// Needs a document with a content, as Type is null without one. DocumentEditor refuses to save
    /// such a document, so its result can be passed on here.
    /// </summary>
    public static DocumentAnswer Of(Document document) => new(
        document.Id,
        document.Name,
        document.Description,
        document.Type!,
        document.Context,
        document.MediaUrl,
        document.MediaMime,
        MediaThumbnailUrl: null,
        document.ExternalUrl,
        document.PreviewImageUrl,
        document.PreviewTitle,
        document.PreviewDescription,
        document.TextContent,
        document.CampusId,
        document.EstablishmentId,
        document.UpdatedAt);
}
