using Avalonia;
using Avalonia.Collections;
using Avalonia.Controls;
using Avalonia.Input;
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

    private Rect _viewport;
    private bool _isUpdating;

    /// <summary>What a row is taken for that was never shown: the mean of the first ones.</summary>
    private double? _usualHeight;

    static RowList() => AffectsMeasure<RowList>(GapProperty);

    public RowList()
    {
        rows.CollectionChanged += (_, _) => ShowNear();
        EffectiveViewportChanged += (_, e) =>
        {
            _viewport = e.EffectiveViewport;
            ShowNear();
        };
    }

    /// <summary>The space between two rows.</summary>
    public double Gap { get => GetValue(GapProperty); set => SetValue(GapProperty, value); }

    public int count => rows.Count;

    /// <summary>What the rows show that have been made so far.</summary>
    public IEnumerable<Control> madeRows => rows.Select(row => ((ListRow)row).Child).OfType<Control>();

    /// <summary>All rows in their order, of type <see cref="ListRow"/>. The children are those near the window.</summary>
    protected AvaloniaList<Control> rows { get; } = [];

    /// <summary>
    /// Replaces all rows. Each is made when it is first needed, and then stays as it is. What the user reads stays where it
    /// is, and the keyboard stays at the same place of the same row.
    /// </summary>
    public void SetRows<T>(IEnumerable<T> items, Func<T, Control> make) => KeepFocus(() =>
    {
        var heights = rows.Select(former => former.DesiredSize.Height).ToList(); // mostly the same again: the page must not jump
        rows.Clear();
        rows.AddRange(items.Select((item, i) => new ListRow(() => make(item), heights.ElementAtOrDefault(i))));
    });

    /// <summary>Like <see cref="SetRows"/>, but the row of an item that was there before stays, with all that the user did in it.</summary>
    public void UpdateRows<T>(IReadOnlyList<T> items, Func<T, Control> make) where T : class
    {
        if (items.SequenceEqual(rows.Select(row => row.Tag)))
            return;
        var known = rows.ToDictionary(row => row.Tag!);
        var next = items.Select(item => known.GetValueOrDefault(item) ?? new ListRow(() => make(item), 0) { Tag = item }).ToList();
        KeepFocus(() =>
        {
            _isUpdating = true; // rows that stay must not leave the window meanwhile
            rows.Clear();
            _isUpdating = false;
            rows.AddRange(next);
            ShowNear();
            InvalidateMeasure();
        });
    }

    /// <summary>Scrolls to the row that <see cref="UpdateRows"/> has for an item, and answers with what it shows.</summary>
    public Control? Reveal(object? item)
    {
        if (item == null || rows.FirstOrDefault(row => row.Tag == item) is not ListRow found)
            return null;
        UpdateLayout();
        this.BringIntoView(found.place.WithWidth(Bounds.Width));
        UpdateLayout();
        found.Build();
        return found.Child;
    }

    protected override Size MeasureOverride(Size available)
    {
        var grown = 0.0;
        foreach (var row in Children.Cast<ListRow>())
        {
            row.Measure(available.WithHeight(double.PositiveInfinity));
            if (row.place.Bottom <= _viewport.Top)
                grown += row.DesiredSize.Height - row.place.Height;
        }
        if (grown != 0 && this.FindAncestorOfType<ScrollViewer>() is { } page)
            page.Offset += new Vector(0, grown); // what is being read stays where it is
        if (Children.Count > 0)
            _usualHeight ??= Children.Average(row => row.DesiredSize.Height);
        return new Size(Children.Select(row => row.DesiredSize.Width).DefaultIfEmpty().Max(), Place());
    }

    protected override Size ArrangeOverride(Size final)
    {
        foreach (var row in Children.Cast<ListRow>())
            row.Arrange(row.place.WithWidth(final.Width));
        ShowNear(); // rows may have turned out smaller than expected and left room for more
        return final;
    }

    /// <summary>What the Tab key reaches in a row.</summary>
    private static List<InputElement> StopsOf(Control row) =>
        row.GetVisualDescendants().OfType<InputElement>().Where(part => part.Focusable && part.IsEffectivelyVisible).ToList();

    /// <summary>When the row with the keyboard goes, the one in its place takes it.</summary>
    private void KeepFocus(Action change)
    {
        var focused = rows.FirstOrDefault(row => row.IsKeyboardFocusWithin);
        var (row, stop) = focused == null ? (-1, -1) : (rows.IndexOf(focused), StopsOf(focused).FindIndex(part => part.IsFocused));
        change();
        if (focused == null || rows.Count == 0 || rows.Contains(focused))
            return;
        UpdateLayout();
        StopsOf(rows[Math.Min(row, rows.Count - 1)]).ElementAtOrDefault(stop)?.Focus();
    }

    /// <summary>Finds the place of every row and returns the height of all.</summary>
    private double Place()
    {
        var bottom = 0.0;
        foreach (var row in rows.Cast<ListRow>())
        {
            row.place = new Rect(0, bottom, 0, row.KnownHeight ?? _usualHeight ?? LeastHeight);
            bottom += row.place.Height + Gap;
        }
        return Math.Max(0, bottom - Gap);
    }

    /// <summary>Shows what the window shows, and half a screen more, so that no gap is seen while it scrolls.</summary>
    private void ShowNear()
    {
        if (_isUpdating)
            return;
        Place();
        var near = _viewport.Inflate(new Thickness(0, _viewport.Height / 2));
        var shown = rows.Cast<ListRow>().Where(row => (row.place.Top < near.Bottom && row.place.Bottom > near.Top) || row.isHeld).ToList();
        Children.RemoveAll(Children.Except(shown).ToList());
        for (var i = 0; i < shown.Count; i++)
        {
            var former = Children.IndexOf(shown[i]);
            if (former < 0)
            {
                shown[i].Build();
                Children.Insert(i, shown[i]);
            }
            else if (former != i)
            {
                Children.Move(former, i);
            }
        }
    }
}
