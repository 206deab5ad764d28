/*
 * Checks what happens at the ends of things: an account that is left, a server that is silent, an
 * answer that is no answer. Tests that make the server misbehave call UseOtherServerAsync before
 * Start and then steer it with Hold, Refuse and Answer. Time is moved by hand, so a stall costs no
 * real waiting. The later tests call the managers and web services directly, since their results
 * matter more than the screen, and the last runs a second server to see that it is not asked.
 */
using Avalonia;
using Avalonia.Headless;
using Avalonia.Headless.XUnit;
using Avalonia.Input;
using Tovin.Accounts;
using Tovin.App;
using Tovin.Calendar;

namespace Tovin.Tests.Journeys;

/// <summary>Nothing outlives its screen or its account, and nobody waits for a server that stalls or lies.</summary>
public class LifetimeJourneys : Journey
{
    [AvaloniaFact]
    public async Task The_next_user_gets_nothing_of_the_one_before()
    {
        await StartAsAsync("lea");
        // Kept from before, because the program has another menu and account afterwards, and it is
        // the old ones that must have ended.
        var (home, account) = (app.menuManager.currentMenu!, app.account);
        // Transitions take time now, so the next calls overlap; it is shared by the whole program
        // and set back as soon as they are under way.
        Tween.isInstant = false;
        app.menuManager.Open<MenuAgenda>();
        app.menuManager.Open<MenuHome>(); // in the middle of the transition
        // Not awaited: the account is left while this menu is still opening. Later it must have
        // completed all the same, and not hang.
        var late = app.menuManager.OpenAsync<MenuQuestions>();
        Tween.isInstant = true;
        app.Run(app.LeaveAccountAsync);
        Assert.True(home.lifetime.hasEnded && account.hasEnded);
        Assert.Empty(app.calendarManager.allItems);
        Assert.Empty(app.userManager.tags.tagList);

        await SignInAsync("admin");
        await SeeAsync<MenuHome>();
        Assert.True(late.IsCompleted);
        Assert.False(Sees("Léa"));
        // A transition that was broken off must not leave its screen behind the new one.
        Assert.Single(window.root.menus.Children);
    }

    [AvaloniaFact]
    public async Task A_server_that_stalls_holds_the_home_screen_for_a_moment_only()
    {
        await UseOtherServerAsync();
        server.Hold("GET /api");
        Start();
        await SignInAsync("lea");
        string[] sideBySide = ["GET /api/me", "GET /api/me/favorites", "GET /api/tags", "GET /api/calendar/events"];
        // All four have to be out while none is answered, which shows that they do not wait for
        // one another. The part after the question mark is cut off before comparing.
        await UntilAsync(() => sideBySide.All(server.calls.Select(call => $"{call.method} {call.path.Split('?')[0]}").Contains));

        time.Advance(TimeSpan.FromSeconds(1.5));
        await SeeAsync("Léa");
        // The home screen greets the user although the account has not finished loading.
        Assert.False(app.account.isLoaded);
    }

    [AvaloniaFact]
    public async Task The_busy_lock_keeps_mouse_and_keyboard_from_what_lies_below()
    {
        await UseOtherServerAsync();
        await StartAsAsync("lea");
        server.Refuse("DELETE /api/account");
        // With the refusal above, the answer first waits and then fails: the lock stays up until
        // Release.
        server.Hold("DELETE /api/account");
        var settings = app.popupManager.OpenPopup<PopupParameters>();
        await PressAsync("PopupParameters_DeleteAccount");
        await PressAsync("PopupConfirm_DeleteAccount_Valid");

        // Would press whatever has the focus, if the lock had left it below.
        PressKey(PhysicalKey.Space);
        AvaloniaHeadlessPlatform.ForceRenderTimerTick();
        // One click on a control of the settings, and one in the corner of the window, beside
        // them.
        foreach (var place in new[] { settings._language.TranslatePoint(new Point(20, 20), window)!.Value, new Point(4, 4) })
        {
            window.MouseDown(place, MouseButton.Left);
            window.MouseUp(place, MouseButton.Left);
        }
        Assert.IsType<PopupLock>(app.popupManager.topPopup);
        Assert.True(settings.isOpen);

        server.Release();
        await PressAsync("OK");
        // Once the failure is acknowledged the keyboard must be back in the settings, not lost
        // with the popups that closed.
        Assert.True(settings.IsKeyboardFocusWithin);
    }

