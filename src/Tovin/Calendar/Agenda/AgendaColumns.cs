using Avalonia;
using Avalonia.Controls;

namespace Tovin.Calendar;

/// <summary>
/// Puts its visible children side by side, each over one day column of the hour grid: seven for a week, one for a day.
/// The week's heading uses it too, so that everything stands in line at every width and text size.
/// </summary>
public class AgendaColumns : Panel
{
    protected override Size MeasureOverride(Size availableSize)
    {
        var shown = Children.Where(child => child.IsVisible).ToList();
        var columns = DayColumns.In(availableSize.Width, shown.Count);
        shown.ForEach(child => child.Measure(new Size(columns.columnWidth, availableSize.Height)));
        return new Size(0, shown.Select(child => child.DesiredSize.Height).DefaultIfEmpty().Max());
    }

    protected override Size ArrangeOverride(Size finalSize)
    {
        var shown = Children.Where(child => child.IsVisible).ToList();
        var columns = DayColumns.In(finalSize.Width, shown.Count);
        for (var i = 0; i < shown.Count; i++)
            shown[i].Arrange(new Rect(columns.left + i * columns.columnWidth, 0, columns.columnWidth, finalSize.Height));
        return finalSize;
    }
}
