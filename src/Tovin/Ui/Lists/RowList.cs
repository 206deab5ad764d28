using Avalonia;
using Avalonia.Controls;
using Avalonia.Input;
using Avalonia.Interactivity;
using Avalonia.Threading;
using Avalonia.VisualTree;

namespace Tovin.Ui;

/// <summary>
/// Rows one below the other. Only those near the window are built and shown, so that a thousand cost no more than a
/// screenful.
/// </summary>
public class RowList : Panel
{
    public static readonly StyledProperty<double> GapProperty = AvaloniaProperty.Register<RowList, double>(nameof(Gap), 12);

    /// <summary>The height of a simple row, before any is measured.</summary>
    private const double LeastHeight = 56;

    /// <summary>So many rows are measured first, to learn how many fill the window.</summary>
    private const int SampleRows = 3;

    /// <summary>All rows in their order. The children are those near the window.</summary>
    private List<RowSlot> _slots = [];

    /// <summary>The slots of the children.</summary>
    private List<RowSlot> _shown = [];

    private Rect _viewport;

    /// <summary>What a row is taken for that was never shown: the mean of the first ones.</summary>
    private double? _usualHeight;

    private int _columns = 1;

    /// <summary>The pointer that is down on a row. Not during its click: what that does to the rows shows at once.</summary>
    private IPointer? _pointer;

    /// <summary>New rows that wait for the end of a press.</summary>
    private List<RowSlot>? _waiting;

    static RowList() => AffectsMeasure<RowList>(GapProperty);

    public RowList()
    {
        EffectiveViewportChanged += (_, e) =>
        {
            _viewport = e.EffectiveViewport;
            ShowNear();
        };
        GotFocus += (_, _) => ShowNear();
        AddHandler(PointerPressedEvent, (_, e) => _pointer = e.Pointer, RoutingStrategies.Tunnel, handledEventsToo: true);
        AddHandler(PointerReleasedEvent, (_, _) => _pointer = null, RoutingStrategies.Tunnel, handledEventsToo: true);
    }

    /// <summary>The space between two rows.</summary>
    public double Gap { get => GetValue(GapProperty); set => SetValue(GapProperty, value); }

    /// <summary>From this width on the rows stand in two columns, by turns, so that one that grows moves none to the other side.</summary>
    public double TwoColumnsFrom { get; set; } = double.NaN;

    public int count => _slots.Count;

    /// <summary>What the rows show that have been made so far.</summary>
    public IEnumerable<Control> madeRows => _slots.Select(slot => slot.row?.Child).OfType<Control>();

    /// <summary>
    /// Replaces all rows. Each is made when it is first needed, and then stays as it is. What the user reads stays where it
    /// is, and the keyboard stays at the same place of the same row. While a row is held down the old ones stay, or its click would be lost.
    /// </summary>
    public void SetRows<T>(IEnumerable<T> items, Func<T, Control> make)
    {
        Func<object?, Control> makeRow = item => make((T)item!);
        // The heights are mostly the same again: the page must not jump.
        _waiting = [.. items.Select((item, i) => new RowSlot(item, makeRow, _slots.ElementAtOrDefault(i)?.row?.DesiredSize.Height ?? 0))];
        ShowWaiting();
    }

    /// <summary>Like <see cref="SetRows"/>, but the row of an item that was there before stays, with all that the user did in it.</summary>
    public void UpdateRows<T>(IReadOnlyList<T> items, Func<T, Control> make) where T : class
    {
        if (items.SequenceEqual(_slots.Select(slot => slot.item)))
            return;
        var known = _slots.ToDictionary(slot => slot.item!);
        Replace([.. items.Select(item => known.GetValueOrDefault(item) ?? new RowSlot(item, _ => make(item), 0))]);
    }

    /// <summary>Scrolls to the row that <see cref="UpdateRows"/> has for an item, and answers with what it shows.</summary>
    public Control? Reveal(object? item)
    {
        if (item == null || _slots.Find(slot => slot.item == item) is not { } found)
            return null;
        UpdateLayout();
        this.BringIntoView(new Rect(0, found.top, Bounds.Width, found.height));
        UpdateLayout();
        return found.Build().Child;
    }

    internal int IndexOf(Control row) => _slots.FindIndex(slot => slot.row == row);

    internal void Move(int from, int to)
    {
        var slot = _slots[from];
        _slots.RemoveAt(from);
        _slots.Insert(to, slot);
        OnRowsChanged();
    }

