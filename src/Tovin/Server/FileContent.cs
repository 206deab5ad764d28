namespace Tovin.Server;

/// <summary>
/// What a file holds that is to be sent. One on the disk is read piece by piece while it leaves: taken into memory whole,
/// a large one sets off a full collection, for which the window stands still.
/// </summary>
/// <param name="open">Called for every attempt to send it.</param>
public sealed record FileContent(long length, Func<Stream> open)
{
    public static FileContent Of(byte[] bytes) => new(bytes.Length, () => new MemoryStream(bytes, writable: false));

    /// <summary>Opens it once, so that what cannot be read fails here. It belongs on a worker.</summary>
    public static FileContent Of(Func<Stream> open)
    {
        using var content = open();
        return new(content.Length, open);
    }

    /// <inheritdoc cref="Of(Func{Stream})"/>
    public static FileContent At(string path) =>
        Of(() => new FileStream(path, FileMode.Open, FileAccess.Read, FileShare.ReadWrite)); // it may be open in its program
}
