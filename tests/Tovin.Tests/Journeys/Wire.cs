/*
 * Relays HTTP calls to a real BackendHost that has a temporary data folder, and lets a test step
 * in between. StartAsync brings up the server first and then the relay, whose address is the one
 * to be called. AnswerAsync notes a call, offers it to interrupt, and passes it on to the server
 * if that gives null. Whoever starts a Wire has to dispose it, which stops both and deletes the
 * folder.
 */
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Http;
using Microsoft.Extensions.Logging;
using Tovin.Backend;

namespace Tovin.Tests.Journeys;

/// <summary>A server somewhere else, and the wire that leads there: it can be cut, and it knows what went through.</summary>
sealed class Wire : IAsyncDisposable
{
    private readonly WebApplication _relay;
    private readonly BackendHost _server;
    private readonly string _folder;
    /// <summary>
    /// Redirects are not followed here, so the caller gets the status that the server itself has
    /// given.
    /// </summary>
    private readonly HttpClient _client = new(new SocketsHttpHandler { AllowAutoRedirect = false });

    private Wire(WebApplication relay, BackendHost server, string folder)
    {
        (_relay, _server, _folder) = (relay, server, folder);
        // Run registers the handler for all paths and starts nothing yet; that happens in
        // StartAsync.
        relay.Run(AnswerAsync);
    }

    /// <summary>
    /// Useful after the start, when the port chosen by the system has taken the place of 0.
    /// </summary>
    public string address => _relay.Urls.First();

    /// <summary>Method and path of every call.</summary>
    public List<string> calls { get; } = [];

    /// <summary>Answers in the place of the server, or else with null.</summary>
    public Func<string, IResult?> interrupt { get; set; } = _ => null;

    /// <summary>The connection breaks without an answer.</summary>
    public static IResult cut { get; } = new Cut();

    public static async Task<Wire> StartAsync()
    {
        var folder = Directory.CreateTempSubdirectory("tovin-server-").FullName;
        // Shares the tests' clock, so that time moved there moves for this server too.
        var server = await BackendHost.StartAsync(new BackendSettings { DataFolder = folder, Time = Clock.provider });
        var builder = WebApplication.CreateSlimBuilder();
        builder.Logging.ClearProviders();
        var relay = builder.Build();
        relay.Urls.Add("http://127.0.0.1:0");
        var wire = new Wire(relay, server, folder);
        await relay.StartAsync();
        return wire;
    }

    public async ValueTask DisposeAsync()
    {
        // The relay goes first, so that no call reaches a stopped server, and the folder last,
        // when its files are no longer in use.
        await _relay.DisposeAsync();
        await _server.StopAsync();
        Directory.Delete(_folder, recursive: true);
    }

    private async Task AnswerAsync(HttpContext context)
    {
        var call = $"{context.Request.Method} {context.Request.Path}";
        // Calls can arrive in parallel, and a List does not bear simultaneous changes.
        lock (calls)
            calls.Add(call);
        // Sees method and path without the query, such as "POST /login".
        if (interrupt(call) is { } own)
        {
            await own.ExecuteAsync(context);
            return;
        }
        using var request = new HttpRequestMessage(new(context.Request.Method), _server.address + context.Request.Path + context.Request.QueryString);
        // A missing length is null, which is not greater than 0, so such a call goes on without a
        // body.
        if (context.Request.ContentLength > 0)
            request.Content = new StreamContent(context.Request.Body) { Headers = { { "Content-Type", context.Request.ContentType } } };
        if (context.Request.Headers.Authorization.Count > 0)
            request.Headers.TryAddWithoutValidation("Authorization", context.Request.Headers.Authorization.ToString());
        using var answer = await _client.SendAsync(request);
        // Status and type have to be set before the body is copied, since the first bytes send the
        // headers off.
        context.Response.StatusCode = (int)answer.StatusCode;
        context.Response.ContentType = answer.Content.Headers.ContentType?.ToString();
        await answer.Content.CopyToAsync(context.Response.Body);
    }

    private sealed class Cut : IResult
    {
        public Task ExecuteAsync(HttpContext context)
        {
            // Drops the connection, so the caller meets a transport error and no status.
            context.Abort();
            return Task.CompletedTask;
        }
    }
}
