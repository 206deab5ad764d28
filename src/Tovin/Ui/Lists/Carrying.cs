using Avalonia;
using Avalonia.Animation.Easings;
using Avalonia.Controls;
using Avalonia.Input;
using Avalonia.Media;
using Avalonia.VisualTree;

namespace Tovin.Ui;

/// <summary>
/// Lets the user put the tiles or rows of a panel in another order, with a long press and a drag or with Alt and the
/// arrow keys. The others make room.
/// </summary>
public sealed class Carrying
{
    /// <summary>How close to the edge of the page a carried tile makes it scroll, and how fast at most, a second.</summary>
    private const double EdgeHeight = 72;
    private const double EdgeSpeed = 900;

    /// <summary>Further than a finger trembles that holds a tile without carrying it.</summary>
    private const double Trembling = 8;

    private readonly Panel _panel;
    private readonly SlideableButton _surface;
    private Control? _lifted;
    private Point _grip;
    private Point _pointer;
    private Point _start;
    private int _formerIndex;
    private bool _scrolls;
    private bool _isHeldStill;

    public Carrying(Panel panel)
    {
        _panel = panel;
        _surface = new SlideableButton(panel);
        panel.KeyDown += OnKeyDown;
        Follow(_surface);
        _surface.onMoveEnd += isLetGo =>
        {
            if (isLetGo && _isHeldStill)
                onHeld?.Invoke();
        };
    }

    /// <summary>A tile is about to leave its place.</summary>
    public event Action? onStart;

    /// <summary>A tile was held, and let go without having been carried.</summary>
    public event Action? onHeld;

    /// <summary>A tile has another place: its former index and the new one.</summary>
    public event Action<int, int>? onReordered;

    public bool isEnabled
    {
        get;
        set
        {
            if (field == value)
                return;
            field = value;
            if (value)
                _panel.GestureRecognizers.Add(_surface);
            else
                _panel.GestureRecognizers.Remove(_surface); // a long press now belongs to the panel around this one
        }
    } = true;

    /// <summary>The pointer is down on the panel, though nothing may have been lifted yet.</summary>
    public bool isPressed => _surface.isPressed;

    /// <summary>The children of a list are only those of its rows that are seen.</summary>
    private int tileCount => (_panel as RowList)?.count ?? _panel.Children.Count;

    /// <summary>The place of a tile the way it is spoken, from 1.</summary>
    public static string PositionLabel(int index, int count) =>
        L.Get("Accessibility_ReorderPosition").Replace("%INDEX%", $"{index}").Replace("%COUNT%", $"{count}");

    /// <summary>Has another surface, as a handle on a tile, carry that tile too.</summary>
    public void Follow(SlideableButton surface)
    {
        surface.onMoveStart += e => Lift(e.GetPosition(_panel));
        surface.onMove += e => Carry(e.GetPosition(_panel));
        surface.onMoveEnd += Drop;
    }

    /// <summary>Gives a tile another place at once.</summary>
    public void Move(Control tile, int index)
    {
        var former = IndexOf(tile);
        if (!isEnabled || index == former || index < 0 || index >= tileCount)
            return;
        onStart?.Invoke();
        Shift(tile, index);
        tile.BringIntoView();
        Report(former, index);
    }

    /// <summary>Sets the carried tile down where there is room for it, or back where it came from.</summary>
    public void Drop(bool keepsPlace)
    {
        if (_lifted is not { } tile)
            return;
        var seen = SeenAt(tile);
        if (!keepsPlace)
            Shift(tile, _formerIndex);
        _lifted = null;
        tile.ZIndex = 0;
        tile.Classes.Remove("lifted");
        Glide(tile, seen);
        var index = IndexOf(tile);
        if (index >= 0 && index != _formerIndex)
            Report(_formerIndex, index);
    }

    private int IndexOf(Control tile) => (_panel as RowList)?.IndexOf(tile) ?? _panel.Children.IndexOf(tile);

    private void Lift(Point pointer)
    {
        _isHeldStill = false;
        if (TileAt(pointer) is not { } tile)
            return;
        onStart?.Invoke();
        _lifted = tile;
        _isHeldStill = true;
        _pointer = _start = pointer;
        _grip = pointer - tile.Bounds.Position;
        _formerIndex = IndexOf(tile);
        tile.ZIndex = 1;
        tile.Classes.Add("lifted");
        tile.RenderTransform = new TranslateTransform();
    }

    private void Carry(Point pointer)
    {
        if (_lifted is not { } tile)
            return;
        _pointer = pointer;
        _isHeldStill &= Point.Distance(pointer, _start) <= Trembling;
        var room = _panel.Bounds.Size.WithHeight(_panel.DesiredSize.Height); // the panel may be higher than its tiles
        Shift(tile, IndexAt(Within(pointer, room)));
        var at = Within(pointer - _grip, room - tile.Bounds.Size);
        var shift = (TranslateTransform)tile.RenderTransform!;
        (shift.X, shift.Y) = (at.X - tile.Bounds.X, at.Y - tile.Bounds.Y);
        if (!_scrolls && EdgePull() != 0)
        {
            _scrolls = true;
            FrameClock.Start(ScrollAtEdge);
        }
    }

