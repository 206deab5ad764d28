/*
 * Makes two changes, or a change and a read, overlap on purpose, and checks that the newer one
 * wins. The pattern is to hold or cut a request, start the second action while the first is
 * unfinished, and only then release or mend the server; released earlier, the two would merely
 * follow one another and prove nothing. Several tests compare what the program holds in memory
 * with a fresh read from the server, since either side could have kept the older state.
 */
using Avalonia.Headless.XUnit;
using Tovin.Accounts;
using Tovin.Calendar;
using Tovin.TodoLists;
using Tovin.Wellbeing;

namespace Tovin.Tests.Journeys;

/// <summary>On a slow line, no answer and no failure takes back what the user has done since.</summary>
public sealed class NewerWinsJourneys : AgendaJourney
{
    private UserTodoLists lists => app.userManager.todoLists;

    [AvaloniaFact]
    public async Task A_mood_chosen_before_the_account_is_read_again_stays_and_the_next_one_builds_on_it()
    {
        await OpenAsAsync();
        await stage.SettleAsync();
        // The $ ends the pattern at /api/me, so only the account read waits while the save of the
        // mood goes through and finishes first.
        server.Hold("GET /api/me$");
        var older = app.userManager.FetchUserDataAsync();
        await UntilAsync(() => server.isHolding);
        await app.userManager.SaveProfileAsync(("emotion", "Sad"));
        server.Release();
        await older;
        Assert.Equal("Sad", app.userManager.profile.Emotions);

        server.Hold("POST /api/profile");
        // Both saves are under way together and touch different fields. If one of them sent the
        // other's field as it was before, the server would end with the old mood or without
        // "Close".
        var (mood, talk) = (app.userManager.SaveProfileAsync(("emotion", "Happy")), app.userManager.SaveProfileAsync(("can_talk", "Close")));
        server.Release();
        await Task.WhenAll(mood, talk);
        var served = (await new WebServiceApiGetMe().ReadAsync())!.profile;
        Assert.Equal(("Happy", "Close"), (served.Emotions, served.CanTalk));
    }

    [AvaloniaFact]
    public async Task A_withdrawn_consent_is_not_overtaken_by_the_older_one_that_is_still_asked_for()
    {
        await OpenAsAsync();
        await stage.SettleAsync();
        server.Cut("PATCH /api/wellness/consent");
        var given = new WebServiceApiWellnessConsentPatch(new() { ["energy"] = true }).RunAsync();
        // The first consent has met the cut line and is still unfinished when the second is
        // started, which is the overlap this test is about.
        await UntilAsync(() => Connection.current.isChecking);
        var withdrawn = new WebServiceApiWellnessConsentPatch(new() { ["energy"] = false }).RunAsync();
        server.Mend();
        await PassAsync(TimeSpan.FromSeconds(15));
        await UntilAsync(() => withdrawn.IsCompleted);
        Assert.True(await given && await withdrawn);
        // What the server received last is what counts there, so the last body must be the
        // withdrawal, however often the older request was tried.
        Assert.Contains("false", server.Calls("PATCH /api/wellness/consent")[^1].body);
    }

    [AvaloniaFact]
    public async Task A_task_is_ticked_and_renamed_and_its_list_put_in_another_order_all_at_once()
    {
        await OpenAsAsync();
        await stage.SettleAsync();
        var list = lists.todoLists.First(one => one.title == "Courses");
        var (first, order) = (list.items[0], list.items.Select(item => item.id).Reverse().ToList());
        server.Hold("PATCH");
        var ticked = lists.SetDoneAsync(list, first, true);
        var renamed = lists.SaveItemAsync(() => new WebServiceApiTodoUpdateListItem(list.id, first.id, TodoValues.Of(first) with { title = "Poires" }), list.id);
        lists.ReorderItems(list, order);
        var ordered = lists.SaveItemOrderAsync(list);
        server.Release();
        await Task.WhenAll(ticked, renamed, ordered);

        // The same checks run on the list in memory and on the one just read. Sorting by position
        // makes them test the saved order and not the order in which items happen to arrive.
        foreach (var now in new[] { list, (await new WebServiceApiTodoGetLists().ReadAsync())!.Single(one => one.id == list.id) })
        {
            Assert.Equal(order, now.items.OrderBy(item => item.position).Select(item => item.id));
            Assert.Equal(("Poires", true), (now.items.Single(item => item.id == first.id).title, now.items.Single(item => item.id == first.id).isDone));
        }
    }

