using Avalonia;
using Avalonia.Animation.Easings;
using Avalonia.Controls;
using Avalonia.Media;
using Avalonia.Media.Imaging;

namespace Tovin.Ui;

/// <summary>The stack of screens and the way from one to the next. A screen is made only to be shown, and ends when it has gone.</summary>
public sealed class MenuManager(Panel layer, NavBar navBar, Lifetime lifetime)
{
    private readonly Dictionary<MenuId, (Type Type, Func<Menu> Make)> _kinds = [];
    private readonly List<Menu> _stack = [];
    private Task _movement = Task.CompletedTask;
    private int _ends;
    private int _wishes;
    private bool _isGoingBack;

    /// <summary>Raised after every opening or closing, with the screen that became current.</summary>
    public Signal<Menu> onMenuReady { get; } = new();

    /// <summary>The current screen has changed, at the start of its transition.</summary>
    public Signal onCurrentChanged { get; } = new();

    public Menu? currentMenu => _stack.LastOrDefault();

    /// <summary>From the top down.</summary>
    public IEnumerable<Menu> openMenus => _stack.AsEnumerable().Reverse();

    public bool isInTransition => !_movement.IsCompleted;

    /// <summary>Each feature names its screens at the start.</summary>
    public void Add<T>() where T : Menu, new() =>
        Add<T>(Enum.TryParse(typeof(T).Name, out MenuId id) ? id : throw new InvalidOperationException($"MenuId has no member {typeof(T).Name}"));

    /// <summary>For a screen that has more than one id, or another name.</summary>
    public void Add<T>(MenuId id) where T : Menu, new() => _kinds.Add(id, (typeof(T), () => new T()));

    /// <summary>Opens a screen, or brings it to the top when it is open. Asked for during a transition, it comes after that.</summary>
    /// <param name="set">Gives it what it is opened with, before it is shown.</param>
    public void Open<T>(Action<T>? set = null) where T : Menu => Open(IdOf<T>(), menu => set?.Invoke((T)menu));

    /// <inheritdoc cref="Open{T}"/>
    public void Open(MenuId id, Action<Menu>? set = null)
    {
        var isOnItsWay = isInTransition && currentMenu?.m_menuId == id; // pressed twice
        Follow(() => isOnItsWay ? Task.CompletedTask : ShowAsync(id, set));
    }

    /// <summary>For what the program opens by itself: waits for a running transition, and then for its own.</summary>
    public async Task OpenAsync<T>(Action<T>? set = null) where T : Menu
    {
        var ends = _ends;
        await WaitForRestAsync();
        if (ends == _ends) // else it was meant for an account that has gone
            await ShowAsync(IdOf<T>(), menu => set?.Invoke((T)menu));
    }

    /// <summary>Opens a new screen even when one of its kind is open further down, which stays as it is.</summary>
    public async Task OpenAnotherAsync<T>(Action<T> set) where T : Menu
    {
        await WaitForRestAsync();
        if (currentMenu is not { lifetime.hasEnded: false })
            return;
        var menu = (T)CreateMenu(IdOf<T>());
        set(menu);
        await PushAsync(menu);
    }

    /// <summary>
    /// Makes and draws a screen unseen, and throws it away. What a program does for the first time takes it longest: this is over then,
    /// before the user opens the screen.
    /// </summary>
    public void WarmUp<T>(Action<T>? fill = null) where T : Menu
    {
        var menu = (T)CreateMenu(IdOf<T>());
        fill?.Invoke(menu);
        LayOutUnseen(menu);
        using (var picture = new RenderTargetBitmap(PixelSize.FromSize(layer.Bounds.Size, 1)))
            picture.Render(menu);
        Discard(menu);
    }

    public T? GetInCurrent<T>() where T : Menu => _stack.OfType<T>().LastOrDefault();

    /// <summary>Opens a root screen through its element of the navigation bar.</summary>
    public void SelectNavBarElem(NavBar.NavBarElemType element) => Open(NavBar.ScreenOf(element));

