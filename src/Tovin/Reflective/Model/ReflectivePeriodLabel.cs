using System.Globalization;

namespace Tovin.Reflective;

/// <summary>The server names a period in French, and gives a synthesis no dates beside that name.</summary>
public static class ReflectivePeriodLabel
{
    private const string Dash = " – ";

    private static readonly CultureInfo French = CultureInfo.GetCultureInfo("fr-FR");

    /// <summary>The label in the program's language. What is no day, month or pair of them stays as it is.</summary>
    public static string? Localize(string? label) =>
        label == null || AccessibilityLabels.culture.Equals(French) ? label : string.Join(Dash, label.Split(Dash).Select(LocalizeDate));

    private static string LocalizeDate(string text) =>
        DateTime.TryParseExact(text, "d MMMM yyyy", French, DateTimeStyles.None, out var day) ? AccessibilityLabels.LongDate(day)
        : DateTime.TryParseExact(text, "MMMM yyyy", French, DateTimeStyles.None, out var month) ? month.ToString("MMMM yyyy", AccessibilityLabels.culture)
        : text;
}
