/*
 * Checks the wording of durations, dates and times of day. The language is shared by the whole
 * process, so each test sets the one it expects, and Dispose restores the former. The packaged
 * texts are loaded first, since the names of units, days and months come from them.
 */
using System.Globalization;
using Avalonia.Headless.XUnit;
using static Tovin.Localisation.UtilsDateFormat;

namespace Tovin.Tests;

public sealed class UtilsDateFormatTests : IDisposable
{
    /// <summary>
    /// Day, month, hour and minute have one digit each, so a lost leading zero shows.
    /// </summary>
    private static readonly DateTime Sunday = new(2005, 2, 6, 9, 5, 0);

    private readonly int _language = L.CurrentLanguageIdx;

    public UtilsDateFormatTests() => L.LoadPackagedTexts();

    public void Dispose() => L.SetLanguage(_language);

    /// <summary>
    /// Units are cut off, not rounded: 59 days are one month and 60 are two. Less than a second, or
    /// a negative span, gives the text for now.
    /// </summary>
    [AvaloniaTheory]
    [InlineData("60.00:00", "2 months ago")]
    [InlineData("59.00:00", "1 month ago")]
    [InlineData("29.23:00", "29 days ago")]
    [InlineData("01:59:00", "1 hour ago")]
    [InlineData("00:02:00", "2 minutes ago")]
    [InlineData("00:00:01", "1 second ago")]
    [InlineData("00:00:00.5", "now")]
    [InlineData("-3.01:01:01", "now")]
    public void A_duration_counts_its_largest_unit(string duration, string expected)
    {
        L.SetLanguage(SystemLanguage.English);
        Assert.Equal(expected, GetLocalizedTimeSpan(TimeSpan.Parse(duration, CultureInfo.InvariantCulture), "$time ago", "now"));
    }

    /// <summary>
    /// Nearness goes by calendar day, not by hours. 15 hours after Sunday 09:05 it is Monday 00:05,
    /// so Sunday is yesterday; after 39 hours it is Tuesday 00:05 and the pattern applies. With -10
    /// the date lies in the future, on the next day, and follows its pattern too.
    /// </summary>
    [AvaloniaTheory]
    [InlineData(DatePattern.FULL, 0, "09:05")]
    [InlineData(DatePattern.FULL, 15, "Hier")]
    [InlineData(DatePattern.FULL, 39, "dimanche 06 février 2005")]
    [InlineData(DatePattern.ABREVIATION_DAY, -10, "dim. 06 févr.")]
    [InlineData(DatePattern.SHORTDATE, 100, "06/02/05")]
    public void A_date_follows_its_pattern_unless_it_is_near(DatePattern pattern, int hoursAgo, string expected)
    {
        L.SetLanguage(SystemLanguage.French);
        Assert.Equal(expected, GetLocalizedDateTime(pattern, Sunday, hourIfToday: true, yesterday: true, Sunday.AddHours(hoursAgo)));
    }

    /// <summary>
    /// A missing name would show in double brackets.
    /// </summary>
    [AvaloniaFact]
    public void Every_day_and_month_has_its_names() => Assert.All(
        Enumerable.Range(0, 12).Select(step => Sunday.AddDays(29 * step)),
        date => Assert.DoesNotContain("[[", GetLocalizedDateTime(DatePattern.FULL, date) + GetLocalizedDateTime(DatePattern.ABREVIATION_DAY, date)));

    /// <summary>
    /// The pattern of the system lends its separator, but neither its 12-hour clock nor its tt.
    /// </summary>
    [AvaloniaTheory]
    [InlineData("h:mm tt", "15:07")]
    [InlineData("HH 'h' mm", "15 h 07")]
    public void A_time_of_day_has_24_hours(string pattern, string expected)
    {
        CultureInfo.CurrentCulture = new CultureInfo("en-US") { DateTimeFormat = { ShortTimePattern = pattern } };
        Region.Leave();
        Assert.Equal(expected, GetLocalizedTime(15, 7));
    }
}
