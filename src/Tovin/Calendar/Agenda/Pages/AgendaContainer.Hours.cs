using Avalonia;
using Avalonia.Automation;
using Avalonia.Controls;
using Avalonia.Input;
using static Tovin.Calendar.CalendarManager;

namespace Tovin.Calendar;

/// <summary>The day and the week: events on their hours, those of whole days above them.</summary>
public partial class AgendaContainer
{
    /// <summary>However many events last whole days, the hours keep the larger part of the page.</summary>
    private const double AllDayShare = 0.4;

    private const double MorningHour = 8;
    private const double HoursAhead = 3;

    /// <summary>Hours left free above an event that the page goes to.</summary>
    private const double HoursAbove = 0.25;

    private const double LeftBehindOpacity = 0.3;

    /// <summary>None until the user scrolls: each date begins where its events do, and not where another one was left.</summary>
    private double? _hoursAtTop;

    /// <summary>Where the page has scrolled by itself.</summary>
    private double _placedAt;

    /// <summary>The hour grid with the hours at its left; <see cref="GetDayOf"/> and <see cref="GetTimeInSecondOf"/> read positions in it.</summary>
    public Control gridRT => _hours;

    /// <summary>The drawn height of an hour.</summary>
    public double hourLineHeight => _hours.hourLineHeight;

    /// <summary>The time of day, in hours, at the top of what is visible of the hour grid.</summary>
    public double hoursAtTop
    {
        get => _hoursAtTop ?? GetFirstHour();
        set
        {
            _hoursAtTop = value;
            PlaceHours(true);
        }
    }

    /// <summary>Scrolls to a time of day, unless its first half hour can be seen already.</summary>
    public void Reveal(TimeSpan time)
    {
        var visible = (_hourScroll.Viewport.Height - Layout.GetCovered(this)) / hourLineHeight;
        if (time.TotalHours < hoursAtTop || time.TotalHours + 0.5 > hoursAtTop + visible)
            hoursAtTop = Math.Clamp(time.TotalHours - HoursAbove, 0, Math.Max(0, _hourScroll.ScrollBarMaximum.Y / hourLineHeight));
    }

    /// <summary>The second of the day at a height in <see cref="gridRT"/>.</summary>
    public double GetTimeInSecondOf(double y) => Math.Clamp(y / hourLineHeight, 0, 24) * 3600;

    /// <summary>The day column, from 0, at a distance from the left of <see cref="gridRT"/>.</summary>
    public int GetDayOf(double x) =>
        Math.Clamp((int)((x - _hours.columns.left) / _hours.columns.columnWidth), 0, _hours.dayCount - 1);

    /// <summary>The day of the first column.</summary>
    internal DateTime firstDay { get; private set; }

    /// <summary>The hours stay where they are on this date, as after a scroll.</summary>
    internal void KeepHours() => _hoursAtTop = _hourScroll.Offset.Y / hourLineHeight;

    /// <summary>Of an event that is being carried a trace stays where it was.</summary>
    internal void FadeCarried()
    {
        foreach (var bloc in _blocs.Children.Cast<AgendaBloc>())
            bloc.Opacity = bloc.item == drag.move?.item ? LeftBehindOpacity : 1;
    }

    /// <summary>In the order in which they are read.</summary>
    private IEnumerable<AgendaBloc> blocs => _allDayRoot.Children.Where(day => day.IsVisible)
        .SelectMany(day => ((Panel)day).Children)
        .Concat(_blocs.Children)
        .Where(bloc => bloc.IsVisible)
        .Cast<AgendaBloc>();

