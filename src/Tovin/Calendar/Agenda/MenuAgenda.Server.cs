using static Tovin.Calendar.CalendarManager;

namespace Tovin.Calendar;

/// <summary>Keeps the shown period up to date. Meanwhile what is known stays, and a quiet line tells when it may be old.</summary>
public partial class MenuAgenda
{
    /// <summary>Who turns several pages in a row asks for the last one only.</summary>
    private static readonly TimeSpan TurningPause = TimeSpan.FromSeconds(0.25);

    /// <summary>An answer that takes longer is mentioned; soon where nothing is known yet, because an empty day looks like a free one.</summary>
    private static readonly TimeSpan Patience = TimeSpan.FromSeconds(2);
    private static readonly TimeSpan PatienceWithNothing = TimeSpan.FromSeconds(0.3);

    private readonly Latest _fetch;
    private ITimer? _slow;

    private bool isKnown => _app.calendarManager.IsKnown(_currentDate, _currentPeriod);

    /// <summary>The first and last day asked for: the shown period with those before and after it.</summary>
    internal static (DateTime From, DateTime To) GetFetchWindow(DateTime date, Period period)
    {
        var month = new DateTime(date.Year, date.Month, 1);
        return period switch
        {
            Period.Day => (date.AddDays(-7), date.AddDays(7)),
            Period.Week => (date.AddDays(-14), date.AddDays(14)),
            Period.Month => (month.AddMonths(-1), month.AddMonths(2).AddDays(-1)),
            _ => (date.AddDays(-date.DayOfYear), date.AddDays(-date.DayOfYear).AddYears(1)),
        };
    }

    private void FetchSoon() => _fetch.After(TurningPause, () => Run(FetchEventsAsync));

    private async Task FetchEventsAsync()
    {
        var calendar = _app.calendarManager;
        var (from, to) = GetFetchWindow(_currentDate, _currentPeriod);
        _slow?.Dispose(); // only the last question tells how it goes
        using var slow = _slow = UiTimer.Once(isKnown ? Patience : PatienceWithNothing, () => ShowState("MenuAgenda_Updating"));
        var isAnswered = await calendar.FetchEventsAsync(from, to, closing);
        if (slow == _slow)
            ShowState(isAnswered ? null : isKnown ? "MenuAgenda_Offline" : "MenuAgenda_OfflineUnknown", hasFailed: !isAnswered);
    }

    private void ShowState(string? textId, bool hasFailed = false)
    {
        if (_retry.IsFocused && !hasFailed)
            Focus(); // the button is about to go
        _retry.IsVisible = hasFailed;
        TextLocalisation.SetId(_state, textId);
        _state.IsVisible = textId != null;
    }
}
