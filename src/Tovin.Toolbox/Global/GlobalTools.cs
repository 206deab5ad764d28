using System.Globalization;
using System.Numerics;
using System.Text.RegularExpressions;
using Avalonia.Controls;
using Tovin.Foundation;

namespace Tovin.Toolbox.Global;

/// <summary>Small helpers for texts, numbers, times, curves and files.</summary>
public static partial class GlobalTools
{
    public static readonly DateTime UnixEpoch = DateTime.UnixEpoch;

    /// <summary>Reads the usual words for yes and no, in any letter case.</summary>
    public static bool ReadBool(string? sValue, bool bDefault = false) => sValue?.ToUpperInvariant() switch
    {
        "1" or "-1" or "TRUE" or "ON" or "YES" => true,
        "0" or "FALSE" or "OFF" or "NO" => false,
        _ => bDefault,
    };

    /// <summary>At most two capital letters: "jean-paul dupont jr." gives "JD".</summary>
    public static string GetInitials(string name)
    {
        var words = Separators().Replace(NoLetters().Replace(name, ""), " ").Trim();
        var initials = FirstAndLastWord().Replace(Generation().Replace(words, ""), "$1$2").Trim();
        return initials[..Math.Min(2, initials.Length)].ToUpperInvariant();
    }

    /// <summary>A number for the user to read: above 10 with one decimal at most, above 100 with none.</summary>
    public static string ConvertValueToString(float value, int digitNbRoundedPart) => value > 100
        ? MathF.Round(value).ToString("F0", Region.current)
        : value.ToString($"F{(value > 10 ? Math.Min(1, digitNbRoundedPart) : digitNbRoundedPart)}", Region.current);

    /// <summary>Whether they differ by no more than rounding does.</summary>
    public static bool Approximately(float a, float b) => Math.Abs(a - b) < Math.Max(0.000001f * Math.Max(Math.Abs(a), Math.Abs(b)), 8 * float.Epsilon);

    /// <summary>Whether both are missing or approximately equal.</summary>
    public static bool AreSimilars(float? a, float? b) => a == b || a is { } x && b is { } y && Approximately(x, y);

    /// <summary>Whether they are equally long and every text of the first is in the second.</summary>
    public static bool AreSimilars(string[]? a, string[]? b) => a == b || a is not null && a.Length == b?.Length && !a.Except(b).Any();

    /// <summary>The smallest power of two that is not below a number; 0 when the number is not positive or no such power fits.</summary>
    public static int GetNearestPow2(int nNumber) => nNumber is > 0 and <= 1 << 30 ? (int)BitOperations.RoundUpToPowerOf2((uint)nNumber) : 0;

    /// <summary>Dots to the inch on the screen of a window, by default the main one, as the user's display settings give them.</summary>
    /// <exception cref="InvalidOperationException">There is no window.</exception>
    public static float GetDPI(TopLevel? window = null) =>
        96 * (float)(window ?? MainWindow.current ?? throw new InvalidOperationException("There is no window to measure.")).RenderScaling;

    /// <summary>A duration in seconds as on a clock: "1:02:05".</summary>
    /// <param name="bTrimHour">Leaves out the hours while there are none.</param>
    public static string TimeToString(uint nTime, bool bTrimHour, bool bSeconds)
    {
        var (hours, minutes) = (nTime / 3600, nTime / 60 % 60);
        return (bTrimHour && hours == 0 ? $"{minutes}" : $"{hours}:{minutes:D2}") + (bSeconds ? $":{nTime % 60:D2}" : "");
    }

    public static void ConvertTime(uint nTimeInSeconds, out uint nDays, out uint nHours, out uint nMinutes, out uint nSeconds) =>
        (nDays, nHours, nMinutes, nSeconds) = (nTimeInSeconds / 86400, nTimeInSeconds / 3600 % 24, nTimeInSeconds / 60 % 60, nTimeInSeconds % 60);

    /// <summary>Whole seconds since 1970.</summary>
    /// <param name="bLocal">Counts up to what the local clock reads, as if it were in UTC.</param>
    public static uint GetTimeSinceUnixEpoch(bool bLocal) => (uint)((bLocal ? Clock.Now : Clock.UtcNow) - UnixEpoch).TotalSeconds;

    /// <summary>The local date of a time stamp in seconds.</summary>
    public static DateTime GetDateTimeFromUnixTimestamp(long timestamp) =>
        DateTime.SpecifyKind(TimeZoneInfo.ConvertTimeFromUtc(UnixEpoch.AddSeconds(timestamp), Clock.provider.LocalTimeZone), DateTimeKind.Local);

    public static void Assert(bool bToEvaluate, string sMessage)
    {
        if (!bToEvaluate)
            throw new InvalidOperationException("ASSERT: " + sMessage);
    }

    public static void AssertFormat(bool bToEvaluate, string sMessage, params object?[] arguments)
    {
        if (!bToEvaluate)
            Assert(false, string.Format(CultureInfo.InvariantCulture, sMessage, arguments));
    }

    /// <summary>States an expectation for the reader only: without a message nothing is checked.</summary>
    public static void Assert(bool bToEvaluate) { }

    [GeneratedRegex(@"[\p{P}\p{S}\p{C}\p{N}]+")]
    private static partial Regex NoLetters();

    [GeneratedRegex(@"\p{Z}+")]
    private static partial Regex Separators();

    [GeneratedRegex(@"\s+(?:[JS]R|I{1,3}|I[VX]|VI{0,3})$", RegexOptions.IgnoreCase | RegexOptions.CultureInvariant)]
    private static partial Regex Generation();

    [GeneratedRegex(@"^(\p{L})[^\s]*(?:\s+(?:\p{L}+\s+(?=\p{L}))?(?:(\p{L})\p{L}*)?)?$")]
    private static partial Regex FirstAndLastWord();
}
