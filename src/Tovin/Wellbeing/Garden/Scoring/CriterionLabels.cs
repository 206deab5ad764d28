using System.Text.RegularExpressions;

namespace Tovin.Wellbeing;

/// <summary>The names of the criteria, with the days that they look back on.</summary>
public static partial class CriterionLabels
{
    public static string Of(Criterion criterion, int days) =>
        AppendWindowSuffix(StripDurationSuffix(ResolveDescription(criterion.Key!, criterion.Description)), days);

    /// <summary>The program's own name for a criterion, else the server's.</summary>
    public static string? ResolveDescription(string key, string? fallback) =>
        LocText.GetOr($"MenuGardenSettings_Criterion_{key.Replace('.', '_')}_Desc", fallback);

    /// <summary>A server may name a number of days in brackets at the end, which need not be the one chosen.</summary>
    public static string? StripDurationSuffix(string? text) =>
        text != null && DurationSuffix().Replace(text, "").TrimEnd() is var shorter && shorter != text ? StripDurationSuffix(shorter) : text;

    public static string AppendWindowSuffix(string? text, int days)
    {
        var suffix = string.Format(L.Get(days == 1 ? "MenuGardenSettings_WindowSuffixSingular" : "MenuGardenSettings_WindowSuffix"), days);
        return string.IsNullOrEmpty(text) ? suffix : $"{text} {suffix}";
    }

    [GeneratedRegex(@"\s*\([^)]*jours?[^)]*\)\s*$", RegexOptions.IgnoreCase)]
    private static partial Regex DurationSuffix();
}
