using System.Net;
using System.Net.Sockets;
using System.Text;

namespace Tovin.Backend.Tests;

public class LinkPreviewTests(PlainBackend plain, SampleBackend samples)
{
    [Theory]
    [InlineData("<TITLE>\n Caf&eacute;  &amp; thé </TITLE><meta name=description content='a > b'>", "Café & thé", "a > b", "")]
    [InlineData("""<title>x</title><meta content="L'été" property="og:title"/><meta property="og:image" content="../i.png">""",
        "L'été", "", "https://example.org/i.png")]
    [InlineData("""<meta name="description" content="x"><meta property="og:description" content="y"><meta property="og:title" content="">""", "", "y", "")]
    [InlineData("<!-- <title>x</title> --><script>'<title>y</title>'</script><title>z</title><svg><title>w</title>", "z", "", "")]
    public void Page_says_what_it_is(string html, string title, string description, string image) =>
        Assert.Equal(new(title, description, image), Read(html));

    [Theory(Timeout = 20_000)]
    [InlineData("<meta \"'\"'")]
    [InlineData("<!--")]
    [InlineData("<title ")]
    [InlineData("a ")]
    public async Task No_page_keeps_the_server_busy(string piece) => Assert.Equal(new(), await Task.Run(
        () => Read("<meta ><meta " + string.Concat(Enumerable.Repeat(piece, 1_000_000 / piece.Length))),
        TestContext.Current.CancellationToken));

    [Theory]
    [InlineData("200 OK\r\nContent-Type: text/html; charset=windows-1252", true, "Été")]
    [InlineData("200 OK\r\nContent-Type: text/html; charset=junk", true, "Été")]
    [InlineData("200 OK\r\nContent-Type: text/html", false, "")]
    [InlineData("200 OK\r\nContent-Type: image/png", true, "")]
    [InlineData("200 OK\r\nContent-Encoding: br", true, "")]
    [InlineData("404 Not Found", true, "")]
    [InlineData("302 Found\r\nLocation: file:///etc/passwd", true, "")]
    public async Task Long_page_on_this_computer_is_read_only_where_that_is_allowed(string head, bool allowsPrivate, string title)
    {
        using var site = new TcpListener(IPAddress.Loopback, 0);
        site.Start();
        _ = AnswerAsync(site, $"HTTP/1.1 {head}\r\n\r\n<title>Été</title>{new string(' ', 2_000_000)}");
        var caller = allowsPrivate ? await plain.Backend.AddAccountAsync() : await samples.Backend.SignInAsync("hugo");

        var answer = await caller.PostAsync("/api/documents/url/preview", new { url = $"http://{site.LocalEndpoint}/" });

        Assert.Equal((title, "", ""), (answer.TextOf("title"), answer.TextOf("description"), answer.TextOf("image_url")));
    }

    [Theory]
    [InlineData("http://93.184.215.14/i.png", true)]
    [InlineData("http://192.168.1.1/restart", false)]
    [InlineData("http://localhost/", false)]
    [InlineData("http://[::1]/", false)]
    [InlineData("http://0.0.0.0/", false)]
    public async Task Picture_must_lie_in_the_open_internet(string address, bool isOpen)
    {
        using var outside = new OutsideAddresses(new());

        Assert.Equal(isOpen, await outside.IsOpenAsync(new(address), TestContext.Current.CancellationToken));
    }

    private static LinkPreview Read(string html) => LinkPreviews.Read(new(new("https://example.org/a/b"), Encoding.UTF8.GetBytes(html), null));

    private static async Task AnswerAsync(TcpListener site, string answer)
    {
        using var visitor = await site.AcceptSocketAsync();
        await visitor.ReceiveAsync(new byte[4096]);
        await visitor.SendAsync(Encoding.Latin1.GetBytes(answer));
    }
}
