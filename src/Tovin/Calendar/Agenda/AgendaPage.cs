using Avalonia.Controls;
using static Tovin.Calendar.CalendarManager;

namespace Tovin.Calendar;

/// <summary>A page of the agenda with its heading: above a week stand its days.</summary>
public class AgendaPage : DockPanel
{
    public AgendaPage()
    {
        SetDock(weekDays, Dock.Top);
        Children.Add(weekDays);
        Children.Add(container);
    }

    public AgendaWeekDays weekDays { get; } = new();

    public AgendaContainer container { get; } = new();

    public void ShowDate(DateTime date, Period period)
    {
        weekDays.IsVisible = period == Period.Week;
        if (weekDays.IsVisible)
            weekDays.ShowWeek(GetFirstDayOfWeek(date));
        container.ShowDate(date, period);
    }
}
