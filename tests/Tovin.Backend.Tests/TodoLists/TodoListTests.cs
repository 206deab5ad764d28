/*
 * Exercises the routes for to-do lists, templates and their links to calendar events against a
 * test backend. Each test case begins with a new account in _ida, and the helpers send as whoever
 * that field holds at the moment, so a test changes user by assigning it. AddAsync returns ids
 * from which further paths are built. DescribeAsync and MarksAsync squeeze whole answers into
 * short strings such as "A(x y+)" or "x-x", so that order, ticks and missing entries show in a
 * single comparison.
 */
using System.Net;
using System.Text;
using System.Text.Json;
using Microsoft.EntityFrameworkCore;

namespace Tovin.Backend.Tests;

public sealed class TodoListTests(PlainBackend plain, SampleBackend samples) : IAsyncLifetime
{
    private const string Lists = "/api/todo/lists";
    private const string Templates = "/api/todo/templates";
    private const string Events = "/api/calendar/events";

    private TestCaller _ida = null!;

    /// <summary>
    /// xUnit makes a new instance for each test case and awaits this before it, so a case does not
    /// find the lists that another one has added.
    /// </summary>
    public async ValueTask InitializeAsync() => _ida = await plain.Backend.AddAccountAsync();

    public ValueTask DisposeAsync() => ValueTask.CompletedTask;

    [Fact]
    public async Task Lists_and_tasks_are_changed_ordered_and_deleted()
    {
        // The awaits inside a tuple run from left to right, so A is created before B and has to be
        // listed first.
        var (a, b) = (await AddAsync(Lists, new { title = "A", description = "Notes", is_important = true }), await AddAsync(Lists, new { title = "B" }));
        var items = $"{Lists}/{a}/items";
        var x = await AddAsync(items, new { title = "x", description = "Vite", is_done = false, is_important = true });
        var (y, z) = (await AddAsync(items, new { title = "y" }), await AddAsync(items, new { title = "z" }));
        Assert.Equal("A(x y z) B()", await DescribeAsync(Lists));

        var ticked = await _ida.PatchAsync($"{items}/{x}", new { is_done = true });
        await _ida.PatchAsync($"{items}/{x}", new { title = "X" });
        // The 0 belongs to no task and must be passed over without upsetting the others: z, y and
        // x still take the order in which they are named.
        await _ida.PatchAsync($"{items}/reorder", new { item_ids = new[] { z, y, 0, x } });
        await _ida.PatchAsync($"{Lists}/reorder", new { list_ids = new[] { b, 0, a } });
        await _ida.DeleteAsync($"{items}/{y}");
        await AddAsync(Lists, new { title = "C" });

        // The answer was taken before the rename and the reordering, hence the small x and
        // position 0. What was sent as description comes back as notes.
        Assert.Equal($$"""{"id":{{x}},"title":"x","notes":"Vite","is_done":true,"position":0,"is_important":true}""", ticked.Text);
        Assert.Equal("B() A(z X+) C()", await DescribeAsync(Lists));
        // An explicit null clears the description, while title and is_important, which are not
        // sent, keep their values. Position 2 is the list's index in the ids sent above, where the
        // unknown 0 takes up index 1.
        Assert.StartsWith(
            $$"""{"id":{{a}},"title":"A","description":null,"calendar_event_id":null,"position":2,"is_important":true,"scope":null,"items":[{""",
            (await _ida.PatchAsync($"{Lists}/{a}", new { description = (string?)null })).Text);
        await _ida.DeleteAsync($"{Lists}/{a}");
        Assert.Equal("B() C()", await DescribeAsync(Lists));
        // No route can show the tasks of a deleted list, so the database itself is asked whether
        // they went with it.
        Assert.False(await plain.Backend.ReadAsync(db => db.TodoItems.AnyAsync(item => item.TodoListId == a)));
    }

