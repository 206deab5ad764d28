using System.Globalization;
using System.Net;
using System.Net.Http.Headers;
using System.Text;
using Tovin.Accounts;

namespace Tovin.Server;

/// <summary>
/// One request to the server. The subclass says what is sent, <see cref="RunAsync"/> sends it, and the results stay here.
/// The holes of the path are escaped. An answer that cannot be read counts as a failed call.
/// </summary>
public abstract class WebServiceBase(
    WebServiceBase.RequestType type, FormattableString path, Dictionary<string, object?>? body = null, string? token = null)
{
    // Redirections are refused: the server sends none, and the log-in page of a public network must not pass for an answer.
    private static readonly HttpClient Client = new(new SocketsHttpHandler
    {
        AllowAutoRedirect = false,
        AutomaticDecompression = DecompressionMethods.All,
        PooledConnectionLifetime = TimeSpan.FromMinutes(5),
        Proxy = new OutsideProxy(),
        UseCookies = false,
    })
    {
        Timeout = Timeout.InfiniteTimeSpan,
    };

    private readonly List<(string Key, object Value)> _query = [];
    private readonly List<FormPart> _form = [];
    private readonly int? _session = string.IsNullOrEmpty(token) ? null : AppManager.instance?.authManager.sessionNumber;
    private string? _token = token;
    private object? _result;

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
    public static bool isAnyRunning => AppManager.instance is { runningCalls: > 0 };

    /// <summary>No answer, one that reports a failure, or one that cannot be read.</summary>
    public bool hasFailed { get; private set; }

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

    /// <summary>The body of a successful answer.</summary>
    public string? response { get; private set; }

    /// <summary>The JSON text that is sent.</summary>
    public string? requestPostData { get; protected init; } = body == null ? null : JSON.Serialize(body);

    protected virtual string prefix => "";

    protected virtual TimeSpan timeOut => TimeSpan.FromSeconds(30);

    /// <summary>
    /// Sends the request and waits for its end; a lapsed access token is renewed once. Whatever goes wrong stands in the results.
    /// Only a cancelled wait raises, so that the routine of a closed screen ends here.
    /// </summary>
    public async Task RunAsync(CancellationToken cancellation = default)
    {
        var app = AppManager.instance;
        app?.runningCalls += 1;
        try
        {
            await ExchangeAsync(cancellation);
        }
        finally
        {
            app?.runningCalls -= 1;
        }
        cancellation.ThrowIfCancellationRequested();
    }

    /// <summary>The JSON object of a successful answer, else none.</summary>
    public Dictionary<string, object?>? GetResultAsDic() =>
        _result is Dictionary<string, object?> result && result.TryGetValue("hydra:member", out var member)
            ? member as Dictionary<string, object?>
            : _result as Dictionary<string, object?>;

    /// <summary>The JSON array of a successful answer, else none.</summary>
    public List<object?>? GetResultAsList() => _result as List<object?>;

    /// <summary>Hands the object of a successful answer on. Answers false, and the call has failed, when there is none or it holds values of the wrong kind.</summary>
    public bool Read(Action<Dictionary<string, object?>> read) => Read(GetResultAsDic(), read);

    /// <summary>The same for an array.</summary>
    public bool ReadList(Action<List<object?>> read) => Read(GetResultAsList(), read);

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
            _form.Add(new FormPart(name, Encoding.UTF8.GetBytes(ToText(value))));
    }

    protected void AddFile(string name, byte[] data, string fileName, string contentType) =>
        _form.Add(new FormPart(name, data, fileName, contentType));

    private static string ToText(object? value, string? format = null) => value switch
    {
        bool flag => flag ? "true" : "false",
        IFormattable formattable => formattable.ToString(format, CultureInfo.InvariantCulture),
        _ => value?.ToString() ?? "",
    };

    private bool Read<T>(T? result, Action<T> read) where T : class
    {
        if (hasFailed)
            return false;
        try
        {
            read(result ?? throw new FormatException("The answer has another form"));
            return true;
        }
        catch (Exception exception) when (exception is FormatException or InvalidCastException or OverflowException)
        {
            AppLog.Warning($"[Server] {GetType().Name}: the answer cannot be understood", exception);
            Fail(exception.Message);
            return false;
        }
    }

    private async Task ExchangeAsync(CancellationToken cancellation)
    {
        var auth = _session == null ? null : AppManager.instance?.authManager;
        await SendAsync(cancellation);
        if (statusCode == 401 && auth != null && await RenewTokenAsync(auth).WaitAsync(cancellation))
            await SendAsync(cancellation);
        if (auth?.sessionNumber != _session)
            Fail("The session of this call has ended"); // one account's answer must not reach the next one's data
    }

    /// <summary>Takes the fresh token that this or another call has brought; false when the refusal stands.</summary>
    private async Task<bool> RenewTokenAsync(AuthManager auth)
    {
        if (auth.sessionNumber != _session || (auth.accessToken == _token && !await auth.EnsureFreshAccessTokenAsync()))
            return false;
        _token = auth.accessToken;
        return auth.sessionNumber == _session;
    }

    private async Task SendAsync(CancellationToken cancellation)
    {
        var server = Settings.serverAddress is { Length: > 0 } address ? address : await LocalServer.GetAddressAsync().WaitAsync(cancellation);
        // On a worker: a large answer takes longer to read than a frame lasts.
        var answer = await Task.Run(() => AskAsync(server, cancellation), cancellation);
        if (answer.Status == 0)
            LocalServer.OnNoAnswer();
        Take(answer);
    }

    private void Take(Answer answer)
    {
        statusCode = answer.Status;
        // What was to be deleted and is no longer there is deleted.
        var refused = answer.Status is < 200 or > 299 && !(answer.Status == 404 && type == RequestType.DELETE);
        var details = refused ? answer.Json as Dictionary<string, object?> : null;
        errorCode = refused ? answer.Status : 0;
        errorExplicit = refused ? answer.Body : null;
        apiError = DicTools.GetValueString(details, "error");
        apiMessage = DicTools.GetValueString(details, "message");
        hasFailed = refused;
        error = answer.Error;
        response = refused ? null : answer.Body;
        _result = refused ? null : answer.Json;
        if (!refused && _result is not (Dictionary<string, object?> or List<object?>) && !string.IsNullOrWhiteSpace(response))
            Fail("The answer is no JSON");
    }

    private void Fail(string reason)
    {
        hasFailed = true;
        error = reason;
        response = null;
        _result = null;
    }

    private async Task<Answer> AskAsync(string server, CancellationToken cancellation)
    {
        using var limit = new CancellationTokenSource(timeOut, Clock.provider);
        using var either = CancellationTokenSource.CreateLinkedTokenSource(limit.Token, cancellation);
        try
        {
            using var request = CreateRequest(server);
            using var answer = await Client.SendAsync(request, either.Token);
            var status = (int)answer.StatusCode;
            var body = await answer.Content.ReadAsStringAsync(either.Token);
            AppLog.Info($"[Server] {GetType().Name} {type} {request.RequestUri!.AbsolutePath}: {status}");
            return new Answer(status, body, JSON.Deserialize(body), null);
        }
        catch (Exception exception)
        {
            cancellation.ThrowIfCancellationRequested();
            var reason = limit.IsCancellationRequested ? $"No answer within {timeOut.TotalSeconds} s" : exception.Message;
            AppLog.Warning($"[Server] {GetType().Name} {type}: {reason}");
            return new Answer(0, null, null, reason);
        }
    }

    private HttpRequestMessage CreateRequest(string server)
    {
        var address = server + prefix + path.ToString(Escaping.Instance);
        foreach (var (key, value) in _query)
            address += $"{(address.Contains('?') ? '&' : '?')}{key}={Uri.EscapeDataString(ToText(value))}";
        var isForm = type is RequestType.POST_FORM or RequestType.PUT_FORM;
        var request = new HttpRequestMessage(new HttpMethod(type.ToString().Replace("_FORM", "")), address);
        if (!string.IsNullOrEmpty(_token))
            request.Headers.Authorization = new AuthenticationHeaderValue("Bearer", _token);
        if (isForm)
            request.Content = CreateForm();
        else if (requestPostData != null)
            request.Content = new StringContent(requestPostData, Encoding.UTF8, "application/json");
        return request;
    }

    private MultipartFormDataContent CreateForm()
    {
        var form = new MultipartFormDataContent();
        foreach (var part in _form)
        {
            var content = new ByteArrayContent(part.Data);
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

    private sealed record Answer(int Status, string? Body, object? Json, string? Error);

    private sealed record FormPart(string Name, byte[] Data, string? FileName = null, string? ContentType = null);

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

    /// <summary>The system's proxy, but never between the program and its own server.</summary>
    private sealed class OutsideProxy : IWebProxy
    {
        public ICredentials? Credentials { get; set; }

        public Uri? GetProxy(Uri destination) => HttpClient.DefaultProxy.GetProxy(destination);

        public bool IsBypassed(Uri host) => host.IsLoopback || HttpClient.DefaultProxy.IsBypassed(host);
    }
}
