using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Http;
using Microsoft.AspNetCore.Http.HttpResults;
using Microsoft.AspNetCore.Routing;
using Microsoft.EntityFrameworkCore;

namespace Tovin.Backend;

/// <summary>The events of the calendar. Own ones are changed here; those of feeds only get annotations.</summary>
static class EventRoutes
{
    private const int MaxYears = 10;

    public static void Map(IEndpointRouteBuilder routes)
    {
        routes.MapGet("/api/calendar/events", GetAsync);
        routes.MapPost("/api/calendar/events", CreateAsync).InOneTransaction();
        routes.MapPatch("/api/calendar/events/{id:int}", ChangeAsync).InOneTransaction();
        routes.MapDelete("/api/calendar/events/{id:int}", DeleteAsync).InOneTransaction();
    }

    internal sealed record EventResult(EventAnswer Event);

    /// <summary>One day more at each end: the program deletes what the days it asked for lack, and its days may begin at another hour.</summary>
    private static Task<List<EventAnswer>> GetAsync(DateOnly from, DateOnly to, Caller caller, EventReader reader) =>
        from > EventTimes.FirstDay && from <= to && to < EventTimes.LastDay && to <= from.AddYears(MaxYears)
            ? reader.ReadShownAsync(caller.Id, from.AddDays(-1), to.AddDays(1))
            : throw Failure.Invalid("Cette période n’est pas valable.");

    private static async Task<EventResult> CreateAsync(EventRequest request, Caller caller, EventEditor editor, EventReader reader)
    {
        if (request.Start is null || request.End is null)
            throw Failure.Invalid("Il faut un début et une fin.");
        return new(await reader.ReadAsync(await editor.CreateAsync(caller.Id, request)));
    }

    private static async Task<EventResult> ChangeAsync(int id, EventRequest request, Caller caller, EventEditor editor, EventReader reader, Database db)
    {
        var row = await db.CalendarEvents.GetEventAsync(caller, id);
        CheckOwn(row);
        await editor.ChangeAsync(row, request);
        return new(await reader.ReadAsync(row));
    }

    /// <summary>An event that is already gone counts as deleted: a group deletion can reach one twice through its series.</summary>
    private static async Task<NoContent> DeleteAsync(int id, string? scope, Caller caller, EventEditor editor, Database db)
    {
        if (await db.CalendarEvents.Of(caller).FirstOrDefaultAsync(row => row.Id == id && !row.IsGap) is { } row)
        {
            CheckOwn(row);
            await editor.DeleteAsync(row, scope);
        }
        return TypedResults.NoContent();
    }

    /// <summary>An event that the caller can see.</summary>
    public static async Task<CalendarEvent> GetEventAsync(this IQueryable<CalendarEvent> rows, Caller caller, int id) =>
        await rows.Where(row => !row.IsGap && row.Source!.DisabledReason != DisabledReason.User).GetAsync(caller, id);

    private static void CheckOwn(CalendarEvent row)
    {
        if (row.ExternalId is not null)
            throw Failure.Forbidden("Cet événement vient d’un calendrier ajouté.");
    }
}
