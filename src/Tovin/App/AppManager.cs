using Avalonia.Input;
using Avalonia.Interactivity;
using Tovin.Accounts;
using Tovin.App;

namespace Tovin;

/// <summary>The application: owns what lives as long as the process. The features add themselves and reach each other through it.</summary>
public sealed partial class AppManager
{
    /// <summary>So long the first screen waits for the user's data; what comes later shows when it comes.</summary>
    private static readonly TimeSpan LoadPatience = TimeSpan.FromSeconds(1.5);

    private readonly Dictionary<Type, object> _services = [];

    public AppManager(Shell shell)
    {
        instance = this;
        this.shell = shell;
        Connection.current = new Connection(authManager);
        Connection.current.onCheckingChanged.Listen(lifetime, () => shell.SetChecking(Connection.current.isChecking));
        userManager.onAccountChanged.Listen(lifetime, () => shell.visit = account.lifetime);
        shell.onWindowActivated.Listen(lifetime, () =>
        {
            if (account is { userId: > 0, isLoaded: true })
                Run(userManager.FetchUserDataAsync); // the mood may have been changed in another window
        });
        lifetime.Every(TimeSpan.FromMinutes(1), onMinute.Raise);
        FollowClock();
        FollowSkin();
        Features.AddTo(this);
    }

    /// <summary>None before the window exists and after it has closed.</summary>
    public static AppManager? instance { get; private set; }

    /// <summary>A research build, made with <c>-p:ResearchBuild=true</c>: hides what only developers use.</summary>
    public static bool IS_QUARN_BUILD =>
#if RESEARCH_BUILD
        true;
#else
        false;
#endif

    public Shell shell { get; }

    public MenuManager menuManager => shell.menus;

    public PopupManager popupManager => shell.popups;

    public ConfigManager configManager { get; } = new();

    public AuthManager authManager { get; } = new();

    public UserManager userManager { get; } = new();

    public FirebaseManager firebaseManager { get; } = new();

    public EventsManager eventsManager { get; } = new();

    public SpriteManager spriteManager { get; } = new();

    public Account account => userManager.account;

    public Lifetime lifetime => shell.lifetime;

    /// <summary>The program's one timer for what is looked at now and then.</summary>
    public Signal onMinute { get; } = new();

    /// <summary>Keeps a feature's service that outlives the accounts.</summary>
    public void Add<T>(T service) where T : class => _services.Add(typeof(T), service);

    public T Get<T>() where T : class => (T)_services[typeof(T)];

    /// <summary>Runs what must outlive a screen.</summary>
    public void Run(Func<Task> routine) => lifetime.Run(routine);

    /// <inheritdoc cref="BusyLock.Lock"/>
    public void Lock(object? owner, bool useBlur, double delaySeconds) => shell.busyLock.Lock(owner, useBlur, delaySeconds);

    public void Unlock(object? owner = null) => shell.busyLock.Unlock(owner);

    /// <inheritdoc cref="BusyLock.RunAsync{T}"/>
    public Task<T> RunLockedAsync<T>(Func<Task<T>> work, double delaySeconds = 0) => shell.busyLock.RunAsync(work, delaySeconds);

    /// <summary>Waits for the server; that the program is busy shows only when it takes long.</summary>
    /// <param name="view">The lifetime of a view that the work may outlast: a write goes on without its screen, the lock must not.</param>
    public Task<T> RunQuietlyAsync<T>(Func<Task<T>> work, Lifetime? view = null) => WaitQuietlyAsync(work, view, BusyLock.Work.Saves);

    /// <summary>The same for what a screen reads in order to show it: the user may go back instead of waiting.</summary>
    public Task<T> LoadQuietlyAsync<T>(Func<Task<T>> work, Lifetime? view = null) => WaitQuietlyAsync(work, view, BusyLock.Work.Reads);

    /// <inheritdoc cref="LoadQuietlyAsync{T}"/>
    public Task LoadQuietlyAsync(Func<Task> work) => LoadQuietlyAsync(async () =>
    {
        await work();
        return true;
    });

    /// <inheritdoc cref="RunQuietlyAsync{T}"/>
    public Task RunQuietlyAsync(Func<Task> work) => RunQuietlyAsync(async () =>
    {
        await work();
        return true;
    });

