using System.Globalization;
using System.Net.Http.Headers;
using System.Text;

namespace Tovin.Server;

/// <summary>
/// One request to the server. The subclass says what is sent and what is answered, <see cref="RunAsync"/> sends it, and how it
/// went stays here. The holes of the path are escaped. An answer without what it must hold counts as a failed call.
/// </summary>
public abstract class WebServiceBase(WebServiceBase.RequestType type, FormattableString path, Dictionary<string, object?>? body = null)
{
    private const int LargestText = 64_000_000;

    private static readonly TimeSpan FirstWait = TimeSpan.FromSeconds(1);
    private static readonly TimeSpan LongestWait = TimeSpan.FromSeconds(15);

    private readonly List<(string Key, object Value)> _query = [];
    private readonly List<FormPart> _form = [];
    private readonly Connection _connection = Connection.current;

    // Taken when the call is made: what was meant for one account never goes out in the name of the next.
    private readonly int? _sessionNumber = Connection.current.session?.sessionNumber;
    private string? _token = Connection.current.session?.accessToken;

    /// <summary>The verbs; those with "_FORM" send a multipart form.</summary>
    public enum RequestType
    {
        GET,
        POST,
        POST_FORM,
        PATCH,
        PUT,
        PUT_FORM,
        DELETE,
    }

    /// <summary>The server's address without a slash at its end; empty until the program's own server has started.</summary>
    public static string URL_BASE => Settings.serverAddress is { Length: > 0 } address ? address : LocalServer.address;

    /// <summary>Whether an answer is still awaited by any call. UI thread only.</summary>
    public static bool isAnyRunning => Connection.current.runningCalls > 0;

    /// <summary>No answer, one that reports a failure, or one that cannot be read.</summary>
    public bool hasFailed { get; private set; }

    /// <summary>The first try got no answer, and may have been done all the same.</summary>
    public bool wasUnanswered { get; private set; }

    /// <summary>The status of any answer, 0 without one.</summary>
    public int statusCode { get; private set; }

    /// <summary>The status of an answer that reports a failure, else 0.</summary>
    public int errorCode { get; private set; }

    /// <summary>Why there is nothing to read, for the log.</summary>
    public string? error { get; private set; }

    /// <summary>The server's code for the failure.</summary>
    public string? apiError { get; private set; }

    /// <summary>The server's sentence about the failure.</summary>
    public string? apiMessage { get; private set; }

    /// <summary>The whole body of an answer that reports a failure.</summary>
    public string? errorExplicit { get; private set; }

    /// <summary>By which the server knows a request that goes again. What may go again after the program's end brings its own.</summary>
    public string repeatKey { get; protected init; } = Guid.NewGuid().ToString("N");

    /// <summary>The JSON text that is sent.</summary>
    public string? requestPostData { get; protected init; } = body == null ? null : JSON.Serialize(body);

    protected virtual string prefix => "";

    protected virtual bool carriesToken => false;

    /// <summary>
    /// Whether it changes what the server keeps, so that its outcome must be known: without an answer it has neither failed nor
    /// succeeded, and the same request goes again until the server has answered.
    /// </summary>
    protected virtual bool isSave => type != RequestType.GET && carriesToken;

    protected virtual TimeSpan timeOut => TimeSpan.FromSeconds(30);

    /// <summary>
    /// Sends the request and tells whether it has succeeded; a lapsed access token is renewed once.
    /// Only a cancelled wait raises, so that the routine of a closed screen ends here.
    /// </summary>
    public async Task<bool> RunAsync(CancellationToken cancellation = default)
    {
        _connection.runningCalls++;
        try
        {
            var session = carriesToken ? _connection.session : null;
            var reply = isSave ? await SaveInTurnAsync(session, cancellation) : await ExchangeAsync(session, cancellation);
            Note(reply);
            if (session != null && session.sessionNumber != _sessionNumber)
                Fail("The session of this call has ended"); // one account's answer must not reach the next one's data
            else if (!hasFailed)
                Understand(reply.Content);
        }
        finally
        {
            _connection.runningCalls--;
        }
        cancellation.ThrowIfCancellationRequested();
        return !hasFailed;
    }