    [Fact]
    public async Task List_becomes_a_template_and_that_a_list_with_all_tasks_open()
    {
        var list = await AddAsync(Lists, new { title = "Sac" });
        await AddAsync($"{Lists}/{list}/items", new { title = "a", is_done = true });
        var template = await AddAsync($"{Lists}/{list}/to-template", new { });
        var items = $"{Templates}/{template}/items";
        // With b at 5 and c sent without a position, c goes behind b. The d added at 2 then lands
        // between a and them, and once b is deleted "a d C" is left.
        var (b, c) = (await AddAsync(items, new { title = "b", position = 5 }), await AddAsync(items, new { title = "c" }));
        await _ida.PatchAsync($"{items}/{c}", new { title = "C" });
        await AddAsync(items, new { title = "d", position = 2 });
        await _ida.DeleteAsync($"{items}/{b}");
        await _ida.PatchAsync($"{Templates}/{template}", new { title = "Valise" });
        var item = (await AddSeriesAsync())[0];

        // Applied without a title, the list takes the template's, "Valise"; the second call
        // overrides it with "Mer" and ties that list to an event. Both start with a open, although
        // it was ticked in the list the template came from.
        await _ida.PostAsync($"{Templates}/{template}/apply", new { });
        await _ida.PostAsync($"{Templates}/{template}/apply", new { title = "Mer", calendar_event_id = item });

        Assert.Equal("Valise(a d C)", await DescribeAsync(Templates));
        // Deleting the template must leave the lists made from it alone, which is why they are
        // read only afterwards.
        await _ida.DeleteAsync($"{Templates}/{template}");
        Assert.Equal("", await DescribeAsync(Templates));
        Assert.Equal("Sac(a+) Valise(a d C) Mer(a d C)", await DescribeAsync(Lists));
        Assert.Equal("Mer(a d C)", await DescribeAsync($"{Events}/{item}/todo-lists"));
    }

    [Theory]
    [InlineData(Lists, TodoList.HiddenTitle)]
    [InlineData(Templates, TodoTemplate.HiddenTitle)]
    public async Task Hidden_holder_exists_once(string path, string title)
    {
        // Six requests run at the same time, so a backend that looks for the holder and then
        // inserts it without guarding the gap could create two. All must get the same id.
        var ids = await Task.WhenAll(Enumerable.Range(0, 6).Select(_ => AddAsync(path, new { title })));
        var other = await AddAsync(path, new { title = "A" });

        Assert.Single(ids.Distinct());
        // Renaming is the other way to a second holder with the reserved title, and is answered
        // with a conflict.
        Assert.Equal(HttpStatusCode.Conflict, (await _ida.PatchAsync($"{path}/{other}", new { title })).Status);
    }

    [Fact]
    public async Task Event_is_marked_while_there_is_something_to_find()
    {
        var events = await AddSeriesAsync();
        await AddAsync(Lists, new { title = TodoList.HiddenTitle });
        var hidden = await AddAsync(Lists, new { title = TodoList.HiddenTitle, calendar_event_id = events[0] });
        var list = await AddAsync(Lists, new { title = "A" });
        // The hidden list is tied to the first event by now but has no tasks, so it must not mark
        // it.
        Assert.Equal("---", await MarksAsync());

        await AddAsync($"{Lists}/{hidden}/items", new { title = "x" });
        await _ida.PatchAsync($"{Lists}/{list}", new { calendar_event_id = events[2] });
        await _ida.PatchAsync($"{Lists}/{list}", new { title = "B" });
        // One task is enough for the hidden list to mark the first event. The ordinary list marks
        // the third even while empty, and the rename, which leaves calendar_event_id out, keeps
        // the link.
        Assert.Equal("x-x", await MarksAsync());

        await _ida.PatchAsync($"{Lists}/{list}", new { calendar_event_id = (int?)null });
        Assert.Equal("x--", await MarksAsync());
    }

