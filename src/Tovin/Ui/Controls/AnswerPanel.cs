/*
 * Lays out its visible children in equal cells of one row, or in a column if any is wider than its
 * cell. Measuring makes that choice and arranging reuses it, so both passes must count the same
 * children and gaps.
 */
using Avalonia;
using Avalonia.Controls;

namespace Tovin.Ui;

/// <summary>Two answers side by side with equal widths, one below the other when a text is too long for that.</summary>
public class AnswerPanel : Panel
{
    private const double Gap = 12;

    private bool _stacked;

    protected override Size MeasureOverride(Size available)
    {
        var shown = Shown();
        if (shown.Count == 0)
            return default;
        foreach (var child in shown)
            child.Measure(Size.Infinity);
        // At width 300 two children get (300 - 12) / 2 = 144 each, so one that wants 150 stacks
        // both; an unbounded width never stacks.
        _stacked = !double.IsInfinity(available.Width) && shown.Any(c => c.DesiredSize.Width > CellWidth(shown.Count, available.Width));
        if (_stacked)
        {
            // Measured anew within the real width, so that text can wrap and the heights summed
            // below allow for it.
            foreach (var child in shown)
                child.Measure(available.WithHeight(double.PositiveInfinity));
        }
        var gaps = (shown.Count - 1) * Gap;
        return _stacked
            ? new Size(shown.Max(c => c.DesiredSize.Width), shown.Sum(c => c.DesiredSize.Height) + gaps)
            : new Size(shown.Sum(c => c.DesiredSize.Width) + gaps, shown.Max(c => c.DesiredSize.Height));
    }

    protected override Size ArrangeOverride(Size final)
    {
        var shown = Shown();
        var cell = CellWidth(shown.Count, final.Width);
        var at = 0.0;
        foreach (var child in _stacked ? Enumerable.Reverse(shown) : shown) // stacked, the action comes first
        {
            child.Arrange(_stacked ? new Rect(0, at, final.Width, child.DesiredSize.Height) : new Rect(at, 0, cell, final.Height));
            at += (_stacked ? child.DesiredSize.Height : cell) + Gap;
        }
        return final;
    }

    /// <summary>
    /// Never below 0 for a narrow width; with no children it divides by 1.
    /// </summary>
    private static double CellWidth(int count, double width) => Math.Max(0, (width - (count - 1) * Gap) / Math.Max(1, count));

    private List<Control> Shown() => Children.Where(c => c.IsVisible).ToList();
}
