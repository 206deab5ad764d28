/*
 * Checks that nothing of one account reaches the next, for each way in which accounts change
 * hands. The theory fills the account with a secret text, proves that FindSecretAsync can find it,
 * sets sounds, notices, a countdown and the microphone going, and leaves one read unanswered.
 * HandOverAsync then changes the account, after which the late answer is let in and the same
 * search must come back empty. The order matters: without the first search, an empty second one
 * would say nothing.
 */
using Avalonia.Headless.XUnit;
using Tovin.Accounts;
using Tovin.Ambiances;
using Tovin.App;
using Tovin.Calendar;
using Tovin.Documents;
using Tovin.Gallery;
using Tovin.Notifications;
using Tovin.Reflective;
using Tovin.Social;
using Tovin.TodoLists;
using Tovin.Voice;
using Type = Tovin.Notifications.NotificationsManager.Type;

namespace Tovin.Tests.Journeys;

/// <summary>Somebody leaves a secret in every feature and everything running. Then the computer is the next account's.</summary>
public sealed class NextAccountJourneys : Journey
{
    private const string Secret = "Zéphyrine";

    /// <summary>
    /// The screens that must show the secret before the change, in the order in which
    /// FindSecretAsync visits them, since the comparison heeds order.
    /// </summary>
    private static readonly MenuId[] ScreensWithSecret =
        [MenuId.MenuAgenda, MenuId.MenuWidgetToDoLists, MenuId.MenuWidgetMyInfos, MenuId.MenuWidgetPreRecordedMessages];

    private readonly IMicrophone _formerMicrophone = IMicrophone.current;
    private readonly SampleMicrophone _microphone = new();

    /// <summary>
    /// Set in the constructor, before a test starts the program. IMicrophone.current is static and
    /// would outlive the test, so DisposeAsync puts the former one back, after the base has cleaned
    /// up.
    /// </summary>
    public NextAccountJourneys() => IMicrophone.current = _microphone;

    public enum Way { SignOut, SignOutAfterRestart, Deletion, IntoDemo, OutOfDemo, SessionEndedWhileClosed, SameNameOnAnotherServer }

    public override async ValueTask DisposeAsync()
    {
        await base.DisposeAsync();
        IMicrophone.current = _formerMicrophone;
    }

    [AvaloniaTheory]
    [InlineData(Way.SignOut)]
    [InlineData(Way.SignOutAfterRestart)]
    [InlineData(Way.Deletion)]
    [InlineData(Way.IntoDemo)]
    [InlineData(Way.OutOfDemo)]
    [InlineData(Way.SessionEndedWhileClosed)]
    [InlineData(Way.SameNameOnAnotherServer)]
    public async Task The_next_account_sees_and_hears_nothing_of_the_former_one(Way way)
    {
        await StartAsAsync("admin");
        if (way == Way.OutOfDemo)
            await app.EnterDemoAsync();
        await LeaveSecretsAsync();
        Assert.Equal(ScreensWithSecret, await FindSecretAsync());
        await SetEverythingGoingAsync();
        var held = server.Hold("GET /api");
        var late = app.userManager.todoLists.FetchAsync();
        await UntilAsync(() => server.isHolding);
        // Reads from here on pass, while the one already caught stays held until held is disposed.
        // The next account can thus load while the former one's lists are still on their way.
        server.Let("GET /api");

        await HandOverAsync(way);
        await SeeAsync<MenuHome>();
        // The former account's answer arrives only now, with the next account already on its home
        // screen. This is the moment when it could land in the wrong lists.
        held.Dispose();
        await late;
        await UntilAsync(() => app.account.isLoaded && !_microphone.isOpen);

        Assert.DoesNotContain(SoundService.instance.playing, sound => sound.loop);
        Assert.Equal(Countdown.State.Idle, app.countdown.state);
        // Reads the same key, 1, that LeaveSecretsAsync wrote to. Joining the two texts checks
        // both drafts at once, as the sum is empty only if both are.
        Assert.Equal("", app.account.Get<Drafts>().Of(1).text + app.account.Get<ReflectiveDrafts>().GetTyped(1));
        Assert.Empty(await FindSecretAsync());
        // Longer than the reminder set 10 minutes ahead and the countdown of 600 seconds, which is
        // also 10 minutes. Either would have gone off by now if it had survived the change.
        await PassAsync(TimeSpan.FromMinutes(11));
        Assert.Empty(stage.desktop.notices);
        Assert.Null(app.popupManager.topPopup);
        Assert.DoesNotContain(Secret, File.ReadAllText(Path.Combine(AppPaths.data, "log.txt")));
    }

