/*
 * Drives screens against a test server that answers nonsense, sends dates at the very end of the
 * calendar, or keeps a request waiting. The first test walks through Screens, and has to break and
 * mend the server anew in its loop, since pressing retry needs a working server. ShowAsync is the
 * way onto a screen for the first two tests: it clears popups and the call log before it opens the
 * screen, so that the calls counted afterwards are that screen's own.
 */
using System.Text.RegularExpressions;
using Avalonia;
using Avalonia.Headless.XUnit;
using Avalonia.Input;
using Tovin.Gallery;
using Tovin.Social;

namespace Tovin.Tests.Journeys;

/// <summary>Every screen, a new one too, with a server that is of no use.</summary>
public sealed class LyingServerJourneys : ProgramTest
{
    /// <summary>What is read on the side: without it a screen only lacks a button or a count.</summary>
    private static readonly string[] SideReads = ["/api/help", "/api/app-guides", "/api/notifications?unread_only=true", "/api/push", "/api/ws"];

    /// <summary>These have something of their own to show, and read again by themselves.</summary>
    private static readonly MenuId[] WithoutRetry = [MenuId.MenuHome, MenuId.MenuSocial];

    /// <summary>
    /// Built from the enum and the gallery's scenes, so a new MenuId is tested as soon as a scene
    /// carries its name as Subject.
    /// </summary>
    private static IEnumerable<MenuId> Screens =>
        Enum.GetValues<MenuId>().Where(id => id != MenuId.MenuIntro && Scenes.all.Any(scene => scene.Subject == $"{id}"));

    [AvaloniaFact]
    public async Task A_screen_that_is_answered_with_nonsense_offers_to_try_again_and_recovers()
    {
        Open(new Size(360, 400)); // a small picture is drawn faster
        server.Answer("GET /api", "{}"); // from the sign-in on, so that no screen has anything to fall back on
        server.Let("/api/me$");
        await stage.SignInAsync();
        await stage.SettleAsync();
        var silent = new List<string>();
        foreach (var screen in Screens)
        {
            // Mend in an earlier round has lifted the nonsense, so it is set again before the next
            // screen reads.
            server.Answer("GET /api", "{}");
            await ShowAsync(screen);
            Assert.False(app.shell.busyLock.isLocked, $"{screen} stays locked");
            var reads = server.Calls("GET /api").Where(call => !SideReads.Any(call.Is)).ToList();
            if (!Sees("Global_Retry"))
            {
                // Collected instead of asserted, so that one run names all the silent screens. A
                // screen that made side reads only has nothing to report and passes.
                if (reads.Count > 0 && !WithoutRetry.Contains(screen))
                    silent.Add($"{screen}: {string.Join(", ", reads)}");
                continue;
            }
            server.Mend();
            await PressAsync("Global_Retry");
            await stage.SettleAsync();
            Assert.False(Sees("Global_Retry"), $"{screen} does not recover");
        }
        Assert.True(silent.Count == 0, "These do not tell that a read has failed:\n" + string.Join('\n', silent));
    }

    [AvaloniaFact]
    public async Task Events_on_the_last_day_of_all_break_neither_the_agenda_nor_its_copy_on_the_disk()
    {
        // The time of day is kept: 2031-05-04T09:00 becomes 9999-12-31T09:00. That is the last day
        // a DateTime can hold, so code that adds a day to it would throw.
        server.Garble("GET /api/calendar/events", answer => Regex.Replace(answer, @"20\d\d-\d\d-\d\d", "9999-12-31"));
        await OpenAsAsync("lea");
        await ShowAsync(MenuId.MenuAgenda);
        await SeeAsync("MenuAgenda_OfflineUnknown");
        Pass(TimeSpan.FromSeconds(2));
    }

    [AvaloniaTheory]
    [InlineData("GET /api/me/contact-categories", true)]
    [InlineData("DELETE /api/relationships", false)]
    public async Task The_user_may_leave_a_screen_that_is_slow_to_read_but_not_one_that_writes(string slow, bool mayLeave)
    {
        await OpenAsAsync("lea");
        await app.menuManager.OpenAsync<MenuSocial>();
        server.Hold(slow);
        app.menuManager.Open<MenuContactCategories>();
        await SeeAsync<MenuContactCategories>();
        // Opening the screen only reads, so the row with DELETE has to start a write itself. It is
        // not awaited here, because the server is holding it.
        if (!mayLeave)
            app.Run(() => app.SaveAsync(new WebServiceApiRelationshipDelete(1)));
        await UntilAsync(() => server.isHolding);
        Pass(TimeSpan.FromSeconds(Form.QuietSeconds));
        await SeeAsync<PopupLock>();
        PressKey(PhysicalKey.Space); // whoever is still typing stays
        Assert.IsType<PopupLock>(app.popupManager.topPopup);

        PressKey(PhysicalKey.Escape);
        await stage.SettleAsync();
        // For the slow read, Escape leads back to MenuSocial and lifts the lock. For the write,
        // the screen and the lock must both still be there.
        Assert.Equal(mayLeave, app.menuManager.currentMenu is MenuSocial);
        Assert.Equal(mayLeave, !app.shell.busyLock.isLocked);
    }

    private async Task ShowAsync(MenuId screen)
    {
        while (app.popupManager.topPopup is { } popup)
            popup.ClosePopup();
        server.ForgetCalls();
        await app.menuManager.StartOverAsync(screen);
        await stage.SettleAsync();
    }
}
