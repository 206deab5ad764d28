namespace Tovin.Toolbox.Xml;

/// <summary>A fault in an XML text, with the place of the last character that was read.</summary>
public sealed class XmlParserException(string reason, int line, int column) : SystemException($"{reason}. At ({line},{column})")
{
    public int Line { get; } = line;

    public int Column { get; } = column;
}