    /// <summary>Puts a new screen in the place of all others. Unlike what a user opens, it waits for a running transition and always comes.</summary>
    public async Task StartOverAsync(MenuId id, Action<Menu>? set = null)
    {
        await WaitForRestAsync();
        if (lifetime.hasEnded)
            return; // the window has gone, and nothing would end the screen
        var menu = CreateMenu(id);
        set?.Invoke(menu);
        await ReplaceAsync(menu);
    }

    /// <summary>Starts over when <paramref name="moment"/> has come. The screen is made before, so that it is there at once.</summary>
    public async Task StartOverAtAsync(MenuId id, Task moment)
    {
        var menu = CreateMenu(id);
        try
        {
            LayOutUnseen(menu);
            menu.IsVisible = false;
            await moment;
            await WaitForRestAsync();
            if (!menu.lifetime.hasEnded)
                await ReplaceAsync(menu);
        }
        finally
        {
            if (!_stack.Contains(menu))
                Discard(menu);
        }
    }

    internal void Close(Menu menu)
    {
        if (menu == currentMenu && !_isGoingBack) // pressed twice, it is one step back all the same
            Follow(() =>
            {
                if (!menu.lifetime.hasEnded && menu == currentMenu && _stack.Count > 1)
                    Shell.current!.popups.Leave([menu], () => lifetime.Run(PopAsync));
                return Task.CompletedTask;
            });
    }

    /// <summary>Closes the current screen without its own questions and waits for the end of the movement.</summary>
    public async Task GoBackOneTimeAsync()
    {
        if (!isInTransition && _stack.Count > 1 && currentMenu is { isRoot: false })
            await PopAsync();
    }

    /// <summary>The account or the window has gone: every screen ends as if it had been left. Only <see cref="StartOverAsync"/> leads on.</summary>
    internal void End()
    {
        _ends++;
        layer.Children.OfType<Menu>().Reverse().ToList().ForEach(menu => menu.End()); // also those that are on their way out
    }

    private MenuId IdOf<T>() =>
        _kinds.Where(kind => kind.Value.Type == typeof(T)).Select(kind => (MenuId?)kind.Key).FirstOrDefault() ?? throw NotRegistered(typeof(T).Name);

    private Menu CreateMenu(MenuId id)
    {
        var menu = _kinds.TryGetValue(id, out var kind) ? kind.Make() : throw NotRegistered($"{id}");
        menu.m_menuId = id;
        return menu;
    }

    private static InvalidOperationException NotRegistered(string screen) =>
        new($"The screen {screen} is not registered: its feature must say app.menuManager.Add<{screen}>()");

    private void LayOutUnseen(Menu menu)
    {
        layer.Children.Add(menu);
        navBar.IsVisible = menu.showsNavBar;
        layer.UpdateLayout();
        navBar.IsVisible = currentMenu is { showsNavBar: true };
    }

    private void Discard(Menu menu)
    {
        layer.Children.Remove(menu);
        menu.End();
    }

    /// <summary>
    /// Does what the user has asked for, during a transition as soon as that is over: on a slow computer it takes long enough to press
    /// something in the new screen. Of several wishes the last one counts.
    /// </summary>
    private void Follow(Func<Task> wish)
    {
        var (ends, number) = (_ends, ++_wishes);
        lifetime.Run(async () =>
        {
            await WaitForRestAsync();
            if (ends == _ends && number == _wishes)
                await wish();
        });
    }

    private async Task WaitForRestAsync()
    {
        while (isInTransition)
            await _movement;
    }

    private async Task ShowAsync(MenuId id, Action<Menu>? set)
    {
        if (currentMenu is { lifetime.hasEnded: true })
            return;
        var menu = _stack.Find(open => open.m_menuId == id) ?? CreateMenu(id);
        set?.Invoke(menu);
        if (menu == currentMenu)
            return;
        if (!menu.isRoot)
            await PushAsync(menu);
        else if (await MayReplaceAsync(menu))
            await ReplaceAsync(menu);
        else if (!_stack.Contains(menu))
            menu.End();
    }

