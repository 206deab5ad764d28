using Avalonia.Controls;
using Tovin.Accounts;
using Tovin.App;
using Tovin.Calendar;

namespace Tovin;

/// <summary>The application: owns the services that live as long as the process, and starts them.</summary>
public sealed class AppManager
{
    private readonly RootPanel _root;
    private readonly Routines _routines = new();
    private readonly BusyLock _busyLock;
    private readonly ITimer _minuteTimer;

    public AppManager(RootPanel root)
    {
        instance = this;
        _root = root;
        configManager = new ConfigManager();
        popupManager = new PopupManager(root.popups, root.screens);
        menuManager = new MenuManager(root.menus, root.navBar);
        _busyLock = new BusyLock(popupManager);
        popupManager.onTopChanged += root.RefreshSpoken;
        menuManager.onCurrentChanged += root.RefreshSpoken;
        popupManager.onTopChanged += ReorderableList.CommitActive; // whoever goes elsewhere has finished
        menuManager.onCurrentChanged += ReorderableList.CommitActive;
        userManager = new UserManager();
        authManager = new AuthManager();
        firebaseManager = new FirebaseManager();
        favoritesManager = new FavoritesManager();
        eventsManager = new EventsManager();
        spriteManager = new SpriteManager();
        calendarManager = new CalendarManager();
        accessibilityManager = new AccessibilityManager(root);
        authManager.onSessionRevoked += userManager.OnSessionRevoked;
        configManager.onFeaturesUpdated += SkinAutoManager.ApplyUserSkin;
        SystemSettings.onChanged += SkinAutoManager.RefreshAutoSkin;
        SkinAutoManager.ApplyUserSkin();
        _minuteTimer = UiTimer.Every(TimeSpan.FromMinutes(1), SkinAutoManager.RefreshAutoSkin);
    }

    /// <summary>None before the window exists and after it has closed.</summary>
    public static AppManager? instance { get; private set; }

    /// <summary>Set in research builds: hides what only developers use.</summary>
    public static bool IS_QUARN_BUILD => false;

    public MenuManager menuManager { get; }

    public PopupManager popupManager { get; }

    public ConfigManager configManager { get; }

    public UserManager userManager { get; }

    public AuthManager authManager { get; }

    public FirebaseManager firebaseManager { get; }

    public FavoritesManager favoritesManager { get; }

    public EventsManager eventsManager { get; }

    public SpriteManager spriteManager { get; }

    public CalendarManager calendarManager { get; }

    public AccessibilityManager accessibilityManager { get; }

    /// <summary>Calls to the server that still wait for their answer.</summary>
    internal int runningCalls { get; set; }

    /// <summary>The window's surface, for what measures or listens across screens.</summary>
    public RootPanel root => _root;

    public TopLevel? topLevel => TopLevel.GetTopLevel(_root);

    /// <summary>Runs what must outlive a screen.</summary>
    public void Run(Func<Task> routine) => _routines.Run(routine);

    public void Lock(object? owner, bool useBlur, double delaySeconds) => _busyLock.Lock(owner, useBlur, delaySeconds);

    public void Lock(bool useBlur, double delaySeconds) => _busyLock.Lock(null, useBlur, delaySeconds);

    public void Unlock(object? owner = null) => _busyLock.Unlock(owner);

    /// <summary>A screen, popup or view has closed: what it still held is given back.</summary>
    public void ReleaseOwner(object owner) => _busyLock.Unlock(owner);

    /// <summary>Opens the first screen.</summary>
    public void Start() => menuManager.GetMenu(MenuId.MenuIntro)?.Open();

    /// <summary>Runs something under the busy lock, which shows only when it takes longer than the delay.</summary>
    public async Task<T> RunLockedAsync<T>(Func<Task<T>> work, double delaySeconds = 0)
    {
        var owner = new object();
        _busyLock.Lock(owner, true, delaySeconds);
        try
        {
            return await work();
        }
        finally
        {
            _busyLock.Unlock(owner);
        }
    }

    /// <inheritdoc cref="RunLockedAsync{T}"/>
    public Task RunLockedAsync(Func<Task> work, double delaySeconds = 0) => RunLockedAsync(
        async () =>
        {
            await work();
            return true;
        },
        delaySeconds);

    /// <summary>Signs out and opens the sign-in screen. No popup of the account stays.</summary>
    public async Task LeaveAccountAsync()
    {
        while (popupManager.topPopup is { } popup)
            popup.ClosePopup();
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

    /// <summary>Loads what belongs to the user who has signed in. The screens that sign in wait for its end.</summary>
    public async Task PostLoginBootstrapAsync()
    {
        Run(userManager.RegisterPushDeviceAsync);
        Run(SyncTextsAsync);
        calendarManager.SetAccount(userManager.userId);
        Run(calendarManager.FetchAroundTodayAsync); // the last known events are there: nobody waits for the others
        Run(MenuQuestions.ResendPendingAnswersAsync);
        Func<Task>[] steps = [favoritesManager.LoadAsync, userManager.FetchTagsAsync];
        foreach (var step in steps)
        {
            try
            {
                await step();
            }
            catch (Exception error)
            {
                UnexpectedErrors.Report(error); // one part that does not load must not keep the user from the others
            }
        }
    }

    public void ShutDown()
    {
        SystemSettings.onChanged -= SkinAutoManager.RefreshAutoSkin;
        accessibilityManager.Close();
        _minuteTimer.Dispose();
        calendarManager.Close();
        _routines.End();
        PlayerPrefsExt.Flush();
        instance = null;
    }

    private async Task OpenHomeAsync()
    {
        await PostLoginBootstrapAsync();
        await menuManager.StartOverAsync(MenuId.MenuHome);
    }

    private Task SyncTextsAsync() => TextsSync.SyncAsync(async since =>
    {
        var call = new WebServiceTexts(userManager.token, since);
        await call.RunAsync();
        return call.response;
    });
}