    private static Point Within(Point point, Size room) =>
        new(Math.Clamp(point.X, 0, Math.Max(0, room.Width)), Math.Clamp(point.Y, 0, Math.Max(0, room.Height)));

    /// <summary>The tile under the pointer makes room once the pointer has passed its middle, or its like covers most of it from the side.</summary>
    private int IndexAt(Point pointer)
    {
        var index = IndexOf(_lifted!);
        if (TileAt(pointer) is not { } other)
            return index;
        var (here, there) = (_lifted!.Bounds, other.Bounds);
        var isBeside = Math.Abs(here.Center.Y - there.Center.Y) < Math.Min(here.Height, there.Height) / 2;
        var isPassed = isBeside ? pointer.X > there.Center.X : pointer.Y > there.Center.Y;
        var otherIndex = IndexOf(other);
        var isCovered = isBeside && Math.Abs(here.Width - there.Width) <= 1 && Math.Abs(pointer.X - _grip.X - there.X) < there.Width / 2;
        return isCovered || isPassed == otherIndex > index ? otherIndex : index;
    }

    private Control? TileAt(Point point) =>
        _panel.Children.FirstOrDefault(tile => tile != _lifted && tile.IsVisible && tile.Bounds.Contains(point));

    private void Shift(Control tile, int index)
    {
        var former = IndexOf(tile);
        if (former < 0 || former == index)
            return;
        var seen = _panel.Children.ToDictionary(child => child, SeenAt);
        if (_panel is RowList list)
            list.Move(former, index);
        else
            _panel.Children.Move(former, index);
        _panel.UpdateLayout();
        foreach (var child in _panel.Children)
        {
            if (child != _lifted && seen.TryGetValue(child, out var from) && from != child.Bounds.Position)
                Glide(child, from);
        }
    }

    private static Point SeenAt(Control tile) =>
        tile.RenderTransform is TranslateTransform shift ? tile.Bounds.Position + new Point(shift.X, shift.Y) : tile.Bounds.Position;

    private static async void Glide(Control tile, Point from)
    {
        var way = from - tile.Bounds.Position;
        var shift = new TranslateTransform();
        tile.RenderTransform = shift;
        if (!MotionSettings.reduceMotion)
            await Tween.RunAsync(tile, Tween.SlideSeconds, new CubicEaseOut(), t => (shift.X, shift.Y) = (way.X * (1 - t), way.Y * (1 - t)));
    }

    private void Report(int from, int to)
    {
        onReordered?.Invoke(from, to);
        AccessibilityManager.Announce(PositionLabel(to + 1, tileCount), nameof(Carrying));
    }

    private void OnKeyDown(object? sender, KeyEventArgs e)
    {
        if (!isEnabled || e.KeyModifiers != KeyModifiers.Alt || _panel.Children.FirstOrDefault(child => child.IsKeyboardFocusWithin) is not { } tile)
            return;
        const double beyond = 20;
        Point? next = e.Key switch
        {
            Key.Left => tile.Bounds.TopLeft + new Point(-beyond, beyond),
            Key.Right => tile.Bounds.TopRight + new Point(beyond, beyond),
            Key.Up => tile.Bounds.TopLeft + new Point(beyond, -beyond),
            Key.Down => tile.Bounds.BottomLeft + new Point(beyond, beyond),
            _ => null,
        };
        if (next is not { } point)
            return;
        if (TileAt(point) is { } other)
            Move(tile, IndexOf(other));
        e.Handled = true; // also at the end, else the panel around this one would move
    }

    /// <summary>-1 to 1: how strongly a tile that is held at the edge of the page pulls it up or down.</summary>
    private double EdgePull()
    {
        if (_lifted == null || _panel.FindAncestorOfType<ScrollViewer>() is not { } page || _panel.TranslatePoint(_pointer, page) is not { } at)
            return 0;
        var covered = Math.Max(Layout.GetCovered(_panel), (page.Content as Control)?.Margin.Bottom ?? 0); // by what floats over the page
        var bottom = page.Bounds.Height - covered;
        var beyond = at.Y < EdgeHeight ? at.Y - EdgeHeight : Math.Max(0, at.Y - bottom + EdgeHeight);
        return Math.Clamp(beyond / EdgeHeight, -1, 1);
    }

    private bool ScrollAtEdge(TimeSpan step)
    {
        var pull = EdgePull();
        if (pull != 0 && _panel.FindAncestorOfType<ScrollViewer>() is { } page)
        {
            var former = page.Offset;
            page.Offset += new Vector(0, pull * EdgeSpeed * step.TotalSeconds);
            Carry(_pointer + (Point)(page.Offset - former));
        }
        return _scrolls = pull != 0;
    }
}
