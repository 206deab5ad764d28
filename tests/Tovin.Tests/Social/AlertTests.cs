/*
 * Plays the life of an alert from the choice of its message to the report of whom it reached, with
 * the popup, the test server and the program's clock working together. ChooseAsync signs in, makes
 * two friends reachable and opens the popup at a message. PopupAlert_Send then starts a countdown
 * of five seconds, which CountAsync lets pass second by second, and only after it does a request
 * go out. Faults set on Send decide how that request ends. The tests then check that the user is
 * told the outcome, including when the window, the program or the session ends in between.
 */
using System.Net;
using Avalonia.Automation;
using Avalonia.Controls;
using Avalonia.Headless.XUnit;
using Avalonia.Input;
using Tovin.Gallery;
using Tovin.Notifications;
using Tovin.Social;
using Tovin.Tests.Journeys;

namespace Tovin.Tests.Social;

public class AlertTests : Journey
{
    /// <summary>
    /// Serves both to set faults and to count requests. An empty list of these calls is the proof
    /// that no alert has left.
    /// </summary>
    private const string Send = "POST /api/alerts";

    [AvaloniaFact]
    public async Task An_alert_leaves_only_when_its_countdown_runs_out_and_says_how_many_it_reached()
    {
        await ChooseAsync("Trop de bruit");
        await PressAsync("PopupAlert_Send", times: 2);
        await CountAsync(4);
        // Four of the five seconds are gone, so the button shows the one that is left. A second
        // countdown from the double press would disturb this number.
        await FindAsync<Button>("Global_Cancel", button => button.Content is "Annuler (1)");
        await PressAsync("Global_Cancel", times: 2);
        // Six seconds are longer than the whole countdown, so one that went on in spite of the
        // cancelling would have sent by now.
        await CountAsync(6);
        Assert.True(Sees("PopupAlert_State_Cancelled"));

        await PressAsync("PopupAlert_Send");
        // Whoever minimises the window can no longer see the countdown. It is cancelled, and a
        // notice on the desktop says so.
        window.WindowState = WindowState.Minimized;
        await CountAsync(6);
        Assert.Equal(L.Get("PopupAlert_CancelledByHiding"), Assert.Single(stage.desktop.notices).body);
        window.WindowState = WindowState.Normal;
        Assert.Empty(server.Calls(Send));

        await PressAsync("PopupAlert_Send");
        // Escape does not close the popup while it counts. Another message arrives as well, and
        // one of the two reachable friends is unticked during the countdown. That leaves one
        // person reached and one out of reach, hence "1 sur 2" in the history.
        PressKey(PhysicalKey.Escape);
        app.notificationsManager.Fire(NotificationsManager.Type.PauseSuggestion, "Pause", "");
        await PressAsync("Nadia"); // neither has taken the popup away, and the ticks still count
        await CountAsync(5);
        await SeeAsync("Pause");
        await PressAsync("Global_Ok");
        await SeeAsync("partie vers 1 personne. Injoignable pour l’instant\u00a0: Mamie Jeanne");
        await PressAsync("Global_Ok");
        Assert.Null(app.popupManager.topPopup);
        Assert.Single(server.Calls(Send));
        Assert.DoesNotContain(stage.desktop.notices, notice => notice.body == L.Get("PopupAlert_CancelledByHiding"));

        await app.menuManager.OpenAsync<MenuAlertHistory>();
        await SeeAsync("Trop de bruit · 12/03");
        await SeeAsync("1 sur 2");
        var text = Assert.Single(Directory.GetFiles(LocalServer.outbox!, "*alerte*").Select(File.ReadAllText));
        // The letter must not give away the words the user chose for the alert.
        Assert.DoesNotContain("bruit", text);
    }

