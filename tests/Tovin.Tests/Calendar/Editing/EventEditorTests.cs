/*
 * Drives the event editor as a user does, then checks what reached the server. A test opens the
 * stage, makes an event with NewAsync or opens one with EditAsync, fills fields and saves;
 * FetchAsync then loads the calendar again, so the asserts rest on what the server holds and not
 * on what the form showed. Failures are set on the shared server with Refuse, Cut or LoseAnswer
 * and end with Mend or with the disposal of what the call returned. Time moves when a test moves
 * it, so retries and checks in the background need PassAsync or time.Advance before their result
 * can be awaited.
 */
using Avalonia.Automation.Peers;
using Avalonia.Controls;
using Avalonia.Headless;
using Avalonia.Headless.XUnit;
using Avalonia.Input;
using Avalonia.VisualTree;
using Tovin.Calendar;
using Tovin.TodoLists;

namespace Tovin.Tests;

public sealed class EventEditorTests : EditorTest
{
    /// <summary>
    /// The dollar sign ends the match with the path, which keeps this call apart from "POST
    /// /api/calendar/events/", refused on its own for the reminder.
    /// </summary>
    private const string Create = "POST /api/calendar/events$";

    /// <summary>
    /// Three rounds of saving share one form: in the first the event is refused, in the second the
    /// event is made but its reminder is refused, and the third has to finish the rest without
    /// making the event again. A second creation would leave two events called "Café" and break
    /// Assert.Single.
    /// </summary>
    [AvaloniaFact]
    public async Task A_new_event_outlives_every_failure_and_is_made_once_with_its_reminder_and_its_list()
    {
        await OpenAsAsync();
        // A name of one space counts as missing, so the save stops at the form with an error.
        await NewAsync(" ");
        await PressAsync("Global_Save");
        await SeeAsync(Id + "Error_MissingName");
        await FillAsync(Id + "Name", "Café");
        await ChooseAsync(Id + "Reminder", Id + "Reminder_30min");
        await SeeAsync(Id + "Reminder_Closed");
        await PressAsync(Id + "Tab_TodoList");
        Assert.False(Sees("MenuWidgetTodoLists_UseTemplate"));
        await PressAsync("MenuWidgetTodoLists_CreateList");
        await SeeAsync<PopupEditTodoList>();
        // The text goes to whatever has the focus, with no field pressed first, so this also needs
        // the popup to open with its title box focused.
        window.KeyTextInput("À apporter");
        PressKey(PhysicalKey.Enter);
        await SeeAsync<PopupAgendaEvent>();
        await SeeAsync("À apporter");
        // Once the list is made, the focus has to land on the button that adds its first task, for
        // those who use the keyboard alone.
        Assert.True((await FindAsync<Button>("TodoLists_AddItem")).IsFocused);

        // The form now holds changes, so Escape asks before it closes; staying must keep all that
        // was entered, since the saves below rely on it.
        PressKey(PhysicalKey.Escape);
        await PressAsync(Id + "QuitConfirm_Stay");
        // The order matters: the creation has to fail before it succeeds, as the reminder can only
        // be refused once there is an event to attach it to.
        foreach (var (call, error) in new[] { (Create, "Generic"), ("POST /api/calendar/events/", "Reminder") })
        {
            // Both refusals end with the round. That lets the event through in the second round,
            // and the list and the reminder through in the save after the loop.
            using var failing = server.Refuse(call);
            using var refused = server.Refuse("PATCH /api/todo/lists");
            // The double press stands for an impatient user; the second press must not start a
            // second save.
            await PressAsync("Global_Save", times: 2);
            await SeeAsync(Id + "Error_" + error);
        }
        await SaveAsync();

        var item = Assert.Single(await FetchAsync("Café"));
        // The form was opened with 9.5 and 10.5 hours in seconds, so the event starts at 09:30
        // tomorrow and lasts one hour.
        Assert.Equal((Clock.Now.Date.AddDays(1).AddHours(9.5), TimeSpan.FromHours(1)), (item.startDate, item.duration));
        Assert.Equal(30, Assert.Single(item.reminders!).offsetMinutes);
        Assert.True(item.hasTodoLists);
        // The list has to show in the popup that only displays the event too, which proves that it
        // was tied to the event and not just kept by the editor.
        app.popupManager.OpenPopup<PopupAgendaShowEvent>().Init(item);
        await SeeAsync("À apporter");
    }

