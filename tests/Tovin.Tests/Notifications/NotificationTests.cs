/*
 * Plays whole stories around notifications in the running program: pushes from other people,
 * reminders of the day, planned notices, pause suggestions and the switches for each kind. The
 * window stays with the person who signed in, while BecomeAsync and PostAsync let others act on
 * the server through the browser. What reaches the desktop is collected in notices, and
 * NoticeAsync waits for a title there. Time moves only as a test moves it, with PassAsync or
 * GoToAsync, so the order of steps in a test is part of what it checks.
 */
using System.Net.Http.Json;
using System.Text.Json;
using Avalonia.Automation;
using Avalonia.Controls;
using Avalonia.Headless.XUnit;
using Tovin.Calendar;
using Tovin.Notifications;
using Tovin.Social;
using Tovin.Tests.Journeys;
using Type = Tovin.Notifications.NotificationsManager.Type;

namespace Tovin.Tests.Notifications;

public class NotificationTests : Journey
{
    /// <summary>
    /// Asked from app at each use, so that a test may go on after a new Start.
    /// </summary>
    private NotificationsManager manager => app.notificationsManager;

    private List<Notice> notices => stage.desktop.notices;

    [AvaloniaFact]
    public async Task A_reminder_says_the_time_that_the_agenda_shows_wherever_the_computer_is()
    {
        await StartAsAsync("lea");
        // Martinique is four hours behind UTC, so 02:00Z on 13/03 is shown as 22:00 on 12/03. A
        // whole day is different: 23:00Z is midnight in Paris, and the reminder must say 13/03
        // although it is still 12/03 on this computer.
        time.SetLocalTimeZone(TimeZoneInfo.FindSystemTimeZoneById("America/Martinique"));
        (string key, string moment, string place, string body)[] cases =
        [
            ("start", CalendarTime.ToText(Clock.Now.Date.AddHours(23)), "B12", "23:00 · B12"),
            ("start", "2031-03-13T02:00:00Z", "", "12/03 22:00"),
            ("day", "2031-03-12T23:00:00Z", "", "13/03"),
            ("start", "soon", "B12", "as the server says"),
        ];
        // A moment of today is given without its date, and the place follows if there is one.
        // "soon" is no moment, so the server's own sentence stays as it is.
        foreach (var (key, moment, place, body) in cases)
            Assert.Equal(body, new Push(new() { ["kind"] = "agenda_reminder", ["body"] = "as the server says", [key] = moment, ["place"] = place }).body);
    }

