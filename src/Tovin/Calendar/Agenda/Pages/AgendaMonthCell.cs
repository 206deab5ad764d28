using System.Globalization;
using Avalonia;
using Avalonia.Media;
using Avalonia.Media.Immutable;
using static Tovin.Ui.UISkinDefinition;

namespace Tovin.Calendar;

/// <summary>One day of the month page: its number, a line for each event as far as there is room, and how many more there are.</summary>
public class AgendaMonthCell : DrawnButton
{
    public const int MaxLines = 8;

    private const double HeadHeight = 24;
    private const double RowHeight = 17;
    private const double TextSize = 10;
    private const double RoomyWidth = 120;
    private const double NarrowWidth = 40;
    private const double LeastWidth = 30;
    private const int LeastDistance = 60;
    private const double OutsideOpacity = 0.35;

    private List<CalendarItem> _items = [];
    private bool _isOutside;
    private bool _isToday;

    public AgendaMonthCell() => CornerRadius = new CornerRadius(12);

    public DateTime date { get; private set; }

    /// <summary>Large text grows only as far as a few letters and two lines still fit; in a wide window there is room for a little more.</summary>
    private double scale => Math.Min(
        UITextStyleManager.scale * (Bounds.Width < RoomyWidth ? 1 : 1.2),
        Math.Max(1, Math.Min(Bounds.Width / LeastWidth, (Bounds.Height - 1) / (HeadHeight + 2 * RowHeight))));

    /// <summary>The lowest cell that still tells something: the number, one event and how many more there are.</summary>
    internal static double LeastHeight => (HeadHeight + 2 * RowHeight) * UITextStyleManager.scale;

    internal override string spokenLabel => string.Join(", ", _items.Select(item => item.titleWithOverride).Prepend(AccessibilityLabels.SpokenDay(date)));

    internal void Init(DateTime day, IEnumerable<CalendarItem> items, bool isOutside, bool isToday)
    {
        (date, _isOutside, _isToday) = (day, isOutside, isToday);
        _items = [.. items.OrderByDescending(item => item.FillsWhole(day)).ThenBy(item => item.startDateUtcWithOverride)];
        Refresh();
    }

    public override void Render(DrawingContext context)
    {
        var ground = _isToday ? SkinColorDefinitions.Palette1_200 : IsPointerOver ? SkinColorDefinitions.Palette1_100 : SkinColorDefinitions.Palette1_050;
        context.DrawRectangle(UISkinManager.GetBrush(ground), null, new Rect(Bounds.Size), CornerRadius.TopLeft, CornerRadius.TopLeft);

        var pen = new InkPen(context, FontFamily, UISkinManager.GetBrush(SkinColorDefinitions.Neutral_700));
        using (context.PushTransform(Matrix.CreateScale(scale, scale)))
            DrawDay(pen, Bounds.Size / scale);
    }

    private void DrawDay(InkPen pen, Size box)
    {
        using (pen.context.PushOpacity(_isOutside ? OutsideOpacity : 1))
            pen.Write(date.Day.ToString(CultureInfo.InvariantCulture), new Point(7, 4), 14, _isToday);

        var room = Math.Clamp((int)((box.Height - HeadHeight) / RowHeight), 1, MaxLines + 1);
        var shown = _items.Count <= Math.Min(room, MaxLines) ? _items.Count : room - 1;
        var edge = box.Width < NarrowWidth ? 1 : 3;
        foreach (var (row, item) in _items.Take(shown).Index())
            DrawEvent(pen, item, new Rect(edge, HeadHeight + row * RowHeight, box.Width - 2 * edge, RowHeight - 2));
        if (_items.Count > shown)
            pen.With(UISkinManager.GetBrush(SkinColorDefinitions.Neutral_600)).Write($"+{_items.Count - shown}", new Point(7, HeadHeight + shown * RowHeight), TextSize);
    }

    private void DrawEvent(InkPen pen, CalendarItem item, Rect line)
    {
        var fill = AppManager.instance!.calendarManager.GetColorFromItem(item).UserFill(UISkinManager.currentModel.isDark);
        var outline = IsLostOnToday(fill) ? new Pen(UISkinManager.GetBrush(SkinColorDefinitions.Neutral_300)) : null;
        pen.context.DrawRectangle(new ImmutableSolidColorBrush(fill), outline, line, 5, 5);
        var start = new Point(2 * line.X + 1, line.Center.Y - InkPen.GetLineHeight(TextSize) / 2); // where letters are few, the edges give way
        using (pen.context.PushClip(line))
            pen.With(UISkinManager.GetBrush(fill.Ink())).Write(item.titleWithOverride ?? "", start, TextSize);
    }

    /// <summary>Today's ground is itself a colour that an event may have.</summary>
    private bool IsLostOnToday(Color fill)
    {
        var ground = UISkinManager.currentModel.GetColor(SkinColorDefinitions.Palette1_200);
        return _isToday && Math.Abs(fill.R - ground.R) + Math.Abs(fill.G - ground.G) + Math.Abs(fill.B - ground.B) < LeastDistance;
    }
}
