using Avalonia.Controls;
using Avalonia.Interactivity;
using Avalonia.Threading;
using Tovin.App;
using Tovin.Reflective;
using Tovin.Social;
using Tovin.Wellbeing;

namespace Tovin.Bench;

/// <summary>Uses the program as the sample user would, with its movements and sounds, and tells how long things take.</summary>
sealed class Walk(Window window)
{
    /// <summary>After so long the sound device has closed and all that follows the sign-in is done.</summary>
    private static readonly TimeSpan Calming = TimeSpan.FromSeconds(12);

    /// <summary>Long enough to hold what is done once a minute.</summary>
    private static readonly TimeSpan Rest = TimeSpan.FromMinutes(1);

    private static readonly TimeSpan Watching = TimeSpan.FromSeconds(6);

    private readonly AppManager _app = AppManager.instance!;

    private MenuManager menus => _app.menuManager;

    public async Task RunAsync(string errand)
    {
        _app.shell.mayInterrupt = false;
        await Dispatcher.UIThread.InvokeAsync(() => { }, DispatcherPriority.Background); // by then the greeting's time runs
        var greetingEnd = ((MenuIntro)menus.currentMenu!).greeting.ContinueWith(_ => Probe.now, TaskScheduler.Default);
        if (await ReadyAsync(menu => menu is not MenuIntro) is MenuHome)
            Probe.Tell("home", await Probe.DrawnAsync(window) - await greetingEnd);
        await (errand switch
        {
            "signin" => SignInAsync(),
            "rest" => RestAsync(),
            "screens" => OpenAllTwiceAsync(rests: false),
            "memory" => OpenAllTwiceAsync(rests: true),
            "frames" => WatchGardenAsync(),
            _ => Task.CompletedTask,
        });
        window.Close();
    }

    private async Task SignInAsync()
    {
        if (!(await _app.authManager.LoginWithEmailAsync("lea", "bienvenue")).ok)
            throw new InvalidOperationException("The sample user could not sign in");
    }

    private static async Task RestAsync()
    {
        await Task.Delay(Calming);
        var before = Environment.CpuUsage.TotalTime;
        await Task.Delay(Rest);
        Probe.Tell("rest", (Environment.CpuUsage.TotalTime - before) / Rest);
    }

    /// <summary>The toolkit asks for a frame only when the drawing thread has taken the one before.</summary>
    private async Task WatchGardenAsync()
    {
        await TapAsync("first", MenuId.MenuWidgetMyGarden, await FindSubjectsAsync());
        menus.GetInCurrent<MenuWidgetMyGarden>()!.Show(new GardenLook(82, "lush", 8, 4));
        var (frames, start, watching) = (0, Probe.now, Task.Delay(Watching));
        FrameClock.Start(_ =>
        {
            frames++;
            return !watching.IsCompleted;
        });
        await watching;
        Probe.Tell("frames", frames * 1000 / (Probe.now - start));
    }

    private async Task OpenAllTwiceAsync(bool rests)
    {
        var subjects = await FindSubjectsAsync();
        await Task.Delay(TimeSpan.FromSeconds(1)); // a look at the home screen
        foreach (var round in new[] { "first", "second" })
        {
            foreach (var screen in Enum.GetValues<MenuId>().Except([MenuId.MenuIntro, MenuId.MenuHome]))
            {
                await TapAsync(round, screen, subjects);
                if (menus.currentMenu!.isRoot)
                    await TapAsync(round, MenuId.MenuHome, subjects);
                else
                    await menus.GoBackOneTimeAsync();
            }
            Probe.Tell($"memory {round}", Probe.privateMemory);
            if (!rests)
                continue;
            await Task.Delay(Calming);
            Probe.Tell($"kept {round}", Probe.privateMemory);
        }
    }

    /// <summary>Gives the screens that show one thing a thing to show.</summary>
    private static async Task<Action<Menu>> FindSubjectsAsync()
    {
        var chat = (await new WebServiceApiConversationsList(100, 0).ReadAsync())!.items.First(chat => chat.GroupId != null);
        var session = (await new WebServiceApiReflectiveSessionList(1, 0, ReflectiveStatus.Closed).ReadAsync())!.items[0];
        return menu =>
        {
            (menu as MenuWidgetBase)?.SetViewType(Enum.Parse<MenuHomeViewAssets.EViewType>(menu.m_menuId.ToString()["MenuWidget".Length..]));
            (menu as MenuConversationDetail)?.SetConversationId(chat.Id);
            (menu as MenuGroupDetail)?.SetGroupId(chat.GroupId!.Value);
            (menu as MenuGroupCreate)?.SetCreateMode();
            (menu as MenuReflectiveChat)?.SetSession(session, null);
            (menu as MenuReflectiveSynthesisEditor)?.SetSession(session);
        };
    }

    /// <summary>Tells when the screen is first drawn, and when it is drawn with all that it has asked of the server.</summary>
    private async Task TapAsync(string round, MenuId screen, Action<Menu> set)
    {
        var ready = ReadyAsync(menu => menu.m_menuId == screen);
        var button = new Button();
        button.Click += (_, _) => menus.Open(screen, set);
        var (work, tap) = (Probe.work, Probe.now);
        button.RaiseEvent(new RoutedEventArgs(Button.ClickEvent));
        var isAsking = WebServiceBase.isAnyRunning;
        var drawn = await Probe.DrawnAsync(window);
        Probe.Tell($"drawn {round} {screen}", drawn - tap);
        Probe.Tell($"work {round} {screen}", Probe.work - work);
        while (isAsking || WebServiceBase.isAnyRunning)
        {
            isAsking = WebServiceBase.isAnyRunning;
            drawn = await Probe.DrawnAsync(window);
        }
        Probe.Tell($"filled {round} {screen}", drawn - tap);
        await ready;
        _app.popupManager.CloseAll(); // some screens ask a question, and no user gets past it without an answer
    }

    private async Task<Menu> ReadyAsync(Func<Menu, bool> isMeant)
    {
        var ready = new TaskCompletionSource<Menu>();
        var waiting = _app.lifetime.CreateChild();
        menus.onMenuReady.Listen(waiting, menu => _ = isMeant(menu) && ready.TrySetResult(menu));
        var menu = await ready.Task;
        waiting.End();
        return menu;
    }
}