    /// <summary>
    /// The server makes the event but its answer gets lost, so the editor can't know whether to
    /// send it again. It has to look for the event first, and close when it finds it.
    /// </summary>
    [AvaloniaFact]
    public async Task An_event_whose_answer_was_lost_is_not_made_twice_but_its_twin_can_be()
    {
        await OpenAsAsync();
        await NewAsync("Café");
        // The loss ends with this block, before the clock is moved, so the check that runs during
        // the 15 seconds gets its answer.
        using (server.LoseAnswer(Create))
        {
            await PressAsync("Global_Save");
            await SeeAsync("PopupLock_Checking");
        }
        await PassAsync(TimeSpan.FromSeconds(15));
        await UntilAsync(() => app.popupManager.topPopup == null); // the editor closes by itself
        Assert.Single(await FetchAsync("Café"));

        // Same title and same hours as the first one, but meant as a second event: a likeness to
        // an existing event must not be taken for a creation that already went through.
        await NewAsync("Café");
        await SaveAsync();
        Assert.Equal(2, (await FetchAsync("Café")).Count());
    }

    /// <summary>
    /// Covers both ends of a save that goes on in the background after the user has left the
    /// editor: a refusal brings the form back, a success lets the sign of the pending save vanish
    /// and opens nothing.
    /// </summary>
    [AvaloniaFact]
    public async Task Who_does_not_wait_for_a_lost_answer_gets_the_form_back_when_the_server_refuses_it()
    {
        await OpenAsAsync();
        // Reading the children at each change walks the accessibility tree while popups come and
        // go, so a tree that can't be read at such a moment makes the test fail.
        var spoken = ControlAutomationPeer.CreatePeerForElement(window.root);
        spoken.ChildrenChanged += (_, _) => spoken.GetChildren(); // as a screen reader does
        await NewAsync("Café");
        server.Cut(Create);
        await PressAsync("Global_Save");
        await PressAsync("PopupLock_GoOn");
        Assert.Null(app.popupManager.topPopup);
        await SeeAsync("PendingSign_Text");
        // Up to here the call got no answer at all, which leaves the outcome open. A refusal
        // settles it: the event was not made, so the form has to return with its error.
        server.Refuse(Create);
        await SeeAsync(Id + "Error_Generic");
        // The text must be the one typed before, and the box must be enabled, which shows that the
        // lock of the waiting save is gone.
        await FindAsync<TextBox>(Id + "Name", box => box is { Text: "Café", IsEffectivelyEnabled: true });

        // Lifts the refusal first, so that the second attempt meets the cut alone.
        server.Mend();
        server.Cut(Create);
        await PressAsync("Global_Save");
        await PressAsync("PopupLock_GoOn");
        server.Mend();
        await PassAsync(TimeSpan.FromSeconds(15));
        await UntilAsync(() => app.calendarManager.allItems.Exists(item => item.title == "Café"));
        // Gives a form that would wrongly come back the time to do so; without this second the two
        // asserts of absence could pass too early.
        await PassAsync(TimeSpan.FromSeconds(1));
        Assert.Null(app.popupManager.topPopup);
        Assert.False(Sees("PendingSign_Text"));
    }

