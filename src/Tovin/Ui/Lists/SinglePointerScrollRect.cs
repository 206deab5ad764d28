using Avalonia;
using Avalonia.Controls;
using Avalonia.Controls.Presenters;
using Avalonia.Input;
using Avalonia.Layout;

namespace Tovin.Ui;

/// <summary>A scroll view that the mouse can drag too, as a finger does, for what has no scroll bar to pull.</summary>
public class SinglePointerScrollRect : ScrollViewer
{
    /// <summary>Where the mouse that drags was seen last; none while it drags nothing.</summary>
    private Point? _last;

    static SinglePointerScrollRect() => ScrollGestureEvent.AddClassHandler<ScrollContentPresenter>((presenter, e) =>
    {
        if (presenter.TemplatedParent is SinglePointerScrollRect { PanLocked: true })
            e.Handled = e.ShouldEndScrollGesture = true;
    });

    public SinglePointerScrollRect() => new SlideableButton(this) { takesScroll = TakesScroll }.onScroll += Pan;

    /// <summary>While another gesture owns the pointer no drag moves the content, and one that is under way ends. Wheel and keys still scroll.</summary>
    public bool PanLocked
    {
        get;
        set
        {
            field = value;
            if (value)
                _last = null;
        }
    }

    protected override Type StyleKeyOverride => typeof(ScrollViewer);

    private bool TakesScroll(PointerEventArgs press, Orientation direction)
    {
        _last = press.GetPosition(this);
        var hidden = Extent - Viewport;
        return !PanLocked && press.Pointer.Type == PointerType.Mouse && (direction == Orientation.Horizontal ? hidden.Width : hidden.Height) > 0;
    }

    private void Pan(PointerEventArgs e)
    {
        if (_last is not { } last)
            return;
        _last = e.GetPosition(this);
        Offset -= _last.Value - last;
    }
}
