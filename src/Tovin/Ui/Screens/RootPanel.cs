using Avalonia;
using Avalonia.Automation;
using Avalonia.Automation.Peers;
using Avalonia.Controls;
using Avalonia.Input;

namespace Tovin.Ui;

/// <summary>The one surface of the window: the screens with their navigation bar, the popups over them, the guides over all.</summary>
public class RootPanel : Panel
{
    /// <summary>So much at the upper edge no screen uses.</summary>
    private const double FreeHeight = 21;

    public RootPanel()
    {
        Background = null;
        screens.Children.Add(menus);
        screens.Children.Add(navBar);
        screens.Children.Add(pendingSign);
        backdrop.Child = new Decorator { Child = screens };
        Children.Add(backdrop);
        Children.Add(popups);
        Children.Add(guides);
        Children.Add(notices);
        Children.Add(announcer);
        Classes.Add("root");
        KeyboardNavigation.SetTabNavigation(this, KeyboardNavigationMode.Cycle);
        XYFocus.SetNavigationModes(screens, XYFocusNavigationModes.Keyboard);
        navBar.PropertyChanged += OnPartChanged;
        pendingSign.PropertyChanged += OnPartChanged;
        pendingSign.SizeChanged += (_, _) => Adapt();
    }

    /// <summary>Holds the screens, and under a popup keeps their blurred picture.</summary>
    public Decorator backdrop { get; } = new();

    public Panel screens { get; } = new();

    public Panel menus { get; } = new() { ClipToBounds = true };

    public NavBar navBar { get; } = new() { IsVisible = false };

    /// <summary>Something is saved that has no answer yet, and the user has gone on.</summary>
    public ContentControl pendingSign { get; } = MakePendingSign();

    public Panel popups { get; } = new();

    public Panel guides { get; } = new();

    /// <summary>For a desktop that cannot show notices itself.</summary>
    public Panel notices { get; } = new();

    /// <summary>Never seen: a screen reader says each text that it gets.</summary>
    public TextBlock announcer { get; } = MakeAnnouncer();

    protected override void OnSizeChanged(SizeChangedEventArgs e)
    {
        base.OnSizeChanged(e);
        Adapt();
    }

    protected override void OnPropertyChanged(AvaloniaPropertyChangedEventArgs change)
    {
        base.OnPropertyChanged(change);
        if (change.Property == TextBlock.FontSizeProperty)
            ShowTextSize();
    }

    protected override AutomationPeer OnCreateAutomationPeer() => new Peer(this);

    /// <summary>The screen reader hears of a change of what it may read.</summary>
    public void RefreshSpoken() => (ControlAutomationPeer.FromElement(this) as Peer)?.Refresh();

    /// <summary>Called when the texts are given another size, or all that is in the window.</summary>
    public void ShowTextSize()
    {
        Classes.Set("largeText", UITextStyleManager.isLarge);
        SetValue(Layout.HasLargeTextProperty, UITextStyleManager.isLarge);
    }

    private static TextBlock MakeAnnouncer()
    {
        // Transparent letters would still have their place drawn anew, which shows as a patch on a blurred screen.
        var announcer = new TextBlock { Foreground = null, IsHitTestVisible = false };
        AutomationProperties.SetLiveSetting(announcer, AutomationLiveSetting.Assertive);
        return announcer;
    }

    private static ContentControl MakePendingSign()
    {
        var sign = new ContentControl { Classes = { "badge", "pending" }, IsVisible = false, IsHitTestVisible = false };
        TextLocalisation.SetId(sign, "PendingSign_Text");
        AutomationProperties.SetLiveSetting(sign, AutomationLiveSetting.Polite);
        return sign;
    }

    private void OnPartChanged(object? sender, AvaloniaPropertyChangedEventArgs e)
    {
        if (e.Property != IsVisibleProperty)
            return;
        Adapt();
        RefreshSpoken();
    }

    private void Adapt()
    {
        var shape = Layout.ShapeOf(Bounds.Size);
        var wide = shape != WindowShape.Portrait;
        Classes.Set("wide", wide);
        Classes.Set("roomy", shape == WindowShape.Roomy);
        Layout.SetShape(this, shape);
        Layout.SetCovered(menus, navBar.IsVisible && !wide ? NavBar.BottomSpace : 0);
        var top = pendingSign is { IsVisible: true, Bounds.Height: > FreeHeight and var height } ? height : 0; // with large text it would cover the title
        menus.Margin = new Thickness(navBar.IsVisible && wide ? NavBar.SideWidth : 0, top, 0, 0);
        navBar.SetWide(wide);
        PutNavBarFirst(wide);
    }

    /// <summary>At the side the bar is reached and read before the screen, at the bottom after it.</summary>
    private void PutNavBarFirst(bool first)
    {
        var place = screens.Children.IndexOf(navBar);
        if (place == 0 == first)
            return;
        screens.Children.Move(place, 1 - place);
        RefreshSpoken();
    }

    /// <summary>Reads out the top popup alone, with a text below that still has the keyboard, else the current screen and the navigation bar.</summary>
    private sealed class Peer(RootPanel owner) : ControlAutomationPeer(owner)
    {
        public void Refresh() => InvalidateChildren();

        protected override IReadOnlyList<AutomationPeer> GetChildrenCore()
        {
            var root = (RootPanel)Owner;
            var spoken = root.popups.Children.LastOrDefault(p => p is Popup { isOpen: true, IsVisible: true }) is { } top
                ? root.popups.Children.Prepend(Shell.current?.menus.currentMenu).OfType<Control>().Where(view => view == top || view.IsKeyboardFocusWithin)
                : root.screens.Children.Select(part => part == root.menus ? Shell.current?.menus.currentMenu : part).OfType<Control>();
            return spoken.Concat([.. root.guides.Children, .. root.notices.Children, root.announcer]).Where(c => c.IsVisible).Select(GetOrCreate).ToList();
        }
    }
}