    [AvaloniaFact]
    public async Task What_others_do_comes_as_a_notice_whose_click_leads_there_and_the_counts_follow()
    {
        await StartAsAsync("lea");
        await PressAsync("notifications non lues\u00a0: 3");
        await SeeAsync("demandes en attente\u00a0: 1");
        // Others act only after the program has asked for the push channel, so that their deeds
        // can arrive that way.
        await UntilAsync(() => server.Calls("GET /api/push/channel").Count > 0);
        await BecomeAsync("camille");
        await PostAsync("/api/relationships", new { to_user_id = app.userManager.userId, type = "ami" });
        await SeeAsync("demandes en attente\u00a0: 2");
        // The form holds typed text, so the click on the notice must wait: the contacts open only
        // after the form is closed. A mere message, such as "Un instant" below, does not hold a
        // click back.
        var form = app.popupManager.OpenPopup<PopupInviteReferent>();
        await FillAsync("PopupInviteReferent_Name", "Léon");
        (await NoticeAsync("Nouvelle demande")).onClicked();
        await SeeAsync<MenuSocial>(); // what is being typed is not thrown away
        form.ClosePopup();
        await SeeAsync<MenuContacts>();
        await SeeAsync("Samir Haddad");

        await BecomeAsync("hugo");
        // Read with the account of the window, not with Hugo's. Single demands exactly one row
        // from him.
        var chat = (await new WebServiceApiNotificationsList(true, 9, 0).ReadAsync())!.items.Single(row => row.title == "Hugo Bernard").IdOf("conversation_id");
        await manager.preferences.SetEnabledAsync(Type.Message, false);
        // The earlier calls are dropped so that the wait below sees only a new one. The fetch
        // shows that the message has reached the program; without that wait, the check for no
        // notices would pass too early.
        server.ForgetCalls();
        await PostAsync($"/api/conversations/{chat}/messages", new { content = "En silence" });
        await UntilAsync(() => server.Calls("GET /api/notifications").Count > 0);
        Assert.Empty(notices);
        await manager.preferences.SetEnabledAsync(Type.Message, true);
        // Minimised from the maximised state, so the click has to bring back that state and not
        // the normal one.
        window.WindowState = WindowState.Maximized;
        window.WindowState = WindowState.Minimized;
        app.popupManager.Tell(null, "Un instant");
        await PostAsync($"/api/conversations/{chat}/messages", new { content = "Tu viens" });
        (await NoticeAsync("Hugo Bernard")).onClicked();
        Assert.Equal(chat, (await SeeAsync<MenuConversationDetail>()).conversationId);
        Assert.Equal(WindowState.Maximized, window.WindowState);

        // The chat is open but covered by a popup. It fetches the message and the server counts it
        // as read, yet the notice may go only when the cover does.
        var cover = app.popupManager.Tell(null, "Un instant");
        await PostAsync($"/api/conversations/{chat}/messages", new { content = "Alors" });
        await NoticeAsync("Hugo Bernard");
        // Asks the server until nothing is unread, then settles once more, so that a notice
        // withdrawn too early would be gone by the check.
        while ((await Conversation.FindAsync(chat, default))!.UnreadCount > 0)
            await stage.SettleAsync();
        await stage.SettleAsync();
        Assert.Single(notices); // the chat has fetched it, but nobody has seen it
        cover.ClosePopup();
        await UntilAsync(() => notices.Count == 0);

        await app.menuManager.OpenAsync<MenuNotifications>();
        await SeeAsync("notifications non lues\u00a0: 3");
        await PressAsync("MenuNotifications_MarkAllRead");
        await UntilAsync(() => !Sees("non lues") && !Sees("MenuNotifications_Unread"));
        await PressAsync("Calendrier non synchronisé");
        await SeeAsync<PopupAgendaSources>();
        Assert.IsType<MenuAgenda>(app.menuManager.currentMenu);

        app.popupManager.CloseAll();
        MenuContacts.OpenOnPendingTab();
        await SeeAsync<MenuContacts>();
        await BecomeAsync("nadia");
        await PostAsync("/api/relationships", new { to_user_id = app.userManager.userId, type = "ami" });
        await SeeAsync("Nadia Lambert"); // on the screen that is open
    }

    [AvaloniaFact]
    public async Task What_somebody_wrote_who_has_blocked_the_user_no_longer_waits_to_be_read()
    {
        await StartAsAsync("lea");
        await SeeAsync("notifications non lues\u00a0: 3");
        // The block is made only once the program has asked for the channel, since the count has
        // to fall without any action in the window.
        await UntilAsync(() => server.Calls("GET /api/push/channel").Count > 0);
        await BecomeAsync("hugo");
        var links = await browser.GetFromJsonAsync<JsonElement>(WebServiceBase.URL_BASE + "/api/relationships?status=accepted");
        // The list is Hugo's, so the link to Léa is found by her name in the raw JSON of the row.
        var link = links.GetProperty("items").EnumerateArray().First(link => $"{link}".Contains("Léa"));
        await PostAsync($"/api/relationships/{link.GetProperty("id")}/block", new { });
        await SeeAsync("notifications non lues\u00a0: 2");
    }