    private Task<bool> MayReplaceAsync(Menu menu)
    {
        var answer = new TaskCompletionSource<bool>();
        Shell.current!.popups.Leave(openMenus.Where(left => left != menu), () => answer.SetResult(true), () => answer.SetResult(false));
        return answer.Task;
    }

    private async Task ReplaceAsync(Menu menu)
    {
        var left = _stack.ToList();
        var former = currentMenu;
        _stack.Clear();
        Enter(menu);
        menu.Opacity = 0;
        await MoveAsync(menu, async () =>
        {
            await Tween.RunAsync(menu, Tween.FadeSeconds, new LinearEasing(), t =>
            {
                menu.Opacity = t;
                if (former != null)
                    former.Opacity = 1 - t;
            });
            foreach (var old in left.AsEnumerable().Reverse().Where(m => m != menu))
                Leave(old);
        });
    }

    private async Task PushAsync(Menu menu)
    {
        var covered = currentMenu;
        covered?.LeaveFocus();
        Enter(menu);
        await MoveAsync(menu, async () =>
        {
            await SlideAsync(menu, 1, 0);
            if (covered != null)
                covered.IsVisible = false;
        });
    }

    private async Task PopAsync()
    {
        var closed = _stack[^1];
        _stack.RemoveAt(_stack.Count - 1);
        var next = _stack[^1];
        next.IsVisible = true;
        next.Opacity = 1;
        onCurrentChanged.Raise();
        _isGoingBack = true;
        try
        {
            await MoveAsync(next, async () =>
            {
                await SlideAsync(closed, 0, 1);
                Leave(closed);
            });
        }
        finally
        {
            _isGoingBack = false;
        }
    }

    private void Enter(Menu menu)
    {
        _stack.Remove(menu);
        _stack.Add(menu);
        if (layer.Children.LastOrDefault() != menu)
        {
            layer.Children.Remove(menu);
            layer.Children.Add(menu);
        }
        menu.IsVisible = true;
        onCurrentChanged.Raise();
        UnexpectedErrors.Guard(menu.OnMenuStartOpening);
    }

    private async Task MoveAsync(Menu current, Func<Task> movement)
    {
        var end = new TaskCompletionSource(TaskCreationOptions.RunContinuationsAsynchronously);
        _movement = end.Task;
        try
        {
            UnexpectedErrors.Guard(current.Activation); // the screens that it replaces go all the same
            navBar.Follow(current, _stack[0]);
            await movement();
        }
        finally
        {
            end.SetResult();
        }
        if (current.lifetime.hasEnded)
            return;
        FocusInto(current);
        current.OnMenuReady();
        onMenuReady.Raise(current);
    }

    private void Leave(Menu menu)
    {
        layer.Children.Remove(menu);
        UnexpectedErrors.Guard(menu.OnMenuLeft);
        menu.End();
    }

    private static async Task SlideAsync(Menu menu, double from, double to)
    {
        if (MotionSettings.reduceMotion)
        {
            await Tween.RunAsync(menu, Tween.CalmFadeSeconds, new LinearEasing(), t => menu.Opacity = 1 - Way(t));
            return;
        }
        var shift = new TranslateTransform();
        menu.RenderTransform = shift;
        await Tween.RunAsync(menu, Tween.SlideSeconds, new CubicEaseOut(), t =>
            shift.X = Way(t) * Math.Max(menu.Bounds.Width, (menu.Parent as Visual)?.Bounds.Width ?? 0));
        menu.RenderTransform = null;

        double Way(double t) => from + (to - from) * t;
    }

    /// <summary>The keyboard starts on the new screen, not on a control that has gone.</summary>
    private void FocusInto(Menu menu)
    {
        menu.NameByTitle();
        if (TopLevel.GetTopLevel(menu) is { FocusManager: { } focus } && focus.GetFocusedElement() is not Visual { IsEffectivelyVisible: true })
            menu.TakeFocus();
        else if (navBar.IsKeyboardFocusWithin)
            menu.TellTitle();
    }
}