    /// <summary>Takes what a successful answer holds, on the UI thread. Where nothing is expected, something is the answer of a stranger.</summary>
    protected virtual void Take(object? content)
    {
        if (statusCode != 204 && !IsAlreadyDeleted(statusCode))
            throw new FormatException("Nothing was expected");
    }

    /// <summary>Reads the body of a successful answer, on a worker.</summary>
    protected virtual async Task<object?> ReceiveAsync(HttpContent content, Action restartTimeOut, CancellationToken cancellation) =>
        JSON.Deserialize(await ReadTextAsync(content, cancellation));

    protected virtual Uri GetAddress(string server)
    {
        var address = server + prefix + path.ToString(Escaping.Instance);
        foreach (var (key, value) in _query)
            address += $"{(address.Contains('?') ? '&' : '?')}{key}={Uri.EscapeDataString(ToText(value))}";
        return new Uri(address);
    }

    /// <summary>For headers of the call's own.</summary>
    protected virtual void Prepare(HttpRequestMessage request)
    {
    }

    /// <summary>Adds to the query what has a value.</summary>
    protected void AddQuery(string key, object? value)
    {
        if (value is not (null or ""))
            _query.Add((key, value));
    }

    /// <summary>Adds to the form what has a value.</summary>
    protected void AddField(string name, object? value)
    {
        if (value is not (null or ""))
            _form.Add(new FormPart(name, FileContent.Of(Encoding.UTF8.GetBytes(ToText(value)))));
    }

    protected void AddFile(string name, FileContent data, string fileName, string contentType) =>
        _form.Add(new FormPart(name, data, fileName, contentType));

    private static string ToText(object? value, string? format = null) => value switch
    {
        bool flag => flag ? "true" : "false",
        IFormattable formattable => formattable.ToString(format, CultureInfo.InvariantCulture),
        _ => value?.ToString() ?? "",
    };

    private static async Task<string> ReadTextAsync(HttpContent content, CancellationToken cancellation)
    {
        await content.LoadIntoBufferAsync(LargestText, cancellation);
        return await content.ReadAsStringAsync(cancellation);
    }

    /// <summary>Asks once, and once more when the access token had lapsed.</summary>
    private async Task<Reply> ExchangeAsync(ISession? session, CancellationToken cancellation)
    {
        var reply = await SendAsync(cancellation);
        if (reply.Status != 401 || session == null)
            return reply;
        if (await RenewTokenAsync(session).WaitAsync(cancellation))
            return await SendAsync(cancellation);
        return session.isRenewalUnanswered ? Reply.None with { WasNeverSent = true } : reply; // what is answered 401 has changed nothing
    }

    /// <summary>Sends after the last save at the same address has been answered. Files go side by side: they make records of their own.</summary>
    private async Task<Reply> SaveInTurnAsync(ISession? session, CancellationToken cancellation)
    {
        var (address, earlier, done) = (path.ToString(CultureInfo.InvariantCulture), Task.CompletedTask, new TaskCompletionSource());
        if (type is not (RequestType.POST_FORM or RequestType.PUT_FORM))
        {
            earlier = _connection.lastSaves.GetValueOrDefault(address, Task.CompletedTask);
            _connection.lastSaves[address] = done.Task;
        }
        try
        {
            await _connection.RestUntilAsync(earlier, cancellation);
            var reply = await ExchangeAsync(session, cancellation);
            return reply.IsUnanswered && !reply.WasNeverSent ? await SettleAsync(session, cancellation) : reply;
        }
        finally
        {
            done.SetResult();
            if (_connection.lastSaves.GetValueOrDefault(address) == done.Task)
                _connection.lastSaves.Remove(address);
        }
    }

