using System.Globalization;
using System.Text.RegularExpressions;
using Avalonia.Controls;

namespace Tovin.Ui;

/// <summary>Texts the way a screen reader should say them.</summary>
public static partial class AccessibilityLabels
{
    private static readonly CultureInfo French = CultureInfo.GetCultureInfo("fr-FR");
    private static readonly CultureInfo English = CultureInfo.GetCultureInfo("en-US");

    /// <summary>The culture of spoken dates and numbers; both French registers speak French.</summary>
    public static CultureInfo culture => L.CurrentLanguage.m_sLanguageISO6391 == "en" ? English : French;

    /// <summary>A title begins with a capital, also when it is a date.</summary>
    public static string Capitalize(string text) => char.ToUpper(text[0], culture) + text[1..];

    /// <summary>The text of an id, none when there is none.</summary>
    public static string? Localize(string? key) => LocText.GetOr(key, null);

    /// <summary>The visible text of a label, without the blanks that only lay it out.</summary>
    public static string TextOf(Control? control)
    {
        var text = control is TextBlock label ? label.Inlines is { Count: > 0 } inlines ? inlines.Text : label.Text : null;
        return Blanks().Replace(text ?? "", " ").Trim();
    }

    /// <summary>The present year goes without saying.</summary>
    public static string SpokenDay(DateTime date) =>
        date.Year == Clock.Now.Year ? InWords(date, culture == English ? "dddd, MMMM d" : "dddd d MMMM") : LongDay(date);

    /// <summary>The whole date without the day of the week.</summary>
    public static string LongDate(DateTime date) => date.ToString(culture == English ? "MMMM d, yyyy" : "d MMMM yyyy", culture);

    /// <summary>The same with the month cut short.</summary>
    public static string MediumDate(DateTime date) => date.ToString(culture == English ? "MMM d, yyyy" : "d MMM yyyy", culture);

    /// <summary>The day and its month, cut short.</summary>
    public static string MediumDay(DateTime date) => date.ToString(culture == English ? "MMM d" : "d MMM", culture);

    /// <summary>The same after the day of the week, for where large text leaves little room.</summary>
    public static string BriefDay(DateTime date) => Capitalize(date.ToString(culture == English ? "ddd, MMM d" : "ddd d MMM", culture));

    /// <summary>The day of the week and the whole date.</summary>
    public static string LongDay(DateTime date) => InWords(date, "D");

    /// <summary>Lets a range of dates wrap after its dash and nowhere else.</summary>
    public static string KeepDatesWhole(string range) => range.Contains('–') ? range.Replace(' ', '\u00A0').Replace("–\u00A0", "– ") : range;

    public static string SpokenTime(DateTime time) => culture == English
        ? time.ToString("h:mm tt", English)
        : time.Minute == 0 ? $"{time.Hour} h" : $"{time.Hour} h {time.Minute:00}";

    /// <summary>Hours, minutes and seconds; parts that are 0 are left out.</summary>
    public static string SpokenDuration(double seconds)
    {
        var all = (long)Math.Ceiling(Math.Max(0, seconds));
        var parts = new[] { (all / 3600, "h"), (all / 60 % 60, "min"), (all % 60, "s") };
        var spoken = string.Join(" ", parts.Where(part => part.Item1 > 0).Select(part => $"{part.Item1} {part.Item2}"));
        return spoken != "" ? spoken : "0 s";
    }

    /// <summary>The day on which an event ends, where its first day and its times alone would mislead. Whole days end at midnight.</summary>
    public static DateTime? GetLastDay(DateTime start, DateTime end, bool allDay) =>
        (allDay ? end.AddMinutes(-1) : end) is var last && last >= (allDay ? start.Date : start).AddDays(1) ? last.Date : null;

    /// <summary>When an event takes place.</summary>
    public static string SpokenRange(DateTime start, DateTime end, bool allDay)
    {
        var lastDay = GetLastDay(start, end, allDay);
        var textId = lastDay == null
            ? allDay ? "Accessibility_EventAllDay" : "Accessibility_EventRange"
            : allDay ? "Accessibility_EventAllDays" : "Accessibility_EventRangeDays";
        return L.Get(textId)
            .Replace("%DAY%", SpokenDay(start))
            .Replace("%LASTDAY%", SpokenDay(lastDay ?? start))
            .Replace("%START%", SpokenTime(start))
            .Replace("%END%", SpokenTime(end));
    }

    /// <summary>French counts the first day of a month: "1er mai".</summary>
    private static string InWords(DateTime date, string format)
    {
        var text = date.ToString(format, culture);
        return date.Day == 1 && culture == French ? text.Replace(" 1 ", " 1er ") : text;
    }

    [GeneratedRegex(@"\s+")]
    private static partial Regex Blanks();
}
