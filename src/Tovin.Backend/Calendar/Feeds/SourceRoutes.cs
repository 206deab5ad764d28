/*
 * Serves the requests by which users list, add, change, refresh, archive and delete the calendars
 * that feed their own. Adding and changing fetch the feed before they take their turn at the
 * database, and store its events only once the source is written, so an address that fails leaves
 * nothing half saved. Archiving and deleting go the other way: they save the source as switched
 * off and then remove events. Handlers that take an id find their source through GetFeedAsync,
 * which refuses the user's own internal calendar.
 */
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Http;
using Microsoft.AspNetCore.Http.HttpResults;
using Microsoft.AspNetCore.Routing;
using Microsoft.EntityFrameworkCore;

namespace Tovin.Backend;

/// <summary>The calendars from which the user's events come.</summary>
static class SourceRoutes
{
    public static void Map(IEndpointRouteBuilder routes)
    {
        routes.MapGet("/api/calendar/sources", GetAllAsync);
        // The transaction begins later because AddAsync opens it itself, after the feed has been
        // fetched.
        routes.MapPost("/api/calendar/sources/ics", AddAsync).InOneTransaction(beginsLater: true);
        routes.MapPatch("/api/calendar/sources/{id:int}", ChangeAsync);
        routes.MapPost("/api/calendar/sources/{id:int}/sync", RefreshAsync);
        routes.MapPost("/api/calendar/sources/{id:int}/archive", ArchiveAsync);
        routes.MapDelete("/api/calendar/sources/{id:int}", DeleteAsync);
    }

    internal sealed record AddRequest(string DisplayName, string Url);

    /// <summary>
    /// Null leaves a value as it is. Color needs Optional, since null is a colour setting of its
    /// own and must differ from one that was not sent.
    /// </summary>
    internal sealed record ChangeRequest(bool? Enabled = null, Optional<string?> Color = default, string? DisplayName = null, string? Url = null);

    internal sealed record SourceResult(SourceAnswer Source);

    internal sealed record SourceAnswer(
        int Id,
        string Provider,
        string DisplayName,
        string Url,
        bool Enabled,
        string? Color,
        DateTime? LastSyncedAt,
        DateTime? NextSyncAt,
        string? LastEffectiveUrl,
        string? DisabledReason,
        string? LastError,
        DateTime? FirstFailedAt)
    {
        public static SourceAnswer Of(CalendarSource source) => new(
            source.Id,
            source.Provider,
            source.DisplayName,
            source.Url,
            source.Enabled,
            source.Color,
            source.LastSyncedAt,
            source.NextSyncAt,
            source.LastEffectiveUrl,
            source.DisabledReason,
            source.LastError,
            source.FirstFailedAt);
    }

    private static async Task<List<SourceAnswer>> GetAllAsync(Caller caller, Database db)
    {
        await db.GetOwnSourceAsync(caller.Id);
        return (await db.CalendarSources.Of(caller).OrderBy(source => source.Id).ToListAsync()).ConvertAll(SourceAnswer.Of);
    }

    private static async Task<SourceResult> AddAsync(AddRequest request, Caller caller, FeedSync feeds, Database db, AfterCommit afterCommit, TimeProvider time)
    {
        var source = new CalendarSource
        {
            AccountId = caller.Id,
            DisplayName = request.DisplayName.AtMost(Limits.Name),
            Url = request.Url.AtMost(Limits.Url),
            ZoneId = caller.Zone.Id,
            NextSyncAt = time.GetUtcNow().UtcDateTime, // should the server end before its events are stored
        };
        // A failure here ends the request before anything is written, and a slow server is waited
        // for outside the transaction.
        var feed = await feeds.FetchAsync(caller.Id, source.Url, source.ZoneId);
        await db.BeginInTurnAsync();
        db.CalendarSources.Add(source);
        // Saving gives the source its Id, which the storing below and the answer need.
        await db.SaveChangesAsync();
        // The events refer to the source by its Id, so they wait until its row is committed.
        afterCommit.Do(() => feeds.StoreAsync(caller.Id, source.Id, feed));
        return new(SourceAnswer.Of(source));
    }

