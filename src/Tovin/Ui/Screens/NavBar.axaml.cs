using Avalonia;
using Avalonia.Animation.Easings;
using Avalonia.Controls;
using Avalonia.Layout;
using Avalonia.Media;

namespace Tovin.Ui;

/// <summary>The four root screens: a floating bar at the bottom, in a wide window a side bar at the left.</summary>
public partial class NavBar : UserControl
{
    /// <summary>What the bar covers at the bottom of a screen, and the width of the side bar.</summary>
    public const double BottomSpace = 100;
    public const double SideWidth = 104;

    private readonly TranslateTransform _markerShift = new();
    private bool _placed;
    private bool _moving;

    public NavBar()
    {
        InitializeComponent();
        _marker.RenderTransform = _markerShift;
        foreach (var type in Enum.GetValues<NavBarElemType>())
        {
            Element(type).Click += (_, _) => OnElementClicked(type);
            GuideAnchors.Register(this, $"{type}", Element(type));
        }
        _elements.LayoutUpdated += (_, _) => PlaceMarker(false);
    }

    public enum NavBarElemType
    {
        Home = 0,
        Agenda = 1,
        Social = 2,
        Widgets = 3,
    }

    public static MenuId ScreenOf(NavBarElemType type) => type switch
    {
        NavBarElemType.Agenda => MenuId.MenuAgenda,
        NavBarElemType.Social => MenuId.MenuSocial,
        NavBarElemType.Widgets => MenuId.MenuWidgets,
        _ => MenuId.MenuHome,
    };

    /// <summary>Shows the bar for screens that want it and marks the element of the root screen that they came from.</summary>
    public void Follow(Menu menu, Menu root)
    {
        IsVisible = menu.showsNavBar;
        _fade.Background = UISkinManager.GetBrush(menu.pageColor);
        _fade.Opacity = menu.fadesUnderNavBar ? 1 : 0;
        foreach (var type in Enum.GetValues<NavBarElemType>())
        {
            if (ScreenOf(type) == root.m_menuId)
                Element(type).IsChecked = true;
        }
        PlaceMarker(true);
    }

    /// <summary>Puts a count on the icon of an element, in the place of the one before.</summary>
    public void SetBadge(NavBarElemType type, Control? badge) => Element(type).Tag = badge;

    public void SetWide(bool wide)
    {
        _bar.Classes.Set("wide", wide);
        _fade.IsVisible = !wide;
        _elements.Rows = wide ? 0 : 1;
        _elements.Columns = wide ? 1 : 0;
        _elements.RowSpacing = wide ? 8 : 0;
        _elements.VerticalAlignment = wide ? VerticalAlignment.Top : VerticalAlignment.Stretch;
        HorizontalAlignment = wide ? HorizontalAlignment.Left : HorizontalAlignment.Stretch;
        VerticalAlignment = wide ? VerticalAlignment.Stretch : VerticalAlignment.Bottom;
        Width = wide ? SideWidth : double.NaN;
    }

    private RadioButton Element(NavBarElemType type) => type switch
    {
        NavBarElemType.Agenda => _agenda,
        NavBarElemType.Social => _social,
        NavBarElemType.Widgets => _widgets,
        _ => _home,
    };

    private void OnElementClicked(NavBarElemType type)
    {
        var menus = Shell.current!.menus;
        menus.SelectNavBarElem(type);
        if (menus.currentMenu is { } current && current.m_menuId != ScreenOf(type))
            Follow(current, menus.openMenus.Last()); // a movement is still running, or a question asked: the mark goes back to what is shown
    }

    private void PlaceMarker(bool animate)
    {
        if (_elements.Children.OfType<RadioButton>().FirstOrDefault(e => e.IsChecked == true) is not { Bounds.Width: > 0 } chosen)
            return;
        var target = chosen.TranslatePoint(default, _elements.Parent as Visual ?? _elements) ?? default;
        _marker.Width = chosen.Bounds.Width;
        _marker.Height = chosen.Bounds.Height;
        var from = new Point(_markerShift.X, _markerShift.Y);
        if (from == target)
            return;
        if (!animate || !_placed || MotionSettings.reduceMotion)
        {
            if (!_moving)
                (_markerShift.X, _markerShift.Y) = (target.X, target.Y);
            _placed = true;
            return;
        }
        _ = MoveMarkerAsync(from, target);
    }

    private async Task MoveMarkerAsync(Point from, Point target)
    {
        _moving = true;
        await Tween.RunAsync(_marker, Tween.SlideSeconds, new CubicEaseInOut(), t =>
            (_markerShift.X, _markerShift.Y) = (from.X + (target.X - from.X) * t, from.Y + (target.Y - from.Y) * t));
        _moving = false;
    }
}
