namespace Tovin.Server;

/// <summary>A request that is answered with a file. It may take as long as bytes keep coming.</summary>
/// <param name="mostBytes">A larger file is a failure.</param>
public abstract class WebServiceBytes(WebServiceBase.RequestType type, FormattableString path, long mostBytes, Dictionary<string, object?>? body = null)
    : WebServiceBase(type, path, body)
{
    private Stream _target = Stream.Null;
    private IProgress<(long Done, long? Total)>? _progress;

    /// <summary>The whole file; none after a failure.</summary>
    public async Task<byte[]?> ReadAsync(CancellationToken cancellation = default)
    {
        using var content = new MemoryStream();
        return await CopyToAsync(content, null, cancellation) ? content.ToArray() : null;
    }

    /// <summary>Writes the file as it comes, off the UI thread. After a failure, also that of a full disk, what was written is of no use.</summary>
    public Task<bool> CopyToAsync(Stream target, IProgress<(long Done, long? Total)>? progress, CancellationToken cancellation = default)
    {
        (_target, _progress) = (target, progress);
        return RunAsync(cancellation);
    }

    protected override bool isSave => false;

    protected override async Task<object?> ReceiveAsync(HttpContent content, Action restartTimeOut, CancellationToken cancellation)
    {
        var total = content.Headers.ContentLength;
        await using var source = await content.ReadAsStreamAsync(cancellation);
        var buffer = new byte[128 * 1024];
        for (long done = 0; await source.ReadAsync(buffer, cancellation) is > 0 and var count;)
        {
            done += count;
            if (Math.Max(done, total ?? 0) > mostBytes)
                throw new IOException($"The file is larger than {mostBytes} bytes");
            await _target.WriteAsync(buffer.AsMemory(0, count), cancellation);
            restartTimeOut();
            _progress?.Report((done, total));
        }
        return null;
    }

    protected override void Take(object? content)
    {
    }
}

/// <summary>Fetches a picture, sound or other file by the address that the server gave for it, without a token.</summary>
/// <param name="mayBeOutside">Whether it may lie on another host, which then learns of this computer.</param>
public sealed class WebServiceDownload(string address, long mostBytes, bool mayBeOutside = false) : WebServiceBytes(RequestType.GET, $"", mostBytes)
{
    /// <summary>Asks for the bytes as they are stored, whose number is known ahead.</summary>
    public bool isUncompressed { get; init; }

    protected override void Prepare(HttpRequestMessage request)
    {
        if (isUncompressed) // the client offers every compression that is not named
            request.Headers.Add("Accept-Encoding", "identity, gzip;q=0, deflate;q=0, br;q=0");
    }

    protected override Uri GetAddress(string server) =>
        Connection.Resolve(server, address) is { } whole && (mayBeOutside || Connection.IsOwn(server, whole))
            ? whole
            : throw new FormatException("The address leads to another host");
}
