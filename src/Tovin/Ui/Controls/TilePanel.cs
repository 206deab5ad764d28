/*
 * Lays out its visible children in rows of equal cells, with wide children on rows of their own.
 * Measuring sets the number of columns, measures the children and runs Flow for the height;
 * arranging runs Flow again at the final width. Flow reads that number and each child's
 * DesiredSize, so it needs a measure before it.
 */
using Avalonia;
using Avalonia.Controls;

namespace Tovin.Ui;

/// <summary>Tiles in as many columns as their texts leave room for. Wide tiles take a whole row.</summary>
public class TilePanel : Panel
{
    public static readonly StyledProperty<int> ColumnsProperty = AvaloniaProperty.Register<TilePanel, int>(nameof(Columns), 2);
    public static readonly StyledProperty<double> TileWidthProperty = AvaloniaProperty.Register<TilePanel, double>(nameof(TileWidth), 140);
    public static readonly StyledProperty<double> GapProperty = AvaloniaProperty.Register<TilePanel, double>(nameof(Gap), 12);
    public static readonly AttachedProperty<bool> IsWideProperty = AvaloniaProperty.RegisterAttached<TilePanel, Control, bool>("IsWide");

    /// <summary>
    /// Set only when measuring and kept for arranging; never below 1, as CellWidth divides by it.
    /// </summary>
    private int _columns = 1;

    static TilePanel()
    {
        AffectsMeasure<TilePanel>(ColumnsProperty, TileWidthProperty, GapProperty);
        // The flag sits on the tile but changes the layout of the panel around it.
        AffectsParentMeasure<TilePanel>(IsWideProperty);
    }

    /// <summary>The greatest number of columns.</summary>
    public int Columns { get => GetValue(ColumnsProperty); set => SetValue(ColumnsProperty, value); }

    /// <summary>The least width of a tile at the usual text size; larger texts need more, and so fewer columns.</summary>
    public double TileWidth { get => GetValue(TileWidthProperty); set => SetValue(TileWidthProperty, value); }

    public double Gap { get => GetValue(GapProperty); set => SetValue(GapProperty, value); }

    public static bool GetIsWide(Control tile) => tile.GetValue(IsWideProperty);

    public static void SetIsWide(Control tile, bool wide) => tile.SetValue(IsWideProperty, wide);

    protected override Size MeasureOverride(Size available)
    {
        // n tiles have n - 1 gaps, so one more gap is added to the width before dividing by tile
        // plus gap. With the defaults and scale 1, a width of 300 gives 312 / 152, so 2 columns;
        // 290 gives 302 / 152, so 1. Columns must be at least 1, or Clamp throws.
        _columns = Math.Clamp((int)((available.Width + Gap) / (TileWidth * UITextStyleManager.scale + Gap)), 1, Columns);
        foreach (var tile in Children)
            tile.Measure(new Size(GetIsWide(tile) ? available.Width : CellWidth(available.Width), double.PositiveInfinity));
        // The gap under the last row is not counted, and without visible tiles the height is 0.
        return new Size(available.Width, Flow(available.Width).Select(slot => slot.place.Bottom).DefaultIfEmpty().Max());
    }

    protected override Size ArrangeOverride(Size final)
    {
        foreach (var (tile, place) in Flow(final.Width))
            tile.Arrange(place);
        return final;
    }

    private double CellWidth(double width) => (width - (_columns - 1) * Gap) / _columns;

    /// <summary>Where each tile stands. A wide tile waits until the row before it is full, so that no hole is left.</summary>
    private List<(Control tile, Rect place)> Flow(double width)
    {
        var cell = CellWidth(width);
        var slots = new List<(Control, Rect)>();
        var row = new List<Control>();
        var waiting = new List<Control>();
        var top = 0.0;
        foreach (var tile in Children.Where(tile => tile.IsVisible))
        {
            (GetIsWide(tile) ? waiting : row).Add(tile);
            // With two columns, the order A, wide W, B gives the row A B and then W below it, so W
            // is placed after a later child.
            if (row.Count == _columns)
                EndRow();
            if (row.Count == 0)
                PutWaiting();
        }
        // The last row may be only partly full; it still goes above the wide tiles that waited for
        // it.
        EndRow();
        PutWaiting();
        return slots;

        void EndRow()
        {
            PutRow(row, cell);
            row.Clear();
        }

        void PutWaiting()
        {
            foreach (var tile in waiting)
                PutRow([tile], width);
            waiting.Clear();
        }

        void PutRow(List<Control> tiles, double tileWidth)
        {
            // The closing EndRow may find no tiles, and Max would throw on an empty list.
            if (tiles.Count == 0)
                return;
            var height = tiles.Max(tile => tile.DesiredSize.Height);
            // All tiles of a row get the height of its tallest.
            slots.AddRange(tiles.Select((tile, i) => (tile, new Rect(i * (cell + Gap), top, tileWidth, height))));
            top += height + Gap;
        }
    }
}
