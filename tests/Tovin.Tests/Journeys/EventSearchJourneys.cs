/*
 * Searches the agenda for events by a word and acts on what is found: tagging, deleting or
 * picking. The tests press rows and buttons by their labels and check the result with ServedAsync
 * or in the calendar itself. The server is made to fail or wait for a stretch, mostly in a using
 * block, so that the step after it meets a server that answers again. The last test rates events
 * of a past day in PopupDayMoodCheck.
 */
using Avalonia.Controls;
using Avalonia.Headless.XUnit;
using Tovin.Calendar;

namespace Tovin.Tests.Journeys;

/// <summary>Many events at once: found, tagged, deleted, picked, and rated in the evening.</summary>
public sealed class EventSearchJourneys : AgendaJourney
{
    private const string Title = "Yoga";

    /// <summary>
    /// A Thursday, which is why the rows are called "jeudi 13 mars" and, two days on, "samedi 15
    /// mars".
    /// </summary>
    private static readonly DateTime Tomorrow = new(2025, 3, 13, 7, 0, 0);

    [AvaloniaFact]
    public async Task Found_events_are_tagged_together_and_what_could_not_be_deleted_stays_selected()
    {
        await OpenAgendaAsync();
        // Three dates from the 13th to the 15th, and a single event on the 18th: four rows to be
        // found.
        await CreateAsync(Title, Tomorrow, """{"frequency": "DAILY", "interval": 1, "count": 3}""");
        var single = await CreateAsync(Title, Tomorrow.AddDays(5));
        await OpenSettingAsync("PopupAgendaEventSearch_Title");
        // Capitals, though the title has one only: the search must not care.
        await FillAsync("PopupAgendaEventSearch_Keyword", "YOGA");
        using (server.Cut("GET /api/calendar/events"))
        {
            await PressAsync("PopupAgendaEventSearch_Search");
            await SeeAsync("Global_Error");
        }
        // The same button again, now that the server answers: a failed search must leave the form
        // usable.
        await PressAsync("PopupAgendaEventSearch_Search");
        await PressAsync("PopupAgendaEventGroup_SelectAll");
        await PressAsync("Yoga, samedi 15 mars");
        // Three of four rows are selected, so the box is neither on nor off, which is null.
        Assert.Null((await FindAsync<CheckBox>("PopupAgendaEventGroup_SelectAll")).IsChecked);

        await PressAsync("PopupAgendaEventGroup_Tags");
        await PressAsync("Nature");
        await PressAsync("Global_Validate");
        // Two dates of the series are selected and one is not. A tag goes to the series as a
        // whole, so this is asked first, and the row left out gets the tag as well.
        await ConfirmAsync("PopupConfirm_ApplyRecurrentTag_Series");
        await FindAsync<CheckBox>("Yoga, samedi 15 mars", row => AccessibleElement.Ensure(row).runtimeLabel!.Contains("Nature"));
        Assert.Equal([1, 1, 1, 1], (await ServedAsync(Title, Tomorrow)).Select(item => item.tags!.Count));

        // Refuses this one event by its id; deleting the series goes through.
        server.Refuse("DELETE /api/calendar/events/" + single.id);
        using (server.Hold("DELETE /api/calendar/events/"))
        {
            await DeleteAllAsync();
            // The request must be out before the clock is moved on, or the 31 seconds would not
            // count as waiting for its answer.
            await UntilAsync(() => server.Calls("DELETE /api/calendar/events/").Any());
            Pass(TimeSpan.FromSeconds(31));
            await SeeAsync("PopupLock_Checking");
        }
        await SeeAsync(string.Format(L.Get("PopupAgendaEventGroup_NotDeleted"), 1));
        Assert.Equal(single.id, (await ServedAsync(Title, Tomorrow)).Single().id);
        Assert.False(Sees("Yoga, samedi 15 mars"));
        // The one row left is the refused one. That the box is fully on shows that it is still
        // selected and can be tried again.
        Assert.True((await FindAsync<CheckBox>("PopupAgendaEventGroup_SelectAll")).IsChecked);

        // The button and its confirmation bear the same label, so the first press opens the
        // question and the second answers it. Then comes the choice for the series.
        async Task DeleteAllAsync()
        {
            await PressAsync("CalendarSourceView_Delete");
            await ConfirmAsync("CalendarSourceView_Delete");
            await PressAsync("PopupAgendaEventGroup_RepeatChoice_All");
            await PressAsync("Global_Validate");
        }
    }

