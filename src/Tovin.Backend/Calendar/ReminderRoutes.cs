using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Http;
using Microsoft.AspNetCore.Http.HttpResults;
using Microsoft.AspNetCore.Routing;
using Microsoft.EntityFrameworkCore;

namespace Tovin.Backend;

/// <summary>The reminders of own and feed events.</summary>
static class ReminderRoutes
{
    private const int MaxOffsetMinutes = 10 * 366 * 24 * 60;

    public static void Map(IEndpointRouteBuilder routes)
    {
        routes.MapPost("/api/calendar/events/{id:int}/reminders", CreateAsync).InOneTransaction();
        routes.MapDelete("/api/calendar/events/{id:int}/reminders/{reminderId:int}", DeleteAsync).InOneTransaction();
    }

    internal sealed record ReminderRequest(int OffsetMinutes, string? Scope = null);

    private static async Task<ReminderAnswer> CreateAsync(int id, ReminderRequest request, Caller caller, Database db, TimeProvider time)
    {
        if (request.OffsetMinutes < 1)
            throw Failure.Invalid("Un rappel vient au moins une minute avant.");
        if (request.OffsetMinutes > MaxOffsetMinutes)
            throw Failure.Invalid("Ce rappel vient trop tôt.");
        var row = await db.CalendarEvents.GetEventAsync(caller, id);
        var reach = Reach.Check(request.Scope);
        var isForSeries = reach != Reach.Single && row.SeriesId is not null;
        var reminder = new Reminder
        {
            AccountId = caller.Id,
            EventId = isForSeries ? null : row.Id,
            SeriesId = isForSeries ? row.SeriesId : null,
            From = isForSeries && reach == Reach.Following ? await FindFirstReachedAsync(row, db) : null,
            OffsetMinutes = request.OffsetMinutes,
            SetAt = time.GetUtcNow().UtcDateTime,
            Scope = reach,
        };
        db.Reminders.Add(reminder);
        await db.SaveChangesAsync();
        return ReminderAnswer.Of(reminder);
    }

    /// <summary>
    /// The program changes a reminder by making a new one and deleting the old one, which goes whole.
    /// So the new one begins where that one did, else the occurrences between the two would be left without any.
    /// </summary>
    private static async Task<DateTime?> FindFirstReachedAsync(CalendarEvent row, Database db) =>
        await db.Reminders.OrderBy(reminder => reminder.Id).FirstOrDefaultAsync(reminder =>
            reminder.SeriesId == row.SeriesId && reminder.Scope == Reach.Following && (reminder.From == null || reminder.From <= row.RuleStart)) is { } former
            ? former.From
            : row.RuleStart;

    /// <summary>Removes it for every event that it reaches. One that is already gone counts as deleted, else the program could not set another.</summary>
    private static async Task<NoContent> DeleteAsync(int id, int reminderId, Caller caller, Database db)
    {
        if (await db.Reminders.Of(caller).FirstOrDefaultAsync(reminder => reminder.Id == reminderId) is { } found)
        {
            await db.CalendarEvents.GetAsync(caller, id);
            db.Remove(found);
        }
        return TypedResults.NoContent();
    }
}