    /// <summary>
    /// Lists and tasks are added to an event that exists already, so they reach the server at once
    /// and no save of the form is needed before they are read back.
    /// </summary>
    [AvaloniaFact]
    public async Task Tasks_added_and_ordered_in_the_editor_are_those_of_the_tool_and_mark_the_event()
    {
        await OpenAsAsync();
        var item = (await FetchAsync("Soirée chez Inès"))[0];
        await EditAsync(item);
        await PressAsync(Id + "Tab_TodoList");
        // Uses the same template twice. The title waited for differs, as the second list gets
        // "(2)" to tell it from the first.
        foreach (var title in new[] { "Avant un examen", "Avant un examen (2)" })
        {
            await PressAsync("MenuWidgetTodoLists_UseTemplate");
            await PressAsync("Avant un examen");
            await SeeAsync<PopupAgendaEvent>();
            await SeeAsync(title);
        }
        await PressAsync("MenuWidgetTodoLists_AddStandaloneTask");
        await SeeAsync<PopupEditTodoItem>();
        window.KeyTextInput("Gâteau");
        PressKey(PhysicalKey.Enter);
        var editor = await SeeAsync<PopupAgendaEvent>();
        await SeeAsync("Gâteau");
        // The item was fetched before the editor opened and is not fetched again, so the mark has
        // to be set on the very object that the calendar holds.
        Assert.True(item.hasTodoLists);

        var cards = editor.FindDescendantOfType<TodoListCategoryView>()!.lists;
        cards.EnterReorderMode();
        // Moves the first row to index 1, which swaps the two lists: "(2)" now comes before the
        // one without a number.
        cards.MoveRow(cards.madeRows.First(), 1);
        cards.Commit();
        // The new order has to reach the server before the lists are asked for again.
        await stage.SettleAsync();
        var lists = await app.userManager.todoLists.FetchListsOfEventAsync(item.id!);
        // Hidden lists are filtered out, so that the comparison is between the two lists made from
        // the template.
        Assert.Equal(["Avant un examen (2)", "Avant un examen"], lists!.Where(list => !UserTodoLists.IsHiddenList(list)).Select(list => list.title));
    }

    /// <summary>
    /// Guards against a form that rounds, cuts or fills in values on its way from the event to the
    /// fields and back. The titles pick events of different kinds.
    /// </summary>
    [AvaloniaTheory]
    [InlineData("Soirée chez Inès")]
    [InlineData("Week-end à la mer")]
    [InlineData("Rendez-vous médecin")]
    public async Task Saving_changes_nothing_that_was_not_touched(string title)
    {
        await OpenAsAsync();
        // With a limit of 1 per event, an energy beyond it has to come through uncut as long as
        // the user leaves it alone.
        app.userManager.energySettings.maxPerEvent = 1;
        var item = (await FetchAsync(title))[0];
        var before = Describe(item);
        await EditAsync(item);
        // Nothing was changed, so Escape closes at once and asks nothing; a question here would
        // mean that opening the form already counts as a change.
        PressKey(PhysicalKey.Escape);
        Assert.Null(app.popupManager.topPopup);

        await EditAsync(item);
        await FillAsync(Id + "Name", "Autre");
        await SaveAsync();
        Assert.Equal(before, Describe(Assert.Single(await FetchAsync("Autre"))));

        // Leaves out the title, the one thing that the test changes. The reminder is compared by
        // its id, so one that was deleted and made again with the same minutes would be noticed.
        static object Describe(CalendarItem item) =>
            (item.startDate, item.endDate, item.allDay, item.effectiveEnergy, item.annotation!.colorString,
                string.Join(',', item.tags!), item.firstReminder?.id);
    }