    /// <summary>The whole year is known, as after a look at its page.</summary>
    [AvaloniaTheory]
    [InlineData("ended here")]
    [InlineData("deleted on another computer")]
    public async Task Dates_that_are_no_longer_there_are_not_found_however_far_ahead(string how)
    {
        await OpenAgendaAsync();
        var first = await CreateAsync(Title, Tomorrow, """{"frequency": "MONTHLY", "interval": 1}""");
        await calendar.FetchEventsAsync(new DateTime(2025, 1, 1), new DateTime(2025, 12, 31));
        // Monthly from March to December: 10 dates.
        Assert.Equal(10, calendar.GetItemsWithConditions(Title, null).Count);
        // The first way goes through the calendar, which learns of the end. The second sends the
        // request past it, so the calendar still holds the later dates and must drop them when it
        // searches.
        if (how == "ended here")
            Assert.True(await calendar.PatchEventAsync(first, () => new(new() { ["recurrence"] = null, ["clear_recurrence"] = true }, []), "this_and_following"));
        else
            Assert.True(await new WebServiceApiCalendarDeleteEvent(calendar.GetItemsWithConditions(Title, null).Find(item => item != first)!.id!, "this_and_following").RunAsync());

        await OpenSettingAsync("PopupAgendaEventSearch_Title");
        await FillAsync("PopupAgendaEventSearch_Keyword", Title);
        await PressAsync("PopupAgendaEventSearch_Search");
        await FindAsync<CheckBox>("Yoga, jeudi 13 mars");
        Assert.Equal([first], calendar.GetItemsWithConditions(Title, null));
    }

    [AvaloniaFact]
    public async Task A_picker_is_given_the_calendars_own_event_once()
    {
        await OpenAgendaAsync();
        var (wanted, picked) = (await CreateAsync(Title, Tomorrow), new List<CalendarItem>());
        app.popupManager.OpenPopup<PopupAgendaEventSearch>().InitAsPicker(picked.Add);
        await FillAsync("PopupAgendaEventSearch_Keyword", Title);
        // Searching twice must not list the event twice, and pressing the row twice must not hand
        // it over twice: one entry in the end.
        await PressAsync("PopupAgendaEventSearch_Search", times: 2);
        await PressAsync("Yoga, jeudi", times: 2);

        Assert.Equal([wanted], picked);
    }

    [AvaloniaFact]
    public async Task The_evening_asks_about_what_is_over_until_it_has_a_thumb()
    {
        await OpenAgendaAsync();
        var day = new DateTime(2024, 7, 16);
        await CreateAsync(Title, day.AddHours(9));
        app.popupManager.OpenPopup<PopupDayMoodCheck>().Init(day);
        var thumb = $"{Title}, {L.Get("ThumbsDisplay_Up")}";
        // While ratings are refused the event still counts as open, so "Encore 1 à noter" stays.
        using (server.Refuse("PATCH"))
        {
            await PressAsync(thumb);
            await SeeAsync("Global_Error");
            Assert.True(Sees("Encore 1 à noter"));
        }
        await PressAsync(thumb);
        app.popupManager.topPopup!.ClosePopup();
        Assert.Equal(CalendarExtra.THUMB_UP, (await ServedAsync(Title, day)).Single().annotation?.extra?.thumb);

        // One day has its thumb already, the other has no event here. For both the popup must be
        // gone again as soon as Init is through.
        Assert.All([day, Tomorrow], nothingToRate =>
        {
            app.popupManager.OpenPopup<PopupDayMoodCheck>().Init(nothingToRate);
            Assert.Null(app.popupManager.topPopup);
        });
    }
}
