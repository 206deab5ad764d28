/*
 * Fills and sizes the grids of the month and the year. The Fill methods build their cells on first
 * use and afterwards only give them new dates, so the click handlers read the date from the cell
 * at the moment of the click. The Fit methods set the grids' heights from the visible size and the
 * zoom, without touching the events. Clicks leave through onDayClicked and onMonthClicked, which
 * MenuAgenda answers by opening that day or month.
 */
using Avalonia;
using Avalonia.Controls;
using Avalonia.Layout;
using static Tovin.Calendar.CalendarManager;

namespace Tovin.Calendar;

/// <summary>The month and the year. Without zoom all of them is visible, as far as it can still be read.</summary>
public partial class AgendaContainer
{
    /// <summary>
    /// Enough for every month: 31 days that begin in the last column take 6 + 31 = 37 cells, more
    /// than five rows hold.
    /// </summary>
    private const int MonthRows = 6;
    private const int MonthsInYear = 12;
    private const double Edge = 12;
    private const double DayNameWidth = 36;

    /// <summary>How many small months stand side by side.</summary>
    internal static int GetYearColumns(bool isLandscape, double zoom)
    {
        // In landscape, zoom 1 gives four columns, zoom 2 two and zoom 3 one; a zoom below 1 adds
        // none.
        var most = isLandscape ? 4 : 3;
        return Math.Clamp((int)Math.Round(most / zoom), 1, most);
    }

    private void FillMonth()
    {
        if (_monthGridRoot.Children.Count == 0)
            MakeMonth();
        var calendar = AppManager.instance!.calendarManager;
        // Begins with the week that holds the 1st: if that is a Thursday, three days of the month
        // before come first, marked as outside the month.
        var day = GetFirstDayOfWeek(new DateTime(_date.Year, _date.Month, 1));
        // Before the first layout the width is 0 and gives single letters; FitMonth names the days
        // again with the visible width.
        NameWeekDays(Bounds.Width);
        foreach (var cell in _monthGridRoot.Children.Cast<AgendaMonthCell>())
        {
            cell.Init(day, calendar.GetShownItems(day), day.Month != _date.Month, day == Clock.Now.Date);
            day = day.AddDays(1);
        }
    }

    /// <summary>A month that is higher than the page opens on today, unless the arrow keys have led into it.</summary>
    private void RevealToday()
    {
        // Today can also stand among the neighbouring month's days, which is no reason to scroll.
        // The cell is centred in the part of the view that nothing covers.
        var today = _monthGridRoot.Children.Cast<AgendaMonthCell>().FirstOrDefault(cell => cell.date == Clock.Now.Date);
        if (today?.date.Month == _date.Month && !_monthGridRoot.IsKeyboardFocusWithin)
            _monthScroll.Offset = new Vector(0, today.Bounds.Center.Y - (_monthScroll.Viewport.Height - Layout.GetCovered(this)) / 2);
    }

    /// <summary>Where three letters have no room, the first one stands alone.</summary>
    private void NameWeekDays(double width)
    {
        var (culture, first) = (AccessibilityLabels.culture, GetFirstDayOfWeek(_date));
        var isNarrow = width / DaysInWeek < DayNameWidth * UITextStyleManager.scale;
        foreach (var (i, label) in _weekDays.Children.Index())
        {
            // Some languages end the short name with a dot.
            var name = culture.TextInfo.ToTitleCase(first.AddDays(i).ToString("ddd", culture)).TrimEnd('.');
            ((TextBlock)label).Text = isNarrow ? name[..1] : name;
        }
    }

    private void MakeMonth()
    {
        for (var i = 0; i < DaysInWeek; i++)
            _weekDays.Children.Add(new TextBlock { Classes = { "Caption", "quiet" }, HorizontalAlignment = HorizontalAlignment.Center });
        for (var i = 0; i < DaysInWeek * MonthRows; i++)
        {
            var cell = new AgendaMonthCell();
            cell.Click += (_, _) => onDayClicked?.Invoke(cell.date);
            _monthGridRoot.Children.Add(cell);
        }
    }

    private void FillYear()
    {
        if (_yearGridRoot.Children.Count == 0)
            MakeYear();
        // The position in the grid is the month, 0 for January, so the order in which MakeYear
        // adds them counts.
        foreach (var (i, mini) in _yearGridRoot.Children.Index())
            ((AgendaYearMonthMini)mini).Init(new DateTime(_date.Year, i + 1, 1), AppManager.instance!.calendarManager);
    }

    private void MakeYear()
    {
        for (var i = 0; i < MonthsInYear; i++)
        {
            var mini = new AgendaYearMonthMini();
            mini.Click += (_, _) => onMonthClicked?.Invoke(mini.monthStart);
            _yearGridRoot.Children.Add(mini);
        }
    }

    private void FitMonth(Size visible)
    {
        NameWeekDays(visible.Width);
        _weekDays.Measure(visible);
        // On a low page the rows keep their least height and the grid grows beyond the view. The
        // zoom multiplies whichever height was chosen.
        var least = MonthRows * (AgendaMonthCell.LeastHeight + _monthGridRoot.RowSpacing);
        _monthGridRoot.Height = Math.Max(visible.Height - _weekDays.DesiredSize.Height, least) * _gridZoom;
    }

    private void FitYear(Size visible)
    {
        var zoom = _gridZoom * UITextStyleManager.scale;
        // Columns have one gap fewer than their number, so one gap is added to the width before
        // dividing by column and gap together. The rows below are reckoned likewise.
        var readable = (int)((visible.Width - 2 * Edge + _yearGridRoot.ColumnSpacing) / (AgendaYearMonthMini.LeastWidth + _yearGridRoot.ColumnSpacing));
        var columns = _yearGridRoot.Columns = Math.Clamp(readable, 1, GetYearColumns(visible.Width > visible.Height, zoom));
        var rows = (MonthsInYear + columns - 1) / columns;
        var width = (visible.Width - 2 * Edge - (columns - 1) * _yearGridRoot.ColumnSpacing) / columns;
        var most = AgendaYearMonthMini.GetHeight(width);
        var gap = _yearGridRoot.RowSpacing;
        var fitting = (visible.Height - Edge + gap) / rows - gap;
        // Zoomed in or with large text, months take their full height and the page scrolls;
        // otherwise they shrink to fit, down to the least height. Math.Min keeps the lower bound
        // from passing the upper one, at which Math.Clamp would throw.
        var height = zoom > 1 ? most : Math.Clamp(fitting, Math.Min(most, AgendaYearMonthMini.LeastHeight), most);
        _yearGridRoot.Height = rows * (height + gap) - gap;
    }
}