    [AvaloniaFact]
    public async Task An_alert_comes_after_an_outage_and_without_a_notice_service_its_card_stays_until_it_is_seen()
    {
        // Refused before the sign-in, so the program starts without its channel and the alert has
        // to wait until Mend.
        server.Refuse("GET /api/push/channel", 401);
        await StartAsAsync("lea");
        // Without a notice service the program shows cards in its own window, so this test looks
        // at window.root.notices instead of the desktop.
        stage.desktop.hasService = false;
        window.WindowState = WindowState.Minimized;
        AudioVolumes.Set(AudioVolumes.Channel.Alerts, 0.5f);
        await BecomeAsync("paul");
        var referents = await browser.GetFromJsonAsync<JsonElement>(WebServiceBase.URL_BASE + "/api/me/referents");
        var lea = referents.GetProperty("items")[0].GetProperty("id").GetString();
        // Taken before the eleven minutes pass: the card must name the time of sending, not that
        // of its arrival.
        var sentAt = UtilsDateFormat.GetShortDayAndTime(Clock.Now);
        await PostAsync("/api/alerts", new { type = "crisis", recipient_ids = new[] { lea } });
        await PassAsync(TimeSpan.FromMinutes(11));
        server.Mend();

        await FindAsync<Button>("Je suis en crise. Paul Moreau · Envoyé\u00a0: " + sentAt);
        await SeeAsync("notifications non lues\u00a0: 4");
        // The alert brings the minimised window back and plays exactly one sound.
        Assert.Equal((WindowState.Normal, 0.1f), (window.WindowState, Assert.Single(SoundService.instance.playing).volume));
        manager.notices.Show("other", "Moins urgent", "");
        await PassAsync(TimeSpan.FromMinutes(1));
        // After a minute the alert still stands, and the later card is hidden behind it. It comes
        // forward once the alert has been pressed.
        Assert.Equal([true, false], window.root.notices.Children.Select(card => card.IsVisible));
        await PressAsync("Je suis en crise. Paul Moreau");
        await SeeAsync<MenuNotifications>();
        await FindAsync<Button>("Moins urgent");
        await PressAsync("NoticeCard_Close");
        Assert.Empty(window.root.notices.Children);
        await PostAsync("/api/alerts", new { type = "lost", recipient_ids = new[] { lea } });
        await FindAsync<Button>("où je suis. Paul Moreau · Envoyé"); // it may be seen hours later
        await PressAsync("NoticeCard_Close");
        manager.Fire(Type.PauseSuggestion, "Pause", "");
        await SeeAsync("Pause");
        Assert.Empty(window.root.notices.Children); // the popup says it
        await PressAsync("Global_Ok");
        manager.notices.Show("other", "Moins urgent", "");
        await FindAsync<Button>("Moins urgent");
        await app.LeaveAccountAsync();
        Assert.Empty(window.root.notices.Children);
    }

    [AvaloniaFact]
    [Stays("zone=Europe/Paris time=10:30", "the day of the sample person goes on from there")]
    public async Task The_day_brings_its_review_its_reminder_and_its_tasks_each_at_its_time()
    {
        await StartAsAsync("lea");
        // The clock may move on only when the account is loaded, or the times of the day would
        // pass without its data.
        await UntilAsync(() => app.account.isLoaded);
        await GoToAsync(0, "19:59");
        Assert.Empty(notices);
        await GoToAsync(0, "20:00");
        var review = await NoticeAsync(L.Get("Notification_EveningMoodCheck_Title"));
        await GoToAsync(1, "00:10");
        review.onClicked(); // it is still about its own day: the new one has nothing to rate
        (await SeeAsync<PopupDayMoodCheck>()).ClosePopup();

        await GoToAsync(1, "09:59");
        await GoToAsync(1, "10:00");
        await NoticeAsync("Rendez-vous médecin");

        // The way from day 8 at 06:00 to day 9 at 06:59 leads past one reminder time. No task
        // notice may stand there then, and the next one comes exactly at 07:00.
        await manager.preferences.SetTimeAsync(Type.TodoReminder, TimeSpan.FromHours(7));
        await GoToAsync(8, "06:00");
        await GoToAsync(9, "06:59");
        var tasks = L.Get("Notification_TodoReminder_Title");
        Assert.DoesNotContain(notices, notice => notice.title == tasks);
        await GoToAsync(9, "07:00");
        Assert.EndsWith(" 4", (await NoticeAsync(tasks)).body);
    }

