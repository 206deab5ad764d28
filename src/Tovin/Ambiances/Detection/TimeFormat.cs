namespace Tovin.Ambiances;

/// <summary>Short durations as people write them, each on one line: 59 s, 1 min, 1 min 5 s.</summary>
public static class TimeFormat
{
    public static string Sec(int totalSeconds) => AccessibilityLabels.SpokenDuration(totalSeconds).Replace(' ', '\u00a0');
}
