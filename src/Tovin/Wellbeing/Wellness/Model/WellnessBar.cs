using System.Globalization;

namespace Tovin.Wellbeing;

/// <summary>One day, week or month of an indicator, with a number for each series.</summary>
public sealed class WellnessBar
{
    public const string KEY_BUCKET = "bucket";
    public const string KEY_VALUES = "values";

    public WellnessBar(Dictionary<string, object?>? map)
    {
        isValid = TryParseWallClock(DicTools.GetValueString(map, KEY_BUCKET), out var start);
        bucket = start;
        foreach (var (key, value) in DicTools.GetValueDictionary(map, KEY_VALUES) ?? [])
            values[key] = ConvertTools.ToFloat(value) is var number && float.IsFinite(number) ? number : throw new FormatException($"\"{key}\" is no number");
    }

    /// <summary>When it begins.</summary>
    public DateTime bucket { get; }

    public OrderedDictionary<string, float> values { get; } = [];

    public bool isValid { get; }

    /// <summary>Reads a time as it is written. An offset is dropped: applied, it would move a bar to another day.</summary>
    public static bool TryParseWallClock(string? text, out DateTime time)
    {
        var isTime = DateTimeOffset.TryParse(text, CultureInfo.InvariantCulture, DateTimeStyles.AssumeUniversal, out var written);
        time = written.DateTime;
        return isTime;
    }
}
