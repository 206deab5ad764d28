using Avalonia;
using Avalonia.Controls;
using Avalonia.Headless;
using Avalonia.Headless.XUnit;
using Avalonia.Input;
using Avalonia.Threading;

namespace Tovin.Tests;

public sealed class ScrollBaseTests : ProgramTest
{
    private readonly List<string> _clicked = [];
    private readonly ScrollBase _strip = new();
    private readonly Window _window;

    public ScrollBaseTests()
    {
        _strip.InitElems(Enumerable.Range(0, 9).Select(i => new ScrollTabElem($"{i}", $"Onglet {i}")), elem => _clicked.Add(elem.id));
        _window = new Window { Width = 300, Height = 100, Content = _strip };
        _window.Show();
    }

    public override ValueTask DisposeAsync()
    {
        _window.Close();
        return base.DisposeAsync();
    }

    [AvaloniaTheory]
    [InlineData("0", false, true)]
    [InlineData("4", true, true)]
    [InlineData("8", true, false)]
    public void The_chosen_tab_is_in_view_and_both_sides_tell_of_more(string id, bool moreLeft, bool moreRight)
    {
        _strip.SetElemSelected(id);
        _window.UpdateLayout();
        var left = _strip.GetElem(id)!.TranslatePoint(default, _strip)!.Value.X;
        Assert.InRange(left, 0, 300 - _strip.GetElem(id)!.Bounds.Width);
        Assert.Equal((moreLeft, moreRight), (_strip._moreLeftHint.IsVisible, _strip._moreRightHint.IsVisible));
        Assert.Empty(_clicked);
    }

    /// <summary>A tab out of sight is a part of the program that somebody may never find.</summary>
    [AvaloniaTheory]
    [InlineData(500, 1)]
    [InlineData(260, 2)]
    public void A_few_tabs_are_all_in_view(int width, int lines)
    {
        _strip.InitElems(Enumerable.Range(0, 4).Select(i => new ScrollTabElem($"{i}", $"Onglet {i}")), _ => { });
        _window.Width = width;
        Dispatcher.UIThread.RunJobs();
        var places = _strip._content.Tabs.Select(tab => new Rect(tab.TranslatePoint(default, _strip)!.Value, tab.Bounds.Size)).ToList();
        Assert.All(places, place => Assert.InRange(place.Right, place.Width, width));
        Assert.Equal(lines, places.Select(place => place.Y).Distinct().Count());
        Assert.Equal(_strip.DesiredSize.Height, places[^1].Bottom - places[0].Y);
        Assert.False(_strip._moreLeftHint.IsVisible || _strip._moreRightHint.IsVisible);
    }

    /// <summary>The chosen one has heavier letters.</summary>
    [AvaloniaTheory]
    [InlineData("tab", 500)]
    [InlineData("tab", 300)]
    [InlineData("underlined", 500)]
    public void No_tab_moves_when_another_one_is_chosen(string look, int width)
    {
        var strip = new ScrollBase { Classes = { look } };
        strip.InitElems(new[] { "Contacts", "En attente (1)", "Urgence" }.Select(name => new ScrollTabElem(name, name)), _ => { });
        (_window.Width, _window.Content) = (width, strip);
        var places = strip._content.Tabs.Select(chosen =>
        {
            strip.SetElemSelected(chosen.id);
            Dispatcher.UIThread.RunJobs();
            return string.Join(' ', strip._content.Tabs.Select(tab => tab.Bounds));
        });
        Assert.Single(places.Distinct());
    }

    [AvaloniaFact]
    public void Mouse_and_arrow_keys_choose_but_a_drag_only_scrolls()
    {
        _strip.SetElemSelected("1");
        Press(new Point(150, 50));
        Press(new Point(150, 50));
        _window.KeyPress(Key.Right, RawInputModifiers.None, PhysicalKey.ArrowRight, null);
        var former = _strip._scrollRect.Offset.X;
        Press(new Point(150, 50), -60);
        Assert.Equal(former + 60, _strip._scrollRect.Offset.X);
        Assert.Equal(["1", "1", "2"], _clicked);
    }

    /// <summary>Tab 1 is chosen at first.</summary>
    [AvaloniaTheory]
    [InlineData(false, false, "2 3", "3")]
    [InlineData(false, true, "2 3", "1 3")]
    [InlineData(true, false, "2 3 1", "2 3")]
    [InlineData(true, true, "2 1 2", "1")]
    public void Several_tabs_can_be_on_and_a_locked_one_stays_on(bool several, bool locked, string pressed, string on)
    {
        _strip.SetMultiSelection(several, true);
        _strip.SetElemSelected("1", locked);
        foreach (var id in pressed.Split(' '))
        {
            _strip.GetElem(id)!.Focus();
            _window.KeyPressQwerty(PhysicalKey.Enter, RawInputModifiers.None);
        }
        Assert.Equal(on.Split(' '), _strip._content.Tabs.Where(tab => tab.isSelected).Select(tab => tab.id));
        Assert.Equal(pressed.Split(' '), _clicked);
    }

    [AvaloniaFact]
    public void A_lock_ends_the_drag_under_way_and_lets_no_finger_begin_one()
    {
        var view = _strip._scrollRect;
        _window.MouseDown(new Point(200, 50), MouseButton.Left);
        var former = view.Offset.X;
        _window.MouseMove(new Point(170, 50));
        view.PanLocked = true;
        view.Presenter!.RaiseEvent(new ScrollGestureEventArgs(1, new Vector(40, 0)));
        view.PanLocked = false;
        _window.MouseMove(new Point(100, 50));
        Assert.Equal(former + 30, view.Offset.X);
        view.Presenter.RaiseEvent(new ScrollGestureEventArgs(2, new Vector(40, 0)));
        Assert.Equal(former + 70, view.Offset.X);
    }

    private void Press(Point at, double drag = 0)
    {
        _window.MouseDown(at, MouseButton.Left);
        _window.MouseMove(at + new Point(drag / 2, 0));
        _window.MouseMove(at + new Point(drag, 0));
        _window.MouseUp(at + new Point(drag, 0), MouseButton.Left);
    }
}
