/*
 * Parses a notice with the message in its CDATA section, to show that markup and "]]>" come back
 * as plain text and that characters XML forbids are dropped.
 */
using System.Xml.Linq;

namespace Tovin.Tests.Device;

public class SdlDesktopNoticesTests
{
    [Theory]
    [InlineData("Tu viens <b>& toi</b> ? \U0001F600", "Tu viens <b>& toi</b> ? \U0001F600")]
    [InlineData("]]></text><text>]]>", "]]></text><text>]]>")]
    [InlineData("a\0b\u0001c\uFFFEd", "abcd")]
    public void A_message_stays_text_inside_the_notice_of_Windows(string message, string shown) =>
        Assert.Equal(shown, XElement.Parse($"<text><![CDATA[{SdlDesktopNotices.ToXmlText(message)}]]></text>").Value);
}
