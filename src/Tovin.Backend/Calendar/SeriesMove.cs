namespace Tovin.Backend;

/// <summary>How the days of a series move when one of them does. What comes once a month or year does so again, however long the months between are.</summary>
readonly record struct SeriesMove(DateOnly From, DateOnly To, bool IsByMonth)
{
    /// <summary>A month that lacks the day gives its last one, on which the series does not fall.</summary>
    public DateOnly Of(DateOnly day)
    {
        if (!IsByMonth)
            return day.AddDays(To.DayNumber - From.DayNumber);
        var month = Days.Month(day).AddMonths(Days.MonthsBetween(From, To));
        return month.AddDays(Math.Min(To.Day, DateTime.DaysInMonth(month.Year, month.Month)) - 1);
    }

    /// <summary>Gives a series the times of its edited occurrence, which counts from now on: the others follow from its day, forward and back.</summary>
    /// <param name="former">The occurrence's own times before the edit.</param>
    /// <param name="rule">Null when the series keeps its own, which then moves along.</param>
    public static SeriesMove Carry(CalendarSeries series, CalendarEvent edited, EventTimes former, Recurrence? rule)
    {
        var (formerRule, clocks, times) = (series.Rule, series.Clocks, edited.Times);
        var from = Days.Of(edited.RuleStart!.Value, clocks);
        var move = new SeriesMove(from, from, formerRule.Months > 0 && rule is not { Months: 0 });
        var last = move.IsByMonth && series.LastDay is not null ? series.DaysFrom(series.FirstDay).Last() : formerRule.EndDay(clocks);
        if (times != former)
            series.Length = times.LengthIn(series.Zone);
        if (times != former && (times.Start != former.Start || times.AllDay != series.AllDay))
        {
            var clock = times.ClockIn(series.Zone);
            (series.Time, series.AllDay) = (TimeOnly.FromDateTime(clock), times.AllDay);
            move = move with { To = DateOnly.FromDateTime(clock) };
        }
        var movedRule = formerRule.After(move.To.DayNumber - from.DayNumber);
        rule = rule is null ? move.Extend(movedRule, series.FirstDay, last, clocks, series.Clocks) : rule with { WeekStart = movedRule.WeekStart };
        series.Repeat(rule.Clean(), move.To, move.Of(series.FirstDay));
        return move;
    }

    /// <summary>
    /// The end moves by the clocks, so that as many days remain. A day that more months have gives a series more dates:
    /// its count grows with them, else it would end months earlier, and the edited date could be among those that go.
    /// </summary>
    private Recurrence Extend(Recurrence rule, DateOnly first, DateOnly? last, TimeZoneInfo formerClocks, TimeZoneInfo clocks) => rule with
    {
        Count = IsByMonth && rule.Count is { } count ? Math.Max(count, rule.DaysBetween(To, Of(first), Of(last!.Value)).Count()) : rule.Count,
        Until = rule.Until is { } end ? Days.Moment(Of(last!.Value).ToDateTime(TimeOnly.FromDateTime(Days.Clock(end, formerClocks))), clocks) : null,
    };
}
