/*
 * Lets callers read their notifications, mark them read and choose which types they want. Map puts
 * the routes into one group under InOneTransaction, and each handler hands the caller to its query
 * so that it works on that account's rows. No handler saves: edits to tracked rows are left to
 * what runs around it, while the bulk update goes to the database at once.
 */
using System.Globalization;
using System.Text.Json;
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Http;
using Microsoft.AspNetCore.Http.HttpResults;
using Microsoft.AspNetCore.Mvc;
using Microsoft.AspNetCore.Routing;
using Microsoft.EntityFrameworkCore;

namespace Tovin.Backend;

/// <summary>The user's list of notifications, and which types they want.</summary>
static class NotificationRoutes
{
    /// <summary>
    /// Types are free text from the request, so this bounds how many rows one account can make.
    /// </summary>
    private const int MaxTypes = 64;

    public static void Map(IEndpointRouteBuilder routes)
    {
        var api = routes.MapGroup("/api").InOneTransaction();
        api.MapGet("/notifications", ListAsync);
        api.MapPost("/notifications/{id:int}/read", MarkReadAsync);
        api.MapPost("/notifications/read", MarkAllReadAsync);
        api.MapGet("/me/notification-prefs", GetChoicesAsync);
        api.MapPatch("/me/notification-prefs", ChooseAsync);
    }

    /// <summary>
    /// Data is stored as text and parsed for the answer, so clients get a JSON object and not a
    /// quoted string.
    /// </summary>
    internal sealed record NotificationAnswer(int Id, string Kind, string Title, string Body, DateTime CreatedAt, bool Read, JsonElement Data);

    /// <summary>By the name of the type; asked and answered in the same form.</summary>
    internal sealed record Choices(Dictionary<string, bool>? Enabled = null, Dictionary<string, string>? Times = null);

    /// <summary>
    /// Leaving out unread_only, or sending false, lists read rows too. Id settles ties in
    /// CreatedAt, so rows of the same moment keep their order from page to page.
    /// </summary>
    private static Task<PageAnswer<NotificationAnswer>> ListAsync(
        [FromQuery(Name = "unread_only")] bool? unreadOnly, [AsParameters] PageRequest page, Caller caller, Database db) =>
        db.Notifications.AsNoTracking().Of(caller).Where(row => unreadOnly != true || !row.IsRead)
            .OrderByDescending(row => row.CreatedAt).ThenByDescending(row => row.Id)
            .ToPageAsync(page, row => new NotificationAnswer(row.Id, row.Kind, row.Title, row.Body, row.CreatedAt, row.IsRead, JsonElement.Parse(row.Data)));

    private static async Task<NoContent> MarkReadAsync(int id, Caller caller, Database db)
    {
        (await db.Notifications.GetAsync(caller, id)).IsRead = true;
        return TypedResults.NoContent();
    }

    private static async Task<NoContent> MarkAllReadAsync(Caller caller, Database db)
    {
        await db.Notifications.Of(caller).ExecuteUpdateAsync(set => set.SetProperty(row => row.IsRead, true));
        return TypedResults.NoContent();
    }

    /// <summary>
    /// A null choice is left out, so a missing key means the default holds. One row can appear in
    /// both dictionaries.
    /// </summary>
    private static async Task<Choices> GetChoicesAsync(Caller caller, Database db)
    {
        var rows = await db.NotificationChoices.Of(caller).ToListAsync();
        return new(
            rows.Where(row => row.Enabled is not null).ToDictionary(row => row.Type, row => row.Enabled!.Value),
            rows.Where(row => row.Time is not null).ToDictionary(row => row.Type, row => row.Time!));
    }

    /// <summary>
    /// Changes only the types that are named; the others keep their values.
    /// </summary>
    private static async Task<NoContent> ChooseAsync(Choices request, Caller caller, Database db)
    {
        var rows = await db.NotificationChoices.Of(caller).ToDictionaryAsync(row => row.Type);
        foreach (var (type, enabled) in request.Enabled ?? [])
            RowOf(type).Enabled = enabled;
        foreach (var (type, time) in request.Times ?? [])
        {
            // The format is exact: "07:30" passes, "7:30" and "24:00" end the request.
            RowOf(type).Time = TimeOnly.TryParseExact(time, "HH:mm", CultureInfo.InvariantCulture, DateTimeStyles.None, out _)
                ? time
                : throw Failure.Invalid("Cette heure n’est pas valable.");
        }
        return TypedResults.NoContent();

        // A new row goes into the dictionary at once, so a type named under both Enabled and Times
        // gets one row, as the unique index demands. With 63 rows one more type fits; after that,
        // known types can still be changed but a new one is refused.
        NotificationChoice RowOf(string type) => rows.GetValueOrDefault(type) ?? (rows.Count < MaxTypes
            ? rows[type] = db.Add(new NotificationChoice { AccountId = caller.Id, Type = type.AtMost(Limits.Name) }).Entity
            : throw Failure.Invalid());
    }
}
