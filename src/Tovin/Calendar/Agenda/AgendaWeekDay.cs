/*
 * Draws a day heading straight onto the drawing context, without child controls. Init stores the
 * date, which Render and spokenLabel both read, so it has to run before either can give a real
 * day. Render picks a stacked or a one-line layout by width, then paints background, name, mark
 * and number in that order, because the number lies on the mark.
 */
using System.Globalization;
using Avalonia;
using Avalonia.Media;
using static Tovin.Ui.UISkinDefinition;

namespace Tovin.Calendar;

/// <summary>A day above its column of the week: its name, as long as there is room, and its number, marked today.</summary>
public class AgendaWeekDay : DrawnButton
{
    private const double DayHeight = 60;
    private const double Mark = 34;
    private const double Gap = 6;

    public AgendaWeekDay() => CornerRadius = new CornerRadius(12);

    public DateTime date { get; private set; }

    internal override string spokenLabel =>
        AccessibilityLabels.SpokenDay(date) + (isToday ? ", " + L.Get("MenuAgenda_Today") : "");

    private bool isToday => date.Date == Clock.Now.Date;

    private static double scale => UITextStyleManager.scale;

    internal void Init(DateTime day)
    {
        date = day;
        Refresh();
    }

    public override void Render(DrawingContext context)
    {
        var ground = IsPointerOver ? UISkinManager.GetBrush(SkinColorDefinitions.Palette1_050) : Brushes.Transparent;
        context.DrawRectangle(ground, null, new Rect(Bounds.Size).Deflate(new Thickness(2, 4)), 12, 12);

        var isNarrow = Bounds.Width < DayColumns.NarrowWidth * scale;
        var culture = AccessibilityLabels.culture;
        var dayName = date.ToString("ddd", culture);
        var pen = new InkPen(context, FontFamily, UISkinManager.GetBrush(SkinColorDefinitions.Neutral_400));
        var name = pen.Lay(isNarrow ? dayName[..1].ToUpper(culture) : dayName, 13 * scale);
        pen = pen.With(UISkinManager.GetBrush(isToday ? SkinColorDefinitions.Palette1_500 : SkinColorDefinitions.Neutral_700));
        // The number shrinks with its column: at scale 1 a width of 20 gives size 12 instead of
        // 16.
        var number = pen.Lay(date.Day.ToString(CultureInfo.InvariantCulture), Math.Min(16 * scale, Bounds.Width * 0.6), true);

        var mark = new Size(Math.Min(Mark * scale, Bounds.Width), Mark * scale);
        var (nameAt, markAt) = isNarrow
            ? (new Point((Bounds.Width - name.Width) / 2, 7 * scale), new Point((Bounds.Width - mark.Width) / 2, 24 * scale))
            : GetPlacesInLine(name.Width + Gap * scale + mark.Width, name.Height, mark);
        name.Draw(context, nameAt);
        if (isToday)
            context.DrawRectangle(UISkinManager.GetBrush(SkinColorDefinitions.SelectionBkg), null, new Rect(markAt, mark), 12, 12);
        number.Draw(context, markAt + new Vector((mark.Width - number.Width) / 2, (mark.Height - number.Height) / 2));
    }

    /// <summary>
    /// Asks for no width, since the panel's column decides it; only the height grows with the text
    /// scale.
    /// </summary>
    protected override Size MeasureOverride(Size availableSize) => new(0, DayHeight * scale);

    /// <summary>
    /// Centres name, gap and mark as one group. In a width of 100, a name of 20, a gap of 6 and a
    /// mark of 34 make 60, so the name starts at 20 and the mark at 46.
    /// </summary>
    private (Point Name, Point Mark) GetPlacesInLine(double width, double nameHeight, Size mark)
    {
        var left = (Bounds.Width - width) / 2;
        return (new Point(left, (Bounds.Height - nameHeight) / 2), new Point(left + width - mark.Width, (Bounds.Height - mark.Height) / 2));
    }
}
