using Avalonia.Threading;
using Tovin.Accounts;
using Tovin.Backend;
using Tovin.Calendar;
using Tovin.TodoLists;

namespace Tovin.App;

/// <summary>The greeting. Behind it the program finds its server and signs the user in again.</summary>
public partial class MenuIntro : Menu
{
    private const double GreetingSeconds = 3;

    private readonly AppManager _app = AppManager.instance!;

    public MenuIntro() => InitializeComponent();

    public override bool isRoot => true;

    /// <summary>Ends when the greeting has stood for its time.</summary>
    internal Task greeting { get; private set; } = Task.CompletedTask;

    public override void Activation()
    {
        base.Activation();
        Run(StartAsync);
    }

    /// <summary>While the greeting stands, nobody misses the time that the first making of the largest views takes.</summary>
    public override void OnMenuReady()
    {
        base.OnMenuReady();
        foreach (var warmUp in WarmUps(_app))
            Dispatcher.UIThread.Post(warmUp, DispatcherPriority.ApplicationIdle);
    }

    internal static Action[] WarmUps(AppManager app) =>
    [
        () => app.menuManager.WarmUp<MenuAgenda>(),
        () => app.popupManager.WarmUp<PopupAgendaEvent>(editor => editor.Init(Clock.Now, 0, 3600)),
        () => app.menuManager.WarmUp<MenuWidgetToDoLists>(tool => tool.ShowSample()),
        () => app.menuManager.WarmUp<MenuWidgets>(),
        () => app.menuManager.WarmUp<MenuLogin>(),
        () => _ = InterfaceSounds.instance,
    ];

    private async Task StartAsync()
    {
        await Dispatcher.UIThread.InvokeAsync(() => { }, DispatcherPriority.Background); // the window first, then the server beside it
        greeting = Task.Delay(TimeSpan.FromSeconds(GreetingSeconds), Clock.provider, closing);
        while (await WaitAsync(ReadStartupAsync) is { } notice)
        {
            await greeting;
            if (!await ShowAsync(notice))
                break;
        }
        bool signedIn;
        do
        {
            signedIn = await WaitAsync(SignInAgainAsync);
        }
        while (!signedIn && _app.authManager.refreshToken != null && await AskToRetryAsync());
        await _app.menuManager.StartOverAtAsync(signedIn ? MenuId.MenuHome : MenuId.MenuLogin, greeting);
    }

    /// <summary>The greeting is the sign that the program works; only what takes longer needs another one.</summary>
    private Task<T> WaitAsync<T>(Func<Task<T>> work) => _app.RunLockedAsync(work, GreetingSeconds);

    /// <summary>Reads the start-up configuration. Answers with what the user has to know of it.</summary>
    private async Task<Notice?> ReadStartupAsync()
    {
        var config = _app.configManager;
        if (Settings.serverAddress != "" && !Connection.IsAddress(Settings.serverAddress))
            return new Notice("MenuIntro_WrongAddress_Title", string.Format(L.Get("MenuIntro_WrongAddress_Body"), Settings.serverAddress), blocks: true);
        if (!Connection.IsSafe(Settings.serverAddress))
            return new Notice("MenuIntro_Unsafe_Title", string.Format(L.Get("MenuIntro_Unsafe_Body"), Settings.serverAddress), blocks: true);
        var call = new WebServiceStartup();
        if (await call.ReadAsync(closing) is not { } startup)
            return call.statusCode == 0 ? WhyUnreachable() : WhyRefused(call.statusCode);
        config.Update(startup);
        if (config.messages.maintenance is { Length: > 0 } maintenance)
            return new Notice("MenuIntro_Maintenance_Title", maintenance, blocks: true);
        if (IsOlderThan(config.mobile!.MinVersion))
            return new Notice("MenuIntro_ForceUpdate_Title", L.Get("MenuIntro_ForceUpdate_Body"), blocks: true, config.mobile.StoreUrl);
        if (IsOlderThan(config.mobile.RecommendedVersion))
            return new Notice("MenuIntro_Update_Title", L.Get("MenuIntro_Update_Body"), blocks: false, config.mobile.StoreUrl);
        return null;
    }

    private static Notice WhyUnreachable() => LocalServer.fault is { } fault
        ? new Notice(StorageNotice.TitleId(fault), StorageNotice.Body(fault), blocks: true) { startsAnew = fault == StorageFault.Damaged }
        : Connection.hasUntrustedServer
        ? new Notice("MenuIntro_Untrusted_Title", string.Format(L.Get("MenuIntro_Untrusted_Body"), Settings.serverAddress), blocks: true)
        : new Notice("MenuIntro_Unreachable_Title", L.Get("MenuIntro_Unreachable_Body"), blocks: true);

    /// <summary>Something has answered, so the connection is good.</summary>
    private static Notice WhyRefused(int status) => status switch
    {
        >= 500 => new Notice("MenuIntro_Broken_Title", L.Get("MenuIntro_Broken_Body"), blocks: true),
        400 => new Notice("MenuIntro_WrongAddress_Title", string.Format(L.Get("MenuIntro_OtherName_Body"), WebServiceBase.URL_BASE), blocks: true),
        _ => new Notice("MenuIntro_Untrusted_Title", string.Format(L.Get("MenuIntro_Stranger_Body"), WebServiceBase.URL_BASE), blocks: true),
    };

    private async Task<bool> SignInAgainAsync()
    {
        if (!await _app.authManager.TryAutoLoginAsync())
            return false;
        await _app.PostLoginBootstrapAsync();
        return true;
    }

    /// <summary>Shows a notice until it is closed. True when the start has to begin again.</summary>
    private async Task<bool> ShowAsync(Notice notice)
    {
        var closed = new TaskCompletionSource();
        var popup = _app.popupManager.Tell(L.Get(notice.titleId), notice.body);
        popup.onClosed += closed.SetResult;
        popup.SetClosable(!notice.blocks);
        if (WebLink.TryRead(notice.download, false, out _))
            popup.ShowVideoButton(L.Get("MenuIntro_Download"), () => Run(() => WebLink.OpenAsync(notice.download)));
        else if (notice.startsAnew)
            popup.ShowVideoButton(L.Get("Storage_StartAnew"), () =>
            {
                LocalServer.StartAnew();
                popup.ClosePopup();
            });
        else if (notice.blocks)
            popup.ShowVideoButton(L.Get("MenuIntro_Retry"), popup.ClosePopup);
        await closed.Task.WaitAsync(closing);
        return notice.blocks;
    }

    /// <summary>The server has stopped answering in the middle. The session may still be good, so the user need not sign in anew.</summary>
    private async Task<bool> AskToRetryAsync()
    {
        await greeting;
        var (again, closed) = (false, new TaskCompletionSource());
        var what = Connection.current.isReachable ? "MenuIntro_Broken" : "MenuIntro_Unreachable";
        var question = _app.popupManager.Ask(what + "_Title", what + "_Body", "MenuIntro_Retry", "MenuLogin_Login");
        question.onValidPopup += () => again = true;
        question.onClosed += closed.SetResult;
        await closed.Task.WaitAsync(closing);
        return again;
    }

    private static bool IsOlderThan(string version) => version != "" && Version.CompareVersions(version, Version.GetVersionNumber()) < 0;

    /// <param name="blocks">There is no other way on than the notice's button.</param>
    private sealed record Notice(string titleId, string body, bool blocks, string download = "")
    {
        /// <summary>Its button gives the program's own server a new database.</summary>
        public bool startsAnew { get; init; }
    }
}
