using System.Text;
using Microsoft.AspNetCore.Http;

namespace Tovin.Tests;

/// <summary>
/// What lies between the program and the real server. It knows what went through, and makes the server slow, gone,
/// refusing or lying. Calls are chosen by how they begin: "PATCH /api/me", "/api/me" for every method, "" for all;
/// with a "$" at the end it must be the whole path.
/// The newest rule that fits holds, until it is disposed or <see cref="Mend"/> ends them all.
/// </summary>
public sealed class Wire
{
    private readonly Lock _gate = new();
    private readonly List<Rule> _rules = [];
    private readonly List<Call> _calls = [];
    private int _held;

    private delegate Task Reply(Call call, HttpContext context, RequestDelegate server);

    /// <summary>Every call so far, the oldest first.</summary>
    public IReadOnlyList<Call> calls
    {
        get
        {
            lock (_gate)
                return [.. _calls];
        }
    }

    /// <summary>Whether a call is waiting for the test to let it through.</summary>
    public bool isHolding => Volatile.Read(ref _held) > 0;

    public IReadOnlyList<Call> Calls(string chosen) => [.. calls.Where(call => call.Is(chosen))];

    public void ForgetCalls()
    {
        lock (_gate)
            _calls.Clear();
    }

    /// <summary>Slow: the calls wait, and go on when the rule ends.</summary>
    public IDisposable Hold(string chosen) => Add(chosen, null);

    /// <summary>Gone: the connection breaks without an answer.</summary>
    public IDisposable Cut(string chosen = "") => Add(chosen, (_, context, _) =>
    {
        context.Abort();
        return Task.CompletedTask;
    });

    /// <summary>Gone too late: the server does what is asked, and the connection breaks before its answer.</summary>
    public IDisposable LoseAnswer(string chosen) => Add(chosen, async (_, context, server) =>
    {
        context.Response.Body = Stream.Null;
        await server(context);
        context.Abort();
    });

    /// <summary>Refusing: a status with the body that the server gives its errors.</summary>
    public IDisposable Refuse(string chosen, int status = 503, string error = "unavailable") =>
        Answer(chosen, $$"""{"error": "{{error}}", "message": "Refusé."}""", status);

    /// <summary>Lying: this answer in the place of the server's, which hears nothing.</summary>
    public IDisposable Answer(string chosen, string body, int status = 200) => Answer(chosen, _ => body, status);

    /// <inheritdoc cref="Answer(string, string, int)"/>
    public IDisposable Answer(string chosen, Func<Call, string> body, int status = 200) => Add(chosen, (call, context, _) =>
    {
        var text = body(call);
        var kind = text.StartsWith('<') ? "text/html" : "application/json";
        return (text == "" ? Results.StatusCode(status) : Results.Text(text, kind, Encoding.UTF8, status)).ExecuteAsync(context);
    });

    /// <summary>Lying in the details: the text of the server's own answer, changed on its way.</summary>
    public IDisposable Garble(string chosen, Func<string, string> change) => Add(chosen, async (_, context, server) =>
    {
        var (line, answer) = (context.Response.Body, new MemoryStream());
        context.Response.Body = answer;
        await server(context);
        (context.Response.Body, context.Response.ContentLength) = (line, null);
        if (answer.Length > 0)
            await context.Response.WriteAsync(change(Encoding.UTF8.GetString(answer.ToArray())));
    });

    /// <summary>An exception to the older rules: these calls reach the server.</summary>
    public IDisposable Let(string chosen) => Add(chosen, Through);

    /// <summary>The server is itself again.</summary>
    public void Mend()
    {
        lock (_gate)
            _rules.ToList().ForEach(rule => rule.Dispose());
    }

    /// <summary>Lets the calls go on that are held.</summary>
    public void Release()
    {
        lock (_gate)
            _rules.FindAll(rule => rule.answer == null).ForEach(rule => rule.Dispose());
    }

    internal async Task PassAsync(HttpContext context, RequestDelegate server)
    {
        var call = new Call(context.Request.Method, $"{context.Request.Path}{context.Request.QueryString}", await ReadBodyAsync(context.Request));
        lock (_gate)
            _calls.Add(call);
        Rule? rule;
        while ((rule = Find(call)) is { answer: null })
        {
            Interlocked.Increment(ref _held);
            await rule.ended.Task;
            Interlocked.Decrement(ref _held);
        }
        await (rule?.answer ?? Through)(call, context, server);
    }

    private static Task Through(Call call, HttpContext context, RequestDelegate server) => server(context);

    private static async Task<string> ReadBodyAsync(HttpRequest request)
    {
        if (!request.HasJsonContentType())
            return "";
        request.EnableBuffering();
        using var reader = new StreamReader(request.Body, leaveOpen: true);
        var body = await reader.ReadToEndAsync();
        request.Body.Position = 0;
        return body;
    }

    private Rule? Find(Call call)
    {
        lock (_gate)
            return _rules.FindLast(rule => !rule.ended.Task.IsCompleted && call.Is(rule.chosen));
    }

    private Rule Add(string chosen, Reply? answer)
    {
        var rule = new Rule(chosen, answer);
        lock (_gate)
            _rules.Add(rule);
        return rule;
    }

    /// <param name="path">With its query.</param>
    /// <param name="body">Empty unless it is JSON.</param>
    public sealed record Call(string method, string path, string body)
    {
        public bool Is(string chosen) => (chosen.StartsWith('/') ? $"{path}$" : $"{method} {path}$").StartsWith(chosen, StringComparison.Ordinal);

        public override string ToString() => $"{method} {path} {body}".TrimEnd();
    }

    /// <param name="answer">None holds the call.</param>
    private sealed record Rule(string chosen, Reply? answer) : IDisposable
    {
        public TaskCompletionSource ended { get; } = new(TaskCreationOptions.RunContinuationsAsynchronously);

        public void Dispose() => ended.TrySetResult();
    }
}
