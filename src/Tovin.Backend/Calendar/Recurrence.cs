using System.Text.Json;

namespace Tovin.Backend;

/// <summary>How an event repeats, in the form in which the program sends and gets it.</summary>
sealed record Recurrence(string Frequency, int Interval = 1, List<string>? ByWeekDay = null, int? Count = null, DateTime? Until = null)
{
    private static readonly List<string> WeekDays = ["MO", "TU", "WE", "TH", "FR", "SA", "SU"];

    /// <summary>Months in a period; 0 where a period is a day or a week.</summary>
    private int Months => Frequency switch { "MONTHLY" => Interval, "YEARLY" => 12 * Interval, _ => 0 };

    /// <summary>The same rule without what has no meaning in it, so that equal rules have equal texts.</summary>
    public Recurrence Clean() => Frequency is "DAILY" or "WEEKLY" or "MONTHLY" or "YEARLY"
        ? new(Frequency, Math.Clamp(Interval, 1, 1000), CleanWeekDays(), Count > 0 ? Count : null, CleanUntil())
        : throw Failure.Invalid("Cette répétition n'existe pas.");

    public string ToText() => JsonSerializer.Serialize(this, Json.Options);

    public static Recurrence Parse(string text) => JsonSerializer.Deserialize<Recurrence>(text, Json.Options)!;

    /// <summary>The rule of a series that moves by some days.</summary>
    public Recurrence Shift(int days) => (this with
    {
        ByWeekDay = ByWeekDay?.ConvertAll(code => WeekDays[(((WeekDays.IndexOf(code) + days) % 7) + 7) % 7]),
        Until = Until?.AddDays(days),
    }).Clean();

    /// <summary>The day of the last occurrence; null for a rule without end.</summary>
    public DateOnly? LastDay(DateOnly first)
    {
        var until = Until is { } end ? Days.Of(end) : (DateOnly?)null;
        return Count is { } count ? DaysBetween(first, first, until ?? EventTimes.LastDay).Take(count).LastOrDefault(first) : until;
    }

    /// <summary>The days within two days on which the rule falls; its count does not end it here.</summary>
    public IEnumerable<DateOnly> DaysBetween(DateOnly first, DateOnly from, DateOnly to)
    {
        from = from < first ? first : from;
        for (var period = PeriodOf(first, from); period <= to; period = Months == 0 ? period.AddDays(DaysInPeriod) : period.AddMonths(Months))
        {
            foreach (var day in DaysOf(period, first))
            {
                if (day >= from && day <= to)
                    yield return day;
            }
        }
    }

    private int DaysInPeriod => Frequency == "WEEKLY" ? 7 * Interval : Interval;

    /// <summary>The first day of the period in which a day lies, or of the last one before it.</summary>
    private DateOnly PeriodOf(DateOnly first, DateOnly day)
    {
        if (Months > 0)
        {
            var passed = ((day.Year - first.Year) * 12) + day.Month - first.Month;
            return first.AddDays(1 - first.Day).AddMonths(passed / Months * Months);
        }
        var start = Frequency == "WEEKLY" ? Days.Monday(first) : first;
        return start.AddDays((day.DayNumber - start.DayNumber) / DaysInPeriod * DaysInPeriod);
    }

    private IEnumerable<DateOnly> DaysOf(DateOnly period, DateOnly first) => Frequency switch
    {
        "DAILY" => [period],
        "WEEKLY" when ByWeekDay is { } codes => codes.Select(code => period.AddDays(WeekDays.IndexOf(code))),
        "WEEKLY" => [period.AddDays(first.DayNumber - Days.Monday(first).DayNumber)],
        _ => first.Day <= DateTime.DaysInMonth(period.Year, period.Month) ? [period.AddDays(first.Day - 1)] : [],
    };

    /// <summary>An end beyond the calendar's last day is none.</summary>
    private DateTime? CleanUntil() =>
        Until >= Days.Start(EventTimes.LastDay) ? null : Until < Days.Start(EventTimes.FirstDay) ? Days.Start(EventTimes.FirstDay) : Until;

    private List<string>? CleanWeekDays()
    {
        var codes = Frequency == "WEEKLY" && ByWeekDay is { } given ? WeekDays.FindAll(given.Contains) : [];
        return codes.Count > 0 ? codes : null;
    }
}
