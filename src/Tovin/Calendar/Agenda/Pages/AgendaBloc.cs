using Avalonia;
using Avalonia.Media;
using Avalonia.Media.Immutable;
using FluentIcons.Common;
using Tovin.Wellbeing;
using static Tovin.Ui.UISkinDefinition;

namespace Tovin.Calendar;

/// <summary>
/// One event in a day column or among the events of whole days. It shows as much as its size allows, the title first.
/// </summary>
public class AgendaBloc : DrawnButton
{
    /// <summary>Zooming makes the text larger up to this.</summary>
    public const double MAX_TEXT_SCALE = 1.6;

    private const double WideWidth = 240;
    private const double RowsHeight = 42;
    private const double RowHeight = 22;
    private const double RowSize = 13;
    private const double SignSize = 18;
    private const double LeastTextWidth = 20;
    private const double LeastTurnedWidth = 12;
    private const double LeastLetters = 3.3;
    private const double NarrowSize = 11;
    private const double OutlineContrast = 1.2;

    private string _title = "";
    private string _start = "";
    private string _times = "";
    private Color _fill;
    private double _textScale = 1;

    public CalendarItem item { get; private set; } = null!; // set before it is shown

    /// <summary>The day column, 0 for the first.</summary>
    internal int day { get; private set; }

    /// <summary>Where the event stands in its day, none for one of a whole day.</summary>
    internal EventLayout? place { get; private set; }

    internal override string spokenLabel => SpokenEvent.Describe(item);

    private double scale => _textScale * UITextStyleManager.scale;

    public static double TextScaleForZoom(double zoom) => Math.Clamp(zoom, 1, MAX_TEXT_SCALE);

    internal void SetInfo(CalendarItem shown, int dayIndex, EventLayout? layout, double textScale)
    {
        (item, day, place, _textScale) = (shown, dayIndex, layout, textScale);
        _title = shown.titleWithOverride ?? "";
        ShowAt(shown.startDateWithOverride, shown.endDateWithOverride);
        _fill = AppManager.instance!.calendarManager.GetColorFromItem(shown).UserFill(UISkinManager.currentModel.isDark);
        InvalidateMeasure();
        Refresh();
    }

    /// <summary>Names other times than the event has: those that it would get.</summary>
    internal void ShowAt(DateTime start, DateTime end)
    {
        var times = $"{start:HH:mm} – {end:HH:mm}";
        if (times == _times)
            return;
        (_start, _times) = (start.ToString("HH:mm"), times);
        InvalidateVisual();
    }

    public override void Render(DrawingContext context)
    {
        var radius = CornerRadius.TopLeft;
        context.DrawRectangle(new ImmutableSolidColorBrush(_fill), GetOutline(), new Rect(Bounds.Size), radius, radius);
        if (IsPointerOver)
            context.DrawRectangle(UISkinManager.GetBrush(SkinColorDefinitions.Black_010), null, new Rect(Bounds.Size), radius, radius);
        if (Bounds.Width < LeastTurnedWidth)
            return;
        var box = Bounds.Size / scale;
        var pen = new InkPen(context, FontFamily, UISkinManager.GetBrush(_fill.Ink()));
        using (context.PushTransform(Matrix.CreateScale(scale, scale)))
        {
            if (box.Width < DayColumns.NarrowWidth)
                DrawNarrow(pen, box);
            else if (place == null || box.Height < RowsHeight)
                DrawLine(pen, box);
            else
                DrawRows(pen, box);
        }
    }

    /// <summary>Only events of whole days ask for a height of their own; the others get that of their hours.</summary>
    protected override Size MeasureOverride(Size availableSize)
    {
        var width = availableSize.Width / scale;
        CornerRadius = new CornerRadius(width < DayColumns.NarrowWidth ? 9 : 12);
        return new Size(0, (width < DayColumns.NarrowWidth ? 24 : width < WideWidth ? 30 : 36) * scale);
    }

    /// <summary>The title over as many whole lines as there are, then start and tags. In a low block large text grows only as far as a few letters fit.</summary>
    private void DrawNarrow(InkPen pen, Size box)
    {
        var width = box.Width - 4 - 1 / scale;
        if (width < LeastLetters * NarrowSize && place != null && box.Height > 1.5 * box.Width)
        {
            DrawTurned(pen, box);
            return;
        }
        var size = Math.Min(width < 80 ? NarrowSize : 13, Math.Max(NarrowSize / scale, width / LeastLetters));
        var line = InkPen.GetLineHeight(size);
        var lines = (int)((box.Height - 4) / line);
        if (lines < 2 || place == null)
        {
            pen.Write(_title, new Point(4, (box.Height - line) / 2), size, true, width);
            return;
        }
        var title = pen.Write(_title, new Point(4, 4), size, true, width, lines - 1);
        var below = pen.Write(_start, new Point(4, title.Y), size).Y;
        if (below + 16 <= box.Height)
            DrawTags(pen, new Point(5, below + 3), box.Width);
    }

    /// <summary>Where a line would hold two or three letters, the title runs down the block like that on the spine of a book.</summary>
    private void DrawTurned(InkPen pen, Size box)
    {
        var size = Math.Min(NarrowSize, box.Width * 0.75);
        using (pen.context.PushTransform(Matrix.CreateRotation(Math.PI / 2) * Matrix.CreateTranslation(box.Width, 0)))
            pen.Write(_title, new Point(4, (box.Width - InkPen.GetLineHeight(size)) / 2), size, true, box.Height - 6);
    }

