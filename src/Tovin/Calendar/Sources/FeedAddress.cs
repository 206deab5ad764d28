using System.Globalization;

namespace Tovin.Calendar;

/// <summary>The address of a feed, as it is typed or as it follows from a student number.</summary>
public static class FeedAddress
{
    private const string Webcal = "webcal://";
    private const string DatePlace = "<YYYY-MM-DD>";
    private const int August = 8;

    public static bool IsStudentIdValid(string? text) => !string.IsNullOrWhiteSpace(text) && text.Trim().All(char.IsAsciiDigit);

    /// <summary>A "webcal" address is a secure web address under another name.</summary>
    public static string ToHttps(string? text)
    {
        var address = text?.Trim() ?? "";
        return address.StartsWith(Webcal, StringComparison.OrdinalIgnoreCase) ? "https://" + address[Webcal.Length..] : address;
    }

    public static bool IsCalendarUrl(string? text) => Uri.TryCreate(ToHttps(text), UriKind.Absolute, out var address) && address.Scheme == Uri.UriSchemeHttps;

    /// <summary>The timetable of the academic year that holds a day, from 1 August to 1 September of the next year.</summary>
    public static string BuildAdeUrl(string template, string number, DateTime today)
    {
        var first = new DateTime(today.Month >= August ? today.Year : today.Year - 1, August, 1);
        return PutDate(PutDate(template.Replace("<RESOURCE_ID>", number), first), first.AddYears(1).AddMonths(1));
    }

    /// <summary>Into the first place that is still free.</summary>
    private static string PutDate(string text, DateTime date) =>
        string.Join(date.ToString("yyyy-MM-dd", CultureInfo.InvariantCulture), text.Split(DatePlace, 2));
}
