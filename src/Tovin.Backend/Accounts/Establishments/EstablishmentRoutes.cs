using System.Text.Json.Serialization;
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Routing;
using Microsoft.EntityFrameworkCore;

namespace Tovin.Backend;

sealed class Establishment
{
    public int Id { get; set; }

    public string Name { get; set; } = "";

    public string Slug { get; set; } = "";

    public string City { get; set; } = "";

    public List<Campus> Campuses { get; set; } = [];
}

sealed class Campus
{
    public int Id { get; set; }

    public int EstablishmentId { get; set; }

    public string Name { get; set; } = "";

    public string City { get; set; } = "";
}

/// <summary>Something an establishment tells its people: on all campuses, or on one.</summary>
sealed class EstablishmentDocument
{
    public int Id { get; set; }

    public int EstablishmentId { get; set; }

    public Establishment Establishment { get; set; } = null!;

    public int? CampusId { get; set; }

    public int Position { get; set; }

    public string Title { get; set; } = "";

    public string Description { get; set; } = "";

    public string? ExternalUrl { get; set; }

    public string? FileUrl { get; set; }

    public string? ImageUrl { get; set; }

    public string? TextContent { get; set; }

    public DateTime CreatedAt { get; set; }

    public DateTime UpdatedAt { get; set; }
}

partial class Database
{
    public DbSet<Establishment> Establishments => Set<Establishment>();

    public DbSet<Campus> Campuses => Set<Campus>();

    public DbSet<EstablishmentDocument> EstablishmentDocuments => Set<EstablishmentDocument>();
}

sealed record EstablishmentAnswer(
    int Id,
    string Name,
    string Slug,
    string City,
    IReadOnlyList<CampusAnswer> Campuses,
    [property: JsonIgnore(Condition = JsonIgnoreCondition.WhenWritingNull)] IReadOnlyList<CampusAnswer>? CampusesSelected)
{
    /// <param name="selected">The campuses that a user chose; null in the list for everybody.</param>
    public static EstablishmentAnswer Of(Establishment place, List<int>? selected = null)
    {
        var campuses = place.Campuses.OrderBy(campus => campus.Id).Select(campus => new CampusAnswer(campus.Id, campus.Name, campus.City)).ToList();
        return new(place.Id, place.Name, place.Slug, place.City, campuses, selected is null ? null : campuses.FindAll(campus => selected.Contains(campus.Id)));
    }
}

sealed record CampusAnswer(int Id, string Name, string City);

/// <summary>Establishments with their campuses and documents.</summary>
static class EstablishmentRoutes
{
    public static void Map(IEndpointRouteBuilder routes)
    {
        routes.MapGet("/api/public/establishments", GetAllAsync).AllowAnonymous();
        routes.MapGet("/api/establishments/me/documents", GetDocumentsAsync);
    }

    internal sealed record EstablishmentsAnswer(List<EstablishmentAnswer> Items);

    internal sealed record DocumentAnswer(
        int Id,
        int EstablishmentId,
        string Title,
        string Description,
        string? ExternalUrl,
        string? FileUrl,
        string? ImageUrl,
        string? ThumbnailUrl,
        int? CampusId,
        int Position,
        DateTime CreatedAt,
        DateTime UpdatedAt,
        string EstablishmentName,
        string EstablishmentSlug,
        string Source,
        string? TextContent);

    private static async Task<EstablishmentsAnswer> GetAllAsync(Database db)
    {
        var places = await db.Establishments.Include(place => place.Campuses).OrderBy(place => place.Id).ToListAsync();
        return new(places.ConvertAll(place => EstablishmentAnswer.Of(place)));
    }

    private static async Task<List<DocumentAnswer>> GetDocumentsAsync(Caller caller, Database db)
    {
        var (establishment, campuses) = (caller.Account.EstablishmentId, caller.Account.CampusIds);
        var documents = await db.EstablishmentDocuments
            .Include(document => document.Establishment)
            .Where(document => document.EstablishmentId == establishment && (document.CampusId == null || campuses.Contains(document.CampusId.Value)))
            .OrderBy(document => document.Position).ThenBy(document => document.Id)
            .ToListAsync();
        return documents.ConvertAll(Describe);
    }

    private static DocumentAnswer Describe(EstablishmentDocument document) => new(
        document.Id,
        document.EstablishmentId,
        document.Title,
        document.Description,
        document.ExternalUrl,
        document.FileUrl,
        document.ImageUrl,
        ThumbnailUrl: null,
        document.CampusId,
        document.Position,
        document.CreatedAt,
        document.UpdatedAt,
        document.Establishment.Name,
        document.Establishment.Slug,
        Source: "establishment",
        document.TextContent);
}
