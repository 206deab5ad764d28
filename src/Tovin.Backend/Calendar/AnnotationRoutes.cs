/*
 * Lets users put their own colour, energy points, tags and extras on events that came from a feed.
 * An event is reached either by the names its feed gave it or by its row id, and its series, if
 * any, is loaded with its layers. Annotations then changes the single event or the series as far
 * as the scope reaches. The two routes by id save and read the event again for their answer; the
 * route by names answers with no content.
 */
using System.Globalization;
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Http;
using Microsoft.AspNetCore.Http.HttpResults;
using Microsoft.AspNetCore.Routing;
using Microsoft.EntityFrameworkCore;

namespace Tovin.Backend;

/// <summary>What the user adds to events of feeds, which cannot be changed themselves.</summary>
static class AnnotationRoutes
{
    public static void Map(IEndpointRouteBuilder routes)
    {
        routes.MapPost("/api/calendar/annotations/upsert", SaveAsync).InOneTransaction();
        routes.MapPost("/api/calendar/events/{id:int}/annotation-scope", SaveForSeriesAsync).InOneTransaction();
        routes.MapPost("/api/calendar/events/{id:int}/annotation-scope/reset", ResetAsync).InOneTransaction();
    }

    /// <summary>An annotation with the names of its event.</summary>
    internal sealed record SaveRequest(
        int SourceId,
        string? ExternalId = null,
        string? RecurrenceId = null,
        DateTime? StartUtc = null,
        string? Color = null,
        Optional<int?> EnergyPoints = default,
        int? EnergyPlannedPoints = null,
        List<string>? Tags = null,
        Optional<EventExtra?> Extra = default);

    /// <summary>
    /// Scope is checked by Reach.Check when the request is handled, not when it is read.
    /// </summary>
    internal sealed record ScopeRequest(string Scope, AnnotationRequest Annotation);

    internal sealed record ResetRequest(string Scope);

    private static async Task<NoContent> SaveAsync(SaveRequest request, Caller caller, Annotations annotations, Database db)
    {
        var row = await FindAsync(db, caller, request);
        var series = await LoadSeriesAsync(db, row);
        // The names have done their work in FindAsync; only the annotation itself is passed on.
        await annotations.ChangeAsync(
            row, series, new(request.Color, request.EnergyPoints, request.EnergyPlannedPoints, request.Tags, request.Extra));
        return TypedResults.NoContent();
    }

    /// <summary>By its names; by its start when the feed has given it others since.</summary>
    private static async Task<CalendarEvent> FindAsync(Database db, Caller caller, SaveRequest request)
    {
        // A missing or unreadable RecurrenceId gives null, which matches rows without a RuleStart.
        // The text is taken as UTC, so the server's time zone does not shift it.
        var ruleStart = DateTime.TryParseExact(
            request.RecurrenceId, EventReader.RecurrenceIdFormat, CultureInfo.InvariantCulture, DateTimeStyles.AdjustToUniversal | DateTimeStyles.AssumeUniversal, out var time)
                ? time : (DateTime?)null;
        // The null test keeps out the user's own events, which have no ExternalId and would
        // otherwise match a request that leaves it out.
        var rows = await db.CalendarEvents.Of(caller)
            .Where(row => row.SourceId == request.SourceId && row.ExternalId != null && row.ExternalId == request.ExternalId)
            .Where(row => row.RuleStart == ruleStart || row.Start == request.StartUtc)
            .ToListAsync();
        // The rule's start wins over the actual start. If one occurrence was due at 9:00 and
        // another now starts at 11:00, a request naming 9:00 and 11:00 gets the first. Only when
        // no row has that RuleStart is one with the same start taken.
        return rows.Find(row => row.RuleStart == ruleStart) ?? (rows is [var row, ..] ? row : throw Failure.NotFound());
    }

    private static async Task<EventRoutes.EventResult> SaveForSeriesAsync(
        int id, ScopeRequest request, Caller caller, Annotations annotations, EventReader reader, Database db)
    {
        var row = await GetFeedEventAsync(db, caller, id);
        var reach = Reach.Check(request.Scope);
        var series = await LoadSeriesAsync(db, row);
        // An event outside a series is changed alone whatever the scope says, because there is no
        // series to carry the change.
        if (series is not null && reach != Reach.Single)
            await annotations.ChangeSeriesAsync(series, row, reach, request.Annotation);
        else
            await annotations.ChangeAsync(row, series, request.Annotation);
        // Saved first, so that the reader finds the change in the database.
        await db.SaveChangesAsync();
        return new(await reader.ReadAsync(row));
    }

    private static async Task<EventRoutes.EventResult> ResetAsync(int id, ResetRequest request, Caller caller, EventReader reader, Database db)
    {
        var row = await GetFeedEventAsync(db, caller, id);
        // The series may be null here too, for an event that stands alone. The scope is checked
        // before Reset is entered, so an invalid one changes nothing.
        Annotations.Reset(await LoadSeriesAsync(db, row), row, Reach.Check(request.Scope));
        await db.SaveChangesAsync();
        return new(await reader.ReadAsync(row));
    }

    /// <summary>
    /// An ExternalId marks an event as coming from a feed. The user's own events are refused, as
    /// they are edited directly instead of annotated.
    /// </summary>
    private static async Task<CalendarEvent> GetFeedEventAsync(Database db, Caller caller, int id)
    {
        var row = await db.CalendarEvents.GetEventAsync(caller, id);
        return row.ExternalId is null ? throw Failure.Forbidden("Cet événement se modifie directement.") : row;
    }

    /// <summary>
    /// Null when the event has no SeriesId, as no series matches. Layers must be included: EF Core
    /// would leave them unloaded without any failure.
    /// </summary>
    private static async Task<CalendarSeries?> LoadSeriesAsync(Database db, CalendarEvent row) =>
        await db.CalendarSeries.Include(series => series.Layers).FirstOrDefaultAsync(series => series.Id == row.SeriesId);
}