    /// <summary>Opens the first screen.</summary>
    public void Start() => menuManager.Open(MenuId.MenuIntro);

    /// <summary>Signs out and opens the sign-in screen. No screen or popup of the account stays.</summary>
    public async Task LeaveAccountAsync()
    {
        shell.EndViews();
        userManager.Logout();
        await menuManager.StartOverAsync(MenuId.MenuLogin);
    }

    /// <summary>Opens the demo account; the user's own waits meanwhile.</summary>
    public async Task EnterDemoAsync()
    {
        var result = await RunLockedAsync(async () =>
        {
            var entered = await authManager.EnterDemoSessionAsync();
            if (entered.ok)
                await OpenHomeAsync();
            return entered;
        });
        if (!result.ok)
            popupManager.Tell(null, string.IsNullOrEmpty(result.errorMessage) ? L.Get("PopupParameters_DemoSwitchError") : result.errorMessage);
    }

    /// <summary>Goes back from the demo account to the user's own, or else to the sign-in screen.</summary>
    public async Task LeaveDemoAsync()
    {
        var isBack = await RunLockedAsync(async () =>
        {
            shell.EndViews();
            var left = await authManager.LeaveDemoSessionAsync();
            if (left)
                await OpenHomeAsync();
            return left;
        });
        if (isBack)
            return;
        await LeaveAccountAsync();
        popupManager.Tell(null, L.Get("PopupParameters_DemoLeaveError"));
    }

    /// <summary>Loads what belongs to the user who has signed in, all at once. The screens that sign in wait for it, but not for long.</summary>
    public Task PostLoginBootstrapAsync() => Task.WhenAny(account.LoadAsync(), Task.Delay(LoadPatience, Clock.provider));

    /// <summary>The window has gone: the views and the account end, and what they have still to save is sent.</summary>
    public void EndAccount()
    {
        shell.EndViews();
        account.lifetime.End();
        Connection.current.StopChecking();
        PlayerPrefsExt.Flush();
    }

    public void ShutDown()
    {
        EndAccount(); // one of the last answers may have begun another
        shell.End();
        PlayerPrefsExt.Flush();
        Connection.current = new Connection(null);
        instance = null;
    }

    /// <summary>Before all others, so that what the user presses after a night or a journey goes by the new day.</summary>
    private void FollowClock()
    {
        Clock.Look();
        onMinute.Listen(lifetime, Clock.Look);
        shell.onWindowActivated.Listen(lifetime, Clock.Look);
        lifetime.Keep(shell.window.AddDisposableHandler(InputElement.PointerPressedEvent, (_, _) => Clock.LookIfDue(), RoutingStrategies.Tunnel));
        lifetime.Keep(shell.window.AddDisposableHandler(InputElement.KeyDownEvent, (_, _) => Clock.LookIfDue(), RoutingStrategies.Tunnel));
    }

    private void FollowSkin()
    {
        ApplyUserSkin();
        configManager.onFeaturesUpdated.Listen(lifetime, ApplyUserSkin);
        SystemSettings.onChanged.Listen(lifetime, SkinAutoManager.RefreshAutoSkin);
        onMinute.Listen(lifetime, SkinAutoManager.RefreshAutoSkin);
    }

    private void ApplyUserSkin()
    {
        SkinAutoManager.isChoiceAllowed = configManager.mobile == null || configManager.features.HasVisualSettings;
        SkinAutoManager.ApplyUserSkin();
    }

    private async Task OpenHomeAsync()
    {
        shell.EndViews();
        await PostLoginBootstrapAsync();
        await menuManager.StartOverAsync(MenuId.MenuHome);
    }

    private async Task<T> WaitQuietlyAsync<T>(Func<Task<T>> work, Lifetime? view, BusyLock.Work kind)
    {
        var waiting = view?.CreateChild() ?? new Lifetime();
        shell.busyLock.Lock(waiting, false, Form.QuietSeconds, kind);
        waiting.OnEnd(() => Unlock(waiting));
        try
        {
            return await work();
        }
        finally
        {
            waiting.End();
        }
    }
}
