using System.Diagnostics;
using System.Net;
using Avalonia;
using Avalonia.Automation.Peers;
using Avalonia.Controls;
using Avalonia.Headless;
using Avalonia.Input;
using Avalonia.VisualTree;
using Microsoft.Extensions.Time.Testing;
using Tovin.App;
using Tovin.Gallery;

[assembly: CollectionBehavior(DisableTestParallelization = true)] // there is one program, with one data folder and one clock

namespace Tovin.Tests.Journeys;

/// <summary>
/// A walk through the whole program and its own server, beginning on a new computer. It finds what a screen reader finds
/// and presses what a mouse can hit; texts are named by their id or as they stand. It is Wednesday, 12 March 2025, 10:30
/// in Paris, and the clock runs only while the program waits for nothing else. A logged error or a missing text fails it.
/// </summary>
public abstract class Journey : IAsyncDisposable
{
    private static readonly TimeSpan Patience = TimeSpan.FromSeconds(20);

    private readonly Dictionary<string, string?> _formerSettings = [];
    private readonly Func<Uri, Task<bool>> _formerBrowser = WebLink.browser;
    private readonly List<string> _faults = [];
    private Stage? _stage;
    private int _pressCount;

    protected Journey()
    {
        time.SetLocalTimeZone(TimeZoneInfo.FindSystemTimeZoneById("Europe/Paris"));
        Clock.provider = time;
        WebLink.browser = address =>
        {
            opened.Add(address);
            return Task.FromResult(true);
        };
        Set("TOVIN_DATA", Directory.CreateTempSubdirectory("tovin-journey-").FullName);
        AppLog.onError += _faults.Add;
        L.onMissing += _faults.Add;
    }

    protected AppManager app => AppManager.instance!;

    protected MainWindow window => _stage!.window;

    /// <summary>The addresses that the program has opened in the user's browser.</summary>
    protected List<Uri> opened { get; } = [];

    /// <summary>Visits them, follows their redirections and sends their forms.</summary>
    protected HttpClient browser { get; } = new();

    protected FakeTimeProvider time { get; } = new(new DateTimeOffset(2025, 3, 12, 9, 30, 0, TimeSpan.Zero));

    public async ValueTask DisposeAsync()
    {
        try
        {
            End();
            Assert.Empty(_faults);
        }
        finally
        {
            AppLog.onError -= _faults.Add;
            L.onMissing -= _faults.Add;
            Clock.provider = TimeProvider.System;
            WebLink.browser = _formerBrowser;
            Directory.Delete(AppPaths.data, recursive: true);
            foreach (var (variable, value) in _formerSettings)
                Environment.SetEnvironmentVariable(variable, value);
            App.Program.OpenDataFolder();
        }
    }

    /// <summary>Sets an environment variable for this journey: a setting of the program, or with TOVIN_BACKEND_ of its server.</summary>
    protected void Set(string variable, string value)
    {
        _formerSettings.TryAdd(variable, Environment.GetEnvironmentVariable(variable));
        Environment.SetEnvironmentVariable(variable, value);
    }

    /// <summary>Starts the program, a running one anew, with what it has kept.</summary>
    protected void Start()
    {
        End();
        App.Program.OpenDataFolder();
        _stage = Stage.Open();
        app.Start();
    }

    /// <summary>Closes the window.</summary>
    protected void End()
    {
        _stage?.Close();
        _stage = null;
    }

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

    /// <summary>Clicks on a button, as soon as a click reaches it.</summary>
    /// <param name="times">2 for a double click.</param>
    protected async Task PressAsync(string text, int times = 1)
    {
        var place = default(Point);
        await FindAsync(text, control => control is Button && control.IsEffectivelyEnabled && IsInReach(control, out place));
        place += new Point(_pressCount++ % 2 * 8, 0); // two presses on one spot would be a double click
        for (var press = 0; press < times; press++)
        {
            window.MouseDown(place, MouseButton.Left);
            window.MouseUp(place, MouseButton.Left);
        }
    }

    protected void PressKey(PhysicalKey key)
    {
        window.KeyPressQwerty(key, RawInputModifiers.None);
        window.KeyReleaseQwerty(key, RawInputModifiers.None);
    }

    /// <summary>Types over what a field holds.</summary>
    protected async Task FillAsync(string field, string text)
    {
        var box = (TextBox)await FindAsync(field, control => control is TextBox && control.IsEffectivelyEnabled);
        box.Focus();
        box.SelectAll();
        window.KeyTextInput(text);
    }

    /// <summary>Waits until the text stands on the screen.</summary>
    protected Task SeeAsync(string text) => FindAsync(text, _ => true);

    /// <summary>Waits until this screen is open and has what it asked for.</summary>
    protected async Task<T> SeeAsync<T>() where T : Menu
    {
        var screen = await WaitAsync(() => app.popupManager.topPopup is PopupLock ? null : app.menuManager.currentMenu as T, typeof(T).Name);
        await _stage!.SettleAsync();
        return screen;
    }

    /// <summary>Whether the text stands on the screen now.</summary>
    protected bool Sees(string text) => Look(text).Any();

    /// <summary>Lets time pass, after every call has been answered.</summary>
    protected async Task PassAsync(TimeSpan span)
    {
        await _stage!.SettleAsync();
        time.Advance(span);
    }

    /// <summary>The newest mail or text message that the server has sent.</summary>
    protected static string ReadLetter() => File.ReadAllText(Directory.GetFiles(LocalServer.outbox!).MaxBy(file => file.Split('-')[^1])!);

    /// <summary>The link in the newest mail.</summary>
    protected static string ReadLink() => WebUtility.HtmlDecode(ReadLetter().Split("href=\"")[1].Split('"')[0]);

    private Task<Control> FindAsync(string text, Predicate<Control> isRight) => WaitAsync(() => Look(text).FirstOrDefault(control => isRight(control)), text);

    private async Task<T> WaitAsync<T>(Func<T?> look, string what) where T : class
    {
        for (var waited = Stopwatch.StartNew(); ; time.Advance(TimeSpan.FromSeconds(WebServiceBase.isAnyRunning ? 0 : 0.1)))
        {
            if (look() is { } found)
                return found;
            Assert.True(waited.Elapsed < Patience, $"\"{what}\" does not come. There is:\n{string.Join('\n', Everything().Select(one => one.Name))}");
            await Task.Delay(10);
        }
    }

    private bool IsInReach(Control control, out Point place)
    {
        control.BringIntoView();
        AvaloniaHeadlessPlatform.ForceRenderTimerTick(); // a click goes by the last picture
        place = control.TranslatePoint(new Rect(control.Bounds.Size).Center, window)!.Value;
        return window.InputHitTest(place) is Visual hit && (hit == control || control.IsVisualAncestorOf(hit));
    }

    /// <summary>What bears the text, the shortest first.</summary>
    private IEnumerable<Control> Look(string text)
    {
        var wanted = L.HasKey(text) ? L.Get(text) : text;
        return Everything().Where(one => one.Name.Contains(wanted)).OrderBy(one => one.Name.Length).Select(one => one.Control);
    }

    /// <summary>What a screen reader reads out.</summary>
    private IEnumerable<(string Name, Control Control)> Everything() => Below(ControlAutomationPeer.CreatePeerForElement(window.root));

    private static IEnumerable<(string Name, Control Control)> Below(AutomationPeer peer) => peer.GetChildren()
        .SelectMany(child => Below(child).Prepend((child.GetName(), (child as ControlAutomationPeer)?.Owner!)))
        .Where(one => one.Item1 != "" && one.Item2 is { IsEffectivelyVisible: true });
}
