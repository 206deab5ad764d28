using Tovin.Accounts;
using Tovin.Calendar;
using Tovin.TodoLists;
using static Tovin.TodoLists.MenuWidgetToDoLists;
using static Tovin.TodoLists.UserTodoLists;

namespace Tovin.Tests.TodoLists;

/// <summary>The lists in memory, and where the tool puts them.</summary>
public class TodoModelTests
{
    private readonly UserTodoLists _lists =
        new(new Account(0, new Dictionary<Type, Func<Account, IAccountData>> { [typeof(CalendarManager)] = account => new CalendarManager(account) }));

    [Fact]
    public void AFetchKeepsTheObjectsThatViewsHold()
    {
        Refresh("""{"id": 1, "position": 1, "items": [{"id": 7, "position": 1}, {"id": 8}, {"id": 9, "position": 2}]}, {"id": 2}, {"id": 3}""");
        var list = _lists.GetTodoListFromId("1")!;
        var item = list.items[1];

        Refresh("""{"id": 4}, {"id": 3}, {"id": 1, "title": "T", "items": [{"id": 7, "is_done": true}, {"id": 8, "position": 1}]}""");
        Assert.Equal(["3", "1", "4"], _lists.todoLists.Select(one => one.id)); // among equals the known ones first
        Assert.Equal(("T", item, true, 2), (list.title, list.items[0], item.isDone, list.items.Count));

        Refresh("""{"id": 1}""");
        Assert.Equal(2, list.items.Count);
        Refresh("""{"id": 1, "items": null}""");
        Assert.Empty(list.items);
    }

    [Theory]
    [InlineData("T", "12", null, "T (3)")]
    [InlineData("T", "12", "2", "T (2)")]
    [InlineData("T", "13", null, "T")]
    [InlineData("T", "", null, "T (2)")]
    [InlineData("t", null, null, "t")]
    public void ATitleIsTakenOnlyAmongTheListsOfOneEvent(string title, string? eventId, string? excluded, string free)
    {
        Refresh("""{"id": 1, "title": "T", "calendar_event_id": 12}, {"id": 2, "title": "T (2)", "calendar_event_id": 12}, {"id": 3, "title": "T"}""");
        Assert.Equal(free, _lists.FindAvailableTitleInScope(title, eventId, excluded));
    }

    /// <summary>An event's id is its start in hours from today's midnight, plus 100; 999 is unknown to the agenda.</summary>
    [Theory]
    [InlineData(Tab.EventLinked, Category.Today, "7", "1")]
    [InlineData(Tab.EventLinked, Category.Overdue, "", "3 2")]
    [InlineData(Tab.EventLinked, Category.Scheduled, "", "5 4")]
    [InlineData(Tab.EventLinked, Category.Completed, "7", "6")]
    [InlineData(Tab.Standalone, Category.General, "", "9")]
    [InlineData(Tab.Standalone, Category.Completed, "10", "")]
    public void ListsStandUnderTheDayOfTheirEvent(Tab tab, Category category, string holders, string lists)
    {
        Refresh($$"""
            {"id": 1, "calendar_event_id": 123}, {"id": 2, "calendar_event_id": 50}, {"id": 3, "calendar_event_id": 99},
            {"id": 4, "calendar_event_id": 124}, {"id": 5, "calendar_event_id": 999},
            {"id": 6, "calendar_event_id": 124, "items": [{"id": 1, "is_done": true}]},
            {"id": 7, "calendar_event_id": 100, "title": "{{GLOBAL_TODOLIST_TITLE}}", "items": [{"id": 2, "is_done": true}, {"id": 3}]},
            {"id": 8, "calendar_event_id": 101, "title": "{{GLOBAL_TODOLIST_TITLE}}"},
            {"id": 9}, {"id": 10, "title": "{{GLOBAL_TODOLIST_TITLE}}", "items": [{"id": 4, "is_done": true}]}
            """);
        var today = new DateTime(2025, 3, 12);
        var sections = new TodoSections(_lists.todoLists, list => list.eventId is null or "999" ? null : today.AddHours(int.Parse(list.eventId) - 100), today);

        Assert.Equal((holders, lists), (Ids(sections.GetHolders(tab, category)), Ids(sections.GetLists(tab, category))));
    }

    private static string Ids(List<TodoList> lists) => string.Join(' ', lists.Select(list => list.id));

    private void Refresh(string records) => _lists.Refresh(Answer.List(dic => new TodoList(dic))(JSON.Deserialize($"[{records}]")));
}
