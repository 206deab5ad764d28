using Avalonia;
using Avalonia.Animation.Easings;
using Avalonia.Controls;
using Avalonia.Media;
using Tovin.App;

namespace Tovin.Ui;

/// <summary>The stack of screens and the way from one to the next.</summary>
public sealed class MenuManager(Panel layer, NavBar navBar)
{
    private readonly List<Menu> _stack = [];
    private readonly List<Menu> _made = [];
    private Task _movement = Task.CompletedTask;

    /// <summary>How each screen is made; a screen that is not built yet has no entry.</summary>
    public static EnumArray<MenuId, Func<Menu>?> MenuArray { get; } = App.Screens.Menus();

    /// <summary>Raised after every opening or closing, with the screen that became current.</summary>
    public static event Action<Menu>? onMenuReady;

    /// <summary>The current screen has changed, at the start of its transition.</summary>
    public event Action? onCurrentChanged;

    public Menu? currentMenu => _stack.LastOrDefault();

    public bool isInTransition => !_movement.IsCompleted;

    public static bool Exists(MenuId id) => MenuArray[id] != null;

    /// <summary>The screen of this id: an open one, one made before and not yet shown, or a new one.</summary>
    public Menu? GetMenu(MenuId id) => _stack.Concat(_made).FirstOrDefault(m => m.m_menuId == id) ?? CreateMenu(id);

    public T? GetMenu<T>(MenuId id) where T : Menu
    {
        var menu = _stack.Concat(_made).OfType<T>().FirstOrDefault() ?? CreateMenu(id) as T;
        if (menu != null)
            menu.m_menuId = id;
        return menu;
    }

    public Menu? CreateMenu(MenuId id)
    {
        if (MenuArray[id] is not { } make)
        {
            AppLog.Warning($"There is no screen {id}");
            return null;
        }
        var menu = make();
        menu.m_menuId = id;
        _made.Add(menu);
        return menu;
    }

    /// <summary>
    /// Makes a screen unseen and throws it away. What a program does for the first time takes it longest: this is over then,
    /// before the user opens the screen.
    /// </summary>
    public void WarmUp(MenuId id)
    {
        if (MenuArray[id]?.Invoke() is not { } menu)
            return;
        (menu.Opacity, menu.IsHitTestVisible) = (0, false);
        layer.Children.Add(menu);
        layer.UpdateLayout();
        layer.Children.Remove(menu);
        menu.Desactivation();
    }

    public T? GetInCurrent<T>() where T : Menu => _stack.OfType<T>().LastOrDefault();

    /// <summary>The screen just below this one.</summary>
    public Menu? GetMenuParent(Menu menu)
    {
        var index = _stack.IndexOf(menu);
        return index > 0 ? _stack[index - 1] : currentMenu;
    }

    /// <summary>Opens a root screen through its element of the navigation bar.</summary>
    public void SelectNavBarElem(NavBar.NavBarElemType element)
    {
        if (GetMenu(NavBar.ScreenOf(element)) is { } menu)
            Show(menu);
    }

    /// <summary>Puts a new screen in the place of all others. Unlike what a user opens, it waits for a running transition and always comes.</summary>
    public async Task StartOverAsync(MenuId id)
    {
        while (isInTransition)
            await _movement;
        if (CreateMenu(id) is { } menu)
            await ReplaceAsync(menu);
    }

    internal void Show(Menu menu)
    {
        if (isInTransition || menu == currentMenu)
            return;
        AppManager.instance!.Run(() => menu.isRoot ? ReplaceAsync(menu) : PushAsync(menu));
    }

    internal void Close(Menu menu)
    {
        if (!isInTransition && menu == currentMenu && _stack.Count > 1)
            AppManager.instance!.Run(PopAsync);
    }

    /// <summary>Closes the current screen without its own questions and waits for the end of the movement.</summary>
    public async Task GoBackOneTimeAsync()
    {
        if (!isInTransition && _stack.Count > 1 && currentMenu is { isRoot: false })
            await PopAsync();
    }

    /// <summary>Closes screen after screen until the target or a root screen is current.</summary>
    public async Task GoBackToAsync(Menu? target)
    {
        while (target != null && !isInTransition && currentMenu is { isRoot: false } current && current.m_menuId != target.m_menuId && _stack.Count > 1)
            await PopAsync();
    }

    /// <summary>The window has closed: every screen ends as if it had been left, so that only what must be saved is waited for.</summary>
    internal void End() => _stack.Concat(_made).ToList().ForEach(menu => menu.Desactivation());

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
        onCurrentChanged?.Invoke();
        await MoveAsync(next, async () =>
        {
            await SlideAsync(closed, 0, 1);
            Leave(closed);
        });
    }

    private void Enter(Menu menu)
    {
        _made.Remove(menu);
        _stack.Remove(menu);
        _stack.Add(menu);
        layer.Children.Remove(menu);
        layer.Children.Add(menu);
        menu.IsVisible = true;
        onCurrentChanged?.Invoke();
        menu.OnMenuStartOpening();
    }

    private async Task MoveAsync(Menu current, Func<Task> movement)
    {
        var end = new TaskCompletionSource(TaskCreationOptions.RunContinuationsAsynchronously);
        _movement = end.Task;
        try
        {
            current.Activation();
            navBar.Follow(current);
            await movement();
        }
        finally
        {
            end.SetResult();
        }
        FocusInto(current);
        current.OnMenuReady();
        onMenuReady?.Invoke(current);
    }

    private void Leave(Menu menu)
    {
        layer.Children.Remove(menu);
        menu.OnMenuLeft();
        menu.Desactivation();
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
        if (TopLevel.GetTopLevel(menu) is { FocusManager: { } focus } && focus.GetFocusedElement() is not Visual { IsEffectivelyVisible: true })
            menu.TakeFocus();
        else if (navBar.IsKeyboardFocusWithin)
            menu.TellTitle();
    }
}
