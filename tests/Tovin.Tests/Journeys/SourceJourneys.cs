/*
 * Walks through adding, syncing, switching off, archiving and deleting calendar sources, and
 * through copying and renewing the address of the user's own feed. The tests open the agenda and
 * its settings with inherited helpers, let the server refuse, replace or hold chosen calls, and
 * compare what the screen says with what the calendar holds. Work that runs with a delay is
 * brought on by letting time pass, followed by a wait for its result. Faults held in a using block
 * end with it; the others stay in force for the steps after them.
 */
using System.Net;
using Avalonia.Controls;
using Avalonia.Headless.XUnit;
using Avalonia.Input.Platform;
using Tovin.Calendar;

namespace Tovin.Tests.Journeys;

/// <summary>Calendars that come from elsewhere, and the user's own one for others to read.</summary>
public sealed class SourceJourneys : AgendaJourney
{
    /// <summary>
    /// Name of a source that the tests expect to find in the agenda. The buttons of its row are
    /// found by action, comma and name, as in "Synchroniser, Emploi du temps".
    /// </summary>
    private const string Timetable = "Emploi du temps";

    [AvaloniaFact]
    public async Task A_timetable_is_added_by_student_number_once_and_the_form_outlasts_every_failure()
    {
        await OpenSourcesAsync();
        await PressAsync("PopupAgendaSources_Add");
        await PressAsync("PopupAddAgendaSource_Ade");
        await FillAsync("PopupAddAgendaSource_StudentId", " 4711 ");
        // The fault ends with its block, and the student number is not typed again: the next press
        // has to work with what the form has kept.
        using (server.Refuse("POST", 400))
        {
            await PressAsync("PopupAddAgendaSource_Add");
            await SeeAsync("PopupAddAgendaSource_AdeError_Unknown");
        }
        // The answer arrives but lacks the new source, which must count as a failure and not as an
        // added calendar.
        using (server.Answer("POST", "{}"))
        {
            await PressAsync("PopupAddAgendaSource_Add");
            await SeeAsync("Global_Error");
        }
        // Stays in force to the end of the test: the calendar gets created by the POST, but its
        // settings are refused, and the user has to be told just that.
        server.Refuse("PATCH");
        // Pressed twice on purpose. If both presses went through, Assert.Single below would find
        // two sources with number 4711.
        await PressAsync("PopupAddAgendaSource_Add", times: 2);
        await SeeAsync("PopupAddCalendarSource_SettingsNotSaved");
        await PressAsync("Global_Ok");

        await SeeAsync("Mon emploi du temps (ics)");
        // Fetched anew, so that the count rests on what the server has stored and not on what the
        // form has added locally.
        await calendar.FetchSourcesAsync();
        var added = Assert.Single(calendar.sources, source => source.url?.Contains("resources=4711&firstDate=2024-08-01") == true);
        await PassAsync(TimeSpan.FromSeconds(1));
        await UntilAsync(() => calendar.allItems.Exists(item => item.sourceId == added.id));
    }

    [AvaloniaFact]
    public async Task A_calendar_is_synced_switched_off_and_deleted_but_only_when_the_server_agrees()
    {
        await OpenSourcesAsync();
        await PressAsync("Synchroniser, " + Timetable);
        await SeeAsync("PopupSyncCalendarSource_Body");
        await PressAsync("Global_Ok");

        await PressAsync("Modifier, " + Timetable);
        await PressAsync("PopupAddAgendaSource_Enabled");
        await PressAsync("PopupAddAgendaSource_Update");
        await PressAsync("Global_Ok");
        // Single proves that switching off took one PATCH, and its body must leave out the
        // address, which was not edited.
        Assert.DoesNotContain("url", server.Calls("PATCH").Single().body);
        Assert.All(calendar.allItems, item => Assert.True(calendar.IsInternal(item)));

        // After the refusal the row must still be there, because the second DeleteAsync presses
        // its button again.
        using (server.Refuse("DELETE"))
        {
            await DeleteAsync();
            await SeeAsync("PopupAgendaSources_NotDeleted");
            await PressAsync("Global_Ok");
        }
        await DeleteAsync();
        await SeeAsync<PopupAgendaSources>();
        Assert.False(Sees(Timetable));
        // The row could vanish from the screen while the server keeps the calendar, so the list is
        // fetched again before the last check.
        await calendar.FetchSourcesAsync();
        Assert.DoesNotContain(calendar.sources, source => source.displayName == Timetable);

        async Task DeleteAsync()
        {
            await PressAsync("Supprimer, " + Timetable);
            await ConfirmAsync("CalendarSourceView_Delete");
        }
    }

    [AvaloniaFact]
    public async Task A_failing_calendar_is_archived_and_keeps_its_past()
    {
        await OpenAgendaAsync();
        var id = calendar.sources.Single(source => source.displayName == Timetable).id;
        // The replaced list keeps the real id, so the entries already loaded still belong to this
        // source, but it is now called "x", as are its buttons. The failure began 3.5 days ago and
        // is shown in whole days, as "3 j".
        server.Answer("GET /api/calendar/sources", $$"""
            [{"id": 999, "provider": "internal"}, {"id": {{id}}, "display_name": "x", "enabled": true, "first_failed_at": "{{Clock.UtcNow.AddDays(-3.5):s}}Z"}]
            """);
        await OpenSettingAsync("PopupAgendaSources_Title");
        await SeeAsync("depuis 3 j");
        await PressAsync("Archiver, x");
        await ConfirmAsync("CalendarSourceView_Archive");

        await SeeAsync("CalendarSourceView_Archived");
        // The latest entry left must lie in the past week. With now at 10 March, one of 12 March
        // would mean that the future was kept, and a latest one of 1 March that recent entries
        // were lost.
        Assert.InRange(calendar.allItems.Where(item => item.sourceId == id).Max(item => item.startDate), Clock.Now.AddDays(-7), Clock.Now);
    }

