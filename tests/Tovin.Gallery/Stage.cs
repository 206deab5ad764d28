using Avalonia;
using Avalonia.Controls;
using Avalonia.Threading;
using Tovin.App;

namespace Tovin.Gallery;

/// <summary>The whole program, signed in at its own server, ready to show one scene after another.</summary>
public sealed class Stage
{
    private static readonly TimeSpan Patience = TimeSpan.FromSeconds(20);

    private readonly (double Width, double Height) _size;
    private Control? _alone;

    private Stage(MainWindow window)
    {
        this.window = window;
        _size = (window.Width, window.Height);
    }

    public MainWindow window { get; }

    public AppManager app => AppManager.instance!;

    /// <summary>Opens the window with nothing in it.</summary>
    public static Stage Open(Size? size = null)
    {
        Tween.isInstant = true;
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
        window.root.guides.Children.Add(_alone = new Panel { Children = { control } });
        _alone[!Panel.BackgroundProperty] = window[!Avalonia.Controls.Primitives.TemplatedControl.BackgroundProperty];
        window.root.RefreshSpoken();
    }

    /// <summary>Waits until every call is answered and everything stands still.</summary>
    public async Task SettleAsync()
    {
        var end = DateTime.UtcNow + Patience;
        for (var quiet = 0; quiet < 3; quiet = WebServiceBase.isAnyRunning || app.menuManager.isInTransition ? 0 : quiet + 1)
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
        TovinApp.ShutDown();
    }

    private async Task ClearAsync()
    {
        while (app.popupManager.topPopup is { } popup)
            popup.ClosePopup();
        window.root.guides.Children.Remove(_alone!);
        _alone = null;
        (window.Width, window.Height) = _size; // a scene may have changed them
        UITextStyleManager.scale = SystemSettings.textScale;
        await SettleAsync();
    }
}