    private void FillDays(Period period)
    {
        var calendar = AppManager.instance!.calendarManager;
        var days = calendar.GetItems(_date, period)!;
        var focused = blocs.FirstOrDefault(bloc => bloc.IsFocused);
        var (focusedItem, focusedDay) = (focused?.item, focused?.day ?? 0);
        _hours.Refresh(days.Length, _hourZoom);
        var timed = 0;
        foreach (var (day, items) in days.Index())
        {
            var (allDay, date) = ((Panel)_allDayRoot.Children[day], firstDay.AddDays(day));
            var untimed = 0;
            foreach (var item in calendar.GetShownItems(date).Where(item => item.FillsWhole(date)))
                TakeBloc(allDay, untimed++).SetInfo(item, day, null, 1);
            HideRest(allDay, untimed);
            foreach (var layout in EventLayout.Arrange(items ?? []))
                TakeBloc(_blocs, timed++).SetInfo(layout.item, day, layout, GetTextScale(days.Length * layout.cols));
        }
        HideRest(_blocs, timed);
        FadeCarried();
        _blocs.InvalidateMeasure(); // a block that shows another event now may stand elsewhere
        foreach (var (day, allDay) in _allDayRoot.Children.Index())
            allDay.IsVisible = day < days.Length;
        _allDayPart.IsVisible = blocs.Any(bloc => bloc.place == null);
        ShowEmpty(!blocs.Any());
        if (focused != null && ((focused.item, focused.day) != (focusedItem, focusedDay) || !focused.IsVisible))
            KeepFocus(focusedItem!, focusedDay);
    }

    /// <summary>A page without events takes the keyboard itself, so that it can be turned.</summary>
    private void ShowEmpty(bool isEmpty)
    {
        _hourScroll.Focusable = isEmpty;
        var day = _period == Period.Day ? AccessibilityLabels.SpokenDay(_date) + ", " : "";
        var isKnown = AppManager.instance!.calendarManager.IsKnown(_date, _period!.Value);
        AutomationProperties.SetName(_hourScroll, isEmpty ? day + L.Get(isKnown ? "AgendaContainer_Empty" : "AgendaContainer_Unknown") : null);
    }

    /// <summary>Zooming enlarges the text as far as the event's share of the width allows.</summary>
    internal double GetTextScale(int columns) => 1 + (AgendaBloc.TextScaleForZoom(_hourZoom) - 1) / columns;

    private AgendaBloc TakeBloc(Panel root, int index)
    {
        if (index == root.Children.Count)
        {
            var bloc = new AgendaBloc();
            bloc.Click += (_, _) => onEventClicked?.Invoke(bloc.item);
            if (root == _blocs)
                TextLocalisation.SetDetailId(bloc, "AgendaBloc_MoveHint");
            root.Children.Add(bloc);
        }
        root.Children[index].IsVisible = true;
        return (AgendaBloc)root.Children[index];
    }

    /// <summary>What is not needed now is kept for the next date.</summary>
    private static void HideRest(Panel root, int used)
    {
        for (var i = used; i < root.Children.Count; i++)
            root.Children[i].IsVisible = false;
    }

    private void OnGridClicked(PointerEventArgs e)
    {
        var at = e.GetPosition(_hours);
        onTimeClicked?.Invoke(firstDay.AddDays(GetDayOf(at.X)), GetTimeInSecondOf(at.Y));
    }

    private void OnHoursScrolled(object? sender, ScrollChangedEventArgs e)
    {
        if (e.ExtentDelta.Y != 0 || e.ViewportDelta.Y != 0)
            PlaceHours(true); // zoomed or resized
        else if (_hourScroll.Offset.Y != _placedAt)
            KeepHours();
    }

    /// <param name="isNew">Else the page moves only for an earlier event that has come, or to catch up with the present hour.</param>
    private void PlaceHours(bool isNew)
    {
        var top = hoursAtTop * hourLineHeight;
        if (!isNew && (drag.move != null || (top >= _placedAt && top < _placedAt + hourLineHeight)))
            return;
        _hourScroll.Offset = new Vector(0, top);
        _placedAt = _hourScroll.Offset.Y; // which may be as far as it can go
    }

    /// <summary>At first the morning is shown, of today never without the present hour, and of other days never without their first event: they would look free.</summary>
    private double GetFirstHour()
    {
        var first = blocs.Min(bloc => bloc.place?.start / 60.0) ?? MorningHour;
        var needed = _period == Period.Day && firstDay == Clock.Now.Date ? Clock.Now.TimeOfDay.TotalHours : first;
        var visible = _hourScroll.Viewport.Height / hourLineHeight;
        var highest = Math.Min(needed + HoursAhead - visible, needed - HoursAbove); // large hours leave no room for so many
        return Math.Max(Math.Min(first, MorningHour) - HoursAbove, highest);
    }
}
