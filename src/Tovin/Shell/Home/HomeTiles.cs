using Avalonia;
using Avalonia.Animation.Easings;
using Avalonia.Controls;
using Avalonia.Input;
using Avalonia.Media;
using Avalonia.VisualTree;

namespace Tovin;

/// <summary>The tiles of the home screen. One can be lifted and carried to another place; the others make room.</summary>
public class HomeTiles : TilePanel
{
    /// <summary>How close to the edge of the page a carried tile makes it scroll, and how fast at most, a second.</summary>
    private const double EdgeHeight = 72;
    private const double EdgeSpeed = 900;

    private Control? _lifted;
    private Control? _over;
    private Point _grip;
    private Point _pointer;
    private int _formerIndex;
    private bool _glides;
    private bool _scrolls;

    /// <summary>The user has given the tiles another order.</summary>
    public event Action? onOrderChanged;

    public bool isCarrying => _lifted != null;

    public void Lift(Control tile, Point pointer)
    {
        _lifted = tile;
        _formerIndex = Children.IndexOf(tile);
        _grip = pointer - tile.Bounds.Position;
        _pointer = pointer;
        tile.ZIndex = 1;
        tile.Classes.Add("lifted");
    }

    /// <summary>Takes the lifted tile along; over another tile it takes that one's place.</summary>
    public void Carry(Point pointer)
    {
        if (_lifted == null)
            return;
        _pointer = pointer;
        var over = TileAt(pointer);
        if (over != null && over != _over && over != _lifted)
            Move(_lifted, Children.IndexOf(over));
        _over = over;
        InvalidateArrange();
        if (!_scrolls && EdgePull() != 0)
        {
            _scrolls = true;
            FrameClock.Start(ScrollAtEdge);
        }
    }

    /// <summary>Sets the lifted tile down where there is room for it, or back where it came from.</summary>
    public void Drop(bool keepsPlace)
    {
        if (_lifted is not { } tile)
            return;
        if (!keepsPlace)
            Move(tile, _formerIndex);
        var moved = Children.IndexOf(tile) != _formerIndex;
        tile.ZIndex = 0;
        tile.Classes.Remove("lifted");
        _lifted = _over = null;
        _glides = true;
        InvalidateArrange();
        if (moved)
            onOrderChanged?.Invoke();
    }

    protected override void OnKeyDown(KeyEventArgs e)
    {
        if (isCarrying && e.Key == Key.Escape)
        {
            Drop(false);
            e.Handled = true;
        }
        else if (e.KeyModifiers == KeyModifiers.Alt && FocusedTile() is { } tile && Neighbour(tile, e.Key) is { } other)
        {
            Move(tile, Children.IndexOf(other));
            tile.BringIntoView();
            onOrderChanged?.Invoke();
            e.Handled = true;
        }
        base.OnKeyDown(e);
    }

    protected override void Put(Control tile, Rect place)
    {
        if (tile == _lifted)
        {
            tile.Arrange(new Rect(_pointer - _grip, place.Size));
            return;
        }
        var former = tile.Bounds;
        tile.Arrange(place);
        if (_glides && former.Width > 0 && former.Position != place.Position && !MotionSettings.reduceMotion)
            Glide(tile, former.Position - place.Position);
    }

    protected override Size ArrangeOverride(Size final)
    {
        var size = base.ArrangeOverride(final);
        _glides = false;
        return size;
    }

    private static async void Glide(Control tile, Point from)
    {
        var shift = new TranslateTransform();
        tile.RenderTransform = shift;
        await Tween.RunAsync(tile, Tween.SlideSeconds, new CubicEaseOut(), t => (shift.X, shift.Y) = (from.X * (1 - t), from.Y * (1 - t)));
    }

    private void Move(Control tile, int index)
    {
        Children.Move(Children.IndexOf(tile), index);
        _glides = true;
        InvalidateMeasure();
    }

    private Control? TileAt(Point point) => Flow(Bounds.Width).Find(slot => slot.place.Contains(point)).tile;

    private Control? FocusedTile() => Children.FirstOrDefault(tile => tile.IsKeyboardFocusWithin);

    /// <summary>The tile beside, above or below another one.</summary>
    private Control? Neighbour(Control tile, Key direction)
    {
        var place = Flow(Bounds.Width).Find(slot => slot.tile == tile).place;
        return direction switch
        {
            Key.Left => TileAt(place.TopLeft + new Point(-Gap - 1, 1)),
            Key.Right => TileAt(place.TopRight + new Point(Gap + 1, 1)),
            Key.Up => TileAt(place.TopLeft + new Point(1, -Gap - 1)),
            Key.Down => TileAt(place.BottomLeft + new Point(1, Gap + 1)),
            _ => null,
        };
    }

    /// <summary>-1 to 1: how strongly a tile that is held at the edge of the page pulls it up or down.</summary>
    private double EdgePull()
    {
        if (_lifted == null || this.FindAncestorOfType<ScrollViewer>() is not { } page || this.TranslatePoint(_pointer, page) is not { } at)
            return 0;
        var bottom = page.Bounds.Height - Layout.GetCovered(this);
        var beyond = at.Y < EdgeHeight ? at.Y - EdgeHeight : Math.Max(0, at.Y - bottom + EdgeHeight);
        return Math.Clamp(beyond / EdgeHeight, -1, 1);
    }

    private bool ScrollAtEdge(TimeSpan step)
    {
        var pull = EdgePull();
        if (pull != 0 && this.FindAncestorOfType<ScrollViewer>() is { } page)
        {
            var former = page.Offset;
            page.Offset += new Vector(0, pull * EdgeSpeed * step.TotalSeconds);
            Carry(_pointer + (Point)(page.Offset - former));
        }
        return _scrolls = pull != 0;
    }
}
