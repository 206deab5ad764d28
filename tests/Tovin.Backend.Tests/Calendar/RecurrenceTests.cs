/*
 * Checks which days a recurrence rule falls on and which day is its last, straight on the
 * Recurrence type with no backend. Both tests call Clean() first and then ask the cleaned rule.
 */
using System.Globalization;

namespace Tovin.Backend.Tests;

public class RecurrenceTests
{
    /// <summary>
    /// The window runs from the first to the last expected day, so a surplus day between them fails
    /// too. Every second week from Sunday 2024-12-29 gives Monday 6 and Sunday 12 January, so weeks
    /// start on Monday.
    /// </summary>
    [Theory]
    [InlineData("DAILY", 1, null, "2024-12-30", "2024-12-31 2025-01-01 2025-01-02")]
    [InlineData("DAILY", 3, null, "2024-12-26", "2025-01-01 2025-01-04")]
    [InlineData("WEEKLY", 1, null, "2024-12-04", "2025-01-01 2025-01-08 2025-01-15")]
    [InlineData("WEEKLY", 1, "TH MO", "2024-12-31", "2025-01-02 2025-01-06 2025-01-09")]
    [InlineData("WEEKLY", 2, "MO SU", "2024-12-29", "2025-01-06 2025-01-12 2025-01-20")]
    [InlineData("MONTHLY", 1, null, "2024-08-31", "2024-12-31 2025-01-31 2025-03-31")]
    [InlineData("MONTHLY", 5, null, "2024-02-15", "2024-12-15 2025-05-15 2025-10-15")]
    [InlineData("YEARLY", 1, null, "2016-02-29", "2028-02-29 2032-02-29 2036-02-29")]
    [InlineData("YEARLY", 2, null, "1995-03-12", "2025-03-12 2027-03-12 2029-03-12")]
    public void Rule_falls_on_these_days(string frequency, int interval, string? weekDays, string first, string expected)
    {
        var days = expected.Split(' ').Select(Day).ToList();
        var rule = new Recurrence(frequency, interval, weekDays?.Split(' ').ToList()).Clean();

        Assert.Equal(days, rule.DaysBetween(Day(first), days[0], days[^1]));
    }

    /// <summary>
    /// The earlier of count and until wins: 50 days from 31 January stop at 10 February. At UTC+1,
    /// 23:00Z already belongs to 11 February.
    /// </summary>
    [Theory]
    [InlineData("MONTHLY", 3, null, "2025-05-31")] // April has no 31st
    [InlineData("WEEKLY", 2, null, "2025-02-07")]
    [InlineData("DAILY", null, "2025-02-10T22:59:59Z", "2025-02-10")]
    [InlineData("DAILY", null, "2025-02-10T23:00:00Z", "2025-02-11")]
    [InlineData("DAILY", 50, "2025-02-10T09:00:00Z", "2025-02-10")]
    [InlineData("DAILY", int.MaxValue, null, "2199-12-31")]
    [InlineData("DAILY", 0, null, null)]
    public void Rule_ends_with_its_count_or_on_its_last_day(string frequency, int? count, string? until, string? last)
    {
        // Parse turns the Z time into the machine's local time, and ToUniversalTime undoes that on
        // a machine in any zone.
        var rule = new Recurrence(frequency, 1, null, count, until is null ? null : DateTime.Parse(until, CultureInfo.InvariantCulture).ToUniversalTime()).Clean();

        Assert.Equal(last is null ? null : Day(last), rule.LastDay(Day("2025-01-31"), Days.Zone));
    }

    private static DateOnly Day(string text) => DateOnly.Parse(text, CultureInfo.InvariantCulture);
}