    /// <summary>
    /// The pattern has one character for each of the four dates, "x" where the change arrives. The
    /// second date is the one edited, so "ThisAndFollowing" gives "-xxx": the first stays as it
    /// was.
    /// </summary>
    [AvaloniaTheory]
    [InlineData("Single", "-x--")]
    [InlineData("ThisAndFollowing", "-xxx")]
    [InlineData("All", "xxxx")]
    public async Task A_change_and_a_deletion_reach_as_far_as_the_user_says(string scope, string reached)
    {
        await OpenAsAsync();
        await NewAsync("Chorale");
        await ChooseAsync(Id + "Repeat", Id + "Repeat_Custom");
        await ChooseAsync("PopupAgendaRecurrence_Frequency", "PopupAgendaRecurrence_Frequency_WEEKLY");
        await ChooseAsync("PopupAgendaRecurrence_End_Title", "PopupAgendaRecurrence_End_Count");
        await FillAsync("PopupAgendaRecurrence_Count", "4");
        await PressAsync("Global_Validate");
        // The new event is tomorrow, a Thursday by the clock of the tests, and the rule takes its
        // weekday from that date.
        await SeeAsync("Chaque semaine le jeudi, 4 fois");
        await ChooseAsync(Id + "Reminder", Id + "Reminder_15min");
        await SaveAsync();
        var series = await FetchAsync("Chorale");
        Assert.All(series, item => Assert.Equal(15, item.firstReminder?.offsetMinutes));

        await EditAsync(series[1]);
        await FillAsync(Id + "Location", "x");
        // The reminder is changed only for the wider scopes; for a single date it stays at 15
        // minutes, which the expectation further down counts on.
        if (scope != "Single")
            await ChooseAsync(Id + "Reminder", Id + "Reminder_1h");
        await SaveAsync(scope);
        series = await FetchAsync("Chorale");
        // An empty location is padded to "-" while "x" is long enough already, so four dates give
        // a string such as "-x--".
        Assert.Equal(reached, string.Concat(series.Select(item => item.location.PadRight(1, '-'))));
        // A date that the change reached has 60 minutes and the others keep 15. Assert.Single
        // makes sure that the new reminder replaced the old one and did not join it.
        Assert.All(series, item => Assert.Equal(scope != "Single" && item.location == "x" ? 60 : 15, Assert.Single(item.reminders!).offsetMinutes));

        await EditAsync(series[1]);
        await PressAsync(Id + "Delete");
        await PressAsync(Id + "Delete_Valid");
        await FinishAsync(scope);
        // Looks at the calendar in memory before it is loaded again: the dates that the deletion
        // reached, the same ones that carry "x", must have left it already.
        Assert.Equal(series.Where(item => item.location == ""), calendar.GetItemsWithConditions("Chorale", null).OrderBy(item => item.startTimestamp));
        // The same after a reload. The dashes are the dates that remain: three for "-x--", one for
        // "-xxx", none for "xxxx".
        Assert.Equal(reached.Count('-'), (await FetchAsync("Chorale")).Count);
    }

    /// <summary>
    /// The second window is played by calls that go straight to the server, so the open editor
    /// isn't told of them and still shows the older values.
    /// </summary>
    [AvaloniaFact]
    public async Task Two_windows_change_only_what_was_changed_in_each_and_what_one_has_deleted_is_gone_in_the_other()
    {
        await OpenAsAsync();
        var item = (await FetchAsync("Soirée chez Inès"))[0];
        await EditAsync(item);
        // Comes after the editor has read the event. If the save sent the whole form, the old
        // location would overwrite "Chez Hugo"; it may send the title alone.
        await new WebServiceApiCalendarUpdateEvent(item.id!, new() { ["location"] = "Chez Hugo" }).ReadAsync();
        await FillAsync(Id + "Name", "Soirée");
        await SaveAsync();
        Assert.Equal("Chez Hugo", (await FetchAsync("Soirée"))[0].location);

        await EditAsync(item);
        // Deletes the event under the open editor. The save then has to say that it is gone, and
        // the calendar has to drop its own copy as well.
        await new WebServiceApiCalendarDeleteEvent(item.id!, null).RunAsync();
        await FillAsync(Id + "Name", "Fête");
        await PressAsync("Global_Save");
        await SeeAsync(Id + "Error_Gone");
        Assert.Null(calendar.GetItemFromId(item.id));
    }

