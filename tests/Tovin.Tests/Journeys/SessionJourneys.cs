/*
 * Follows a session through restarts, lapsed tokens, a second window, an end set by the server,
 * and the deletion of the account. The tests move the clock past the life of the access token, 16
 * minutes being enough, because only a renewal shows the program that the server has ended its
 * session. PassAsync is used while the program is open, and time.Advance where it has been ended
 * first. Start and End stand for opening and closing the program, and what must last is checked
 * after them.
 */
using System.Net.Http.Json;
using Avalonia.Headless.XUnit;
using Tovin.Accounts;
using Tovin.App;
using Tovin.Calendar;

namespace Tovin.Tests.Journeys;

/// <summary>What becomes of a session: restarts, renewals and its end.</summary>
public sealed class SessionJourneys : Journey
{
    [AvaloniaFact]
    public async Task A_start_signs_in_by_itself_and_a_lapsed_token_is_renewed_once()
    {
        await UseOtherServerAsync();
        await StartAsAsync("lea");
        server.ForgetCalls(); // before the wait: the unread badge may be the first to meet the lapsed token
        await PassAsync(TimeSpan.FromMinutes(16));
        // Ten calls meet the lapsed token at the same time. They must share one renewal, so the
        // server may see a single refresh and no call may fail.
        var asked = Enumerable.Range(0, 10).Select(_ => new WebServiceApiGetMe()).ToList();
        await Task.WhenAll(asked.Select(call => call.RunAsync()));
        Assert.DoesNotContain(asked, call => call.hasFailed);
        Assert.Single(server.Calls("POST /auth/refresh"));

        await PassAsync(TimeSpan.FromDays(30));
        Start();
        await SeeAsync<MenuHome>();

        server.Cut(); // the network goes in the middle of a start
        // Only the first request of a start gets through and the rest is cut. Retrying must lead
        // back to the same message until the line is mended.
        server.Let("GET /startup");
        Start();
        await SeeAsync("MenuIntro_Unreachable_Title");
        await PressAsync("MenuIntro_Retry");
        await SeeAsync("MenuIntro_Unreachable_Title");
        server.Mend();
        await PressAsync("MenuIntro_Retry");
        await SeeAsync<MenuHome>();
    }

    [AvaloniaFact]
    public async Task A_second_window_takes_neither_the_session_nor_the_pushes_of_the_first_and_signs_out_when_it_closes()
    {
        await StartAsAsync("lea");
        var device = app.firebaseManager.deviceId;
        BecomeSecondCopy();
        // Both values are noted while the second copy is active. Afterwards the first must find
        // its own token and device id unchanged.
        var second = (app.firebaseManager.deviceId, token: SecureStorage.Get(SecureStorage.KEY_AUTH_REFRESH_TOKEN));
        BecomeCopy();

        Assert.Null(second.token);
        Assert.NotEqual(device, second.deviceId);
        Assert.NotNull(SecureStorage.Get(SecureStorage.KEY_AUTH_REFRESH_TOKEN));
        Assert.Equal(device, app.firebaseManager.deviceId);

        BecomeSecondCopy();
        // Closing a second copy signs it out, which is why exactly one logout is expected here.
        // The first copy keeps its session when it closes.
        End();
        Assert.Single(server.Calls("POST /auth/logout"));
        BecomeCopy();

        static void BecomeSecondCopy()
        {
            // Holds the first window's lock with FileShare.None while claiming, so the claim finds
            // that place taken, as it would beside a running window.
            using (File.Open(Path.Combine(AppPaths.data, "window-1.lock"), FileMode.Create, FileAccess.Write, FileShare.None))
                BecomeCopy();
        }

        static void BecomeCopy()
        {
            ProgramCopy.Claim();
            ProgramCopy.Release();
            // Opened after the claim, so that the storage read from now on is the one belonging to
            // the copy just claimed.
            SecureStorage.Open();
        }
    }

    [AvaloniaFact]
    public async Task A_session_that_the_server_ends_leads_to_the_sign_in_and_says_why()
    {
        var tokenLife = TimeSpan.FromMinutes(16);
        await StartAsAsync("lea");
        await EndAtServerAsync();
        await PassAsync(tokenLife);
        await app.userManager.FetchUserDataAsync();
        await SeeAsync("PopupSessionEnded_Body");
        await PressAsync("Global_Ok");
        await SignInAsync("hugo");
        await SeeAsync<MenuHome>();
        await SeeAsync("Hugo");

        await EndAtServerAsync();
        End(); // an open window would find out by itself
        time.Advance(tokenLife);
        Start();
        await SeeAsync<MenuLogin>();
        await SeeAsync("PopupSessionEnded_Body");

        // Reads the refresh token anew at each call, so the second call ends Hugo's session and
        // not Lea's, which is already over.
        Task EndAtServerAsync() => browser.PostAsJsonAsync(WebServiceBase.URL_BASE + "/auth/logout", new { refresh_token = app.authManager.refreshToken });
    }

