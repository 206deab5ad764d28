using System.Globalization;
using System.Text;

namespace Tovin.Toolbox.Xml;

public sealed partial class XmlParser
{
    private const int End = -1;
    private const uint HighestCodePoint = 0x10FFFF;

    private readonly StringBuilder m_buffer = new(200);

    /// <summary>Apart from the other one, since a text is interrupted by the names of its entities.</summary>
    private readonly StringBuilder m_nameBuffer = new(32);

    private int m_nLine = 1;
    private int m_nColumn;

    private static bool IsWhitespace(int unit) => unit is '\t' or '\n' or '\r' or ' ';

    private static bool IsNameUnit(int unit) => !IsWhitespace(unit) && unit is not (End or '"' or '/' or '<' or '=' or '>' or '?' or ';' or '[');

    private int Peek() => m_reader?.Peek() ?? End;

    private int Take()
    {
        var unit = m_reader?.Read() ?? End;
        (m_nLine, m_nColumn) = unit == '\n' ? (m_nLine + 1, 1) : (m_nLine, m_nColumn + 1);
        return unit;
    }

    private char TakeChar() => Take() is not End and var unit ? (char)unit : throw UnexpectedEnd();

    private bool TryTake(char wanted) => Peek() == wanted && Take() == wanted;

    private void Expect(char expected)
    {
        var found = TakeChar();
        if (found != expected)
            throw Error($"Expected '{expected}' but got {found}");
    }

    private void SkipWhitespace()
    {
        while (IsWhitespace(Peek()))
            Take();
    }

    private string TakeWhile(Func<int, bool> belongs)
    {
        m_nameBuffer.Clear();
        while (belongs(Peek()))
            m_nameBuffer.Append(TakeChar());
        return m_nameBuffer.ToString();
    }

    private string ReadName() => IsNameUnit(Peek()) && Peek() is not ((>= '0' and <= '9') or '-' or '.')
        ? TakeWhile(IsNameUnit)
        : throw Error("XML name start character is expected.");

    /// <summary>The text as it stands, up to a mark that is taken and left out.</summary>
    private string ReadUpTo(string mark)
    {
        m_buffer.Clear();
        while (!BufferEndsWith(mark))
            m_buffer.Append(TakeChar());
        return m_buffer.ToString(0, m_buffer.Length - mark.Length);
    }

    private bool BufferEndsWith(string mark)
    {
        for (var back = 1; back <= mark.Length; back++)
        {
            if (back > m_buffer.Length || m_buffer[^back] != mark[^back])
                return false;
        }
        return true;
    }

    /// <summary>The text with its references resolved, up to the delimiter or the end, which stay unread.</summary>
    private string ReadCharacterData(char delimiter)
    {
        m_buffer.Clear();
        while (Peek() != delimiter && Peek() != End)
        {
            if (!TryTake('&'))
                m_buffer.Append(TakeChar());
            else
                m_buffer.Append(TryTake('#') ? ReadCharacterReference() : ReadEntity());
        }
        return m_buffer.ToString();
    }

    private string ReadCharacterReference()
    {
        var (digits, style) = TryTake('x')
            ? (TakeWhile(unit => char.IsAsciiHexDigit((char)unit)), NumberStyles.AllowHexSpecifier)
            : (TakeWhile(unit => char.IsAsciiDigit((char)unit)), NumberStyles.None);
        Expect(';');
        if (!uint.TryParse(digits, style, CultureInfo.InvariantCulture, out var code) || code > HighestCodePoint)
            throw Error("Invalid character reference.");
        return code <= char.MaxValue ? char.ToString((char)code) : char.ConvertFromUtf32((int)code);
    }

    private string ReadEntity()
    {
        var name = ReadName();
        Expect(';');
        return name switch
        {
            "amp" => "&",
            "quot" => "\"",
            "apos" => "'",
            "lt" => "<",
            "gt" => ">",
            _ => throw Error("General non-predefined entity reference is not supported in this parser."),
        };
    }

    private XmlParserException UnexpectedEnd() => Error($"Unexpected end of stream. Element stack content is {string.Join(',', m_elementNames)}");

    private XmlParserException Error(string reason) => new(reason, m_nLine, m_nColumn);
}
