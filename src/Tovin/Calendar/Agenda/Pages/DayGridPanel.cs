/*
 * Measures and arranges the event blocks with the same rectangle from GetRect, which combines a
 * block's day and place with the day count and hour height of the shared hour grid. The panel asks
 * for no size of its own, so its surroundings decide it.
 */
using Avalonia;
using Avalonia.Controls;

namespace Tovin.Calendar;

/// <summary>Puts each event of a day or week on its hours.</summary>
public class DayGridPanel : Panel
{
    private const double Gap = 2;

    internal HourLines hours { get; set; } = new();

    protected override Size MeasureOverride(Size availableSize)
    {
        var columns = DayColumns.In(availableSize.Width, hours.dayCount);
        foreach (var child in Children)
            child.Measure(GetRect((AgendaBloc)child, columns).Size);
        return default;
    }

    protected override Size ArrangeOverride(Size finalSize)
    {
        var columns = DayColumns.In(finalSize.Width, hours.dayCount);
        foreach (var child in Children)
            child.Arrange(GetRect((AgendaBloc)child, columns));
        return finalSize;
    }

    private Rect GetRect(AgendaBloc bloc, DayColumns columns)
    {
        if (bloc.place is not { } place)
            return default;
        var width = columns.columnWidth / place.cols;
        var left = columns.left + bloc.day * columns.columnWidth + place.col * width;
        var gap = columns.isNarrow ? Gap : 2 * Gap;
        var minute = hours.hourLineHeight / 60;
        // At 60 units an hour, an event from 540 to 600 minutes gets top 543 and height 57, which
        // leaves 3 units free above it.
        return new Rect(
            left + gap, place.start * minute + Gap + 1,
            Math.Max(0, width - 2 * gap + 1), (place.end - place.start) * minute - 2 * Gap + 1);
    }
}
