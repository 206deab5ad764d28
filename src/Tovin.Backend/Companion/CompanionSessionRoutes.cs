/*
 * Opens a talk about a period, lists the caller's talks and closes them. StartAsync settles the
 * period and the preferences, then leaves the session and its greeting to Companion.StartAsync.
 * Answers pass through Describe, which filters the stored figures by the consent of the moment.
 */
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Http;
using Microsoft.AspNetCore.Http.HttpResults;
using Microsoft.AspNetCore.Routing;

namespace Tovin.Backend;

/// <summary>Starts, lists and closes talks.</summary>
static class CompanionSessionRoutes
{
    public static void Map(IEndpointRouteBuilder routes)
    {
        routes.MapPost("/api/reflective/sessions", StartAsync).InOneTransaction();
        routes.MapGet("/api/reflective/sessions", GetAllAsync);
        routes.MapPost("/api/reflective/sessions/{id:int}/close", CloseAsync).InOneTransaction();
    }

    /// <summary>Either both days, or a kind of period around a day.</summary>
    internal sealed record StartRequest(DateOnly? PeriodStart = null, DateOnly? PeriodEnd = null, string? Period = null, DateOnly? Anchor = null);

    internal sealed record StartAnswer(SessionAnswer Session, CompanionMessageAnswer Greeting);

    /// <summary>
    /// AiPersonaSnapshot stays as it was at the start, while IndicatorSnapshot loses the phrases
    /// whose consent has been withdrawn since.
    /// </summary>
    internal sealed record SessionAnswer(
        int Id,
        int UserId,
        DateOnly PeriodStart,
        DateOnly PeriodEnd,
        string PeriodLabel,
        string Status,
        CompanionPrefs AiPersonaSnapshot,
        Dictionary<string, string> IndicatorSnapshot,
        DateTime CreatedAt,
        DateTime UpdatedAt,
        DateTime? ClosedAt);

    private static async Task<StartAnswer> StartAsync(StartRequest request, Caller caller, Companion companion, Database db, TimeProvider time)
    {
        // One moment serves both the default day and the start of the talk, so they cannot fall on
        // different sides of midnight.
        var now = time.GetUtcNow().UtcDateTime;
        // Two days win over a kind of period. One day alone is ignored if a kind is given, and
        // fails otherwise. Without an anchor, the period lies around today in the caller's time
        // zone.
        var period = request switch
        {
            { PeriodStart: { } first, PeriodEnd: { } last } => Period.Of(first, last),
            { Period: { } kind } => Period.Around(request.Anchor ?? Days.Of(now, caller.Zone), kind),
            _ => throw Failure.Invalid("Il faut une période."),
        };
        // The preferences are fetched before StartAsync runs, so a companion that is switched off
        // ends the request before any session is made.
        var (session, greeting) = await companion.StartAsync(caller.Account, period, caller.Zone, await CompanionPrefsRoutes.GetEnabledAsync(caller, db), now);
        var consent = await db.GetConsentAsync(caller.Id);
        return new(Describe(session, consent), CompanionMessageAnswer.Of(greeting, session.Figures.Of(consent)));
    }

    private static async Task<PageAnswer<SessionAnswer>> GetAllAsync([AsParameters] PageRequest page, string? status, Caller caller, Database db)
    {
        var sessions = db.CompanionSessions.Of(caller);
        // The match is exact: "Open" or an empty status fails instead of listing everything.
        sessions = status switch
        {
            null => sessions,
            "open" => sessions.Where(session => session.ClosedAt == null),
            "closed" => sessions.Where(session => session.ClosedAt != null),
            _ => throw Failure.Invalid(),
        };
        // Read once for the whole page, as all its sessions belong to the same user.
        var consent = await db.GetConsentAsync(caller.Id);
        return await sessions.OrderByDescending(session => session.Id).ToPageAsync(page, session => Describe(session, consent));
    }

    /// <summary>Closing twice does no harm: the first answer may have been lost.</summary>
    private static async Task<NoContent> CloseAsync(int id, Caller caller, Database db, TimeProvider time)
    {
        var session = await db.CompanionSessions.GetAsync(caller, id);
        // Only the first closing sets the times; a repeat leaves both as they are and gets the
        // same empty answer.
        if (session.ClosedAt is null)
            session.ClosedAt = session.UpdatedAt = time.GetUtcNow().UtcDateTime;
        return TypedResults.NoContent();
    }

    /// <summary>
    /// The status is derived from ClosedAt and must agree with the filter in GetAllAsync.
    /// </summary>
    private static SessionAnswer Describe(CompanionSession session, List<string> consent) => new(
        session.Id,
        session.AccountId,
        session.FirstDay,
        session.LastDay,
        FrenchDates.Label(session.Period),
        session.ClosedAt is null ? "open" : "closed",
        session.Prefs,
        session.Figures.Of(consent).Phrases,
        session.CreatedAt,
        session.UpdatedAt,
        session.ClosedAt);
}