    [AvaloniaFact]
    public async Task An_alert_that_has_reached_nobody_says_so_at_once()
    {
        server.Hold("GET /api/me/alert-types");
        // Neither the user's own messages nor the recipients have come, and still a built-in
        // message can be chosen.
        server.Refuse("GET /api/me/alert-recipients");
        await ChooseAsync("AlertType_Crisis");
        server.Release();
        (Func<IDisposable> Fault, string Told)[] cases =
        [
            (() => server.Refuse(Send), "PopupAlert_Error"),
            (() => server.Answer(Send, "<html>Connectez-vous au Wi-Fi</html>"), "PopupAlert_Error"),
            (() => server.Answer(Send, """{"delivered_count": 0, "unreached": ["Paul"]}"""), "114 par SMS. Injoignable pour l’instant\u00a0: Paul."),
            (() => server.Refuse(Send, 429), "PopupAlert_RateLimited"),
            (() => server.Refuse(Send, 409), "PopupAlert_RecipientsGone"),
            (() => server.Let(Send), "partie vers 2 personnes. Injoignable pour l’instant\u00a0: Mamie Jeanne."),
        ];
        // Each fault takes the place of the one before, and the last lets the request through. The
        // same popup serves all six rounds, so it must be ready to send again after each failure.
        // A web page in place of the JSON counts as a failure, and a delivered count of 0 leads to
        // the number 114 instead of a success.
        foreach (var (fault, told) in cases)
        {
            fault();
            await PressAsync("PopupAlert_Send");
            await CountAsync(5);
            await SeeAsync(told);
            await PressAsync("Global_Ok");
        }
    }

    [AvaloniaFact]
    public async Task Without_an_answer_nothing_is_claimed_and_the_user_may_go_on()
    {
        await OpenAmongFriendsAsync("lea");
        server.Hold("GET /api/me/referents");
        server.Hold("GET /api/me/alert-recipients");
        app.popupManager.OpenPopup<PopupAlert>();
        await PressAsync("AlertType_Crisis");
        await CountAsync(5);
        Assert.True(Sees("PopupAlert_State_LoadingSlowly"));
        server.Release();
        await SeeAsync("PopupAlert_State_Ready");

        server.Cut(Send);
        await PressAsync("PopupAlert_Send");
        // Five seconds of countdown and five of waiting for the cut server. Only then does the
        // popup admit the delay and let the user go on.
        await CountAsync(10);
        Assert.True(Sees("PopupAlert_State_SendingSlowly"));
        await PressAsync("PopupLock_GoOn");
        Assert.Null(app.popupManager.topPopup);
        // The popup is closed, but the sending continues. Its next attempt meets this refusal, and
        // the outcome has to bring the message back by itself.
        server.Refuse(Send, 429);
        await SeeAsync("PopupAlert_RateLimited");
        await PressAsync("Global_Ok");

        server.LoseAnswer(Send);
        await PressAsync("PopupAlert_Send"); // it is there again
        await CountAsync(10);
        // During the countdown Escape did nothing, but here the sending already takes long and it
        // closes the popup. The window still asks before closing, as the outcome is not known.
        PressKey(PhysicalKey.Escape);
        Assert.Null(app.popupManager.topPopup);
        PressWindowClose();
        await PressAsync("LeaveQuestion_Stay");
        window.WindowState = WindowState.Minimized;
        server.Mend();
        await SeeAsync("partie vers 2 personnes");
        Assert.Equal(WindowState.Normal, window.WindowState); // whoever has put it away still waits for this
        // Two older alerts and this one make three. The request whose answer was lost must not
        // have produced another when it was repeated.
        Assert.Equal(3, (await new WebServiceApiAlertsList().ReadAsync())!.items.Count); // two are older
    }

