/*
 * Writes a value to memory as XML and reads it back, rewinding the stream in between because
 * reading starts at its current position.
 */
using System.Runtime.Serialization;

namespace Tovin.Toolbox.Tests;

/// <summary>Sends a value through the platform's object serialisation.</summary>
internal static class Stored
{
    public static T AndReadBack<T>(T value)
    {
        var serializer = new DataContractSerializer(typeof(T));
        using var stream = new MemoryStream();
        serializer.WriteObject(stream, value);
        stream.Position = 0;
        return (T)serializer.ReadObject(stream)!;
    }
}
