using System.Text.Json;
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Http;
using Microsoft.AspNetCore.Http.HttpResults;
using Microsoft.AspNetCore.Routing;
using Microsoft.EntityFrameworkCore;

namespace Tovin.Backend;

/// <summary>Something the user did: chose an emotion, opened a widget. The history behind the wellness figures.</summary>
[Index(nameof(AccountId), nameof(OccurredAt))]
[Index(nameof(AccountId), nameof(Type), nameof(OccurredAt))]
sealed class UsageEvent : IOwned
{
    public int Id { get; set; }

    public int AccountId { get; set; }

    public string Type { get; set; } = "";

    /// <summary>A JSON object.</summary>
    public string Data { get; set; } = "{}";

    public DateTime OccurredAt { get; set; }
}

partial class Database
{
    public DbSet<UsageEvent> UsageEvents => Set<UsageEvent>();
}

/// <summary>The widgets of the home screen and what is done with them.</summary>
static class HomeRoutes
{
    private static readonly List<string> FirstWidgets = ["ToDoLists", "TimeTimer", "MyInfos", "CampusInfos", "MyEnergy", "MyGarden"];

    public static void Map(IEndpointRouteBuilder routes)
    {
        routes.MapGet("/api/me/favorites", GetWidgets);
        routes.MapPut("/api/me/favorites", SaveWidgets).InOneTransaction();
        routes.MapPost("/api/events", AddEvent).InOneTransaction();
    }

    internal sealed record Favorites(List<string> Widgets);

    internal sealed record EventRequest(string EventType, JsonElement Data, DateTime OccuredAt);

    private static Favorites GetWidgets(Caller caller) => new(caller.Account.Widgets ?? FirstWidgets);

    private static NoContent SaveWidgets(Favorites request, Caller caller)
    {
        caller.Account.Widgets = request.Widgets.ConvertAll(widget => widget.AtMost(Limits.Name) ?? throw Failure.Invalid());
        return TypedResults.NoContent();
    }

    private static NoContent AddEvent(EventRequest request, Caller caller, Database db)
    {
        if (request.Data.ValueKind != JsonValueKind.Object)
            throw Failure.Invalid();
        db.UsageEvents.Add(new UsageEvent
        {
            AccountId = caller.Id,
            Type = request.EventType.AtMost(Limits.Name),
            Data = request.Data.GetRawText().AtMost(Limits.Notes),
            OccurredAt = request.OccuredAt,
        });
        return TypedResults.NoContent();
    }
}
