using System.Collections.Concurrent;
using System.Diagnostics;
using System.Globalization;
using Avalonia;
using Avalonia.Platform;
using Avalonia.Threading;
using Microsoft.Extensions.Time.Testing;
using Tovin.App;
using Tovin.Backend;
using Tovin.Gallery;

[assembly: CollectionBehavior(DisableTestParallelization = true)] // a process has one program, with one data folder and one clock

namespace Tovin.Tests;

/// <summary>
/// What every test stands on that opens the program or a part of it: a new computer, the real server behind a
/// <see cref="Wire"/>, and a clock that the test moves. It is Wednesday, 12 March 2025, in a <see cref="Place"/> of the test's own.
/// A logged error, of the program or of its server, or a missing text fails the test.
/// </summary>
public abstract partial class ProgramTest : IAsyncDisposable
{
    private readonly Dictionary<string, string?> _formerSettings = [];
    private readonly Func<Uri, Task<bool>> _formerBrowser = WebLink.browser;
    private readonly ICamera _formerCamera = ICamera.current;
    private readonly int _formerLanguage = L.CurrentLanguageIdx;
    private readonly string _folder = Directory.CreateTempSubdirectory("tovin-test-").FullName;
    private readonly ConcurrentQueue<string> _faults = [];
    private readonly List<string> _expectedErrors = [];
    private readonly List<BackendHost> _otherServers = [];
    private readonly Place _place = Place.current;
    private Stage? _stage;

    /// <param name="now">Another day and hour to begin at, wherever that is.</param>
    protected ProgramTest(DateTime? now = null)
    {
        CultureInfo.CurrentCulture = CultureInfo.DefaultThreadCurrentCulture = _place.region;
        Region.Leave();
        Set("TOVIN_TEXT_SCALE", _place.textSize);
        ProcessState.Reset();
        time = new FakeTimeProvider(TimeZoneInfo.ConvertTimeToUtc(now ?? new DateTime(2025, 3, 12) + _place.time, _place.zone));
        time.SetLocalTimeZone(_place.zone);
        Clock.provider = time;
        WebLink.browser = address =>
        {
            opened.Add(address);
            return Task.FromResult(true);
        };
        LocalServer.adjust = settings => Behind(server, settings);
        Set("TOVIN_DATA", Path.Combine(_folder, "program"));
        Set("TOVIN_SERVER", null);
        App.Program.OpenDataFolder();
        if (Application.Current != null) // a plain [Fact] has no toolkit, and so no texts
        {
            L.LoadPackagedTexts();
            L.RestoreLanguage();
        }
        AppLog.onError += _faults.Enqueue;
        L.onMissing += AddMissingText;
    }

    protected FakeTimeProvider time { get; }

    protected Wire server { get; } = new();

    /// <summary>How many of the window's pixels a pixel of a view takes.</summary>
    protected double zoom => _place.zoom;

    /// <summary>The addresses that the program has opened in the user's browser.</summary>
    protected List<Uri> opened { get; } = [];

    protected Stage stage => _stage ?? throw new InvalidOperationException("The program is not open");

    protected AppManager app => stage.app;

    protected MainWindow window => stage.window;

    /// <summary>For tests that look at the window's pixels. The others lay out, compose and hit as ever, but fill none, which halves their cost.</summary>
    protected virtual bool isPainted => false;

    private IEnumerable<string> unexpectedFaults => _faults.Where(fault => !_expectedErrors.Any(fault.Contains));

    public virtual async ValueTask DisposeAsync()
    {
        try
        {
            End();
            await StopServersAsync();
        }
        finally
        {
            RestoreComputer();
        }
        var faults = unexpectedFaults
            .Concat(_expectedErrors.Where(words => !_faults.Any(fault => fault.Contains(words))).Select(words => "Not logged: " + words)).ToList();
        Assert.True(faults.Count == 0, string.Join('\n', faults.Distinct().Append($"TOVIN_TEST_PLACE=\"{_place}\"")));
    }

    /// <summary>
    /// Opens the window with nothing in it and nobody signed in; an open one anew, with what it has kept.
    /// Where all is larger it is higher, because a list makes only the rows that are seen.
    /// </summary>
    protected Stage Open(Size? size = null)
    {
        if (_stage != null)
            End();
        App.Program.OpenDataFolder();
        if (!PlayerPrefs.HasKey(MainWindow.ZoomKey))
            PlayerPrefs.SetFloat(MainWindow.ZoomKey, _place.zoom);
        var here = size ?? new Size(430, 900);
        here = here.WithHeight(Math.Round(here.Height * Math.Max(1, zoom * SystemSettings.textScale)));
#pragma warning disable RS0030 // the one place
        _stage = Stage.Open(isPainted ? size : here);
#pragma warning restore RS0030
        _stage.isExcused = () => server.isHolding;
        if (!isPainted)
            TakeCanvasFrom(window);
        return _stage;
    }

