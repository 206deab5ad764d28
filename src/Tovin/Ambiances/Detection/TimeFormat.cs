namespace Tovin.Ambiances;

/// <summary>Short durations in few letters: 59s, 1m, 1m05s.</summary>
public static class TimeFormat
{
    public static string Sec(int totalSeconds) =>
        totalSeconds < 60 ? $"{totalSeconds}s" : totalSeconds % 60 == 0 ? $"{totalSeconds / 60}m" : $"{totalSeconds / 60}m{totalSeconds % 60:00}s";
}