    [AvaloniaFact]
    public async Task An_answer_without_what_it_must_hold_has_failed()
    {
        await UseOtherServerAsync();
        await StartAsAsync("lea");
        // Empty JSON, a page instead of JSON, nothing at all, and a page with an error status:
        // even a 200 must count as a failure when the content is missing.
        foreach (var (lie, status) in new[] { ("{}", 200), ("<html>", 200), ("", 200), ("<html>", 404) })
        {
            server.Answer("", lie, status);
            Assert.True((await app.userManager.SaveProfileAsync(("firstname", "Zoé"))).hasFailed);
            Assert.True((await app.userManager.FetchUserDataAsync()).hasFailed);
            Assert.False(await new WebServiceApiDeleteAccount().RunAsync());
            // The name sent was "Zoé"; without a proper answer the profile keeps what it had.
            Assert.Equal("Léa", app.userManager.profile.FirstName);
        }
        server.Answer("", "<html>Blocked</html>", 403);
        // A 403 with a page in it does not come from the program's server, so it is a network
        // error and not a wrong password.
        Assert.Equal("network_error", (await app.authManager.LoginWithEmailAsync("lea", "bienvenue")).errorCode);
        // The tokens are there but the user is empty, which is not enough to be signed in.
        server.Answer("", """{"token": "a", "refresh_token": "b", "user": {}}""");
        Assert.False((await app.authManager.LoginWithEmailAsync("lea", "bienvenue")).ok);
    }

    [AvaloniaTheory]
    [InlineData(403, """{"error": "forbidden"}""", false)]
    [InlineData(401, """{"error": "unauthorized"}""", false)]
    [InlineData(403, "<html>Blocked by the proxy</html>", true)]
    [InlineData(200, "{}", true)]
    public async Task Tokens_go_when_the_server_itself_refuses_them(int status, string body, bool areKept)
    {
        await UseOtherServerAsync();
        await StartAsAsync("lea");
        // The dollar sign ends the path, so requests below it, such as the favorites, are answered
        // as usual.
        server.Answer("GET /api/me$", body, status);
        Start();
        await SeeAsync(areKept ? "MenuIntro_Retry" : "MenuLogin_Password");
        // A 401 or 403 with a JSON error costs the tokens and leads to the sign-in. A proxy's page
        // or an empty object proves nothing, so they are kept and a retry is offered.
        Assert.Equal(areKept, SecureStorage.Get(SecureStorage.KEY_AUTH_REFRESH_TOKEN) != null);
    }

    [AvaloniaFact]
    public async Task Files_come_from_the_server_alone_and_within_their_limit()
    {
        await UseOtherServerAsync();
        var stranger = new Wire();
        var elsewhere = await StartServerAsync(stranger);
        await StartAsAsync("lea");
        var picture = app.userManager.avatar.AvatarUrl!;
        stranger.Answer("", "icon");
        var host = new Uri(elsewhere).Authority;

        Assert.NotEmpty((await new WebServiceDownload(picture, 1_000_000).ReadAsync())!);
        // The same picture as before, so it is the limit of 100 bytes alone that makes this null.
        Assert.Null(await new WebServiceDownload(picture, 100).ReadAsync());
        // A full address, one without a scheme, one that would turn the server's own name into a
        // user name if appended to it, and a local file.
        foreach (var address in new[] { elsewhere + "/a", $"//{host}/a", $"@{host}/a", "file:///etc/passwd" })
            Assert.Null(await new WebServiceDownload(address, 100).ReadAsync());
        // Null alone could mean a failed request; this shows that none was sent. It has to stand
        // before the next call, which does go there.
        Assert.Empty(stranger.calls);
        Assert.Equal("icon"u8.ToArray(), await new WebServiceDownload(elsewhere + "/a", 100, mayBeOutside: true).ReadAsync());
    }
}