    /// <summary>Of three Mondays the last has the list, and the second is changed or deleted.</summary>
    [Theory]
    [InlineData("move", "all", "--x")]
    [InlineData("move", "this_and_following", "--x")]
    [InlineData("delete", "single", "-x")]
    [InlineData("delete", "this_and_following", "-")]
    [InlineData("delete", "all", "")]
    public async Task List_stays_with_its_occurrence_and_outlives_it(string what, string scope, string marks)
    {
        // The series falls on 3, 10 and 17 March. The marks also tell how many events are left:
        // "-x" after the second alone is deleted, "-" when the third goes with it, and an empty
        // string when the whole series is gone.
        var events = await AddSeriesAsync();
        var list = await AddAsync(Lists, new { title = "A", calendar_event_id = events[2] });

        await (what == "move"
            ? _ida.PatchAsync($"{Events}/{events[1]}", new { scope, start = "2025-03-11T13:00:00Z", end = "2025-03-11T14:00:00Z" })
            : _ida.DeleteAsync($"{Events}/{events[1]}?scope={scope}"));

        Assert.Equal(marks, await MarksAsync());
        // The list keeps the id of its occurrence even where that has been deleted, and saving the
        // list with this same id must still be accepted.
        var renamed = await _ida.PatchAsync($"{Lists}/{list}", new { title = "B", calendar_event_id = events[2] });
        Assert.Equal(events[2], renamed.Body.GetProperty("calendar_event_id").GetInt32());
    }

    /// <summary>Capitals stand for ids of somebody else (list, item, template, its item, event); <c>$l</c> and <c>$t</c> for the caller's own.</summary>
    [Theory]
    [InlineData("PATCH todo/lists/$L {}", 404)]
    [InlineData("DELETE todo/lists/$L {}", 404)]
    [InlineData("POST todo/lists/$L/items {'title':'x'}", 404)]
    [InlineData("POST todo/lists/$L/to-template {}", 404)]
    [InlineData("PATCH todo/lists/$L/items/reorder {'item_ids':[]}", 404)]
    [InlineData("PATCH todo/lists/$l/items/$I {'is_done':true}", 404)]
    [InlineData("DELETE todo/lists/$l/items/$I {}", 404)]
    [InlineData("PATCH todo/lists/$l/items/reorder {'item_ids':[0,$I]}", 204)]
    [InlineData("PATCH todo/lists/reorder {'list_ids':[0,$L]}", 204)]
    [InlineData("POST todo/lists {'title':'x','calendar_event_id':$E}", 404)]
    [InlineData("PATCH todo/lists/$l {'calendar_event_id':$E}", 404)]
    [InlineData("GET calendar/events/$E/todo-lists {}", 404)]
    [InlineData("PATCH todo/templates/$T {}", 404)]
    [InlineData("DELETE todo/templates/$T {}", 404)]
    [InlineData("POST todo/templates/$T/apply {}", 404)]
    [InlineData("POST todo/templates/$t/apply {'calendar_event_id':$E}", 404)]
    [InlineData("POST todo/templates/$T/items {'title':'x'}", 404)]
    [InlineData("PATCH todo/templates/$t/items/$J {'title':'x'}", 404)]
    [InlineData("DELETE todo/templates/$t/items/$J {}", 404)]
    [InlineData("POST todo/lists {'title':null}", 400)]
    [InlineData("POST todo/templates {}", 400)]
    [InlineData("POST todo/lists/$l/items {'title':'$long'}", 400)]
    [InlineData("POST todo/templates/$t/items {'title':'x','position':2147483647}", 400)]
    [InlineData("PATCH todo/lists/reorder {'list_ids':[null]}", 400)]
    public async Task Junk_and_ids_of_others_change_nothing(string request, int status)
    {
        // The owner is remembered here because _ida is replaced below; up to then the helpers
        // create the data that the caller must not reach.
        var (owner, ids) = (_ida, new Dictionary<string, object> { ["$long"] = new string('a', 501), ["$E"] = (await AddSeriesAsync())[0] });
        (ids["$L"], ids["$T"]) = (await AddAsync(Lists, new { title = "A" }), await AddAsync(Templates, new { title = "A" }));
        ids["$I"] = await AddAsync($"{Lists}/{ids["$L"]}/items", new { title = "a" });
        ids["$J"] = await AddAsync($"{Templates}/{ids["$T"]}/items", new { title = "a" });
        var before = (await owner.GetAsync(Lists)).Text + (await owner.GetAsync(Templates)).Text;
        _ida = await plain.Backend.AddAccountAsync();
        (ids["$l"], ids["$t"]) = (await AddAsync(Lists, new { title = "B" }), await AddAsync(Templates, new { title = "B" }));
        // Longer keys are replaced first, otherwise $l would eat the start of $long. Replace minds
        // the case, which keeps $l and $L apart. The split yields method, path and body, so a body
        // in the test data must not contain a space.
        var words = ids.OrderByDescending(id => id.Key.Length).Aggregate(request, (text, id) => text.Replace(id.Key, $"{id.Value}")).Replace('\'', '"').Split(' ');

        var answer = await _ida.SendAsync(new HttpMethod(words[0]), "/api/" + words[1], new StringContent(words[2], Encoding.UTF8, "application/json"));

        // Foreign ids in a path or as calendar_event_id give 404, whereas in a reorder they are
        // skipped like the unknown 0 and the call succeeds. In both cases the owner's data must
        // read exactly as before.
        Assert.Equal(status, (int)answer.Status);
        Assert.Equal(before, (await owner.GetAsync(Lists)).Text + (await owner.GetAsync(Templates)).Text);
        Assert.Equal("B() B()", $"{await DescribeAsync(Lists)} {await DescribeAsync(Templates)}");
    }

