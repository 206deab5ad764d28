/*
 * Checks what a start shows when the server is out of reach, answers nonsense, is under
 * maintenance or asks for a newer version, and how the user gets on from there. Faults and
 * settings are put in place first, then Start runs and the intro screen has to name the reason.
 * One test signs in instead and checks that the warm-up queries leave the unread counts as they
 * were.
 */
using Avalonia.Headless.XUnit;
using Avalonia.Input;
using Tovin.Accounts;
using Tovin.App;
using Tovin.Social;

namespace Tovin.Tests.Journeys;

/// <summary>What can come between a user and the first screen.</summary>
public sealed class StartJourneys : Journey
{
    [AvaloniaTheory]
    [InlineData("cut", "MenuIntro_Unreachable_Body")]
    [InlineData("log-in page of a public network", "Wi-Fi")]
    [InlineData("broken server", "MenuIntro_Broken_Body")]
    [InlineData("another name", "MenuIntro_WrongAddress_Title")]
    public async Task Without_a_server_the_start_says_why_and_waits_for_another_try(string fault, string reason)
    {
        await UseOtherServerAsync();
        // The result is dropped and not disposed, so the fault lasts over the first retry, until
        // Mend. The last arm serves the public network, whose page comes in place of the server's
        // answer.
        _ = fault switch
        {
            "cut" => server.Cut(),
            "broken server" => server.Answer("", "Oops", 500),
            "another name" => server.Refuse("", 400, "invalid_request"),
            _ => server.Answer("", "<html>Bienvenue au café</html>"),
        };
        Start();
        await SeeAsync(reason);
        await PressAsync("MenuIntro_Retry");
        await SeeAsync(reason);

        server.Mend();
        await PressAsync("MenuIntro_Retry");
        await SeeAsync<MenuLogin>();

        // With a server named elsewhere, the program must not have started one of its own, not
        // even after the failed tries.
        Assert.Equal("", LocalServer.address);
        Assert.False(File.Exists(Path.Combine(AppPaths.data, "tovin.db")), "The program made a database of its own");
    }

    [AvaloniaFact]
    public async Task Warming_the_server_up_marks_nothing_as_read()
    {
        await StartAsAsync("lea");
        var unread = await CountUnreadAsync();
        // Without an unread chat the comparison below would hold for zeros before and after and
        // prove nothing.
        Assert.Contains(unread, count => count > 0);

        await QueryWarmUp.AskAsync(TestContext.Current.CancellationToken);

        // Shows that the warm-up did ask for groups; one that asks nothing would leave the counts
        // alone too.
        Assert.NotEmpty(server.Calls("GET /api/groups/"));
        Assert.Equal(unread, await CountUnreadAsync());

        static async Task<int[]> CountUnreadAsync() =>
            [.. (await new WebServiceApiConversationsList(100, 0).ReadAsync())!.items.Select(chat => chat.UnreadCount)];
    }

    [AvaloniaFact]
    public async Task An_address_that_is_none_and_plain_http_to_another_computer_are_named()
    {
        // Host and port without a scheme, which must not pass for an address.
        Set("TOVIN_SERVER", "tovin.example.org:27620");
        Start();
        await SeeAsync("MenuIntro_WrongAddress_Title");

        Set("TOVIN_SERVER", "http://192.0.2.1:27610");
        Start();
        await SeeAsync("MenuIntro_Unsafe_Title");
        var call = new WebServiceStartup();
        // The task has to be complete as soon as RunAsync returns, which a call waiting for the
        // network would not be.
        Assert.True(call.RunAsync().IsCompleted && call.hasFailed); // nothing went out
    }

    [AvaloniaFact]
    public async Task Maintenance_keeps_everybody_out_until_it_is_over()
    {
        Set("TOVIN_BACKEND_MAINTENANCE_FR", "On range. De retour à 14 h.");
        Start();
        await SeeAsync("On range. De retour à 14 h.");
        // Escape must not lead past the notice.
        PressKey(PhysicalKey.Escape);
        await PressAsync("MenuIntro_Retry");
        await SeeAsync("On range. De retour à 14 h.");
    }

    [AvaloniaTheory]
    [InlineData("TOVIN_BACKEND_MIN_VERSION", "MenuIntro_ForceUpdate_Body")]
    [InlineData("TOVIN_BACKEND_RECOMMENDED_VERSION", "MenuIntro_Update_Body")]
    public async Task Old_version_leads_to_the_download(string setting, string message)
    {
        Set(setting, "99.0");
        Set("TOVIN_BACKEND_STORE_URL", "https://tovin.example.org/");
        Start();
        await SeeAsync(message);
        await PressAsync("MenuIntro_Download");
        Assert.Equal("tovin.example.org", Assert.Single(opened).Host);
        // An update that can be put off offers this button and then leads to the log-in; without
        // it the download is the last step to check.
        if (!Sees("Global_Ok"))
            return;
        await PressAsync("Global_Ok");
        await SeeAsync<MenuLogin>();
    }
}
