using Tovin.Accounts;
using Tovin.Calendar;
using Tovin.TodoLists;

namespace Tovin.Tests;

/// <summary>A calendar in Paris, on Tuesday 4 March 2025 at 10:00. Its server has nothing but what the test lets it answer.</summary>
public abstract class CalendarTest : ProgramTest
{
    protected const string SourcesCall = "GET /api/calendar/sources";

    private Account? _account;

    protected CalendarTest() : base(new DateTime(2025, 3, 4, 10, 0, 0))
    {
        Set("TOVIN_BACKEND_SAMPLE_DATA", "false");
        server.Answer("", "[]");
        SetAccount(0);
    }

    protected CalendarManager calendar { get; private set; } = null!;

    public override ValueTask DisposeAsync()
    {
        _account?.lifetime.End();
        return base.DisposeAsync();
    }

    /// <summary>Ends the account in use and opens the calendar of another one.</summary>
    protected void SetAccount(int userId)
    {
        _account?.lifetime.End();
        _account = new Account(userId, new Dictionary<Type, Func<Account, IAccountData>>
        {
            [typeof(CalendarManager)] = account => new CalendarManager(account),
            [typeof(UserTodoLists)] = account => new UserTodoLists(account),
        });
        calendar = _account.Get<CalendarManager>();
    }

    /// <summary>From now on the user has one calendar, with these events.</summary>
    protected void Answer(params Dictionary<string, object?>[] events)
    {
        server.Answer("GET /api/calendar", JSON.Serialize(events));
        server.Answer(SourcesCall, """[{"id": 1, "provider": "internal"}]""");
    }

    /// <summary>What the server answers to a change of this event.</summary>
    protected static string Saved(Dictionary<string, object?> record) => JSON.Serialize(new Dictionary<string, object?> { ["event"] = record });

    protected void SetNow(string local) => time.AdjustTime(CalendarTime.ToUtc(CalendarTime.ToTimestamp(DateTime.Parse(local))));

    /// <summary>The record of an event; times are local ones, a time alone is one of 4 March 2025. Whole days are written as the server has them.</summary>
    protected static Dictionary<string, object?> Event(long id, string start, string end, int energy = 0, string title = "x", string? more = null)
    {
        var dic = Parse($$"""{"id": {{id}}, "source_id": 1, "title": "{{title}}", "start": "{{Whole(start)}}", "end": "{{Whole(end)}}"}""");
        dic["annotation"] = Parse($$"""{"color": "#102030", "energy_planned_points": {{energy}}, "tags": ["7"]}""");
        foreach (var (key, value) in Parse(more ?? "{}"))
            dic[key] = value;
        if (dic.ContainsKey("all_day") && !end.EndsWith('Z'))
            (dic["start"], dic["end"]) = (WholeDay(start), WholeDay(end));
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

    private static string? WholeDay(string day) => CalendarTime.ToText(CalendarTime.ToDayTimestamp(DateTime.Parse(day)));

    private static string Whole(string time) => time.Length > 5 ? time : "2025-03-04T" + time;
}
