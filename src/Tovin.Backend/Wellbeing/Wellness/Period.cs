namespace Tovin.Backend;

/// <summary>Days in a row, both ends included.</summary>
readonly record struct Period(DateOnly First, DateOnly Last)
{
    public static readonly string[] Kinds = ["day", "week", "month", "6months", "year"];

    /// <summary>The moment at which it begins for somebody in a zone.</summary>
    public DateTime StartIn(TimeZoneInfo zone) => Days.Start(First, zone);

    /// <summary>The first moment after it.</summary>
    public DateTime EndIn(TimeZoneInfo zone) => Days.Start(Last.AddDays(1), zone);

    /// <summary>The day, week, month or year in which a day lies, or the six months that end with its month.</summary>
    public static Period Around(DateOnly day, string kind)
    {
        var month = Days.Month(Check(day));
        return kind switch
        {
            "day" => new(day, day),
            "week" => new(Days.Monday(day), Days.Monday(day).AddDays(6)),
            "month" => new(month, month.AddMonths(1).AddDays(-1)),
            "6months" => new(month.AddMonths(-5), month.AddMonths(1).AddDays(-1)),
            "year" => new(new(day.Year, 1, 1), new(day.Year, 12, 31)),
            _ => throw Failure.Invalid("Cette période n’existe pas."),
        };
    }

    /// <summary>Days as somebody sent them: a year at most.</summary>
    public static Period Of(DateOnly first, DateOnly last) =>
        Check(first) <= Check(last) && last < first.AddYears(1) ? new(first, last) : throw Failure.Invalid("Cette période n’est pas valable.");

    public bool Contains(DateOnly day) => day >= First && day <= Last;

    private static DateOnly Check(DateOnly day) =>
        day >= EventTimes.FirstDay && day <= EventTimes.LastDay ? day : throw Failure.Invalid("Cette date est trop éloignée.");
}
