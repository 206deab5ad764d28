/*
 * Checks that the user's own account and the demo account are never mixed, whether the program is
 * restarted or stopped halfway through a switch. For the second case ObserveAsync puts a Diary in
 * the place of SecureStorage.store, runs one step and then signs in from the store as it stood
 * after each write. The steps build on each other, since the last store tried is the finished one,
 * from which the next step starts.
 */
using Avalonia.Headless.XUnit;
using Tovin.Accounts;
using Tovin.App;

namespace Tovin.Tests.Journeys;

/// <summary>The demo account in the place of the user's own.</summary>
public sealed class DemoJourneys : Journey
{
    [AvaloniaFact]
    public async Task Demo_account_lasts_over_a_restart_and_leads_back()
    {
        await StartAsAsync("admin");
        await SwitchAsync("PopupParameters_EnterDemo");
        await SeeAsync("Dominique");
        Start();
        await SeeAsync("Dominique");
        await PressAsync("MenuHome_Settings");
        Assert.False(Sees("PopupParameters_DeleteAccount"));
        await PressAsync("PopupParameters_LeaveDemo");
        await SeeAsync("Alix");
        await SeeAsync<MenuHome>();

        await SwitchAsync("PopupParameters_EnterDemo");
        End(); // at once
        Start();
        await SeeAsync<MenuHome>();
        // Ended in the middle of the switch, the program may come back with either account, but
        // the name on the screen must match the session.
        Assert.True(Sees(app.authManager.isDemoSession ? "Dominique" : "Alix"));

        async Task SwitchAsync(string row)
        {
            await PressAsync("MenuHome_Settings");
            await PressAsync(row);
        }
    }

    [AvaloniaFact]
    public async Task Killed_at_any_moment_the_program_never_mixes_two_accounts()
    {
        await UseOtherServerAsync();
        server.Answer("POST /auth/logout", "", 204); // it was killed before that
        await StartAsAsync("admin");
        var session = app.authManager;
        await ObserveAsync(session.EnterDemoSessionAsync, "admin", "demo");
        await ObserveAsync(session.LeaveDemoSessionAsync, "demo", "admin");
        // Only "nobody" is allowed, so the very first write of a sign-out must already rule out
        // signing in again.
        await ObserveAsync(session.LogoutAsync, "nobody");
        await ObserveAsync(() => session.LoginWithEmailAsync("lea", "bienvenue"), "nobody", "lea");

        // Starts from what was stored after each single write of the step.
        async Task ObserveAsync(Func<Task> step, params string[] allowed)
        {
            var diary = new Diary(SecureStorage.store);
            SecureStorage.store = diary;
            await step();
            // The diary itself comes last, which leaves the complete state in place. Writes made
            // while a page is tried go into that page and do not lengthen this list.
            foreach (var page in diary.pages.Append(diary))
            {
                SecureStorage.store = page;
                var user = await session.TryAutoLoginAsync() ? app.userManager.profile.Pseudo : "nobody";
                Assert.Contains(user, allowed);
                Assert.Equal(user == "demo", session.isDemoSession);
                if (user == "nobody")
                    continue;
                // Renews the token and fetches the user again, which shows whether the stored
                // refresh token belongs to the same account.
                Assert.True(await session.EnsureFreshAccessTokenAsync());
                await app.userManager.FetchUserDataAsync();
                Assert.Equal(user, app.userManager.profile.Pseudo);
            }
        }
    }

    /// <summary>Keeps a copy of itself after every write.</summary>
    private sealed class Diary(ISecureStore former) : ISecureStore
    {
        /// <summary>
        /// Copies the four token entries through Get, so later writes to the former store do not
        /// change this one.
        /// </summary>
        private readonly Dictionary<string, string?> _values = new[]
        {
            SecureStorage.KEY_AUTH_TOKEN, SecureStorage.KEY_AUTH_REFRESH_TOKEN,
            SecureStorage.KEY_OWNER_AUTH_TOKEN, SecureStorage.KEY_OWNER_AUTH_REFRESH_TOKEN,
        }.Select(SecureStorage.ForServer).ToDictionary(key => key, former.Get);

        public List<Diary> pages { get; } = [];

        public string? Get(string key) => _values.GetValueOrDefault(key);

        public void Set(string key, string? value)
        {
            _values[key] = value;
            // Taken after the value is set, so the page includes this write.
            pages.Add(new Diary(this));
        }

        /// <summary>
        /// Stores null instead of removing the key, so a deletion leaves a page of its own too.
        /// </summary>
        public void Delete(string key) => Set(key, null);
    }
}
