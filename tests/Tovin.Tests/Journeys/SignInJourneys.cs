using System.Net;
using System.Net.Http.Json;
using Avalonia.Headless.XUnit;
using Microsoft.Extensions.Time.Testing;
using Tovin.Accounts;
using Tovin.App;
using Tovin.Backend.Tests;

namespace Tovin.Tests.Journeys;

/// <summary>The ways in, and back in.</summary>
public sealed class SignInJourneys : Journey
{
    [AvaloniaFact]
    public async Task Every_failure_has_its_sentence_and_the_next_try_works()
    {
        await UseOtherServerAsync();
        Start();
        await PressAsync("MenuLogin_Login");
        await SeeAsync("MenuLogin_Error_MissingMail");
        await SignInAsync("lea", "Bienvenue");
        await SeeAsync("MenuLogin_Error_Unknow");
        // A null body stands for a cut connection, and its status 0 is not used. The other rounds
        // are a page that is not JSON, an object without content and an empty 503.
        foreach (var (body, status) in new[] { (null, 0), ("<html>", 200), ("{}", 200), ("", 503) })
        {
            // Disposed at the end of each round, after the message was seen, so that the faults do
            // not pile up.
            using var fault = body == null ? server.Cut() : server.Answer("", body, status);
            await SignInAsync("lea");
            await SeeAsync("Global_Error");
        }

        server.Cut(); // it breaks in the middle
        server.Let("POST /login");
        // The blanks must not count: " lea " has to open the same account as "lea".
        await SignInAsync(" lea ");
        await SeeAsync<MenuHome>();
        await SeeAsync("Léa");
    }

    [AvaloniaFact]
    public async Task Letters_confirm_the_address_and_change_the_password()
    {
        Start();
        await SeeAsync<MenuLogin>();
        await browser.PostAsJsonAsync(WebServiceBase.URL_BASE + "/register", new { pseudo = "zoe", email = "zoe@example.org", password = "premier mot" });
        // Written with other capitals than at registration. The answer is about the missing
        // confirmation, which shows that the account was found all the same.
        await SignInAsync("Zoe@Example.org", "premier mot");
        await SeeAsync("MenuLogin_Error_NotVerified");
        await PressAsync("MenuLogin_Forgot");
        await PressAsync("Global_Ok");
        // Kept now, because a second letter is asked for before this link is used.
        var newPassword = ReadLink();
        await PressAsync("MenuLogin_ResendVerif"); // still offered
        await PressAsync("Global_Ok");
        Assert.Equal(HttpStatusCode.OK, (await browser.GetAsync(ReadLink())).StatusCode);

        // Opening the link shows a form; the password changes with the POST to the same address.
        Assert.Contains("<form", await browser.GetStringAsync(newPassword));
        Assert.Equal(HttpStatusCode.OK, (await browser.PostAsync(newPassword, new FormUrlEncodedContent([new("password", "second mot")]))).StatusCode);

        await SignInAsync("Zoe@Example.org", "premier mot");
        await SeeAsync("MenuLogin_Error_Unknow");
        await SignInAsync("Zoe@Example.org", "second mot");
        await SeeAsync<MenuQuestions>();
    }

    [AvaloniaFact]
    public async Task Google_vouches_in_the_browser()
    {
        Start();
        await PressAsync("MenuLogin_Google");
        await SeeAsync("MenuLogin_Error_SocialDisabled");

        await using var google = await StandInGoogle.StartAsync();
        google.time = time;
        // The first Start ran without these two settings and the button was answered with a
        // refusal, so a new Start has to follow them.
        Set("TOVIN_GOOGLE_CLIENT_ID", StandInGoogle.ClientId);
        Set("TOVIN_GOOGLE_DISCOVERY_ADDRESS", google.discoveryAddress);
        Start();
        await PressAsync("MenuLogin_Google");
        await PressAsync("Global_Cancel");
        google.refuses = true;
        Assert.Contains("pas abouti", await VisitAsync());
        google.refuses = false;
        google.time = new FakeTimeProvider(time.GetUtcNow().AddHours(-1)); // its token has lapsed
        await VisitAsync();
        await SeeAsync("MenuLogin_Error_GoogleAuth");
        google.time = time;
        Assert.Contains("C’est fait", await VisitAsync());
        await SeeAsync<MenuQuestions>();
        Assert.Equal("Ida", app.userManager.profile.FirstName);

        // Makes one attempt up to the end and returns the text of the browser page. The list of
        // opened addresses is emptied first, so that the wait cannot be met by an earlier attempt.
        async Task<string> VisitAsync()
        {
            opened.Clear();
            await PressAsync("MenuLogin_Google");
            await SeeAsync("MenuLogin_Browser_Wait");
            await UntilAsync(() => opened.Count > 0);
            var back = new Uri(System.Web.HttpUtility.ParseQueryString(opened[^1].Query)["redirect_uri"]!);
            // A guessed state must get 404 and must not use up the attempt, since the real visit
            // comes right after it.
            Assert.Equal(HttpStatusCode.NotFound, (await browser.GetAsync(back + "?state=guessed&code=c-2")).StatusCode);
            return WebUtility.HtmlDecode(await browser.GetStringAsync(opened[^1]));
        }
    }
}
