/*
 * Keeps the syntheses of a talk as numbered versions and serves them over HTTP. A draft is made
 * from the session's messages and returned without being added to the database; saving takes the
 * text and lists from the request, not from the draft, and adds a new row. Every synthesis that
 * goes out, draft or saved, passes through Describe, which filters its lists and cuts the preview.
 */
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Http;
using Microsoft.AspNetCore.Http.HttpResults;
using Microsoft.AspNetCore.Routing;
using Microsoft.EntityFrameworkCore;

namespace Tovin.Backend;

/// <summary>One version of what the user keeps of a talk. Saving never changes a version, it adds the next.</summary>
[EntityTypeConfiguration(typeof(CompanionColumns))]
[Index(nameof(SessionId), nameof(Version), IsUnique = true)]
sealed class Synthesis : IOwned
{
    /// <summary>
    /// Shared by both ways in: a draft's body is cut to this length, and a saved body is held to
    /// it.
    /// </summary>
    public const int MaxLength = 16_000;

    public int Id { get; set; }

    public int AccountId { get; set; }

    public int SessionId { get; set; }

    public CompanionSession? Session { get; set; }

    /// <summary>
    /// Counts from 1 within a session. A draft leaves it at 0.
    /// </summary>
    public int Version { get; set; }

    public string Title { get; set; } = "";

    public string PeriodLabel { get; set; } = "";

    public string Body { get; set; } = "";

    public SynthesisLists Lists { get; set; } = new([], [], []);

    public DateTime CreatedAt { get; set; }
}

sealed record SynthesisLists(List<string> Topics, List<string> Requests, List<string> Conclusions)
{
    /// <summary>Older drafts took words of self-harm up, and the program offers no way to strike an entry out.</summary>
    public SynthesisLists WithoutSelfHarm()
    {
        // Builds new lists and leaves the row as it was, so reading a synthesis does not alter
        // what is stored.
        return new(Topics, Clean(Requests), Clean(Conclusions));

        static List<string> Clean(List<string> entries) => entries.FindAll(entry => !SelfHarm.IsIn(Wording.Of(entry)));
    }
}

partial class Database
{
    public DbSet<Synthesis> Syntheses => Set<Synthesis>();
}

/// <summary>Drafts, saves and lists syntheses, of closed talks too.</summary>
static class SynthesisRoutes
{
    private const int PreviewLength = 160;

    public static void Map(IEndpointRouteBuilder routes)
    {
        routes.MapGet("/api/reflective/syntheses", GetAllAsync);
        routes.MapGet("/api/reflective/syntheses/{id:int}", GetAsync);
        routes.MapGet("/api/reflective/sessions/{id:int}/syntheses", GetVersionsAsync);
        // The count of earlier versions and the new row belong together, hence the transaction.
        routes.MapPost("/api/reflective/sessions/{id:int}/syntheses", SaveAsync).InOneTransaction();
        routes.MapPost("/api/reflective/sessions/{id:int}/syntheses/generate", DraftAsync);
    }

    internal sealed record SaveRequest(string Title, string Body, SynthesisLists Structured, string? PeriodLabel = null);

    /// <summary>
    /// Describe fills this by position. Id, UserId and SessionId are all int, so swapping two of
    /// them would still compile and send wrong numbers.
    /// </summary>
    internal sealed record SynthesisAnswer(
        int Id,
        int UserId,
        int SessionId,
        string Title,
        string PeriodLabel,
        string Body,
        string Preview,
        SynthesisLists Structured,
        int Version,
        DateTime CreatedAt);

    private static Task<PageAnswer<SynthesisAnswer>> GetAllAsync([AsParameters] PageRequest page, Caller caller, Database db) =>
        db.Syntheses.Of(caller).OrderByDescending(row => row.Id).ToPageAsync(page, Describe);

    private static async Task<SynthesisAnswer> GetAsync(int id, Caller caller, Database db) => Describe(await db.Syntheses.GetAsync(caller, id));

    private static async Task<PageAnswer<SynthesisAnswer>> GetVersionsAsync(int id, Caller caller, Database db)
    {
        // The caller is applied here, through the session; the query below goes by the session
        // alone.
        var session = await db.CompanionSessions.GetAsync(caller, id);
        var versions = await db.Syntheses.Where(row => row.SessionId == session.Id).OrderByDescending(row => row.Version).ToListAsync();
        return new(versions.ConvertAll(Describe), versions.Count);
    }

    /// <summary>
    /// Id and Version are 0 in this answer, since no row has been added.
    /// </summary>
    private static async Task<SynthesisAnswer> DraftAsync(int id, Caller caller, Database db, TimeProvider time) =>
        Describe(await SynthesisDraft.WriteAsync(db, await db.CompanionSessions.GetAsync(caller, id), time.GetUtcNow().UtcDateTime));

    private static async Task<NoContent> SaveAsync(int id, SaveRequest request, Caller caller, Database db, TimeProvider time)
    {
        var lists = request.Structured;
        // JSON can bring null entries despite the types. One that got stored among the requests or
        // conclusions would make each later read fail, as Wording.Of calls a method on it.
        if (string.IsNullOrWhiteSpace(request.Body) || lists.Topics.Concat(lists.Requests).Concat(lists.Conclusions).Any(entry => entry is null))
            throw Failure.Invalid();
        var session = await db.CompanionSessions.GetAsync(caller, id);
        // The version is the number of saved rows plus one: after three saves comes 4. This holds
        // as long as single versions are not deleted: without the first of three, the count would
        // give 3 again, which the unique index refuses. An empty period label falls back to that
        // of the session's period.
        db.Syntheses.Add(new()
        {
            AccountId = caller.Id,
            SessionId = id,
            Version = await db.Syntheses.CountAsync(row => row.SessionId == id) + 1,
            Title = request.Title.AtMost(Limits.Name),
            PeriodLabel = string.IsNullOrEmpty(request.PeriodLabel) ? FrenchDates.Label(session.Period) : request.PeriodLabel.AtMost(Limits.Name),
            Body = request.Body.AtMost(Synthesis.MaxLength),
            Lists = lists,
            CreatedAt = time.GetUtcNow().UtcDateTime,
        });
        return TypedResults.NoContent();
    }

    /// <summary>
    /// Filters the lists at each reading, so entries saved long ago are covered as well as those of
    /// a new draft.
    /// </summary>
    private static SynthesisAnswer Describe(Synthesis row) => new(
        row.Id, row.AccountId, row.SessionId, row.Title, row.PeriodLabel, row.Body, row.Body.Cut(PreviewLength), row.Lists.WithoutSelfHarm(), row.Version, row.CreatedAt);
}
