namespace Tovin.Toolbox.Files;

/// <summary>Reads whole streams.</summary>
public static class StreamTools
{
    /// <summary>A stream that can seek is read from its beginning and left where it was; another one from where it stands.</summary>
    public static byte[] ReadToEnd(Stream stream)
    {
        long? position = stream.CanSeek ? stream.Position : null;
        try
        {
            if (position is not null)
                stream.Position = 0;
            using var bytes = new MemoryStream();
            stream.CopyTo(bytes);
            return bytes.ToArray();
        }
        finally
        {
            if (position is not null)
                stream.Position = position.Value;
        }
    }
}