    [AvaloniaFact]
    public async Task A_pause_is_suggested_once_for_each_share_of_the_energy_that_is_spent()
    {
        await StartAsAsync("lea");
        await UntilAsync(() => app.account.isLoaded);
        await app.menuManager.OpenAsync<MenuSocial>();
        app.shell.mayInterrupt = true;
        (app.userManager.energySettings.maxPerDay, app.userManager.energySettings.pauseRemindersPerDay) = (20, 3);
        // Empties the day first, so that only the items below count as spent energy.
        app.calendarManager.GetItems(Clock.Now, Clock.Now).ForEach(item => app.calendarManager.RemoveItem(item, false));
        // The results fit steps of 5 points, at 5, 10 and 15 of the 20. The spent sum runs 4, 4,
        // 5, 9, 16, 46, as the gain of 6 gives nothing back. 5 brings the first pause; 16 passes
        // two steps at once and still brings one; after that none is left for 46.
        foreach (var (points, minutesAhead, isDue) in new[] { (-4, 0, false), (6, 0, false), (-1, 2, true), (-4, 0, false), (-7, 0, true), (-30, 0, false) })
        {
            var start = CalendarTime.ToText(Clock.Now.AddMinutes(minutesAhead));
            var energy = new Dictionary<string, object?> { ["energy_planned_points"] = (long)points };
            app.calendarManager.AddItem(new(new() { ["id"] = Random.Shared.NextInt64(1_000_000, long.MaxValue), ["start"] = start, ["end"] = start, ["annotation"] = energy }), true);
            // An item that lies ahead counts only when its start has come, so nothing may open
            // before the clock has moved.
            if (minutesAhead > 0)
            {
                Assert.Null(app.popupManager.topPopup);
                await PassAsync(TimeSpan.FromMinutes(minutesAhead + 1));
            }
            // A pause comes both as a popup and as a notice, or not at all. Both are cleared
            // afterwards, so that the next row starts with neither.
            Assert.Equal((isDue, isDue), (app.popupManager.topPopup is PopupInfo, notices.Count == 1));
            app.popupManager.topPopup?.ClosePopup();
            manager.notices.Clear();
        }
    }

    [AvaloniaFact]
    [Stays("time=10:30", "it counts back to yesterday and to this morning")]
    public async Task A_planned_notice_outlasts_the_program_but_neither_its_day_nor_the_sign_out()
    {
        await StartAsAsync("hugo");
        Plan("Gardée", 1);
        // Planned for the same moment as the first, so the single notice an hour later shows that
        // cancelling hit the right one.
        manager.CancelScheduled(Plan("Annulée", 1));
        await PassAsync(TimeSpan.FromHours(1));
        Assert.Equal("Gardée", Assert.Single(notices).title);

        Plan("Tout à l’heure", 1);
        // While the clock is a day ahead, the notice looks long overdue. It must be neither shown
        // nor dropped, and has to come at its time when the clock is right again.
        time.AdjustTime(time.GetUtcNow().AddDays(1)); // a wrong clock, for three minutes
        await PassAsync(TimeSpan.FromMinutes(3));
        time.AdjustTime(time.GetUtcNow().AddDays(-1));
        await PassAsync(TimeSpan.FromHours(1));
        Assert.Equal("Tout à l’heure", Assert.Single(notices).title);

        // It is now about 12:33, so the three are due at about 13:33 today, 11:33 tomorrow and
        // 13:33 tomorrow. At the start a day later the first belongs to a day that is over and is
        // dropped, the second is late but of the same day and is shown, and the third still waits.
        Plan("Hier", 1);
        Plan("Ce matin", 23);
        Plan("Plus tard", 25);
        // The program is ended before the clock moves, so none of the three can come due while it
        // runs.
        End();
        time.Advance(TimeSpan.FromHours(24));
        Start();
        await SeeAsync<App.MenuHome>();
        await NoticeAsync("Ce matin");
        Assert.Single(notices);

        // Signing out discards what is planned: "Plus tard" would fall into the two hours after
        // the new sign-in, yet nothing comes. Without an account planning is refused with 0 for an
        // id.
        await app.LeaveAccountAsync();
        Assert.Equal(0, Plan("Personne", 1));
        await SignInAsync("hugo");
        await SeeAsync<App.MenuHome>();
        await PassAsync(TimeSpan.FromHours(2));
        Assert.Empty(notices);

        int Plan(string title, int hours) => manager.ScheduleLocal(Type.TimerFinished, title, "", Clock.UtcNow.AddHours(hours));
    }