    [AvaloniaFact]
    public async Task A_new_title_for_a_whole_series_leaves_each_date_what_it_has_of_its_own()
    {
        await OpenAsAsync();
        var series = await FetchAsync("Piscine");
        // Gives the third date a place, an energy and an empty set of tags of its own, which a
        // change of the whole series could wipe out.
        var own = (Dictionary<string, object?>)JSON.Deserialize("""{"location": "Petit bassin", "annotation": {"energy_planned_points": -4, "tags": []}}""")!;
        Assert.True(await calendar.PatchEventAsync(series[2], () => new(own, []), "single"));
        var before = series.ConvertAll(Describe);
        // The patch above was a PATCH too; unless it is forgotten, Assert.Single below would find
        // two.
        server.ForgetCalls();

        await EditAsync(series[0]);
        await FillAsync(Id + "Name", "Aquagym");
        await SaveAsync("All");
        // The body may hold just the new title and the scope. Further fields would be the first
        // date's values, written over those of the third.
        Assert.Equal("""{"title":"Aquagym","scope":"all"}""", Assert.Single(server.Calls("PATCH")).body);
        Assert.Equal(before, (await FetchAsync("Aquagym")).Select(Describe));

        static object Describe(CalendarItem item) => (item.startDate, item.location, item.effectiveEnergy, string.Join(',', item.tags!));
    }

    /// <summary>Wherever the user is, in the small hours as in the evening, and after the clocks have changed.</summary>
    [AvaloniaTheory]
    [InlineData("Europe/Paris")]
    [InlineData("America/Guadeloupe")]
    [InlineData("Asia/Tokyo")]
    public async Task A_rule_falls_on_the_days_that_the_form_shows(string zone)
    {
        await OpenAsAsync();
        time.SetLocalTimeZone(TimeZoneInfo.FindSystemTimeZoneById(zone));
        Clock.Look();
        // At these hours the day in UTC can differ from the day shown: 01:00 in Tokyo is 16:00 UTC
        // the day before, and 20:00 in Guadeloupe is midnight UTC of the next day. A rule that
        // took its weekday from UTC would be off by one there.
        foreach (var (title, hour) in new[] { ("Tôt", 1), ("Tard", 20) })
        {
            app.popupManager.OpenPopup<PopupAgendaEvent>().Init(new DateTime(2025, 3, 13), hour * 3600, (hour + 1) * 3600);
            await FillAsync(Id + "Name", title);
            await ChooseAsync(Id + "Repeat", Id + "Repeat_Custom");
            await ChooseAsync("PopupAgendaRecurrence_Frequency", "PopupAgendaRecurrence_Frequency_WEEKLY");
            await PressAsync("Global_Validate");
            await SeeAsync("Chaque semaine le jeudi");
            // 14 March 2025 is a Friday, so the weekday of the rule has to follow the new date.
            ChooseDay(14);
            await SeeAsync("Chaque semaine le vendredi");
            await SaveAsync();
            Assert.Equal([14, 21, 28], (await FetchAsync(title)).Take(3).Select(item => item.startDate.Day));

            // Opens the second date, the 21st, and moves it one day to Saturday the 22nd. Saved
            // for the whole series, this shifts the others by a day too, the first to the 15th.
            await EditAsync((await FetchAsync(title))[1]);
            await SeeAsync("Chaque semaine le vendredi");
            ChooseDay(22);
            await SaveAsync("All");
            var series = await FetchAsync(title);
            // The fourth date is 5 April, after summer time has begun in Paris; the next assert
            // holds it to the same hour on the clock.
            Assert.Equal([15, 22, 29, 5], series.Take(4).Select(item => item.startDate.Day));
            Assert.All(series, item => Assert.Equal(hour, item.startDate.Hour));
        }

        // Calls the date field's handler directly, with March 2025 fixed. The cast needs the
        // editor to be the top popup, so no choice may be open.
        void ChooseDay(int day) => ((PopupAgendaEvent)app.popupManager.topPopup!)._fieldDate.OnDateSelect(day, 3, 2025);
    }