    private async Task LeaveSecretsAsync()
    {
        await new WebServiceApiCalendarCreateEvent(new()
        {
            ["title"] = Secret,
            ["start"] = CalendarTime.ToText(Clock.Now.AddHours(1)),
            ["end"] = CalendarTime.ToText(Clock.Now.AddHours(2)),
        }).RunAsync();
        await app.userManager.todoLists.SaveAsync(() => new WebServiceApiTodoCreateList(new(Secret, null, false), null), null);
        await new WebServiceApiDocumentAddText(new(Secret), Secret).RunAsync();
        // The event and the document were created by bare requests, so the managers have to fetch
        // them before a screen can show them.
        await Task.WhenAll(app.calendarManager.LoadAsync(), app.userManager.FetchDocumentsAsync());
        new ReadyMessages(app.account).AddWritten(Secret);
        app.account.Get<Drafts>().Of(1).SetText(Secret);
        app.account.Get<ReflectiveDrafts>().SetTyped(1, Secret);
    }

    private async Task SetEverythingGoingAsync()
    {
        var notifications = app.notificationsManager;
        notifications.notices.Show("shown", Secret, Secret);
        notifications.ScheduleLocal(Type.AgendaReminder, Secret, Secret, Clock.UtcNow.AddMinutes(10));
        app.countdown.Start(600);
        AppPermissions.Set(AppPermissions.Kind.Microphone, true);
        await notifications.preferences.SetEnabledAsync(Type.NoiseAlert, true);
        app.popupManager.OpenPopup<PopupPlayAmbiance>().Init(BuiltinAmbiances.GetComposition(AmbianceCatalog.packaged.compositions[0]));
        // Waits until the microphone, a notice and a looping sound are really there. Otherwise
        // their absence after the change would prove nothing.
        await UntilAsync(() => _microphone.isOpen && stage.desktop.notices.Count > 0 && SoundService.instance.playing.Any(sound => sound.loop));
    }

    private async Task HandOverAsync(Way way)
    {
        // Kept before a restart, because stage.desktop is another object afterwards.
        // StartOnSameDesktop copies the old notices over, as a real desktop still shows them when
        // the program has been closed.
        var desktop = stage.desktop;
        switch (way)
        {
            case Way.SignOutAfterRestart:
                StartOnSameDesktop();
                await SeeAsync<MenuHome>();
                Assert.Contains(stage.desktop.notices, notice => notice.title == Secret);
                await app.LeaveAccountAsync();
                Assert.Empty(stage.desktop.notices);
                break;
            case Way.SignOut:
                await app.LeaveAccountAsync();
                break;
            case Way.Deletion:
                app.userManager.DeleteAccount();
                break;
            case Way.IntoDemo:
                await app.EnterDemoAsync();
                // The ways into and out of the demo return here, as no sign-in follows them. The
                // others go on to MenuLogin below.
                return;
            case Way.OutOfDemo:
                await app.LeaveDemoAsync();
                return;
            case Way.SessionEndedWhileClosed:
                // Built while the refresh token is still at hand, but sent after End, so that the
                // closed program learns of it only at its next start.
                var logout = new WebServiceApiAuthLogout(app.authManager.refreshToken!);
                End();
                Assert.True(await logout.RunAsync());
                time.Advance(TimeSpan.FromHours(2)); // until the access token has lapsed too
                StartOnSameDesktop();
                break;
            case Way.SameNameOnAnotherServer:
                End();
                await UseOtherServerAsync();
                StartOnSameDesktop();
                break;
        }
        await SeeAsync<MenuLogin>();
        app.popupManager.CloseAll();
        // On the other server the same name, "admin", is a different account, so data kept by name
        // alone would show up. The other ways sign in as somebody else.
        await SignInAsync(way == Way.SameNameOnAnotherServer ? "admin" : "hugo");

        void StartOnSameDesktop()
        {
            Start();
            stage.desktop.notices.AddRange(desktop.notices);
        }
    }

    private async Task<List<MenuId>> FindSecretAsync()
    {
        var found = new List<MenuId>();
        // Three more screens are searched than are expected to show the secret, so that a find
        // there fails the test before the change as well as after it.
        foreach (var screen in ScreensWithSecret.Concat([MenuId.MenuSocial, MenuId.MenuNotifications, MenuId.MenuHome]))
        {
            await app.menuManager.StartOverAsync(screen);
            await stage.SettleAsync();
            // The secret list was created without an event, so it is looked for under the tab for
            // standalone lists.
            if (screen == MenuId.MenuWidgetToDoLists)
                await PressAsync("MenuWidgetTodoLists_Tab_Standalone");
            await stage.SettleAsync();
            if (Sees(Secret))
                found.Add(screen);
        }
        return found;
    }
}
