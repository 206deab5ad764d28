using System.Runtime.InteropServices;

namespace Tovin.Backend;

/// <summary>The names of the indicators, and of the series that are the same for everybody.</summary>
static class Indicator
{
    public const string ActivityType = "activity_type";
    public const string ActivityQuality = "activity_quality";
    public const string Feelings = "feelings";
    public const string Energy = "energy";
    public const string Usage = "usage";
    public const string Tasks = "tasks_completion";

    public const string Uncategorized = "uncategorized";
    public const string Up = "up";
    public const string Down = "down";
    public const string Above = "above";
    public const string Below = "below";
    public const string Due = "due_total";
    public const string Done = "done_in_time";

    public static readonly string[] All = [ActivityType, ActivityQuality, Feelings, Energy, Usage, Tasks];

    /// <summary>The emotions, each with how well it says the user is, from 0 to 100.</summary>
    public static readonly OrderedDictionary<string, int> Emotions = new()
    {
        ["Happy"] = 100,
        ["Neutral"] = 50,
        ["Sad"] = 0,
        ["Fit"] = 100,
        ["Average"] = 50,
        ["Tired"] = 0,
        ["Relaxed"] = 100,
        ["Tense"] = 50,
        ["Stressed"] = 0,
    };
}

/// <summary>What one indicator found: a number for each series, day by day.</summary>
/// <param name="order">The series in their order; without it the largest comes first.</param>
sealed class Figures(Period period, IEnumerable<string>? order = null)
{
    private readonly Dictionary<string, double>?[] _days = new Dictionary<string, double>?[period.Last.DayNumber - period.First.DayNumber + 1];

    /// <summary>The series that have a number on some day.</summary>
    public List<string> Series
    {
        get
        {
            var sums = Sum(period);
            return [.. order?.Where(sums.ContainsKey) ?? sums.Keys.OrderByDescending(key => sums[key]).ThenBy(key => key, StringComparer.Ordinal)];
        }
    }

    public void Add(DateOnly day, string series, double value) => Add(_days[day.DayNumber - period.First.DayNumber] ??= [], series, value);

    /// <summary>The days of a part of the period that have numbers.</summary>
    public IEnumerable<Dictionary<string, double>> DaysOf(Period part) =>
        _days[(part.First.DayNumber - period.First.DayNumber)..(part.Last.DayNumber - period.First.DayNumber + 1)].OfType<Dictionary<string, double>>();

    public Dictionary<string, double> Sum(Period part)
    {
        var sums = new Dictionary<string, double>();
        foreach (var day in DaysOf(part))
        {
            foreach (var (series, value) in day)
                Add(sums, series, value);
        }
        return sums;
    }

    private static void Add(Dictionary<string, double> sums, string series, double value) =>
        CollectionsMarshal.GetValueRefOrAddDefault(sums, series, out _) += value;
}