    [AvaloniaFact]
    public async Task A_calendar_repaired_from_its_notification_comes_into_the_agenda_at_once()
    {
        await OpenAgendaAsync();
        var id = calendar.sources.Single(source => source.displayName == Timetable).id;
        // ToList copies the matches first, so that removing entries does not disturb the loop over
        // them. Afterwards the agenda has nothing of this calendar, and the last wait can be met
        // by newly loaded entries alone.
        calendar.allItems.Where(item => item.sourceId == id).ToList().ForEach(item => calendar.RemoveItem(item, false));
        app.popupManager.OpenPopup<PopupAgendaSources>(); // as from its notification
        await PressAsync("Synchroniser, " + Timetable);
        await PressAsync("Global_Ok");
        Pass(TimeSpan.FromSeconds(1));
        await UntilAsync(() => calendar.allItems.Exists(item => item.sourceId == id));
    }

    [AvaloniaFact]
    public async Task A_calendar_archived_while_its_new_address_is_fetched_stays_archived()
    {
        await OpenAgendaAsync();
        var id = calendar.sources.Single(source => source.displayName == Timetable).id;
        server.Answer("GET /api/calendar/sources", $$"""
            [{"id": 999, "provider": "internal"}, {"id": {{id}}, "display_name": "x", "url": "https://x.fr/a.ics", "enabled": true, "first_failed_at": "2025-03-09T00:00:00Z"}]
            """);
        await OpenSettingAsync("PopupAgendaSources_Title");
        // Keeps the PATCH open until Dispose below, so that the archiving falls into the time in
        // which the edit is still under way.
        var fetching = server.Hold("PATCH");
        await PressAsync("Modifier, x");
        await PressAsync("PopupAddAgendaSource_Update");
        await UntilAsync(() => server.isHolding);
        // The wait has to last this long before PopupLock_GoOn is pressed, which frees the screen
        // while the PATCH is still held.
        Pass(TimeSpan.FromSeconds(31));
        await PressAsync("PopupLock_GoOn");
        Pass(TimeSpan.FromSeconds(1)); // popups come and go, though the call has not ended
        await PressAsync("Archiver, x");
        Pass(TimeSpan.FromSeconds(1));
        await ConfirmAsync("CalendarSourceView_Archive");
        // Released after the archiving was confirmed, so the answer to the edit arrives late and
        // could overwrite the new state.
        fetching.Dispose();
        Pass(TimeSpan.FromSeconds(15));
        await UntilAsync(() => server.Calls($"/api/calendar/sources/{id}/archive").Count > 0);
        // Lets the remaining answers come in before the check; otherwise it could pass before the
        // late one has done its harm.
        await stage.SettleAsync();
        Assert.Equal(CalendarSource.Health.ARCHIVED, calendar.GetSourceFromId(id)!.health);
    }

    [AvaloniaFact]
    public async Task The_own_feed_is_copied_and_after_its_renewal_the_old_address_leads_nowhere()
    {
        await OpenAgendaAsync();
        // Cuts the feed's address alone, so the way to the popup still works and the error has to
        // appear inside it.
        using (server.Cut("/api/calendar/feed"))
        {
            await OpenSettingAsync("PopupAgendaSubscription_Title");
            await SeeAsync("Global_Error");
        }
        await PressAsync("Global_Retry");
        // Kept so that the same address can be shown to work now and to give 404 after the
        // renewal.
        var former = await CopyAsync();
        Assert.Contains("Déjeuner avec Hugo", await browser.GetStringAsync(former));

        await PressAsync("PopupAgendaSubscription_Regenerate");
        await ConfirmAsync("PopupAgendaSubscription_RegenerateConfirm_Valid");
        Assert.Contains("BEGIN:VCALENDAR", await browser.GetStringAsync(await CopyAsync()));
        Assert.Equal(HttpStatusCode.NotFound, (await browser.GetAsync(former)).StatusCode);
        await PressAsync("PopupAgendaSubscription_Open");
        Assert.Equal("webcal", opened.Single().Scheme);

        // Waits for the button to say that it has copied before the clipboard is read, so that the
        // text is not fetched too early.
        async Task<string> CopyAsync()
        {
            await PressAsync("Global_Copy");
            await FindAsync<Button>("Global_Copied");
            return (await window.Clipboard!.TryGetTextAsync())!;
        }
    }

    /// <summary>
    /// Ends when the popup is really there, so that callers can press its buttons at once.
    /// </summary>
    private async Task OpenSourcesAsync()
    {
        await OpenAgendaAsync();
        await OpenSettingAsync("PopupAgendaSources_Title");
        await SeeAsync<PopupAgendaSources>();
    }
}
