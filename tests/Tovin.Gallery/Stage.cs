using Avalonia;
using Avalonia.Controls;
using Avalonia.Threading;
using Tovin.App;

namespace Tovin.Gallery;

/// <summary>The whole program, signed in at its own server, ready to show one scene after another.</summary>
public sealed class Stage
{
    /// <summary>How long anything may take in real time. Only a fault uses it up, so it is enough for a very busy computer.</summary>
    public static readonly TimeSpan Patience = TimeSpan.FromSeconds(60);

    private readonly (double Width, double Height) _size;
    private readonly Panel _alone = new();

    private Stage(MainWindow window)
    {
        this.window = window;
        _size = (window.Width, window.Height);
        _alone[!Panel.BackgroundProperty] = window[!Avalonia.Controls.Primitives.TemplatedControl.BackgroundProperty];
        IDesktopNotices.current = desktop;
        app.shell.mayInterrupt = false;
    }

    public MainWindow window { get; }

    /// <summary>Takes the notices, so that none covers what is looked at.</summary>
    public SilentDesktopNotices desktop { get; } = new();

    public AppManager app => AppManager.instance!;

    /// <summary>While this holds, the running calls are not waited for: somebody keeps them from their answer on purpose.</summary>
    public Func<bool> isExcused { get; set; } = () => false;

    private bool isMoving => (WebServiceBase.isAnyRunning && !isExcused()) || app.menuManager.isInTransition;

    /// <summary>Opens the window with nothing in it.</summary>
    public static Stage Open(Size? size = null)
    {
        Tween.isInstant = true;
        L.LoadPackagedTexts();
        var window = TovinApp.CreateWindow();
        (window.Width, window.Height) = size ?? new Size(430, 900);
        window.Show();
        return new Stage(window);
    }

    public async Task SignInAsync(string pseudo = "lea")
    {
        app.configManager.Update((await new WebServiceStartup().ReadAsync())!);
        var result = await app.authManager.LoginWithEmailAsync(pseudo, "bienvenue");
        if (!result.ok)
            throw new InvalidOperationException($"{pseudo} could not sign in: {result.errorCode}");
        await app.userManager.FetchUserDataAsync();
        await app.PostLoginBootstrapAsync();
    }

    /// <summary>Switches features on as a server would.</summary>
    public void SetFeatures(params string[] flags) =>
        app.configManager.Update(new(new(flags.ToDictionary(flag => flag, object? (_) => true)), new(null), new(null)));

    public async Task ShowAsync(Scene scene)
    {
        await ClearAsync();
        await scene.Show(this);
        await SettleAsync();
    }

    /// <summary>Shows a control in place of the screens.</summary>
    public void ShowAlone(Control control)
    {
        _alone.Children.Add(control);
        if (_alone.Parent == null)
            window.root.guides.Children.Add(_alone);
        window.root.RefreshSpoken();
    }

    /// <summary>Waits until every call is answered and everything stands still.</summary>
    public async Task SettleAsync()
    {
        var end = DateTime.UtcNow + Patience;
        for (var quiet = 0; quiet < 3; quiet = isMoving ? 0 : quiet + 1)
        {
            if (DateTime.UtcNow > end)
                throw new TimeoutException("The screen does not come to rest");
            await Task.Delay(10);
            await Dispatcher.UIThread.InvokeAsync(() => { }, DispatcherPriority.Background);
        }
    }

    /// <summary>Ends the program as if its window had been closed.</summary>
    public void Close()
    {
        window.Close();
        TovinApp.ShutDown(Patience);
    }

    /// <summary>Closes all that a scene has opened. Where there were screens, a new home screen stands.</summary>
    public async Task ClearAsync()
    {
        while (app.popupManager.topPopup is { } popup)
            popup.ClosePopup();
        window.root.guides.Children.Remove(_alone);
        _alone.Children.Clear();
        (window.Width, window.Height) = _size; // a scene may have changed them
        UITextStyleManager.scale = SystemSettings.textScale;
        app.shell.SetChecking(false);
        if (app.menuManager.currentMenu != null)
            await app.menuManager.StartOverAsync(MenuId.MenuHome);
        await SettleAsync();
    }
}