    [AvaloniaFact]
    public async Task A_change_of_a_series_shows_beyond_the_agendas_days_and_its_changed_reminder_leaves_no_date_without_one()
    {
        await OpenAsAsync();
        var series = await FetchAsync("Piscine");
        await EditAsync(series[1]);
        await FillAsync(Id + "Location", "Grand bassin");
        await ChooseAsync(Id + "Reminder", Id + "Reminder_15min");
        await SaveAsync("ThisAndFollowing");
        // This item comes from the list fetched before the save, so the change has to reach dates
        // far ahead without a reload.
        Assert.Equal("Grand bassin", series[6].location);

        await EditAsync((await FetchAsync("Piscine"))[3]);
        await ChooseAsync(Id + "Reminder", Id + "Reminder_1h");
        await SaveAsync("Single");
        // The first date lies before the change and has no reminder. The dates from the second on
        // share theirs, so the hour chosen at one of them shows on the others too, where before it
        // was 15 minutes.
        Assert.Equal([null, 60, 60, 60, 60], (await FetchAsync("Piscine")).Take(5).Select(item => item.firstReminder?.offsetMinutes));
    }

    [AvaloniaFact]
    public async Task Tags_cannot_be_chosen_before_the_energy_settings_have_come()
    {
        await OpenAsAsync();
        var settings = app.userManager.energySettings;
        // Empty settings stand for those that have not arrived; the real ones are kept aside to be
        // handed in later.
        app.userManager.UpdateEnergySettings(new());
        await NewAsync("Partiel");
        await PressAsync(Id + "Tab_Energy");
        await SeeAsync(Id + "EnergyWaiting");
        Assert.False(Sees("TagListButton_Empty"));

        // The tab stays open while the settings come in, and has to swap the waiting text for the
        // tags with nothing pressed.
        app.userManager.UpdateEnergySettings(settings);
        await SeeAsync("TagListButton_Empty");
    }

    [AvaloniaFact]
    public async Task A_list_made_from_a_template_is_no_failure_when_it_cannot_be_read_yet_and_comes_by_itself()
    {
        await OpenAsAsync();
        var item = (await FetchAsync("Soirée chez Inès"))[0];
        await EditAsync(item);
        await PressAsync(Id + "Tab_TodoList");
        // Cuts only the reading of lists. The template can still be turned into a list, so the
        // message has to say that it was made, lest the user make it twice.
        using (server.Cut("GET /api/todo/lists"))
        {
            await PressAsync("MenuWidgetTodoLists_UseTemplate");
            await PressAsync("Avant un examen");
            await SeeAsync("TodoLists_Error_MadeButNotShown");
        }
        // The cut has ended by now, and half a minute is enough for the next try. The item's mark
        // then changes with no action in the editor.
        time.Advance(TimeSpan.FromSeconds(30));
        await UntilAsync(() => item.hasTodoLists);
    }

    [AvaloniaFact]
    public async Task A_preset_outlives_a_look_at_the_rule_editor_and_is_no_change_when_chosen_again()
    {
        await OpenAsAsync();
        await NewAsync("Chorale");
        await ChooseAsync(Id + "Repeat", Id + "Repeat_AllWeeks");
        // Opening the rule editor and leaving it with Escape must keep the weekly preset; the
        // seven days between the first two dates show that it did.
        await ChooseAsync(Id + "Repeat", Id + "Repeat_Custom");
        await SeeAsync<PopupAgendaRecurrence>();
        PressKey(PhysicalKey.Escape);
        await SaveAsync();
        var series = await FetchAsync("Chorale");
        Assert.Equal(series[0].startDate.AddDays(7), series[1].startDate);

        await EditAsync(series[1]);
        // Goes to another preset and back, which leaves the rule as it was. Were it taken for a
        // change, "Single" would not be offered and SaveAsync could not press it.
        await ChooseAsync(Id + "Repeat", Id + "Repeat_AllDays");
        await ChooseAsync(Id + "Repeat", Id + "Repeat_AllWeeks");
        await SaveAsync("Single");
        Assert.Equal(series, await FetchAsync("Chorale"));
    }

