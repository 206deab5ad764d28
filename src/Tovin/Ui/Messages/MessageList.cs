using Avalonia;
using Avalonia.Controls;
using Avalonia.Controls.Primitives;
using Avalonia.Input;

namespace Tovin.Ui;

/// <summary>
/// The bubbles of a chat, from the bottom up. Only those in view exist, and the heights of the others are guessed. So that
/// nothing jumps when a guess turns out wrong or older messages come, the place is kept by a message, not by a distance from the top.
/// </summary>
public class MessageList<T> : Panel, ILogicalScrollable
{
    private const double Gap = 8;
    private const double GuessedHeight = 72;

    /// <summary>Above the first message, for the line that says that older ones are coming.</summary>
    private const double HeadRoom = 56;

    private readonly List<Row> _rows = [];
    private readonly HashSet<Row> _built = [];
    private double _offset;
    private bool _isAtEnd = true;
    private bool _isTelling;

    /// <summary>The message by which the place is kept, and how far it stands below the upper edge.</summary>
    private (Row Row, double Y)? _anchor;

    public MessageList()
    {
        Classes.Add("bubbles");
        KeyboardNavigation.SetTabNavigation(this, KeyboardNavigationMode.Once);
    }

    public event EventHandler? ScrollInvalidated;

    /// <summary>Another part of the messages is in view.</summary>
    public event Action? onScrolled;

    public Func<T, Control> makeBubble { get; set; } = _ => new Control();

    public IEnumerable<T> messages => _rows.Select(row => row.message);

    /// <summary>Less than a screenful is left above what is seen.</summary>
    public bool isNearTop => Extent.Height > Viewport.Height && _offset <= Viewport.Height;

    public bool isAtTop => _offset < HeadRoom;

    /// <summary>The newest message is seen, and the list follows those that come.</summary>
    public bool isAtEnd => _isAtEnd || _offset >= endOffset - 1;

    public Size Extent { get; private set; }

    public Size Viewport { get; private set; }

    public Vector Offset
    {
        get => new(0, _offset);
        set
        {
            if (!_isTelling) // the scroll viewer hands back what it is told, half applied
                ScrollTo(value.Y);
        }
    }

    public bool CanHorizontallyScroll { get; set; }

    public bool CanVerticallyScroll { get; set; }

    public bool IsLogicalScrollEnabled => true;

    public Size ScrollSize => new(0, 50);

    public Size PageScrollSize => Viewport;

    private double endOffset => Extent.Height - Viewport.Height;

    /// <summary>Adds at the bottom. Who reads further up stays there.</summary>
    public void AddNewer(IEnumerable<T> newer)
    {
        _isAtEnd = isAtEnd;
        _rows.AddRange(newer.Select(message => new Row(message)));
        Restack();
    }

    public void GoToEnd()
    {
        _isAtEnd = true;
        Restack();
        onScrolled?.Invoke();
    }

    /// <summary>Adds at the top; what is being read stays where it is.</summary>
    public void AddOlder(IEnumerable<T> older)
    {
        _rows.InsertRange(0, older.Select(message => new Row(message)));
        Restack();
    }

    public void Clear()
    {
        _rows.Clear();
        _built.Clear();
        Children.Clear();
        (_anchor, _isAtEnd) = (null, true);
        Restack();
    }

    public bool BringIntoView(Control target, Rect targetRect) => _built.FirstOrDefault(row => row.bubble == target) is { } row && Reveal(row);

    public Control? GetControlInDirection(NavigationDirection direction, Control? from) => null;

    public void RaiseScrollInvalidated(EventArgs e)
    {
        _isTelling = true;
        ScrollInvalidated?.Invoke(this, e);
        _isTelling = false;
    }

    protected override Size MeasureOverride(Size available)
    {
        Viewport = available;
        Stack();
        // Measuring changes the heights, and with them what is in view.
        while (BuildNext(available.Width))
            Stack();
        DropUnseen();
        return available;
    }