    [AvaloniaFact]
    public async Task After_a_sleep_no_alert_leaves_and_none_is_lost_with_the_window_unasked()
    {
        await ChooseAsync("AlertType_Crisis");
        await PressAsync("PopupAlert_Send");
        await CountAsync(2);
        // Three minutes in a single jump look like a computer that was asleep. The countdown must
        // not take them for its remaining seconds and send.
        await PassAsync(TimeSpan.FromMinutes(3));
        await SeeAsync("PopupAlert_CancelledBySleep");

        await PressAsync("PopupAlert_Send");
        PressWindowClose();
        await SeeAsync("PopupAlert_Leave_Title");
        // While the question is open the countdown stands still, so 20 seconds send nothing. The
        // three seconds after Escape are fewer than five and send nothing either.
        await CountAsync(20);
        PressKey(PhysicalKey.Escape);
        await CountAsync(3);
        Assert.Empty(server.Calls(Send));
        server.Cut(Send);
        PressWindowClose();
        await PressAsync("PopupAlert_Leave_Send");
        await CountAsync(5);
        // An alert that could not leave for three hours is given up, and the user is told, instead
        // of being sent once the connection returns.
        await PassAsync(TimeSpan.FromHours(3));
        server.Mend();
        await SeeAsync("PopupAlert_TooLate");
        await PressAsync("Global_Ok");

        // Earlier attempts are forgotten, so that the empty list at the end speaks for this last
        // alert alone.
        server.ForgetCalls();
        await PressAsync("PopupAlert_Send");
        var isClosed = false;
        window.Closed += (_, _) => isClosed = true;
        PressWindowClose();
        await PressAsync("PopupAlert_Leave_Close");
        await UntilAsync(() => isClosed);
        Assert.Empty(server.Calls(Send));
    }

    [AvaloniaFact]
    public async Task What_became_of_an_alert_that_ended_with_the_program_is_told_once_at_the_next_start()
    {
        server.Cut(Send);
        // After 2 seconds the countdown is still running, so the alert had not left. After 6 it is
        // over and the request is stuck at the cut server. The two cases are told in different
        // words.
        foreach (var (seconds, told) in new[] { (2, "s’est arrêté avant (12/03"), (6, "s’est arrêté pendant l’envoi (12/03") })
        {
            await ChooseAsync("AlertType_Crisis");
            await PressAsync("PopupAlert_Send");
            await CountAsync(seconds);
            await OpenHomeAgainAsync();
            await SeeAsync(told);
            await PressAsync("Global_Ok");
        }
        // A further start brings no message, since each outcome is told once.
        await OpenHomeAgainAsync();
        await PassAsync(TimeSpan.FromSeconds(5));
        Assert.Null(app.popupManager.topPopup);

        async Task OpenHomeAgainAsync()
        {
            await OpenAsAsync();
            await app.menuManager.OpenAsync<App.MenuHome>();
        }
    }

    [AvaloniaFact]
    public async Task Who_stops_being_an_emergency_contact_while_the_list_is_open_is_named_and_nobody_who_was_left_out_takes_their_place()
    {
        await ChooseAsync("AlertType_NotWell");
        // The block comes from the friend's own account after the list was loaded, so the popup
        // still shows him ticked. He must be named among those not reached.
        await BlockLeaAsync("paul");
        await PressAsync("PopupAlert_Send");
        await CountAsync(5);
        await SeeAsync("partie vers 1 personne. Injoignable pour l’instant\u00a0: Mamie Jeanne, Paul Moreau.");
        await PressAsync("Global_Ok");

        await PressAsync("Alert_Button");
        await PassAsync(TimeSpan.FromSeconds(1));
        await PressAsync("AlertType_NotWell");
        // One contact is unticked by hand, and the last ticked one then blocks the user. With
        // nobody left the alert is refused, and the reloaded list must not tick the one who was
        // left out.
        await PressAsync("Mamie Jeanne");
        await BlockLeaAsync("nadia");
        await PressAsync("PopupAlert_Send");
        await CountAsync(5);
        await SeeAsync("PopupAlert_RecipientsGone");
        await PressAsync("Global_Ok");
        await UntilAsync(() => !Sees("Nadia"));
        Assert.False((await FindAsync<CheckBox>("Mamie Jeanne")).IsChecked);

        static async Task BlockLeaAsync(string pseudo)
        {
            using var other = await ChatPartner.SignInAsync(LocalServer.address, pseudo);
            // Looks for the name in the raw JSON of each relationship and takes its id from there.
            var link = (await other.ListAsync("/api/relationships?status=accepted")).Find(link => $"{link}".Contains("Léa"));
            await other.PostAsync($"/api/relationships/{link.GetProperty("id")}/block", new { });
        }
    }

