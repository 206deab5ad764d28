using Avalonia;
using Avalonia.Controls;
using Avalonia.Input;
using Avalonia.Threading;
using static Tovin.Calendar.CalendarManager;

namespace Tovin.Calendar;

/// <summary>The arrow keys go from event to event and from day to day, and at the edge on to the next page.</summary>
public partial class AgendaContainer
{
    /// <summary>Events of whole days stand above those that have a time.</summary>
    private const int AboveAllHours = -1000;

    /// <summary>Gives the keyboard to the page: to its first event, or in a month to the day that is shown.</summary>
    public void TakeFocus(NavigationMethod method)
    {
        UpdateLayout();
        var first = _period == Period.Month ? _monthGridRoot.Children.First(cell => ((AgendaMonthCell)cell).date == _date.Date) : blocs.FirstOrDefault();
        (first ?? _hourScroll).Focus(method);
    }

    /// <summary>Where an arrow key points.</summary>
    internal static (int Across, int Down) GetDirection(Key key) => key switch
    {
        Key.Left => (-1, 0),
        Key.Right => (1, 0),
        Key.Up => (0, -1),
        Key.Down => (0, 1),
        _ => (0, 0),
    };

    protected override void OnKeyDown(KeyEventArgs e)
    {
        base.OnKeyDown(e);
        var (across, down) = GetDirection(e.Key);
        if (e.Handled || e.KeyModifiers != KeyModifiers.None || (across, down) == (0, 0))
            return;
        e.Handled = true;
        if (e.Source is AgendaMonthCell { date: var day })
            GoToCell(day.AddDays(across + DaysInWeek * down), across + down);
        else if (e.Source is AgendaYearMonthMini { monthStart: var month })
            GoToCell(month.AddMonths(across + _yearGridRoot.Columns * down), across + down);
        else if (across != 0)
            GoToDay(e.Source as AgendaBloc, across);
        else if (e.Source is AgendaBloc bloc)
            GoInDay(bloc, down);
        else
            _hourScroll.Offset += new Vector(0, down * hourLineHeight);
    }

    private void GoToCell(DateTime date, int direction)
    {
        if (Find() == null)
            Turn(direction);
        Find()?.Focus(NavigationMethod.Directional);

        Control? Find() => _period == Period.Year
            ? _yearGridRoot.Children.FirstOrDefault(mini => ((AgendaYearMonthMini)mini).monthStart == date)
            : _monthGridRoot.Children.FirstOrDefault(cell => ((AgendaMonthCell)cell).date == date);
    }

    /// <summary>To the event nearest in time on the next day that has any.</summary>
    private void GoToDay(AgendaBloc? from, int direction)
    {
        var next = from == null ? null : Find(from.day);
        if (next == null)
        {
            Turn(direction);
            next = Find(direction > 0 ? -1 : DaysInWeek);
        }
        (next ?? (Control)_hourScroll).Focus(NavigationMethod.Directional);

        AgendaBloc? Find(int day) => blocs
            .Where(bloc => (bloc.day - day) * direction > 0)
            .MinBy(bloc => (Math.Abs(bloc.day - day), Math.Abs(GetStart(bloc) - GetStart(from))));
    }

    private void GoInDay(AgendaBloc from, int step)
    {
        var day = blocs.Where(bloc => bloc.day == from.day).ToList();
        day.ElementAtOrDefault(day.IndexOf(from) + step)?.Focus(NavigationMethod.Directional);
    }

    internal void Turn(int direction)
    {
        (direction < 0 ? onPrev : onNext)?.Invoke();
        UpdateLayout(); // the events of the new page are there now
    }

    /// <summary>Other events may stand in the blocks now: the keyboard stays with its event, or else on the page.</summary>
    /// <param name="day">Its column, or the nearest one: an event of several days stands in more than one.</param>
    internal void KeepFocus(CalendarItem item, int day) => Dispatcher.UIThread.Post(() =>
    {
        if (Shell.current?.popups.topPopup != null)
            return;
        UpdateLayout();
        var bloc = blocs.Where(bloc => bloc.item == item).MinBy(bloc => Math.Abs(bloc.day - day));
        if (bloc != null || !IsKeyboardFocusWithin)
            (bloc ?? blocs.FirstOrDefault() ?? (Control)_hourScroll).Focus(NavigationMethod.Directional);
    });

    private static int GetStart(AgendaBloc? bloc) => bloc?.place?.start ?? AboveAllHours;
}