    /// <summary>
    /// What got no answer may have arrived, or may still do so when the network is back. It goes again under its own key, by which
    /// the server knows it, until there is an answer or nobody waits for one.
    /// </summary>
    private async Task<Reply> SettleAsync(ISession? session, CancellationToken cancellation)
    {
        wasUnanswered = true;
        _connection.checks++;
        try
        {
            var (reply, goesOn) = (Reply.None, true);
            for (var wait = FirstWait; goesOn && reply.IsUnanswered; wait = wait * 2 < LongestWait ? wait * 2 : LongestWait)
            {
                goesOn = await _connection.RestAsync(wait, cancellation);
                if (cancellation.IsCancellationRequested || session?.sessionNumber != _sessionNumber)
                    break;
                reply = await ExchangeAsync(session, cancellation);
            }
            return reply;
        }
        finally
        {
            _connection.checks--;
        }
    }

    /// <summary>Takes the fresh token that this or another call has brought; false when the refusal stands.</summary>
    private async Task<bool> RenewTokenAsync(ISession session)
    {
        if (session.sessionNumber != _sessionNumber || (session.accessToken == _token && !await session.EnsureFreshAccessTokenAsync()))
            return false;
        _token = session.accessToken;
        return session.sessionNumber == _sessionNumber;
    }

    private async Task<Reply> SendAsync(CancellationToken cancellation)
    {
        var server = await Connection.GetAddressAsync(cancellation);
        if (!Connection.IsSafe(server))
            return new Reply(0, null, Error: "Plain http to another computer is refused", WasNeverSent: true);
        // On a worker: a large answer takes longer to read than a frame lasts.
        var reply = await Task.Run(() => AskAsync(server, cancellation), cancellation);
        if (reply.Status == 0 && LocalServer.MustBeFoundAgain() && reply.WasNeverSent && await Connection.GetAddressAsync(cancellation) is { Length: > 0 } other)
            reply = await Task.Run(() => AskAsync(other, cancellation), cancellation); // it had ended with another window
        if (this is not WebServiceDownload) // those may go to other hosts
            _connection.isReachable = reply.Status != 0;
        return reply;
    }

    /// <summary>What was to be deleted and is no longer there is deleted, when it is the server that says so.</summary>
    private bool IsAlreadyDeleted(int status) => status == 404 && type == RequestType.DELETE && apiError != null;

    private void Note(Reply reply)
    {
        var details = reply.Refusal == null ? null : reply.Content as Dictionary<string, object?>;
        statusCode = reply.Status;
        apiError = DicTools.GetValue(details, "error") as string;
        apiMessage = DicTools.GetValue(details, "message") as string;
        hasFailed = reply.Status is < 200 or > 299 && !IsAlreadyDeleted(reply.Status);
        errorCode = hasFailed ? reply.Status : 0;
        errorExplicit = reply.Refusal;
        error = reply.Error;
    }

    private void Understand(object? content)
    {
        try
        {
            Take(content is Dictionary<string, object?> wrapper && wrapper.TryGetValue("hydra:member", out var member) ? member : content);
        }
        catch (Exception exception) when (exception is FormatException or InvalidCastException or OverflowException or ArgumentException)
        {
            AppLog.Warning($"[Server] {GetType().Name}: the answer cannot be understood", exception);
            Fail(exception.Message);
        }
    }

    private void Fail(string reason) => (hasFailed, error) = (true, reason);

