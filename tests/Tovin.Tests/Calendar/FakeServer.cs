/*
 * Answers the program's requests from inside the test process, on a loopback port that it
 * publishes in TOVIN_SERVER. ListenAsync takes the requests in turn and starts AnswerAsync without
 * waiting for it, so an answer that a test holds back does not block the next request. Dispose
 * clears the variable, which the whole process shares.
 */
using System.Net;
using System.Net.Sockets;
using System.Text;

namespace Tovin.Tests;

/// <summary>A server whose answers the test decides. It remembers what it was asked.</summary>
public sealed class FakeServer : IDisposable
{
    private readonly HttpListener _listener = new();
    private readonly string _address;

    public FakeServer()
    {
        // Port 0 lets the system pick a free one. The probe has to let go of it before the
        // listener can take it.
        using (var free = new TcpListener(IPAddress.Loopback, 0))
        {
            free.Start();
            _address = $"http://127.0.0.1:{((IPEndPoint)free.LocalEndpoint).Port}";
        }
        _listener.Prefixes.Add(_address + "/");
        _listener.Start();
        Environment.SetEnvironmentVariable("TOVIN_SERVER", _address);
        _ = ListenAsync();
    }

    /// <summary>Verb, path and body of each request.</summary>
    public List<string> requests { get; } = [];

    /// <summary>Gives the answer to "VERB /path"; none is a failure.</summary>
    public Func<string, Task<string?>> answer { get; set; } = _ => Task.FromResult<string?>("[]");

    public void Dispose()
    {
        Environment.SetEnvironmentVariable("TOVIN_SERVER", null);
        // Makes the pending wait in ListenAsync throw, which ends its loop.
        _listener.Close();
    }

    private async Task ListenAsync()
    {
        while (_listener.IsListening)
        {
            try
            {
                _ = AnswerAsync(await _listener.GetContextAsync());
            }
            catch (Exception error) when (error is HttpListenerException or ObjectDisposedException)
            {
                return; // closed
            }
        }
    }

    private async Task AnswerAsync(HttpListenerContext context)
    {
        using var reader = new StreamReader(context.Request.InputStream);
        var question = $"{context.Request.HttpMethod} {context.Request.Url!.PathAndQuery["/api".Length..]}";
        // Noted before the answer is awaited, so a test can see a request that is still open.
        requests.Add($"{question} {await reader.ReadToEndAsync()}".Trim());
        var text = await answer(question);
        context.Response.StatusCode = text switch { null => 503, "" => 204, _ => 200 };
        if (text != "")
            await context.Response.OutputStream.WriteAsync(Encoding.UTF8.GetBytes(text ?? "[]"));
        context.Response.Close();
    }
}