    [AvaloniaFact]
    public async Task A_changed_rule_is_not_offered_for_one_occurrence_and_a_refused_deletion_keeps_the_editor()
    {
        await OpenAsAsync();
        await EditAsync((await FetchAsync("Piscine"))[2]);
        // Ending the repetition at the third date can't be meant for that date alone, so the scope
        // "Single" has to be missing when this is saved.
        await ChooseAsync(Id + "Repeat", Id + "Repeat_None");
        server.Refuse("DELETE /api/calendar/events");
        await PressAsync(Id + "Delete");
        await PressAsync(Id + "Delete_Valid");
        // Confirms the question of scope with what it has selected by itself, as the deletion is
        // refused whatever the scope.
        await PressAsync("Global_Validate");
        await SeeAsync(Id + "Error_Generic");
        // After the failure the focus is back on the button that led to it, so the deletion can be
        // tried again from the keyboard.
        Assert.True((await FindAsync<Button>(Id + "Delete")).IsFocused);

        await PressAsync("Global_Save");
        await SeeAsync<PopupChoice>();
        Assert.False(Sees(Id + "RepeatChoice_Single"));
        await FinishAsync("ThisAndFollowing");
        // Two dates keep the rule, the third stands alone without one, and those after it are
        // gone.
        Assert.Equal([true, true, false], (await FetchAsync("Piscine")).Select(item => item.recurrence != null));
    }

    [AvaloniaFact]
    public async Task A_feeds_event_keeps_only_what_was_changed_and_is_restored_with_its_rating()
    {
        await OpenAsAsync();
        await calendar.LoadAsync();
        // Takes a past event that was not made in the program: such an event can be rated, and its
        // feed keeps the original values.
        var item = calendar.GetItems(Clock.Now.AddDays(-20), Clock.Now.AddDays(-1)).First(item => !calendar.IsInternal(item));
        var (title, energy) = (item.title, item.effectiveEnergy);
        await EditAsync(item);
        // An event of a feed can't be deleted here, and it bears no mark of a change as long as
        // nothing was overridden.
        Assert.False(Sees(Id + "Delete") || Sees(Id + "Changed"));
        await FillAsync(Id + "Name", "Mon cours");
        await PressAsync(Id + "Tab_Energy");
        await PressAsync("ThumbsDisplay_Down");
        await SaveAsync();
        await calendar.LoadAsync();
        // Holds the title and the rating, nothing else. Start, end or place written here would
        // hide what the feed later changes in them.
        Assert.Equal("""{"override":{"title":"Mon cours"},"thumb":"down"}""", JSON.Serialize(item.annotation!.extra!.GetDataAsDic()));
        Assert.DoesNotContain("color", Assert.Single(server.Calls("POST /api/calendar/annotations")).body); // it still follows the colour of its calendar

        await EditAsync(item);
        // Puts the feed's values back into the form. The rating is the user's own and no override,
        // so it outlives the save that follows.
        await PressAsync("Reprendre les valeurs");
        Assert.Equal(title, await ReadAsync(Id + "Name"));
        await SaveAsync();
        await calendar.LoadAsync();
        Assert.Equal((false, "down", energy), (item.hasOverride, item.annotation.extra!.thumb, item.effectiveEnergy));

        await EditAsync(item);
        await PressAsync(Id + "AllDay");
        await SaveAsync();
        // A whole day runs from midnight to midnight, so the start moves to the beginning of its
        // date and the length becomes one day.
        Assert.Equal((item.startDate.Date, TimeSpan.FromDays(1)), (item.startDateWithOverride, item.duration));
        await EditAsync(item);
        // The reset saves and closes by itself, hence no press on the save button, just the wait
        // for the popups to go.
        await PressAsync(Id + "Reset");
        await FinishAsync();
        Assert.False(item.allDayWithOverride);
    }

