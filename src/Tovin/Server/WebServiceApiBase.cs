namespace Tovin.Server;

/// <summary>A request that is answered with records.</summary>
/// <param name="read">One of the readers of <see cref="Answer"/>.</param>
public abstract class WebServiceBase<T>(WebServiceBase.RequestType type, FormattableString path, Func<object?, T> read, Dictionary<string, object?>? body = null)
    : WebServiceBase(type, path, body) where T : class
{
    private T? _result;

    /// <summary>Sends the request. None when it has failed; the properties say why.</summary>
    public async Task<T?> ReadAsync(CancellationToken cancellation = default) => await RunAsync(cancellation) ? _result : null;

    protected override void Take(object? content) => _result = read(content);
}

/// <summary>A request of the signed-in user that is answered with nothing but its success.</summary>
public abstract class WebServiceApiBase(WebServiceBase.RequestType type, FormattableString path, Dictionary<string, object?>? body = null)
    : WebServiceBase(type, path, body)
{
    protected override string prefix => "/api";

    protected override bool carriesToken => true;
}

/// <summary>A request of the signed-in user that is answered with records.</summary>
public abstract class WebServiceApiBase<T>(WebServiceBase.RequestType type, FormattableString path, Func<object?, T> read, Dictionary<string, object?>? body = null)
    : WebServiceBase<T>(type, path, read, body) where T : class
{
    protected override string prefix => "/api";

    protected override bool carriesToken => true;
}