    [AvaloniaFact]
    public async Task A_feeds_event_is_moved_and_rated_at_once()
    {
        await OpenAsAsync();
        // Takes the earliest event that did not originate in the program. Its start is kept aside,
        // because the move is read back as startDateWithOverride and the served event is still
        // looked up under the old start.
        var item = calendar.allItems.Where(one => !calendar.IsInternal(one)).MinBy(one => one.startTimestamp)!;
        var start = item.startDate;
        server.Hold("POST");
        var rated = calendar.SaveThumbAsync(item, CalendarExtra.THUMB_UP);
        var moved = calendar.MoveEventAsync(item, start.AddHours(1), start.AddHours(2), null);
        Assert.Equal(start.AddHours(1), item.startDateWithOverride); // at once
        server.Release();
        Assert.True(await rated && await moved);

        var served = (await ServedAsync(item.title!, start)).Single(one => one.id == item.id);
        Assert.All([item, served], one => Assert.Equal((start.AddHours(1), CalendarExtra.THUMB_UP), (one.startDateWithOverride, one.annotation!.extra!.thumb)));
    }

    [AvaloniaFact]
    public async Task A_refused_move_takes_nothing_else_back_and_a_late_one_revives_no_deleted_event()
    {
        await OpenAgendaAsync();
        var item = await CreateAsync("Yoga", FreeDay.AddHours(10));
        await calendar.FetchEventsAsync(FreeDay, FreeDay);
        // Looked up again by id after the fetch, so that the test goes on with the instance the
        // calendar holds now.
        item = calendar.GetItemFromId(item.id)!;
        server.Refuse("PATCH");
        // Held as well as refused: the move fails only after Release, when the rename has already
        // been started behind it.
        server.Hold("PATCH");
        var moved = calendar.MoveEventAsync(item, FreeDay.AddHours(12), FreeDay.AddHours(13), null);
        await UntilAsync(() => server.isHolding);
        var renamed = calendar.PatchEventAsync(item, () => new(new() { [CalendarItem.KEY_TITLE] = "Danse" }, []));
        server.Release();
        Assert.False(await moved);
        server.Mend();
        // The outcome is left open, as the rename may meet the refusal or the mended server. What
        // must hold is that the event is back at 10:00; the rename is then repeated and has to
        // succeed.
        await renamed;
        Assert.Equal(FreeDay.AddHours(10), item.startDate);

        Assert.True(await calendar.PatchEventAsync(item, () => new(new() { [CalendarItem.KEY_TITLE] = "Danse" }, [])));
        server.Hold("PATCH");
        moved = calendar.MoveEventAsync(item, FreeDay.AddHours(12), FreeDay.AddHours(13), null);
        // Deleted while the move is still held. The move's answer must not put the event back into
        // the calendar, under its id or its title.
        var deleted = calendar.DeleteEventAsync(item, null);
        server.Release();
        await Task.WhenAll(moved, deleted);
        Assert.Null(calendar.GetItemFromId(item.id));
        Assert.DoesNotContain(calendar.allItems, one => one.title == "Danse");
    }

    [AvaloniaFact]
    public async Task An_event_that_got_a_list_elsewhere_still_takes_its_new_title()
    {
        await OpenAgendaAsync();
        var item = await CreateAsync("Yoga", FreeDay.AddHours(10));
        await calendar.FetchEventsAsync(FreeDay, FreeDay);
        // Both requests go straight to the server, past the calendar and the lists, so the program
        // knows of neither change until it fetches.
        await new WebServiceApiCalendarUpdateEvent(item.id!, new() { [CalendarItem.KEY_TITLE] = "Danse" }).ReadAsync();
        await new WebServiceApiTodoCreateList(new TodoValues("Tapis", null, false), item.id).ReadAsync();
        server.Hold("GET /api/calendar/events");
        var events = calendar.FetchEventsAsync(FreeDay, FreeDay);
        // With the events held, the lists arrive first and can already mark the known event as
        // having one. The event that comes later must still be taken over for its new title.
        await lists.FetchAsync(); // the lists are there first
        server.Release();
        await events;
        var known = calendar.GetItemFromId(item.id)!;
        Assert.Equal(("Danse", true), (known.title, known.hasTodoLists));
    }
}
