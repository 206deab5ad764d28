using System.Globalization;
using Avalonia;
using Avalonia.Controls;
using Avalonia.Controls.Documents;
using Avalonia.Media;
using static Tovin.Ui.UISkinDefinition;

namespace Tovin.Calendar;

/// <summary>The hours of the day with a line at each, and the lines between the days of a week.</summary>
public class HourLines : Control
{
    private const int Hours = 24;
    private const double HourHeight = 58;

    /// <summary>The font's digits differ in width: in a column of hours each character stands in the middle of its own place.</summary>
    private const double DigitWidth = 0.63;
    private const double ColonWidth = 0.36;

    private double _zoom = 1;

    public double hourLineHeight => HourHeight * _zoom * UITextStyleManager.scale;

    internal int dayCount { get; private set; } = 1;

    internal DayColumns columns => DayColumns.In(Bounds.Width, dayCount);

    internal void Refresh(int days, double zoom)
    {
        (dayCount, _zoom) = (days, zoom);
        InvalidateMeasure();
        InvalidateVisual();
    }

    public override void Render(DrawingContext context)
    {
        context.FillRectangle(Brushes.Transparent, new Rect(Bounds.Size)); // so that the whole grid can be touched
        var days = columns;
        var end = days.isNarrow ? Bounds.Width : days.left + days.width;
        var pen = new InkPen(context, TextElement.GetFontFamily(this), UISkinManager.GetBrush(SkinColorDefinitions.Neutral_400));
        for (var hour = 1; hour <= Hours; hour++)
        {
            var y = Math.Round(hour * hourLineHeight);
            context.FillRectangle(UISkinManager.GetBrush(SkinColorDefinitions.Neutral_200), new Rect(days.left, y, end - days.left, 1));
            WriteHour(pen, hour, y, days);
        }
        for (var day = 1; day < days.count; day++)
        {
            var x = Math.Round(days.left + day * days.columnWidth);
            context.FillRectangle(UISkinManager.GetBrush(SkinColorDefinitions.Neutral_100), new Rect(x, 0, 1, Hours * hourLineHeight));
        }
    }

    /// <summary>A little more than the hours: the last one has its name at the very end.</summary>
    protected override Size MeasureOverride(Size availableSize) => new(0, Hours * hourLineHeight + 12 * UITextStyleManager.scale);

    private static void WriteHour(InkPen pen, int hour, double y, DayColumns days)
    {
        var size = days.left * (days.isNarrow ? 0.27 : 0.2);
        var x = days.left * (days.isNarrow ? 0.86 : 0.82);
        foreach (var character in $"{(hour % Hours).ToString("00", CultureInfo.InvariantCulture)}:00".Reverse())
        {
            var place = (character == ':' ? ColonWidth : DigitWidth) * size;
            x -= place;
            var width = pen.Lay(character.ToString(), size).Width;
            pen.Write(character.ToString(), new Point(x + (place - width) / 2, y - InkPen.GetLineHeight(size) / 2), size);
        }
    }
}