    /// <summary>One line: title, then start.</summary>
    private void DrawLine(InkPen pen, Size box)
    {
        const double left = 14;
        var size = Math.Min(15, box.Height * 0.6);
        var right = box.Width - 10;
        if (item.hasTodoLists)
            right = DrawTasks(pen, right, (box.Height - SignSize) / 2);
        var start = place != null ? pen.Lay(_start, size * 0.85) : null;
        var room = start != null ? right - left - start.Width - 10 : right - left;
        var title = pen.Write(_title, new Point(left, (box.Height - InkPen.GetLineHeight(size)) / 2), size, true, room);
        start?.Draw(pen.context, new Point(title.X + 10, (box.Height - start.Height) / 2));
    }

    /// <summary>Title; times, energy and, in a wide block, place and tasks; in a narrower one the place below; tags.</summary>
    private void DrawRows(InkPen pen, Size box)
    {
        var isWide = box.Width >= WideWidth;
        var titleSize = isWide ? 16 : 15;
        var (left, right) = isWide ? (14, box.Width - 9) : (12, box.Width - 6);
        var top = Math.Clamp((box.Height - InkPen.GetLineHeight(titleSize) - RowHeight) / 2, 0, 6);

        var titleEnd = !isWide && item.hasTodoLists ? DrawTasks(pen, right, top + 1) : right;
        var rowsBelow = isWide || item.locationWithOverride == "" ? 1 : 2;
        var lines = (int)((box.Height - top - rowsBelow * RowHeight) / InkPen.GetLineHeight(titleSize));
        top = pen.Write(_title, new Point(left, top), titleSize, true, titleEnd - left, Math.Clamp(lines, 1, 2)).Y;

        var end = DrawEnergy(pen, right, top);
        if (isWide && item.hasTodoLists)
            end = DrawTasks(pen, end - 4, top + 2);
        var times = WriteInRow(pen, pen.Lay(_times, RowSize).Width <= end - left ? _times : _start, left, top, end);
        if (isWide)
            DrawPlace(pen, times + 12, top, end);
        top += RowHeight;
        if (!isWide && top + RowHeight <= box.Height && DrawPlace(pen, left, top, right))
            top += RowHeight;
        if (top + 16 <= box.Height)
            DrawTags(pen, new Point(left, top + 3), right);
    }

    private static double WriteInRow(InkPen pen, string text, double left, double top, double right) =>
        pen.Write(text, new Point(left, top + (RowHeight - InkPen.GetLineHeight(RowSize)) / 2), RowSize, width: right - left).X;

    private bool DrawPlace(InkPen pen, double left, double top, double right)
    {
        if (item.locationWithOverride == "" || right - left < 2 * LeastTextWidth)
            return false;
        pen.Draw(Symbol.Location, new Point(left, top + 3), 16);
        WriteInRow(pen, item.locationWithOverride, left + 20, top, right);
        return true;
    }

    /// <summary>Answers where there is room again at its left.</summary>
    private static double DrawTasks(InkPen pen, double right, double top)
    {
        pen.Draw(Symbol.TaskList, new Point(right - SignSize, top), SignSize);
        return right - SignSize - 8;
    }

    /// <inheritdoc cref="DrawTasks"/>
    private double DrawEnergy(InkPen pen, double right, double top)
    {
        var energy = item.effectiveEnergy;
        if (energy == 0 || !AppManager.instance!.userManager.energySettings.displayInAgenda)
            return right;
        var ink = pen.With(UISkinManager.GetBrush(energy > 0 ? SkinColorDefinitions.Success : SkinColorDefinitions.Alert));
        var number = ink.Lay(EnergyView.Format(energy), RowSize, true);
        var badge = new Rect(0, top, number.Width + (item.energyAlert ? 44 : 26), RowHeight);
        badge = badge.WithX(right - badge.Width);
        pen.context.DrawRectangle(UISkinManager.GetBrush(SkinColorDefinitions.PopupBkg), null, badge, 8, 8);
        ink.Draw(Symbol.Flash, badge.TopLeft + new Vector(4, 3.5), 15, IconVariant.Filled);
        number.Draw(pen.context, badge.TopLeft + new Vector(20, (RowHeight - number.Height) / 2));
        if (item.energyAlert)
            pen.With(UISkinManager.GetBrush(SkinColorDefinitions.Warning)).Draw(Symbol.Warning, badge.TopRight + new Vector(-20, 3.5), 15, IconVariant.Filled);
        return badge.X - 4;
    }

    /// <summary>The ring is in the ink of the block, so that a dot of the block's own colour is seen too.</summary>
    private void DrawTags(InkPen pen, Point at, double right)
    {
        var ring = new Pen(UISkinManager.GetBrush(_fill.Ink()), 1.25);
        foreach (var tag in AppManager.instance!.userManager.tags.GetTags(item.tags).Take((int)((right - at.X + 4) / 16)))
        {
            pen.context.DrawEllipse(new ImmutableSolidColorBrush(tag.color), ring, at + new Vector(5, 5), 5, 5);
            at += new Vector(16, 0);
        }
    }

    /// <summary>A colour that hardly differs from the grid gets an outline.</summary>
    private Pen? GetOutline()
    {
        var ground = UISkinManager.currentModel.GetColor(SkinColorDefinitions.AgendaBkg).Luminance() + 0.05;
        var contrast = (_fill.Luminance() + 0.05) / ground;
        return Math.Max(contrast, 1 / contrast) < OutlineContrast ? new Pen(UISkinManager.GetBrush(SkinColorDefinitions.Neutral_300)) : null;
    }
}
