using System.Net;
using Tovin.App;

namespace Tovin.Tests.Journeys;

/// <summary>A walk through the whole program the way a user takes it: from the greeting on, through the sign-in.</summary>
public abstract class Journey : ProgramTest
{
    /// <summary>Visits what the program has opened, follows redirections and sends forms.</summary>
    protected HttpClient browser { get; } = new();

    /// <summary>Starts the program, a running one anew, with what it has kept.</summary>
    protected void Start() => Open().app.Start();

    /// <summary>Starts the program and signs in; the home screen is open then.</summary>
    protected async Task StartAsAsync(string pseudo)
    {
        Start();
        await SignInAsync(pseudo);
        await SeeAsync<MenuHome>();
    }

    protected async Task SignInAsync(string identifier, string password = "bienvenue")
    {
        await FillAsync("MenuLogin_Email", identifier);
        await FillAsync("MenuLogin_Password", password);
        await PressAsync("MenuLogin_Login");
    }

    /// <summary>The newest mail or text message that the server has sent.</summary>
    protected static string ReadLetter() => File.ReadAllText(Directory.GetFiles(LocalServer.outbox!).MaxBy(file => file.Split('-')[^1])!);

    /// <summary>The link in the newest mail.</summary>
    protected static string ReadLink() => WebUtility.HtmlDecode(ReadLetter().Split("href=\"")[1].Split('"')[0]);
}
