/*
 * Settles which addresses TryRead accepts and how GetReadable shows them. With false as its second
 * argument TryRead takes http and https, with true webcal as well.
 */
namespace Tovin.Tests.Device;

public class WebLinkTests
{
    /// <summary>
    /// Spaces around an address and capitals in its scheme do no harm, but a missing scheme is not
    /// added, and null gives false without an exception.
    /// </summary>
    [Theory]
    [InlineData(" HTTPS://example.org/a?b#c ", true, true)]
    [InlineData("http://example.org", true, true)]
    [InlineData("webcal://example.org/feed.ics", false, true)]
    [InlineData("example.org", false, false)]
    [InlineData("file:///etc/passwd", false, false)]
    [InlineData("/etc/passwd", false, false)]
    [InlineData(@"\\server\share\program.exe", false, false)]
    [InlineData("javascript:alert(1)", false, false)]
    [InlineData("ms-settings:", false, false)]
    [InlineData(null, false, false)]
    public void Only_web_pages_reach_the_browser(string? address, bool isWeb, bool isWebOrCalendar) =>
        Assert.Equal((isWeb, isWebOrCalendar), (WebLink.TryRead(address, false, out _), WebLink.TryRead(address, true, out _)));

    /// <summary>
    /// %26 stays as it is, because a bare &amp; would begin another part of the query. A text that
    /// is no address comes back unchanged.
    /// </summary>
    [Theory]
    [InlineData("https://example.org/emploi%20du%20temps/%C3%A9t%C3%A9.ics?cle=a%26b", "https://example.org/emploi du temps/été.ics?cle=a%26b")]
    [InlineData("pas une adresse %C3%A9", "pas une adresse %C3%A9")]
    public void An_address_is_shown_with_its_accents(string address, string shown) => Assert.Equal(shown, WebLink.GetReadable(address));
}
