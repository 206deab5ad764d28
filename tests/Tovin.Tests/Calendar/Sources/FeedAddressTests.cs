/*
 * Checks how a typed calendar address or student number is accepted, and how a timetable address
 * is filled in from a template.
 */
using Tovin.Calendar;

namespace Tovin.Tests;

public class FeedAddressTests
{
    /// <summary>
    /// Spaces around the address and the case of the scheme do not matter. Webcal becomes https,
    /// and an https address stays as typed.
    /// </summary>
    [Theory]
    [InlineData("  WEBCAL://example.org/a.ics ", "https://example.org/a.ics")]
    [InlineData("HTTPS://example.org", "HTTPS://example.org")]
    [InlineData("http://example.org/a.ics", null)]
    [InlineData("/etc/passwd", null)]
    [InlineData("example.org/a.ics", null)]
    [InlineData(null, null)]
    public void Only_secure_addresses_are_taken(string? typed, string? taken) =>
        Assert.Equal(taken, FeedAddress.IsCalendarUrl(typed) ? FeedAddress.ToHttps(typed) : null);

    /// <summary>
    /// Spaces at the ends are allowed, inside they are not. The Arabic digits are refused although
    /// Unicode counts them as digits.
    /// </summary>
    [Theory]
    [InlineData(" 2190 ", true)]
    [InlineData("21 90", false)]
    [InlineData("21&x=1", false)]
    [InlineData("٢١", false)]
    [InlineData(" ", false)]
    public void A_student_number_is_digits(string typed, bool isValid) => Assert.Equal(isValid, FeedAddress.IsStudentIdValid(typed));

    /// <summary>
    /// The year turns on 1 August: 31 July 2026 still gives 2025-08-01 to 2026-09-01. The first
    /// date is the start and the second the end, and the id is filled in wherever it stands.
    /// </summary>
    [Theory]
    [InlineData("<RESOURCE_ID> <YYYY-MM-DD> <YYYY-MM-DD> <RESOURCE_ID>", "2026-07-31", "7 2025-08-01 2026-09-01 7")]
    [InlineData("<RESOURCE_ID> <YYYY-MM-DD> <YYYY-MM-DD>", "2026-08-01", "7 2026-08-01 2027-09-01")]
    [InlineData("<RESOURCE_ID> <YYYY-MM-DD>", "2026-08-01", "7 2026-08-01")]
    [InlineData("<RESOURCE_ID>", "2026-08-01", "7")]
    public void A_timetable_is_that_of_the_academic_year(string template, string today, string address) =>
        Assert.Equal(address, FeedAddress.BuildAdeUrl(template, "7", DateTime.Parse(today)));
}
