/*
 * Checks the rules for links that people type: what counts as a web page, which address is opened,
 * how a link is shortened and where the picture of a page lies. A missing scheme is completed
 * here, while other schemes are turned down with false or null.
 */
using Tovin.Documents;

namespace Tovin.Tests;

public class DocumentAddressTests
{
    /// <summary>
    /// The colon before a port must not be taken for a scheme, nor an @ inside the query for a mail
    /// address.
    /// </summary>
    [Theory]
    [InlineData(" example.org:8080/a?next=https://b.org/@me", true)]
    [InlineData("https://user@example.org", true)]
    [InlineData("lea@example.org", false)]
    [InlineData("mailto:lea@example.org", false)]
    [InlineData("ftp://example.org", false)]
    [InlineData("javascript:alert(1)", false)]
    public void Only_a_web_page_can_be_kept_as_a_link(string typed, bool isWebPage) => Assert.Equal(isWebPage, DocumentAddress.IsWebPage(typed));

    /// <summary>
    /// A bare word gets https, while an http that was typed is kept. The host comes out in small
    /// letters and a space as %20.
    /// </summary>
    [Theory]
    [InlineData("campus", "https://campus/")]
    [InlineData(" HTTP://Example.org/a b ", "http://example.org/a%20b")]
    [InlineData("file:///etc/passwd", null)]
    [InlineData("smb://host/share", null)]
    [InlineData("javascript:alert(1)", null)]
    [InlineData(" ", null)]
    public void Only_web_pages_are_opened(string link, string? opened) => Assert.Equal(opened, DocumentAddress.WebUrl(link, true));

    [Theory]
    [InlineData("https://www.example.org/a-rather-long/path/to-it/", "example.org/a-rather-lon…")]
    [InlineData("https://example.org/%C3%A9t%C3%A9%2Flac", "example.org/été%2Flac")]
    [InlineData("http://example.org/", "example.org")]
    [InlineData("https://example.org/a and more", "https://example.org/a and more")]
    [InlineData("/home/lea", "/home/lea")]
    public void Links_are_shortened_and_other_texts_are_not(string text, string shown) => Assert.Equal(shown, DocumentAddress.ShortLink(text));

    /// <summary>
    /// The page is /a/b, so "p.png" is looked for in /a/, and "//" takes over only the scheme. An
    /// empty text gives null and not the page itself.
    /// </summary>
    [Theory]
    [InlineData("/p.png", "https://example.org/p.png")]
    [InlineData("p.png", "https://example.org/a/p.png")]
    [InlineData("//cdn.example.org/p.png", "https://cdn.example.org/p.png")]
    [InlineData("", null)]
    public void A_preview_picture_is_found_from_its_page(string image, string? whole) =>
        Assert.Equal(whole, DocumentAddress.ResolveOgImageUrl(image, "https://example.org/a/b"));
}