    private async Task<Reply> AskAsync(string server, CancellationToken cancellation)
    {
        using var limit = new CancellationTokenSource(timeOut, Clock.provider);
        using var either = CancellationTokenSource.CreateLinkedTokenSource(limit.Token, cancellation);
        var isSent = false;
        try
        {
            var address = GetAddress(server);
            var isOwn = Connection.IsOwn(server, address);
            using var request = CreateRequest(address, carriesToken && isOwn ? _token : null);
            isSent = true;
            using var answer = await (isOwn ? Connection.client : Connection.outsideClient).SendAsync(request, HttpCompletionOption.ResponseHeadersRead, either.Token);
            var status = (int)answer.StatusCode;
            AppLog.Info($"[Server] {GetType().Name} {type} {(this is WebServiceDownload ? address.Host : address.AbsolutePath)}: {status}");
            if (answer.IsSuccessStatusCode)
                return new Reply(status, await ReceiveAsync(answer.Content, () => limit.CancelAfter(timeOut), either.Token));
            var refusal = await ReadTextAsync(answer.Content, either.Token);
            return new Reply(status, JSON.Deserialize(refusal), refusal);
        }
        catch (Exception exception)
        {
            cancellation.ThrowIfCancellationRequested();
            var reason = limit.IsCancellationRequested ? $"No answer within {timeOut.TotalSeconds} s" : exception.GetBaseException().Message;
            Connection.hasUntrustedServer = exception is HttpRequestException { HttpRequestError: HttpRequestError.SecureConnectionError };
            AppLog.Warning($"[Server] {GetType().Name} {type}: {reason}");
            return new Reply(0, null, Error: reason, WasNeverSent: !limit.IsCancellationRequested && Connection.HasNotOpened(exception), CannotBeMade: !isSent);
        }
    }

    private HttpRequestMessage CreateRequest(Uri address, string? token)
    {
        var request = new HttpRequestMessage(new HttpMethod(type.ToString().Replace("_FORM", "")), address);
        if (!string.IsNullOrEmpty(token))
            request.Headers.Authorization = new AuthenticationHeaderValue("Bearer", token);
        if (type is RequestType.POST_FORM or RequestType.PUT_FORM)
            request.Content = CreateForm();
        else if (requestPostData != null)
            request.Content = new StringContent(requestPostData, Encoding.UTF8, "application/json");
        if (carriesToken && Clock.zoneId is { } zone)
            request.Headers.Add("Time-Zone", zone); // the server counts days as the user does
        if (isSave)
            request.Headers.Add("Idempotency-Key", repeatKey);
        Prepare(request);
        return request;
    }

    private MultipartFormDataContent CreateForm()
    {
        var form = new MultipartFormDataContent();
        foreach (var part in _form)
        {
            var content = new StreamContent(part.Data.open());
            if (part.FileName == null)
            {
                form.Add(content, part.Name);
                continue;
            }
            content.Headers.ContentType = MediaTypeHeaderValue.Parse(part.ContentType!);
            form.Add(content, part.Name, string.Concat(part.FileName.Where(c => !char.IsControl(c) && c != '"')));
        }
        return form;
    }

    /// <param name="WasNeverSent">There was no connection over which it could have gone.</param>
    /// <param name="CannotBeMade">A file that belongs to the request is no longer there: asking again would never end.</param>
    private sealed record Reply(
        int Status, object? Content, string? Refusal = null, string? Error = null, bool WasNeverSent = false, bool CannotBeMade = false)
    {
        public static readonly Reply None = new(0, null, Error: "Nobody waits for the answer any more");

        /// <summary>A proxy that got no answer itself knows no more than we do. The server names its error.</summary>
        public bool IsUnanswered => !CannotBeMade && (Status == 0 || (Status is 502 or 503 or 504 && Content is not Dictionary<string, object?> { Count: > 0 }));
    }

    private sealed record FormPart(string Name, FileContent Data, string? FileName = null, string? ContentType = null);

    /// <summary>Puts values into a path so that none can lead to another one.</summary>
    private sealed class Escaping : IFormatProvider, ICustomFormatter
    {
        public static readonly Escaping Instance = new();

        public object? GetFormat(Type? formatType) => formatType == typeof(ICustomFormatter) ? this : null;

        public string Format(string? format, object? arg, IFormatProvider? formatProvider)
        {
            var piece = ToText(arg, format);
            return piece.Trim('.') == "" ? throw new FormatException("An empty piece or dots in a path") : Uri.EscapeDataString(piece);
        }
    }
}
