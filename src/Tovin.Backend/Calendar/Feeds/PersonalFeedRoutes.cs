using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Http;
using Microsoft.AspNetCore.Routing;
using Microsoft.EntityFrameworkCore;

namespace Tovin.Backend;

/// <summary>Lets other calendar programs read an account's events. They know no sign-in: the random key is the only lock.</summary>
[Index(nameof(Key), IsUnique = true)]
[Index(nameof(AccountId), IsUnique = true)]
sealed class PersonalFeed : IOwned
{
    public int Id { get; set; }

    public int AccountId { get; set; }

    /// <summary>Kept as it is, because its owner may look it up again; the events that it opens lie beside it.</summary>
    public string Key { get; set; } = "";
}

partial class Database
{
    public DbSet<PersonalFeed> PersonalFeeds => Set<PersonalFeed>();
}

/// <summary>The user's own calendar for other programs.</summary>
static class PersonalFeedRoutes
{
    public static void Map(IEndpointRouteBuilder routes)
    {
        routes.MapGet("/api/calendar/feed", GetAddressAsync);
        routes.MapPost("/api/calendar/feed/rotate", ChangeAddressAsync).InOneTransaction();
        routes.MapGet("/calendar/feed/{name}.ics", GetEventsAsync);
    }

    internal sealed record AddressAnswer(string Url, string WebcalUrl);

    private static async Task<AddressAnswer> GetAddressAsync(Caller caller, Database db, BackendSettings settings) =>
        await db.PersonalFeeds.Of(caller).FirstOrDefaultAsync() is { } feed ? Describe(feed.Key, settings) : await ChangeAddressAsync(caller, db, settings);

    /// <summary>The former address is dead from now on.</summary>
    private static async Task<AddressAnswer> ChangeAddressAsync(Caller caller, Database db, BackendSettings settings)
    {
        var key = Secret.Create();
        await db.InTurnAsync(async () =>
        {
            var feed = await db.PersonalFeeds.Of(caller).FirstOrDefaultAsync() ?? db.PersonalFeeds.Add(new() { AccountId = caller.Id }).Entity;
            feed.Key = key;
        });
        return Describe(key, settings);
    }

    private static AddressAnswer Describe(string key, BackendSettings settings)
    {
        var url = $"{settings.Address}/calendar/feed/{key}.ics";
        return new(url, "webcal" + url[url.IndexOf(':')..]);
    }

    /// <summary>Title, time, place and description as the user sees them; energies, tags and moods are nobody else's business.</summary>
    private static async Task<FeedAnswer> GetEventsAsync(
        string name, HttpContext context, Database db, EventReader reader, FeedTurns turns, TimeProvider time)
    {
        var accountId = await db.PersonalFeeds.Where(feed => feed.Key == name)
            .Join(db.Accounts, feed => feed.AccountId, account => account.Id, (feed, account) => (int?)account.Id).FirstOrDefaultAsync() ?? throw Failure.NotFound();
        context.Response.RegisterForDispose(await turns.TakeAsync(accountId, FeedWork.Serve, context.RequestAborted));
        var today = Days.Of(time.GetUtcNow().UtcDateTime);
        var events = await reader.ReadShownAsync(accountId, today.AddMonths(-3), today.AddMonths(12));
        return new("Tovin", events.Select(Describe));
    }

    private static FeedEvent Describe(EventAnswer item)
    {
        var (start, end, allDay) = item.GetShownTimes();
        end = end < start ? start : end; // the feed may have moved one of them since the user did
        return new($"{item.Id}@tovin", RuleStart: null, EventTimes.Of(start, end, allDay), item.GetShownWords());
    }
}
