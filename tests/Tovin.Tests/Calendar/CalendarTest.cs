using Microsoft.Extensions.Time.Testing;
using Tovin.Accounts;
using Tovin.Calendar;

namespace Tovin.Tests;

/// <summary>A calendar in Paris, on Tuesday 4 March 2025 at 10:00.</summary>
public abstract class CalendarTest : IAsyncDisposable
{
    protected readonly FakeTimeProvider time = new(new DateTimeOffset(2025, 3, 4, 9, 0, 0, TimeSpan.Zero));
    private Account? _account;

    protected CalendarTest()
    {
        time.SetLocalTimeZone(TimeZoneInfo.FindSystemTimeZoneById("Europe/Paris"));
        Clock.provider = time;
        SetAccount(0);
    }

    protected CalendarManager calendar { get; private set; } = null!;

    public virtual async ValueTask DisposeAsync()
    {
        _account?.lifetime.End();
        while (WebServiceBase.isAnyRunning)
            await Task.Delay(5); // a call without an end would make the next tests wait for it
        Clock.provider = TimeProvider.System;
    }

    /// <summary>Ends the account in use and opens the calendar of another one.</summary>
    protected void SetAccount(int userId)
    {
        _account?.lifetime.End();
        calendar = new CalendarManager(_account = new Account(userId, new Dictionary<Type, Func<Account, IAccountData>>()));
    }

    protected void SetNow(string local) => time.AdjustTime(CalendarTime.ToUtc(CalendarTime.ToTimestamp(DateTime.Parse(local))));

    /// <summary>The record of an event; times are local ones, a time alone is one of 4 March 2025.</summary>
    protected static Dictionary<string, object?> Event(long id, string start, string end, int energy = 0, string title = "x", string? more = null)
    {
        var dic = Parse($$"""{"id": {{id}}, "source_id": 1, "title": "{{title}}", "start": "{{Whole(start)}}", "end": "{{Whole(end)}}"}""");
        dic["annotation"] = Parse($$"""{"color": "#102030", "energy_planned_points": {{energy}}, "tags": ["7"]}""");
        foreach (var (key, value) in Parse(more ?? "{}"))
            dic[key] = value;
        return dic;
    }

    protected static Dictionary<string, object?> Parse(string json) => (Dictionary<string, object?>)JSON.Deserialize(json)!;

    protected CalendarItem Add(Dictionary<string, object?> record)
    {
        var item = new CalendarItem(record);
        calendar.AddItem(item, false);
        return item;
    }

    protected string Titles(string day) => Titles(calendar.GetItemsForDay(DateTime.Parse(day)));

    protected static string Titles(IEnumerable<CalendarItem>? items) => string.Join(" ", (items ?? []).Select(item => item.titleWithOverride));

    private static string Whole(string time) => time.Length > 5 ? time : "2025-03-04T" + time;
}