    [AvaloniaFact]
    public async Task Who_is_signed_out_while_an_alert_leaves_still_learns_what_became_of_it()
    {
        await ChooseAsync("AlertType_Crisis");
        server.Refuse(Send, 401);
        // The refused request and the revoked refresh together end the session in the middle of
        // sending. The outcome of the alert has to come first, and the end of the session only
        // after it is closed.
        server.Refuse("/auth/refresh", 410, "refresh_revoked");
        await PressAsync("PopupAlert_Send");
        await CountAsync(5);
        await SeeAsync("PopupAlert_Error");
        Assert.False(Sees("PopupSessionEnded_Body"));
        await PressAsync("Global_Ok");
        await SeeAsync("PopupSessionEnded_Body");
        await PressAsync("Global_Ok");
        server.Mend();
        await SignInAsync("lea");
        await SeeAsync<App.MenuHome>();

        await PressAsync("Alert_Button");
        await PassAsync(TimeSpan.FromSeconds(1));
        await PressAsync("AlertType_Crisis");
        // The alert may have arrived although no answer came. After the sign-out the program may
        // therefore claim neither success nor failure, and says that it is unsure.
        server.LoseAnswer(Send);
        await PressAsync("PopupAlert_Send");
        await CountAsync(10);
        Assert.True(Sees("PopupAlert_State_SendingSlowly"));
        // The $ keeps the fault to the user's own record and spares the longer paths under it.
        server.Refuse("GET /api/me$", 401);
        server.Refuse("/auth/refresh", 410, "refresh_revoked");
        await app.userManager.FetchUserDataAsync();
        await SeeAsync("PopupSessionEnded_Body");
        await PressAsync("Global_Ok");
        await SeeAsync("MenuLogin_Login");
        await SeeAsync("PopupAlert_Unsure");
    }

    [AvaloniaFact]
    public async Task Whoever_was_left_out_stays_unticked_and_whoever_accepts_an_invitation_later_is_ticked()
    {
        await OpenAsAsync("lea");
        await app.menuManager.OpenAsync<MenuAlertDefaults>();
        // The blanks around the text are cut off, while the tags are kept as plain letters, as the
        // press on the new entry shows.
        await FillAsync("MenuAlertDefaults_NewAlert", "  <b>Viens</b> ");
        await PressAsync("MenuAlertDefaults_Add", times: 2);
        await PressAsync("<b>Viens</b>");
        await PressAsync("Paul");
        await PressAsync("Global_Save");
        await UntilAsync(() => app.popupManager.topPopup == null);
        Assert.Single(server.Calls("POST /api/me/alert-types"));

        await app.menuManager.OpenAsync<MenuReferents>();
        await PressAsync("MenuReferents_Add");
        await PressAsync("MenuReferents_Invite_ByEmail");
        // The first three tries are turned away with the popup left open, so each following one
        // simply fills the same fields again.
        await InviteAsync(" ", "leon@example.org", "PopupInviteReferent_Error_NoName");
        await InviteAsync("Léon", "leon@.org", "PopupInviteReferent_Error_BadEmail");
        await InviteAsync("Léon", app.userManager.email!, "PopupInviteReferent_Error_SelfInvite");
        await InviteAsync("Léon", "leon@example.org", "PopupInviteReferent_Sent_Title");
        await PressAsync("Global_Ok");
        var link = ReadLink();
        // The invited person answers outside the program, on the page behind the link: first the
        // phone number, then the six characters that follow "Tovin : " in the letter.
        await AnswerPageAsync("phone", "06 39 98 01 47");
        await AnswerPageAsync("code", ReadLetter().Split("Tovin : ")[1][..6]);
        await PressAsync("Retirer Mamie Jeanne");
        await PressAsync("MenuReferents_Delete_Confirm");
        await FindAsync<Button>("Retirer Léon");

        app.popupManager.OpenPopup<PopupAlert>();
        await PressAsync("<b>Viens</b>");
        var popup = await SeeAsync<PopupAlertRecipients>();
        // One contact was unticked before the invitation and stays so. The new one is ticked
        // although the choice was saved before he accepted. Names are cut at the first blank or
        // comma.
        Assert.Equal(
            [("Léon", true), ("Nadia", true), ("Paul", false)],
            popup._recipients.Children.OfType<CheckBox>().Select(row => (AutomationProperties.GetName(row)!.Split(' ', ',')[0], row.IsChecked == true)));

        async Task AnswerPageAsync(string field, string value)
        {
            using var form = new FormUrlEncodedContent([new(field, value)]);
            Assert.Equal(HttpStatusCode.OK, (await browser.PostAsync(link, form)).StatusCode);
        }
    }

