using System.Text.Json;
using System.Text.Json.Serialization;

namespace Tovin.Backend;

/// <summary>How an event repeats, in the form in which the program sends and gets it.</summary>
/// <param name="WeekStart">
/// Where weeks begin on another day than Monday: what comes on several days of every second week stays together when it moves past Sunday.
/// </param>
sealed record Recurrence(
    string Frequency,
    int Interval = 1,
    List<string>? ByWeekDay = null,
    int? Count = null,
    DateTime? Until = null,
    [property: JsonIgnore(Condition = JsonIgnoreCondition.WhenWritingNull)] string? WeekStart = null)
{
    private static readonly List<string> WeekDays = ["MO", "TU", "WE", "TH", "FR", "SA", "SU"];

    /// <summary>Months in a period; 0 where a period is a day or a week.</summary>
    [JsonIgnore]
    public int Months => Frequency switch { "MONTHLY" => Interval, "YEARLY" => 12 * Interval, _ => 0 };

    /// <summary>The same rule without what has no meaning in it, so that equal rules have equal texts.</summary>
    public Recurrence Clean() => Frequency is "DAILY" or "WEEKLY" or "MONTHLY" or "YEARLY"
        ? new(Frequency, Math.Clamp(Interval, 1, 1000), CleanWeekDays(), Count > 0 ? Count : null, CleanUntil(), CleanWeekStart())
        : throw Failure.Invalid("Cette répétition n’existe pas.");

    public string ToText() => JsonSerializer.Serialize(this, Json.Options);

    public static Recurrence Parse(string text) => JsonSerializer.Deserialize<Recurrence>(text, Json.Options)!;

    /// <summary>The rule of a series that moves by some days.</summary>
    public Recurrence After(int days) =>
        (this with { ByWeekDay = ByWeekDay?.ConvertAll(code => WeekDayAfter(code, days)), WeekStart = WeekDayAfter(WeekStart, days) }).Clean();

    /// <summary>The day that its end names on the clocks of a series, if it has one.</summary>
    public DateOnly? EndDay(TimeZoneInfo clocks) => Until is { } end ? Days.Of(end, clocks) : null;

    /// <summary>The day of the last occurrence; null for a rule without end.</summary>
    public DateOnly? LastDay(DateOnly first, TimeZoneInfo clocks)
    {
        var end = EndDay(clocks);
        return Count is { } count ? DaysBetween(first, first, end ?? EventTimes.LastDay).Take(count).LastOrDefault(first) : end;
    }

    /// <summary>The days within two days on which the rule falls when it is counted from some day, forward and back. Its count does not end it here.</summary>
    public IEnumerable<DateOnly> DaysBetween(DateOnly origin, DateOnly from, DateOnly to)
    {
        for (var period = PeriodOf(origin, from); period <= to; period = Months == 0 ? period.AddDays(DaysInPeriod) : period.AddMonths(Months))
        {
            foreach (var day in DaysOf(period, origin))
            {
                if (day >= from && day <= to)
                    yield return day;
            }
        }
    }

    /// <summary>Days after Monday.</summary>
    private int FirstWeekDay => WeekStart is null ? 0 : WeekDays.IndexOf(WeekStart);

    private int DaysInPeriod => Frequency == "WEEKLY" ? 7 * Interval : Interval;

    /// <summary>The first day of the period in which a day lies, or of the last one before it.</summary>
    private DateOnly PeriodOf(DateOnly origin, DateOnly day)
    {
        if (Months > 0)
            return Days.Month(origin).AddMonths(WholePeriods(Days.MonthsBetween(origin, day), Months));
        var start = Frequency == "WEEKLY" ? WeekOf(origin) : origin;
        return start.AddDays(WholePeriods(day.DayNumber - start.DayNumber, DaysInPeriod));
    }

    /// <summary>The first day of the week in which a day lies.</summary>
    private DateOnly WeekOf(DateOnly day) => Days.Monday(day.AddDays(-FirstWeekDay)).AddDays(FirstWeekDay);

    private static string WeekDayAfter(string? code, int days) => WeekDays[(((WeekDays.IndexOf(code ?? WeekDays[0]) + days) % 7) + 7) % 7];

    private static int WholePeriods(int passed, int length) => (int)Math.Floor((double)passed / length) * length;

    private IEnumerable<DateOnly> DaysOf(DateOnly period, DateOnly origin) => Frequency switch
    {
        "DAILY" => [period],
        "WEEKLY" when ByWeekDay is { } codes => codes.Select(code => period.AddDays((WeekDays.IndexOf(code) - FirstWeekDay + 7) % 7)).Order(),
        "WEEKLY" => [period.AddDays(origin.DayNumber - WeekOf(origin).DayNumber)],
        _ => origin.Day <= DateTime.DaysInMonth(period.Year, period.Month) ? [period.AddDays(origin.Day - 1)] : [],
    };

    /// <summary>An end beyond the calendar's last day is none.</summary>
    private DateTime? CleanUntil() =>
        Until >= Days.Start(EventTimes.LastDay) ? null : Until < Days.Start(EventTimes.FirstDay) ? Days.Start(EventTimes.FirstDay) : Until;

    private List<string>? CleanWeekDays()
    {
        var codes = Frequency == "WEEKLY" && ByWeekDay is { } given ? WeekDays.FindAll(given.Contains) : [];
        return codes.Count > 0 ? codes : null;
    }

    /// <summary>It tells something only where weeks are left out and others have several days.</summary>
    private string? CleanWeekStart() => Interval > 1 && CleanWeekDays() is { Count: > 1 } && WeekDays.IndexOf(WeekStart ?? "") > 0 ? WeekStart : null;
}
