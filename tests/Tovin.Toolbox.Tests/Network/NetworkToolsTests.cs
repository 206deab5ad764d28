/*
 * Checks downloads, the connection probe and mail drafts without leaving the machine. A loopback
 * listener on a port picked by the system plays the server, and AnswerAsync serves one connection
 * per call. The probe finds that server through an environment variable, and its timeout runs on a
 * fake clock which Dispose replaces with the system's.
 */
using System.Net;
using System.Net.Sockets;
using System.Text;
using Microsoft.Extensions.Time.Testing;
using Tovin.Foundation;
using Tovin.Toolbox.Files;
using Tovin.Toolbox.Global;
using Tovin.Toolbox.Network;

namespace Tovin.Toolbox.Tests.Network;

public sealed class NetworkToolsTests : IDisposable
{
    private readonly TcpListener _server = new(IPAddress.Loopback, 0);
    private readonly FakeTimeProvider _time = new();

    public NetworkToolsTests()
    {
        _server.Start();
        Clock.provider = _time;
        Environment.SetEnvironmentVariable("TOVIN_PROBE_ADDRESS", Address);
    }

    private static CancellationToken Token => TestContext.Current.CancellationToken;

    private string Address => $"http://{_server.LocalEndpoint}/";

    public void Dispose()
    {
        _server.Dispose();
        Clock.provider = TimeProvider.System;
    }

    [Theory]
    [InlineData("200 OK", 2, "ok")]
    [InlineData("404 Not Found", 2, null)]
    [InlineData("200 OK", 10, null)]
    [InlineData("200 OK", 2_000_000_000, null)]
    public async Task ADownloadIsWholeOrNothing(string status, int claimedLength, string? expected)
    {
        var text = GlobalTools.LoadTextFromURL(Address, Token);
        await AnswerAsync(status, claimedLength);
        Assert.Equal(expected, await text);

        var blob = new FileManagement("blob:" + Address);
        await Task.WhenAll(blob.StartAsync(), AnswerAsync(status, claimedLength));
        Assert.StartsWith(expected is null ? $"Can't download blob file on url blob:{Address}: " : "Sucess", blob.fileInfo.message);
    }

    [Fact]
    public async Task TheProbeGivesUpOnASilentServer()
    {
        // A successful run comes first, so that the later false is a change and not a starting
        // value.
        await Task.WhenAll(CheckForInternet.Run(5, Token), AnswerAsync("200 OK", 2));
        Assert.True(CheckForInternet.haveInternet);

        // Nobody answers this request. The timer must be set before Run returns its task, or the
        // advance would come too early to end the wait.
        var probe = CheckForInternet.Run(5, Token);
        _time.Advance(TimeSpan.FromSeconds(5));
        await probe;

        Assert.False(CheckForInternet.haveInternet);
    }

    [Theory]
    [InlineData("lea@example.org", "lea@example.org")]
    [InlineData("lea@example.org?bcc=spy@example.net", "lea%40example.org%3Fbcc%3Dspy@example.net")]
    [InlineData("lea@example.org?body=x", null)]
    [InlineData("", "")]
    public void ADraftHasOneRecipient(string email, string? written) => Assert.Equal(
        written is null ? null : $"mailto:{written}?subject=a%20%2B%20b&body=%C3%A9%26cc%3Dx",
        SendMailTool.GetDraftAddress(email, "a + b", "é&cc=x")?.AbsoluteUri);

    [Fact]
    public void ALongDraftIsCut()
    {
        // The cut falls in the body and is marked by three dots, and the whole address is 32,703
        // characters long.
        var address = SendMailTool.GetDraftAddress("lea@example.org", "", new string('x', 40_000))!.AbsoluteUri;
        Assert.Equal((32703, "x..."), (address.Length, address[^4..]));
    }

    private async Task AnswerAsync(string status, int claimedLength)
    {
        using var client = await _server.AcceptTcpClientAsync(Token);
        var request = new StreamReader(client.GetStream());
        // The request is read up to the blank line that ends its headers before the answer is
        // written.
        while (await request.ReadLineAsync(Token) is { Length: > 0 })
            continue;
        var answer = $"HTTP/1.1 {status}\r\nConnection: close\r\nContent-Length: {claimedLength}\r\n\r\nok";
        await client.GetStream().WriteAsync(Encoding.ASCII.GetBytes(answer), Token);
    }
}