    protected override Size ArrangeOverride(Size final)
    {
        foreach (var row in _built)
            row.bubble!.Arrange(new Rect(0, row.top - _offset, final.Width, row.height));
        RaiseScrollInvalidated(EventArgs.Empty);
        return final;
    }

    /// <summary>The arrows go from message to message, also to those that are not built yet.</summary>
    protected override void OnKeyDown(KeyEventArgs e)
    {
        base.OnKeyDown(e);
        var step = e.Key switch { Key.Up => -1, Key.Down => 1, Key.Home => -_rows.Count, Key.End => _rows.Count, _ => 0 };
        if (step == 0 || _built.FirstOrDefault(row => row.bubble!.IsFocused) is not { } focused)
            return;
        e.Handled = true;
        var next = _rows[Math.Clamp(focused.index + step, 0, _rows.Count - 1)];
        Build(next, Viewport.Width);
        Stack();
        Reveal(next);
        next.bubble!.Focus(NavigationMethod.Directional);
    }

    /// <summary>Of a message higher than the window, the beginning.</summary>
    private bool Reveal(Row row)
    {
        if (row.top <= _offset && row.bottom >= _offset + Viewport.Height)
            return false;
        return ScrollTo(Math.Min(Math.Max(_offset, row.bottom + Gap - Viewport.Height), row.top - Gap));
    }

    private bool ScrollTo(double offset)
    {
        offset = Math.Clamp(offset, 0, endOffset);
        if (offset == _offset)
            return false;
        (_offset, _isAtEnd) = (offset, offset >= endOffset - 1);
        // One that was already seen moves by exactly the way scrolled, whatever the height of those that come into view.
        var seen = InView().ToList();
        _anchor = (seen.Find(_built.Contains) ?? seen.FirstOrDefault()) is { } row ? (row, row.top - offset) : null;
        InvalidateMeasure();
        onScrolled?.Invoke();
        return true;
    }

    private void Restack()
    {
        Stack();
        InvalidateMeasure();
    }

    /// <summary>Finds the place of every row, and the offset that leaves the anchor where it is.</summary>
    private void Stack()
    {
        var height = HeadRoom;
        foreach (var row in _rows)
            height += row.height + Gap;
        var top = HeadRoom + Math.Max(0, Viewport.Height - height);
        for (var index = 0; index < _rows.Count; index++)
        {
            (_rows[index].index, _rows[index].top) = (index, top);
            top += _rows[index].height + Gap;
        }
        Extent = Viewport.WithHeight(Math.Max(height, Viewport.Height));
        _offset = !_isAtEnd && _anchor is var (anchor, y) ? Math.Clamp(anchor.top - y, 0, endOffset) : endOffset;
    }

    private IEnumerable<Row> InView() => _rows.SkipWhile(row => row.bottom + Gap < _offset).TakeWhile(row => row.top - Gap < _offset + Viewport.Height);

    /// <summary>Builds and measures what is in view, from the bottom up, until a height was another than thought.</summary>
    private bool BuildNext(double width) => InView().Reverse().Any(row => Build(row, width));

    /// <summary>True when the row has another height now.</summary>
    private bool Build(Row row, double width)
    {
        if (_built.Add(row))
            Children.Insert(_built.Count(other => other.index < row.index), row.bubble = makeBubble(row.message)); // in reading order
        row.bubble!.Measure(new Size(width, double.PositiveInfinity));
        var former = row.height;
        row.height = row.bubble.DesiredSize.Height;
        return row.height != former;
    }

    private void DropUnseen()
    {
        var seen = InView().ToList();
        foreach (var row in _built.Except(seen).Where(row => !row.bubble!.IsFocused).ToList())
        {
            _built.Remove(row);
            Children.Remove(row.bubble!);
            row.bubble = null;
        }
        if (!IsKeyboardFocusWithin)
            KeyboardNavigation.SetTabOnceActiveElement(this, seen.LastOrDefault()?.bubble);
    }

    private sealed class Row(T message)
    {
        public T message { get; } = message;

        public int index { get; set; }

        public double top { get; set; }

        public double height { get; set; } = GuessedHeight;

        public double bottom => top + height;

        public Control? bubble { get; set; }
    }
}
