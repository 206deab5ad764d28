/*
 * Draws a small month from state that Init stores: the month's first day and a flag for each day
 * that has events. Render does not ask the calendar again, so events that change later show only
 * after another Init. It derives the day squares from the current bounds, while the static sizes
 * work out from the same constants how much room the name and six rows of seven days need.
 */
using System.Globalization;
using Avalonia;
using Avalonia.Media;
using static Tovin.Ui.UISkinDefinition;

namespace Tovin.Calendar;

/// <summary>One month of the year page: its name over its days, with a dot under each day that has events.</summary>
public class AgendaYearMonthMini : DrawnButton
{
    private const int Columns = 7;
    private const int Rows = 6;
    private const double Inset = 6;

    /// <summary>The least room for a day in which its number can still be read.</summary>
    private const double LeastSide = 16.5;

    private const double OutsideOpacity = 0.25;

    /// <summary>
    /// Indexed by the day of the month, so entry 0 stays unused. After a shorter month the entries
    /// past its end keep their former values, but Render reads only days of the month shown.
    /// </summary>
    private readonly bool[] _hasEvents = new bool[32];

    public AgendaYearMonthMini() => CornerRadius = new CornerRadius(16);

    /// <summary>The first day of the month.</summary>
    public DateTime monthStart { get; private set; }

    internal override string spokenLabel => monthStart.ToString("MMMM yyyy", AccessibilityLabels.culture);

    private static double nameSize => 14 * UITextStyleManager.scale;

    private static double headHeight => InkPen.GetLineHeight(nameSize) + 4;

    /// <summary>The height that leaves no space unused at a width.</summary>
    internal static double GetHeight(double width) => headHeight + 2 * Inset + (width - 2 * Inset) * Rows / Columns;

    internal static double LeastWidth => 2 * Inset + Columns * LeastSide * UITextStyleManager.scale;

    internal static double LeastHeight => headHeight + 2 * Inset + Rows * LeastSide;

    internal void Init(DateTime firstDay, CalendarManager calendar)
    {
        monthStart = firstDay;
        for (var day = 1; day <= DateTime.DaysInMonth(firstDay.Year, firstDay.Month); day++)
            _hasEvents[day] = calendar.GetShownItems(firstDay.AddDays(day - 1)).Count > 0;
        Refresh();
    }

    public override void Render(DrawingContext context)
    {
        var ground = IsPointerOver ? SkinColorDefinitions.Palette1_100 : SkinColorDefinitions.Palette1_050;
        context.DrawRectangle(UISkinManager.GetBrush(ground), null, new Rect(Bounds.Size), CornerRadius.TopLeft, CornerRadius.TopLeft);
        var pen = new InkPen(context, FontFamily, UISkinManager.GetBrush(SkinColorDefinitions.Neutral_700));
        var culture = AccessibilityLabels.culture;
        // Some cultures write month names in lower case, as French does with "mars"; here it
        // becomes "Mars".
        pen.Write(culture.TextInfo.ToTitleCase(monthStart.ToString("MMMM", culture)), new Point(Inset + 4, Inset), nameSize, true, Bounds.Width - 2 * Inset);

        // The tighter direction decides, so that days stay square: 140 by 108 left for the days
        // gives min(20, 18) = 18, and the 14 left over in width are split between both sides by
        // the corner below.
        var side = Math.Min((Bounds.Width - 2 * Inset) / Columns, (Bounds.Height - headHeight - 2 * Inset) / Rows);
        if (side <= 0)
            return;
        var corner = new Point((Bounds.Width - Columns * side) / 2, Inset + headHeight);
        var first = CalendarManager.GetFirstDayOfWeek(monthStart);
        // Cells before the 1st in its week. With 2 such cells and 30 days, cells 2 to 31 belong to
        // the month, and 0, 1 and 32 to 41 are drawn faintly. Six rows are enough even for 6 + 31
        // = 37 cells.
        var before = (monthStart - first).Days;
        var days = DateTime.DaysInMonth(monthStart.Year, monthStart.Month);
        using (context.PushOpacity(OutsideOpacity))
        {
            for (var cell = 0; cell < Columns * Rows; cell++)
            {
                if (cell < before || cell >= before + days)
                    DrawNumber(cell);
            }
        }
        for (var cell = before; cell < before + days; cell++)
            DrawDay(cell);

        void DrawDay(int cell)
        {
            var day = first.AddDays(cell);
            var box = GetCell(cell);
            if (day == Clock.Now.Date)
                context.DrawRectangle(UISkinManager.GetBrush(SkinColorDefinitions.Palette1_200), null, box, side * 0.3, side * 0.3);
            DrawNumber(cell);
            if (_hasEvents[day.Day])
                context.DrawEllipse(UISkinManager.GetBrush(SkinColorDefinitions.Palette1_300), null, new Point(box.Center.X, box.Bottom - side * 0.14), side * 0.08, side * 0.08);
        }

        void DrawNumber(int cell)
        {
            var box = GetCell(cell);
            var text = first.AddDays(cell).Day.ToString(CultureInfo.InvariantCulture);
            var layout = pen.Lay(text, side * 0.62);
            // Raised a little above the middle to leave room for the dot at the bottom of the
            // square.
            layout.Draw(context, new Point(box.Center.X - layout.Width / 2, box.Center.Y - layout.Height / 2 - side * 0.06));
        }

        // The whole-number division must come before the multiplication by side: cell 16 gives
        // column 2 and row 2.
        Rect GetCell(int cell) => new(corner.X + cell % Columns * side, corner.Y + cell / Columns * side, side, side);
    }
}
