namespace Tovin.Voice;

/// <summary>Has a text spoken into an MP3 at the address of a server voice. Only the program's own server gets the token.</summary>
public sealed class WebServiceApiTTSEdgeRender(string renderUrl, string text)
    : WebServiceBytes(RequestType.POST, $"", mostBytes: 20_000_000, new() { ["text"] = text })
{
    protected override bool carriesToken => true;

    protected override void Prepare(HttpRequestMessage request) => request.Headers.Accept.Add(new("audio/mpeg"));

    protected override Uri GetAddress(string server) =>
        (Connection.Resolve(server, renderUrl) ?? Connection.Resolve(server, "/" + renderUrl)) is { } address && Connection.IsSafe(address.AbsoluteUri)
            ? address
            : throw new FormatException("The voice has no address that a text may be sent to");
}
