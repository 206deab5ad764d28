using System.Globalization;
using System.Text.RegularExpressions;

namespace Tovin.Backend;

/// <summary>Turns what the clocks of a zone show into the moment.</summary>
delegate DateTime FeedZone(DateTime clock);

/// <summary>A day, or a time by the clocks of a zone. Without a zone they are those of France.</summary>
readonly record struct FeedTime(DateTime Clock, bool IsDay, FeedZone? Zone)
{
    private static readonly FeedZone Utc = clock => DateTime.SpecifyKind(clock, DateTimeKind.Utc);
    private static readonly string[] Forms = ["yyyyMMdd'T'HHmmss", "yyyyMMdd'T'HHmm", "yyyyMMdd"];

    public DateTime Moment => Zone is null ? Days.Moment(Clock) : Zone(Clock);

    /// <summary>Null for what is no time, or lies so near the ends of all time that nothing can be reckoned with it.</summary>
    public static FeedTime? Read(string? text, FeedZone? zone = null)
    {
        text = text?.Trim().ToUpperInvariant() ?? "";
        if (!DateTime.TryParseExact(text.TrimEnd('Z'), Forms, CultureInfo.InvariantCulture, DateTimeStyles.None, out var clock) || clock.Year is < 1000 or > 9000)
            return null;
        return text.Contains('T') ? new(clock, false, text.EndsWith('Z') ? Utc : zone) : new(clock, true, null);
    }

    /// <summary>As a start of the series that begins at <paramref name="first"/>: programs name its occurrences in other forms than its start.</summary>
    public FeedTime Like(FeedTime first)
    {
        if (first.IsDay)
            return first with { Clock = (Zone == Utc ? Days.Clock(Moment) : Clock).Date };
        return IsDay ? first with { Clock = Clock + first.Clock.TimeOfDay } : this with { Zone = Zone ?? first.Zone };
    }
}

/// <summary>How long an event lasts: a part by the clocks, which a change of time stretches, and an exact part.</summary>
readonly partial record struct FeedLength(TimeSpan ByClock, TimeSpan Exact)
{
    public static FeedLength Between(FeedTime start, FeedTime end) =>
        end.Zone is null || end.Zone == start.Zone ? new(end.Clock - start.Clock, default) : new(default, end.Moment - start.Moment);

    /// <summary>From the form <c>P1DT2H30M</c>; null for any other.</summary>
    public static FeedLength? Read(string? text)
    {
        var match = Form().Match(text?.Trim() ?? "");
        return match.Success ? new(TimeSpan.FromDays((7 * Number(1)) + Number(2)), new(Number(3), Number(4), Number(5))) : null;

        int Number(int group) => match.Groups[group].Success ? int.Parse(match.Groups[group].ValueSpan, CultureInfo.InvariantCulture) : 0;
    }

    public DateTime EndAfter(FeedTime start) => (start with { Clock = start.Clock + ByClock }).Moment + Exact;

    [GeneratedRegex("^[+]?P(?:([0-9]{1,4})W)?(?:([0-9]{1,5})D)?(?:T(?:([0-9]{1,6})H)?(?:([0-9]{1,8})M)?(?:([0-9]{1,9})S)?)?$")]
    private static partial Regex Form();
}