    [Fact]
    public async Task Exam_of_Lea_has_its_list()
    {
        _ida = await samples.Backend.SignInAsync("lea");

        // Single also fails when a second event of that day has a list, so the sample data must
        // have just one.
        var exam = (await _ida.GetAsync($"{Events}?from=2025-03-21&to=2025-03-21")).Body.EnumerateArray()
            .Single(item => item.GetProperty("has_todo_lists").GetBoolean());

        Assert.Equal("Examen de statistiques", exam.GetProperty("title").GetString());
        Assert.StartsWith("Réviser les statistiques(", await DescribeAsync($"{Events}/{exam.GetProperty("id")}/todo-lists?include_items=true"));
    }

    /// <summary>
    /// Does not check the status: a refused request has no id in its answer, and GetProperty then
    /// throws.
    /// </summary>
    private async Task<int> AddAsync(string path, object body) => (await _ida.PostAsync(path, body)).Body.GetProperty("id").GetInt32();

    /// <summary>
    /// Reads the ids back from the calendar instead of the answer, and so returns all events that
    /// the account has in March. Call it before adding others if the indexes are to mean the three
    /// Mondays.
    /// </summary>
    private async Task<List<int>> AddSeriesAsync()
    {
        await _ida.PostAsync(Events, new { start = "2025-03-03T09:00:00Z", end = "2025-03-03T10:00:00Z", recurrence = new { frequency = "WEEKLY", count = 3 } });
        return [.. (await EventsAsync()).Select(item => item.GetProperty("id").GetInt32())];
    }

    private async Task<IEnumerable<JsonElement>> EventsAsync() => (await _ida.GetAsync($"{Events}?from=2025-03-01&to=2025-03-31")).Body.EnumerateArray();

    private async Task<string> MarksAsync() => string.Concat((await EventsAsync()).Select(item => item.GetProperty("has_todo_lists").GetBoolean() ? 'x' : '-'));

    /// <summary>Titles, with those of their tasks in brackets; a plus marks what is done.</summary>
    private async Task<string> DescribeAsync(string path)
    {
        // Each entry must carry its items, and each item is_done, or GetProperty throws. An empty
        // answer gives an empty string.
        return string.Join(' ', (await _ida.GetAsync(path)).Body.EnumerateArray().Select(list =>
            $"{list.GetProperty("title")}({string.Join(' ', list.GetProperty("items").EnumerateArray().Select(Describe))})"));

        static string Describe(JsonElement item) => $"{item.GetProperty("title")}{(item.GetProperty("is_done").GetBoolean() ? "+" : "")}";
    }
}
