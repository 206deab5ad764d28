/*
 * Extension methods with which the wellbeing tests fill an account with events, emotions, tasks
 * and consent. Each sends its requests through SucceedsAsync, so a setup step that is refused
 * fails at once and not later as a puzzling report.
 */
using System.Globalization;
using System.Net;
using System.Text.Json;

namespace Tovin.Backend.Tests;

/// <summary>What a user does in the program, through its routes. Times are those that the clocks show; now is Wednesday 2025-03-12 10:30.</summary>
static class Doings
{
    /// <summary>
    /// Extends the task and not the answer, so it can be chained to a call without another await.
    /// Only 200 and 204 pass, and a failure shows the body.
    /// </summary>
    public static async Task<JsonElement> SucceedsAsync(this Task<TestAnswer> call)
    {
        var answer = await call;
        Assert.True(answer.Status is HttpStatusCode.OK or HttpStatusCode.NoContent, $"{answer.Status}: {answer.Text}");
        return answer.Body;
    }

    public static async Task<int> PlanAsync(
        this TestCaller user, string title, string start, double hours, object? annotation = null, object? recurrence = null, bool allDay = false)
    {
        var body = new { title, start = Moment(start), end = Moment(start).AddHours(hours), all_day = allDay, annotation, recurrence };
        return (await user.PostAsync("/api/calendar/events", body).SucceedsAsync()).GetProperty("event").GetProperty("id").GetInt32();
    }

    /// <summary>
    /// The member names become the fields of the request, so they cannot be renamed freely.
    /// </summary>
    public static Task UseAsync(this TestCaller user, string time, string type, object data) =>
        user.PostAsync("/api/events", new { event_type = type, data, occured_at = Moment(time) }).SucceedsAsync();

    /// <summary>
    /// Several emotions go into one value, separated by semicolons, as in "Sad;Tense".
    /// </summary>
    public static Task FeelAsync(this TestCaller user, string time, string value) => user.UseAsync(time, "EMOTION", new { value });

    /// <summary>Links a list to an event and ticks some of its tasks now.</summary>
    public static async Task AddTasksAsync(this TestCaller user, int? eventId, int tasks, int ticked)
    {
        var list = (await user.PostAsync("/api/todo/lists", new { title = "Liste", is_important = false, calendar_event_id = eventId }).SucceedsAsync())
            .GetProperty("id");
        for (var number = 0; number < tasks; number++)
        {
            // Created open and ticked by a second call, so the tick gets the backend's present
            // time even if the event is long over.
            var item = await user.PostAsync($"/api/todo/lists/{list}/items", new { title = "Tâche", is_done = false, is_important = false })
                .SucceedsAsync();
            if (number < ticked)
                await user.PatchAsync($"/api/todo/lists/{list}/items/{item.GetProperty("id")}", new { title = "Tâche", is_important = false, is_done = true })
                    .SucceedsAsync();
        }
    }

    /// <summary>
    /// Sends only the named indicators.
    /// </summary>
    public static Task WithdrawAsync(this TestCaller user, params string[] indicators) =>
        user.PatchAsync("/api/wellness/consent", indicators.ToDictionary(name => name, _ => false)).SucceedsAsync();

    private static DateTime Moment(string clock) => Days.Moment(DateTime.Parse(clock, CultureInfo.InvariantCulture));
}