    [AvaloniaFact]
    public async Task Without_an_emergency_contact_the_way_to_one_is_offered_and_a_failure_is_not_taken_for_that()
    {
        var fault = server.Refuse("GET /api/me/referents");
        await ChooseAsync("AlertType_Lost", "hugo");
        await SeeAsync("PopupAlert_LoadError");
        await PressAsync("Global_Ok");
        // Lifts this one fault. The same press now finds that there really is no contact and
        // offers the way to add one.
        fault.Dispose();
        await PressAsync("AlertType_Lost");
        await PressAsync("PopupAlert_NoReferent_Add");
        await PressAsync("MenuReferents_Invite_HasApp");
        await SeeAsync<MenuRelationshipRequest>();
        Assert.Null(app.popupManager.topPopup);

        server.Refuse("GET /api/me/alerts$");
        await app.menuManager.OpenAsync<MenuAlertHistory>();
        await SeeAsync("Social_Error_Generic");
        server.Mend();
        await PressAsync("Global_Retry");
        await SeeAsync("MenuAlertHistory_Empty");
    }

    [AvaloniaFact]
    public async Task Own_messages_that_did_not_come_are_missed_and_can_be_asked_for_again()
    {
        await OpenAsAsync("lea");
        await new WebServiceApiAlertTypeCreate("Trop de monde").RunAsync();
        server.Cut("GET /api/me/alert-types");
        // The user's own message exists only on the server, which does not answer. The built-in
        // ones must be offered all the same, with a note that some are missing.
        app.popupManager.OpenPopup<PopupAlert>();
        await SeeAsync("PopupAlert_TypesMissing");
        Assert.True(Sees(AlertTypes.ALL[0].DisplayName()));
        server.Mend();
        await PressAsync("Global_Retry");
        await SeeAsync("Trop de monde");
        Assert.False(Sees("PopupAlert_TypesMissing"));
    }

    private async Task ChooseAsync(string type, string pseudo = "lea")
    {
        await OpenAmongFriendsAsync(pseudo);
        app.menuManager.Open(MenuId.MenuHome);
        await PressAsync("Alert_Button");
        await PassAsync(TimeSpan.FromSeconds(1));
        await PressAsync(type);
    }

    /// <summary>Whoever is signed in nowhere gets no alert.</summary>
    private async Task OpenAmongFriendsAsync(string pseudo)
    {
        await OpenAsAsync(pseudo);
        // Only these two become reachable. The third contact in the list has no computer in use,
        // which is why the reports name her as out of reach.
        foreach (var friend in new[] { "nadia", "paul" })
        {
            using var other = await ChatPartner.SignInAsync(LocalServer.address, friend);
            await other.UseComputerAsync();
        }
    }

    /// <summary>
    /// Single seconds are needed here, because one long jump would be taken for a sleep and cancel
    /// the countdown.
    /// </summary>
    private async Task CountAsync(int seconds)
    {
        for (var second = 0; second < seconds; second++)
            await PassAsync(TimeSpan.FromSeconds(1));
    }

    private async Task InviteAsync(string name, string email, string told)
    {
        await FillAsync("PopupInviteReferent_Name", name);
        await FillAsync("PopupInviteReferent_Email", email);
        await PressAsync("PopupInviteReferent_Send");
        await SeeAsync(told);
    }
}