    [AvaloniaFact]
    public async Task A_switch_holds_on_every_computer_and_goes_back_when_the_server_refuses()
    {
        await StartAsAsync("lea");
        await manager.preferences.SetEnabledAsync(Type.NoiseAlert, true); // its switch would ask for the microphone
        app.popupManager.OpenPopup<PopupNotificationSettings>();
        await PressAsync("NotificationType_CalendarSource");
        // The first switch has to reach the server before the refusals begin. The second is
        // refused and must return to on.
        await stage.SettleAsync();
        server.Refuse("PATCH /api/me/notification-prefs");
        await PressAsync("NotificationType_TimerFinished");
        await PressAsync("Global_Ok");
        Assert.True((await FindAsync<SkinnedToggleIcon>("NotificationType_TimerFinished")).IsChecked);

        // Without the two stored values this computer knows no more than a new one, so the
        // settings must come from the server. The third value is a local claim that the server
        // does not share, and it has to give way.
        PlayerPrefs.DeleteKey(app.account.KeyOf("Notif_NoiseAlert"));
        PlayerPrefs.DeleteKey(app.account.KeyOf("Notif_CalendarSource"));
        PlayerPrefs.SetInt(app.account.KeyOf("Notif_BrightLightAlert"), 1);
        Start();
        await SeeAsync<App.MenuHome>();
        Assert.False(manager.IsEnabled(Type.CalendarSource));
        // The first alert opens as a popup, the second finds that one open and becomes a desktop
        // notice, and the third is switched off and shows nowhere. With forcePopup the last gets
        // past both the switch and the open popup.
        manager.Fire(Type.NoiseAlert, "Bruit", "");
        manager.Fire(Type.NoiseAlert, "Encore du bruit", "");
        manager.Fire(Type.BrightLightAlert, "Éteinte", "");
        Assert.Equal("Bruit", TitleOnTop());
        manager.Fire(Type.BrightLightAlert, "Forcée", "", forcePopup: true);
        Assert.Equal("Forcée", TitleOnTop());
        Assert.Equal("Encore du bruit", Assert.Single(notices).title);

        string? TitleOnTop() => AutomationProperties.GetName(app.popupManager.topPopup!);
    }

    /// <summary>Signs somebody else in, who acts without a window.</summary>
    private async Task BecomeAsync(string pseudo)
    {
        // The new token replaces the former one in the browser, so all its later requests come
        // from this person until the next call. The session of the window is untouched.
        var signIn = await (await PostAsync("/login", new { identifier = pseudo, password = "bienvenue" })).ReadFromJsonAsync<JsonElement>();
        browser.DefaultRequestHeaders.Authorization = new("Bearer", signIn.GetProperty("token").GetString());
    }

    /// <summary>
    /// A refused request throws here, so that a failed preparation is not mistaken for a missing
    /// notice.
    /// </summary>
    private async Task<HttpContent> PostAsync(string path, object body) =>
        (await browser.PostAsJsonAsync(WebServiceBase.URL_BASE + path, body)).EnsureSuccessStatusCode().Content;

    /// <summary>
    /// Waits until a notice with this title is there, then gives the first one in the list, which
    /// stays until the test or the program removes it.
    /// </summary>
    private async Task<Notice> NoticeAsync(string title)
    {
        await UntilAsync(() => notices.Exists(notice => notice.title == title), title);
        return notices.Find(notice => notice.title == title)!;
    }

    /// <summary>Moves the clock to a time of the test's first day, or of a later one.</summary>
    private async Task GoToAsync(int day, string clock)
    {
        // PassAsync takes a span, so the target is turned into its distance from now: from 10:30
        // on the first day, "19:59" is 9 hours and 29 minutes. Targets must lie ahead, and the
        // time is local.
        await PassAsync(new DateTime(2025, 3, 12).AddDays(day) + TimeSpan.Parse(clock) - Clock.Now);
        await stage.SettleAsync();
    }
}