    [AvaloniaTheory]
    [InlineData("Raise", -8)]
    [InlineData("Keep", -5)]
    public async Task Tags_move_the_energy_and_a_day_that_falls_below_its_threshold_is_asked_about(string answer, int energy)
    {
        await OpenAsAsync();
        var settings = app.userManager.energySettings;
        // Energies that cost are negative, so "10 - spent" makes up for what tomorrow holds
        // already: with -3 spent the limit is 13, and 10 are left for the new event.
        var spent = calendar.GetItemsForDay(Clock.Now.AddDays(1))!.Sum(item => item.effectiveEnergy);
        (settings.maxPerEvent, settings.maxPerDay, settings.thresholdPerDay) = (5, 10 - spent, 6);
        await NewAsync("Partiel");
        await PressAsync(Id + "Tab_Energy");
        await PressAsync("TagListButton_Empty");
        await PressAsync("Études / Examen");
        await PressAsync("Études / Révisions");
        await PressAsync("Global_Validate");
        // The two tags cost 8 together, above the limit of 5 per event. "Raise" lifts the limit to
        // 8 and keeps -8; "Keep" holds the event at -5.
        await PressAsync(Id + "TagEnergyOverflow_" + answer);
        await SeeAsync<PopupAgendaEvent>();
        // The event has not begun, so there is no actual energy to set yet.
        Assert.False((await FindAsync<Slider>(Id + "ActualEnergy_Future")).IsEnabled);

        // The first press only warns, as 10 - 8 = 2 and 10 - 5 = 5 are both below the threshold of
        // 6. The press inside SaveAsync then goes through.
        await PressAsync("Global_Save");
        await SeeAsync($"descend à {10 + energy}, sous ta réserve de 6");
        await SaveAsync();
        var item = Assert.Single(await FetchAsync("Partiel"));
        Assert.Equal((energy, energy, "Révisions, Examen"), (item.plannedEnergy, item.effectiveEnergy, app.userManager.tags.GetTagsAsString(item.tags)));
        Assert.Equal(-energy, app.userManager.energySettings.maxPerEvent);
    }

    /// <summary>
    /// Besides what the user changed, the rule comes back in a settled form: weekdays in the order
    /// of the week, and an interval of 0 where none was given. An end by date replaces the count
    /// and runs to the last moment of its day; "Never" drops the end.
    /// </summary>
    [AvaloniaTheory]
    [InlineData("""{"frequency":"DAILY","interval":45}""", null, """{"frequency":"DAILY","interval":45}""")]
    [InlineData("""{"frequency":"WEEKLY","by_week_day":["TH","MO"],"count":5}""", null,
        """{"frequency":"WEEKLY","by_week_day":["MO","TH"],"count":5,"interval":0}""")]
    [InlineData("""{"frequency":"DAILY","count":5}""", "Date", """{"frequency":"DAILY","interval":0,"until":"2025-03-13T23:59:59.9990000+01:00"}""")]
    [InlineData("""{"frequency":"DAILY","until":"2025-04-01T10:00:00Z"}""", "Never", """{"frequency":"DAILY","interval":0}""")]
    public async Task The_rule_editor_hands_back_what_it_shows(string rule, string? end, string expected)
    {
        Open();
        // Filled by the callback alone: if the popup never hands a rule back, this stays null and
        // the comparison fails.
        CalendarRecurrence? result = null;
        app.popupManager.OpenPopup<PopupAgendaRecurrence>()
            .Init(new((Dictionary<string, object?>)JSON.Deserialize(rule)!), made => result = made, Clock.Now, null);
        if (end != null)
            await ChooseAsync("PopupAgendaRecurrence_End_Title", "PopupAgendaRecurrence_End_" + end);
        await PressAsync("Global_Validate");
        Assert.Equal(expected, JSON.Serialize(result?.GetDataAsDic()));
    }
}