    /// <summary>All or nothing: an address that does not answer is refused, and so is switching on a feed that is still broken.</summary>
    private static async Task<NoContent> ChangeAsync(int id, ChangeRequest request, Caller caller, FeedSync feeds, Database db, TimeProvider time)
    {
        // An untracked copy from before the fetch, kept to tell later whether someone else changed
        // the source meanwhile.
        var former = await GetFeedAsync(db.CalendarSources.AsNoTracking(), caller, id);
        var url = request.Url.AtMost(Limits.Url) ?? former.Url;
        // The zone goes with the address: a new address takes the caller's present zone, while a
        // mere change of name keeps the old one.
        var zoneId = url == former.Url ? former.ZoneId : caller.Zone.Id;
        var isEnabled = request.Enabled ?? former.Enabled;
        // Fetches only for a source that will be on and has a new address or was off. Renaming an
        // active source fetches nothing, and a new address for one that stays off is saved
        // untried.
        var feed = isEnabled && (url != former.Url || !former.Enabled) ? await feeds.FetchAsync(caller.Id, url, zoneId) : null;

        var source = await db.InTurnAsync(async () =>
        {
            // Read again, tracked this time, because the row may have changed during the fetch.
            var source = await GetFeedAsync(db.CalendarSources, caller, id);
            (source.Url, source.ZoneId) = (url, zoneId);
            source.DisplayName = request.DisplayName.AtMost(Limits.Name) ?? source.DisplayName;
            source.Color = Annotations.CheckColor(request.Color.Or(source.Color));
            // If the source was on at first and has been archived since, the reasons differ and it
            // stays off, even when the request asks for it to be on.
            if (source.DisabledReason == former.DisabledReason && isEnabled != source.Enabled) // who has switched it off meanwhile came later
                (source.Enabled, source.DisabledReason) = (isEnabled, isEnabled ? null : DisabledReason.User);
            // A source that is off has no next sync. One just fetched is due at once, in case its
            // events are not stored below, and any other keeps its time.
            if (!source.Enabled)
                source.NextSyncAt = null;
            else if (feed is not null)
                source.NextSyncAt = time.GetUtcNow().UtcDateTime;
            return source;
        });
        if (feed is not null)
            await feeds.StoreAsync(caller.Id, id, feed);
        // Only a request that itself says Enabled is true starts afresh; a new name alone leaves
        // the record of failures standing.
        if (request.Enabled == true && source.FirstFailedAt is not null)
            await TryAfreshAsync(source, feeds, db);
        return TypedResults.NoContent();
    }

    /// <summary>Saving a failing feed gives it a new week and a try at once.</summary>
    private static async Task TryAfreshAsync(CalendarSource source, FeedSync feeds, Database db)
    {
        (source.LastError, source.FirstFailedAt, source.FailedTries) = (null, null, 0);
        // Saved before the try, so the cleared failures stay cleared even if the refresh throws.
        await db.SaveChangesAsync();
        try
        {
            await feeds.RefreshAsync(source.Id);
        }
        catch (Failure)
        {
            // The source keeps it; its new name or colour is saved all the same.
        }
    }

    /// <summary>
    /// Unlike the try after a change, a Failure from the refresh reaches the caller here.
    /// </summary>
    private static async Task<NoContent> RefreshAsync(int id, Caller caller, FeedSync feeds, Database db)
    {
        var source = await GetFeedAsync(db.CalendarSources.AsNoTracking(), caller, id);
        if (!source.Enabled)
            throw Failure.Conflict("Active d’abord ce calendrier.");
        await feeds.RefreshAsync(id);
        return TypedResults.NoContent();
    }

    /// <summary>The source stays for what it held: past events remain, coming ones go.</summary>
    private static async Task<NoContent> ArchiveAsync(int id, Caller caller, Database db, TimeProvider time)
    {
        var (source, now) = (await GetFeedAsync(db.CalendarSources, caller, id), time.GetUtcNow().UtcDateTime);
        source.SwitchOff(DisabledReason.Archived);
        await db.SaveChangesAsync();
        // Compares the start alone, so an event that has begun but not ended is kept.
        await db.CalendarEvents.Where(row => row.SourceId == id && row.Start > now).DeleteInTurnsAsync();
        return TypedResults.NoContent();
    }

    /// <summary>It is switched off first, so that nothing is seen of it or stored any more while its events go.</summary>
    private static async Task<NoContent> DeleteAsync(int id, Caller caller, Database db)
    {
        // The events go before the source's row. Should the work stop halfway, the source is still
        // there, switched off, and can be deleted by a second request.
        var source = await GetFeedAsync(db.CalendarSources, caller, id);
        source.SwitchOff(DisabledReason.User);
        await db.SaveChangesAsync();
        await db.CalendarEvents.Where(row => row.SourceId == id).DeleteInTurnsAsync();
        db.Remove(source);
        await db.SaveChangesAsync();
        return TypedResults.NoContent();
    }

    /// <summary>
    /// The caller passes the query and so decides on tracking: handlers that write to the source
    /// need a tracked one, those that only read take AsNoTracking.
    /// </summary>
    private static async Task<CalendarSource> GetFeedAsync(IQueryable<CalendarSource> sources, Caller caller, int id)
    {
        var source = await sources.GetAsync(caller, id);
        return source.Provider == CalendarSource.Internal ? throw Failure.Forbidden("Ton propre agenda ne se modifie pas ici.") : source;
    }
}
