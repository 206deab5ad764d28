using Avalonia;
using Avalonia.Controls;
using Avalonia.Input;
using Avalonia.Layout;

namespace Tovin.Ui;

/// <summary>A scroll view that the mouse can drag too, as a finger does, for what has no scroll bar to pull.</summary>
public class SinglePointerScrollRect : ScrollViewer
{
    private Point _last;

    public SinglePointerScrollRect()
    {
        new SlideableButton(this) { takesScroll = TakesScroll }.onScroll += e =>
        {
            var at = e.GetPosition(this);
            Offset -= at - _last;
            _last = at;
        };
    }

    protected override Type StyleKeyOverride => typeof(ScrollViewer);

    private bool TakesScroll(PointerEventArgs press, Orientation direction)
    {
        _last = press.GetPosition(this);
        var hidden = Extent - Viewport;
        return press.Pointer.Type == PointerType.Mouse && (direction == Orientation.Horizontal ? hidden.Width : hidden.Height) > 0;
    }
}