    /// <summary>The same with one of the sample people signed in, the short way. No screen is open yet.</summary>
    protected Task OpenAsAsync(string pseudo = "lea") => Open().SignInAsync(pseudo);

    /// <summary>Closes the window.</summary>
    protected void End()
    {
        server.Release();
        if (_stage == null)
            return;
        Dispatcher.UIThread.RunJobs(); // what was put off can fail too
        UITextStyleManager.scale = SystemSettings.textScale;
        _stage.Close();
        _stage = null;
    }

    /// <summary>Sets an environment variable for this test: a setting of the program, or with TOVIN_BACKEND_ of its server.</summary>
    protected void Set(string variable, string? value)
    {
        _formerSettings.TryAdd(variable, Environment.GetEnvironmentVariable(variable));
        Environment.SetEnvironmentVariable(variable, value);
    }

    /// <summary>An error with these words, still to come, belongs to the test: now it fails when none is logged.</summary>
    protected void ExpectError(string words) => _expectedErrors.Add(words);

    /// <summary>Whether these words stand in the log of this test.</summary>
    protected static bool HasLogged(string words)
    {
        using var log = new StreamReader(File.Open(AppPaths.GetFile(AppPaths.data, "log.txt"), FileMode.OpenOrCreate, FileAccess.Read, FileShare.ReadWrite));
        return log.ReadToEnd().Contains(words);
    }

    /// <summary>Points the program to a server somewhere else, behind the same wire.</summary>
    protected async Task UseOtherServerAsync() => Set("TOVIN_SERVER", await StartServerAsync(server));

    /// <summary>Starts one more server, which ends with the test, and answers with its address.</summary>
    protected async Task<string> StartServerAsync(Wire wire)
    {
        var settings = new BackendSettings { DataFolder = Path.Combine(_folder, $"server{_otherServers.Count}"), Time = time, Log = new ServerLog() };
        _otherServers.Add(await BackendHost.StartAsync(Behind(wire, settings)));
        return _otherServers[^1].address;
    }

    private static BackendSettings Behind(Wire wire, BackendSettings settings) => settings with { Address = "http://127.0.0.1:0", Gate = wire.PassAsync };

    /// <summary>The toolkit does not paint a window whose surface has not come yet. It offers no switch for that, and hides the list.</summary>
    private static void TakeCanvasFrom(MainWindow window) =>
        Array.Clear((Array)GetHidden(typeof(ITopLevelImpl), "Surfaces", window));

    /// <summary>A member of the toolkit that only its own parts are meant to know, and that an upgrade may rename.</summary>
    private static object GetHidden(Type owner, string member, MainWindow window) =>
        (owner.GetProperty(member) ?? throw new MissingMemberException($"The window toolkit has no {owner.Name}.{member} any more, which ProgramTest needs"))
        .GetValue(window.PlatformImpl)!;

    private void AddMissingText(string id) => _faults.Enqueue("No text for " + id);

    private async Task StopServersAsync()
    {
        for (var waited = Stopwatch.StartNew(); WebServiceBase.isAnyRunning && waited.Elapsed < Stage.Patience;)
            await Task.Delay(5); // a call without an end would make the next tests wait for it
        LocalServer.Stop();
        await Task.WhenAll(_otherServers.Select(other => other.StopAsync()));
    }

    private void RestoreComputer()
    {
        AppLog.onError -= _faults.Enqueue;
        L.onMissing -= AddMissingText;
        LocalServer.adjust = null;
        Clock.provider = TimeProvider.System;
        WebLink.browser = _formerBrowser;
        ICamera.current = _formerCamera;
        foreach (var (variable, value) in _formerSettings)
            Environment.SetEnvironmentVariable(variable, value);
        App.Program.OpenDataFolder();
        ProcessState.Reset();
        DeleteFolder();
        if (L.CurrentLanguageIdx != _formerLanguage)
            L.SetLanguage(_formerLanguage);
    }

    private void DeleteFolder()
    {
        try
        {
            Directory.Delete(_folder, recursive: true);
        }
        catch (IOException)
        {
            // A worker is still writing, which the end of a real process would cut off. Its file stays in the temporary folder.
        }
    }
}