    protected virtual void OnRowsChanged()
    {
        Place();
        ShowNear();
        InvalidateMeasure();
    }

    protected override void OnPointerCaptureLost(PointerCaptureLostEventArgs e)
    {
        base.OnPointerCaptureLost(e);
        if (_waiting != null)
            Dispatcher.UIThread.Post(ShowWaiting); // the pointer is still letting go of the old row
    }

    protected override Size MeasureOverride(Size available)
    {
        _columns = count > 1 && double.IsFinite(available.Width) && available.Width >= TwoColumnsFrom * UITextStyleManager.scale ? 2 : 1;
        var grown = 0.0;
        foreach (var slot in _shown)
        {
            slot.row!.Measure(new Size(ColumnWidth(available), double.PositiveInfinity));
            if (slot.column == 0 && slot.bottom <= _viewport.Top)
                grown += slot.row.DesiredSize.Height - slot.height;
        }
        if (grown != 0 && this.FindAncestorOfType<ScrollViewer>() is { } page)
            page.Offset += new Vector(0, grown); // what is being read stays where it is
        if (Children.Count > 0)
            _usualHeight ??= Children.Average(row => row.DesiredSize.Height);
        return new Size(Children.Select(row => row.DesiredSize.Width).DefaultIfEmpty().Max(), Place());
    }

    protected override Size ArrangeOverride(Size final)
    {
        var width = ColumnWidth(final);
        foreach (var slot in _shown)
            slot.row!.Arrange(new Rect(slot.column * (width + Gap), slot.top, width, slot.height));
        ShowNear(); // rows may have turned out smaller than expected and left room for more
        return final;
    }

    /// <summary>What the Tab key reaches in a row.</summary>
    private static List<InputElement> StopsOf(Control row) =>
        row.GetVisualDescendants().OfType<InputElement>().Where(part => part.Focusable && part.IsEffectivelyVisible).ToList();

    private void ShowWaiting()
    {
        if (_waiting != null && !this.IsVisualAncestorOf(_pointer?.Captured as Visual))
            Replace(_waiting);
    }

    /// <summary>When the row with the keyboard goes, the one in its place takes it.</summary>
    private void Replace(List<RowSlot> slots)
    {
        var focused = Children.FirstOrDefault(row => row.IsKeyboardFocusWithin);
        var (index, stop) = focused == null ? (-1, -1) : (IndexOf(focused), StopsOf(focused).FindIndex(part => part.IsFocused));
        (_slots, _waiting) = (slots, null);
        OnRowsChanged();
        if (focused == null || count == 0 || IndexOf(focused) >= 0)
            return;
        UpdateLayout();
        if (_slots[Math.Min(index, count - 1)].row is { } heir)
            StopsOf(heir).ElementAtOrDefault(stop)?.Focus();
    }

    private double ColumnWidth(Size room) => (room.Width - (_columns - 1) * Gap) / _columns;

    /// <summary>Finds the place of every row and returns the height of all.</summary>
    private double Place()
    {
        var (tops, gap, column) = (new double[_columns], Gap, 0);
        foreach (var slot in _slots)
        {
            (slot.column, slot.top, slot.height) = (column, tops[column], slot.knownHeight ?? _usualHeight ?? LeastHeight);
            tops[column] = slot.bottom + gap;
            column = (column + 1) % _columns;
        }
        return Math.Max(0, tops.Max() - gap);
    }

    /// <summary>
    /// What the window shows, and half a screen more once the user scrolls or tabs through the list. The first row of a list
    /// that lies further down is there too, else the Tab key would pass it by.
    /// </summary>
    private (double top, double bottom) GetNear()
    {
        if (_viewport.Height <= 0)
            return (0, Bounds.Width > 0 ? 1 : 0); // out of sight, or not laid out yet
        var more = _viewport.Top > 0 || IsKeyboardFocusWithin ? _viewport.Height / 2 : 0;
        var (top, bottom) = (_viewport.Top - more, Math.Max(1, _viewport.Bottom + more));
        return (top, _usualHeight == null ? Math.Min(bottom, Math.Max(0, top) + SampleRows * LeastHeight) : bottom);
    }

    private void ShowNear()
    {
        var near = GetNear();
        _shown = _slots.FindAll(slot => (slot.top < near.bottom && slot.bottom > near.top) || slot.row is { isHeld: true });
        this.SetChildren(_shown.ConvertAll(slot => slot.Build()));
    }
}
