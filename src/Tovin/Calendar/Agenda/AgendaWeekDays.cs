/*
 * Creates its seven day buttons at the first ShowWeek and only gives them new dates after that, so
 * the row is empty until then.
 */
using Avalonia.Input;

namespace Tovin.Calendar;

/// <summary>The days of a week above their columns; a tap on one opens it.</summary>
public class AgendaWeekDays : AgendaColumns
{
    private const int DaysInWeek = 7;

    public AgendaWeekDays() => KeyboardNavigation.SetTabNavigation(this, KeyboardNavigationMode.Once);

    public event Action<DateTime>? onDayClicked;

    public void ShowWeek(DateTime monday)
    {
        if (Children.Count == 0)
            Children.AddRange(Enumerable.Range(0, DaysInWeek).Select(_ => MakeDay()));
        for (var i = 0; i < DaysInWeek; i++)
            ((AgendaWeekDay)Children[i]).Init(monday.AddDays(i));
    }

    private AgendaWeekDay MakeDay()
    {
        var day = new AgendaWeekDay();
        // The date is read at the click, not captured here, because the button is reused for other
        // weeks.
        day.Click += (_, _) => onDayClicked?.Invoke(day.date);
        return day;
    }
}
