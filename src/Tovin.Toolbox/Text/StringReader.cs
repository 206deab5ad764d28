using Tovin.Foundation;

// In the root namespace it wins over System.IO.StringReader.
namespace Tovin;

/// <summary>A cursor that walks over a text and can be set back.</summary>
public sealed class StringReader : IDisposable
{
    private string _content;

    public StringReader(string? sInput)
    {
        if (sInput is null)
            AppLog.Warning("StringReader created with null string");
        _content = sInput ?? "";
    }

    public int Position { get; set; }

    public int Length => _content.Length;

    public bool IsEOF() => Position >= Length;

    /// <summary>-1 beyond the end.</summary>
    public int PeekAt(int nPos) => nPos < Length ? _content[nPos] : -1;

    public int Peek() => PeekAt(Position);

    /// <summary>-1 at the end.</summary>
    public int Read() => IsEOF() ? -1 : _content[Position++];

    public string Read(int nChars)
    {
        var text = _content.Substring(Position, nChars);
        Position += nChars;
        return text;
    }

    /// <summary>The rest of the line; the empty lines after it are passed over. Null at the end.</summary>
    public string? ReadLine()
    {
        if (IsEOF())
            return null;
        var length = _content.AsSpan(Position).IndexOfAny('\r', '\n');
        var line = Read(length < 0 ? Length - Position : length);
        while (Peek() is '\r' or '\n')
            Position++;
        return line;
    }

    public void Skip(int nChars) => Position = (int)Math.Min((long)Position + nChars, Length);

    /// <summary>A part of the text, without its end; the cursor stays.</summary>
    public string Extract(int nBegin, int nEnd) => _content[nBegin..nEnd];

    /// <summary>Leaves an empty reader.</summary>
    public void Dispose() => (_content, Position) = ("", 0);
}
