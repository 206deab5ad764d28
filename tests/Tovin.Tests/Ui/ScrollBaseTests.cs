using Avalonia;
using Avalonia.Controls;
using Avalonia.Headless;
using Avalonia.Headless.XUnit;
using Avalonia.Input;

namespace Tovin.Tests;

public sealed class ScrollBaseTests
{
    private readonly List<string> _clicked = [];
    private readonly ScrollBase _strip = new();
    private readonly Window _window;

    public ScrollBaseTests()
    {
        Tween.isInstant = true;
        _strip.InitElems(Enumerable.Range(0, 9).Select(i => new ScrollTabElem($"{i}", $"Onglet {i}")), elem => _clicked.Add(elem.id));
        _window = new Window { Width = 300, Height = 100, Content = _strip };
        _window.Show();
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

    private void Press(Point at, double drag = 0)
    {
        _window.MouseDown(at, MouseButton.Left);
        _window.MouseMove(at + new Point(drag / 2, 0));
        _window.MouseMove(at + new Point(drag, 0));
        _window.MouseUp(at + new Point(drag, 0), MouseButton.Left);
    }
}