    [AvaloniaFact]
    public async Task An_event_that_is_being_written_when_the_session_ends_comes_back_to_its_writer_alone()
    {
        await StartAsAsync("lea");
        // The times are seconds since midnight: 9 * 3600 is nine o'clock and 10 * 3600 is ten.
        app.popupManager.OpenPopup<PopupAgendaEvent>().Init(Clock.Now.Date, 9 * 3600, 10 * 3600);
        await FillAsync("PopupCalendarEvent_Name", "Exposé");
        await browser.PostAsJsonAsync(WebServiceBase.URL_BASE + "/auth/logout", new { refresh_token = app.authManager.refreshToken });
        await PassAsync(TimeSpan.FromMinutes(16));
        await PressAsync("Global_Save");
        await SeeAsync("PopupSessionEnded_Kept");
        await PressAsync("Global_Ok");
        await SeeAsync<MenuLogin>();
        await SeeAsync("PopupSessionEnded_Body");

        await SignInAsync("hugo");
        await SeeAsync<MenuHome>();
        // Gives a kept event time to open by itself. For Hugo nothing may appear, whereas Lea gets
        // hers back at her next sign-in.
        await PassAsync(TimeSpan.FromSeconds(3));
        Assert.Null(app.popupManager.topPopup);
        await app.LeaveAccountAsync();
        await SignInAsync("lea");
        await SeeAsync("Exposé");
        Start(); // closed by mistake, it is not lost
        await SeeAsync("Exposé");
        // Once forgotten, the event must also stay away after a further start.
        await PressAsync("PopupUnfinished_Forget");
        Start();
        await SeeAsync<MenuHome>();
        await PassAsync(TimeSpan.FromSeconds(3));
        Assert.Null(app.popupManager.topPopup);
    }

    [AvaloniaFact]
    public async Task Tokens_lie_in_one_file_that_only_the_owner_can_read_until_the_sign_out()
    {
        await StartAsAsync("lea");
        string[] secrets = [app.authManager.accessToken!, app.authManager.refreshToken!, "bienvenue"];
        End();
        // Assert.Single demands exactly one file that holds any of the secrets, and returns it, so
        // that the same file can be read again after the sign-out.
        var keys = Assert.Single(
            Directory.GetFiles(AppPaths.data, "*", SearchOption.AllDirectories), file => secrets.Any(File.ReadAllText(file).Contains));
        if (!OperatingSystem.IsWindows())
            Assert.Equal(UnixFileMode.UserRead | UnixFileMode.UserWrite, File.GetUnixFileMode(keys));

        Start();
        await PressAsync("MenuHome_Settings");
        await PressAsync("PopupParameters_Logout");
        // Closed straight after the press, so the tokens must be gone from the disk even if the
        // sign-out had no time to finish.
        End(); // at once
        Assert.DoesNotContain(secrets, File.ReadAllText(keys).Contains);
        Start();
        await SeeAsync<MenuLogin>();
    }

    [AvaloniaFact]
    public async Task Deleted_account_is_closed_and_comes_back_with_the_next_sign_in()
    {
        await UseOtherServerAsync();
        await StartAsAsync("hugo");
        // Three outcomes follow: the request never arrives, the server refuses it with 500, and
        // the server carries it out but its answer is lost. Only the last may end at the sign-in.
        server.Cut("DELETE /api/account");
        await PressAsync("MenuHome_Settings");
        await DeleteAsync();
        await UntilAsync(() => Connection.current.isChecking);
        Pass(TimeSpan.FromMinutes(1));
        Assert.False(app.shell.busyLock.isLocked); // nobody is locked out by a lost answer
        server.Refuse("DELETE /api/account", 500);
        await SeeAsync("PopupConfirm_DeleteAccount_Error");
        await PressAsync("Global_Ok");

        server.Mend();
        // The account is gone at the server though no answer says so. The program has to work that
        // out and show MenuLogin without a popup about an ended session.
        using (server.LoseAnswer("DELETE /api/account"))
        {
            await DeleteAsync();
            await SeeAsync<MenuLogin>(); // the session has gone with the account, which is no reason to complain
        }
        Assert.Null(app.popupManager.topPopup);
        await SignInAsync("hugo");
        await SeeAsync("MenuLogin_AccountRecovered_Toast");
        await PressAsync("Global_Ok");

        await PressAsync("MenuHome_Settings");
        await DeleteAsync();
        // The deletion was confirmed just before closing, so the next start must ask for a sign-in
        // instead of opening the account again.
        End(); // at once
        Start();
        await SeeAsync<MenuLogin>();

        async Task DeleteAsync()
        {
            await PressAsync("PopupParameters_DeleteAccount");
            await PressAsync("PopupConfirm_DeleteAccount_Valid");
        }
    }
}
