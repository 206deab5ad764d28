using static Tovin.Toolbox.Xml.XmlReader;

namespace Tovin.Toolbox.Xml;

/// <summary>
/// A small XML parser for one text in memory, read node by node or at once into a handler.
/// It validates nothing and refuses document types, so a text can define no entities and fetch nothing.
/// </summary>
public sealed partial class XmlParser
{
    private readonly Stack<string> m_elementNames = [];
    private readonly AttrListImpl m_attributes = new();
    private IContentHandler? m_handler;
    private StringReader? m_reader;

    public XmlNodeType NodeType { get; private set; }

    /// <summary>Of the last tag or processing instruction.</summary>
    public string Name { get; private set; } = "";

    /// <summary>Of the last text, comment or CDATA section. White space before a text is left out.</summary>
    public string Value { get; private set; } = "";

    /// <summary>False after a start tag that content may follow.</summary>
    public bool HasEnd { get; private set; }

    /// <summary>Begins to read a text node by node. Each text takes a new parser.</summary>
    public void Create(string text) => (m_reader, m_handler) = (new StringReader(text), null);

    public void Close() => m_reader = null;

    /// <summary>Moves to the next node; false at the end.</summary>
    /// <exception cref="XmlParserException">The text is malformed.</exception>
    public bool Read()
    {
        if (m_reader is null)
            return false;
        if (Peek() == End)
            return m_elementNames.TryPeek(out var open) ? throw Error($"Insufficient close tag: {open}") : false;
        ReadNode();
        return true;
    }

    public string? GetAttribute(string name) => m_attributes.GetValue(name);

    public string[] GetAttributeNames() => m_attributes.Names;

    public string[] GetAttributeValues() => m_attributes.Values;

    /// <summary>The raw text inside the current element, without white space that stands alone before its end tag. Moves to that tag.</summary>
    public string ReadInnerXml()
    {
        if (HasEnd || m_reader is not { } reader)
            return "";

        var depth = m_elementNames.Count;
        int start = reader.Position, end = start;
        while (Read() && m_elementNames.Count >= depth)
            end = reader.Position;
        return reader.Extract(start, end);
    }

    /// <summary>Reads the whole text into the handler. After a success the parser is as new.</summary>
    /// <exception cref="XmlParserException">The text is malformed.</exception>
    public void Parse(StringReader cursor, IContentHandler? handler)
    {
        (m_reader, m_handler) = (cursor, handler);
        handler?.OnStartParsing(this);
        while (Read())
        {
        }
        handler?.OnEndParsing(this);

        (m_reader, m_handler, NodeType) = (null, null, XmlNodeType.None);
        (m_nLine, m_nColumn) = (1, 0);
        m_elementNames.Clear();
        m_attributes.Clear();
    }

    private void ReadNode()
    {
        var whitespace = TakeWhile(IsWhitespace);
        if (Peek() is not ('<' or End))
        {
            ReadText();
            m_handler?.OnChars(whitespace + Value);
            return;
        }

        if (whitespace != "")
            m_handler?.OnIgnorableWhitespace(whitespace);
        if (!TryTake('<'))
            ReadText();
        else if (Peek() == '/')
            ReadEndTag();
        else if (TryTake('?'))
            ReadProcessingInstruction();
        else if (TryTake('!'))
            ReadDeclaration();
        else
            ReadStartTag();
    }

    private void ReadText() => (NodeType, Value) = (XmlNodeType.Text, ReadCharacterData('<'));

    private void ReadStartTag()
    {
        (NodeType, Name, HasEnd) = (XmlNodeType.Element, ReadName(), false);
        m_attributes.Clear();
        while (Peek() is not ('>' or '/'))
            ReadAttribute();
        m_handler?.OnStartElement(Name, m_attributes);

        HasEnd = TryTake('/');
        if (HasEnd)
            m_handler?.OnEndElement(Name);
        else
            m_elementNames.Push(Name);
        Expect('>');
    }

    private void ReadAttribute()
    {
        if (!IsWhitespace(Peek()))
            throw Error(FormattableString.Invariant($"Whitespace is expected, got {Peek()}"));
        SkipWhitespace();
        if (Peek() is '>' or '/')
            return;

        var name = ReadName();
        SkipWhitespace();
        Expect('=');
        SkipWhitespace();
        var quote = Take();
        if (quote is not ('"' or '\''))
            throw Error("Invalid attribute value markup.");
        m_attributes.Add(name, ReadCharacterData((char)quote));
        Expect((char)quote);
    }

    private void ReadEndTag()
    {
        NodeType = XmlNodeType.EndElement;
        if (m_elementNames.Count == 0)
            throw UnexpectedEnd();
        Take();
        Name = ReadName();
        SkipWhitespace();
        var expected = m_elementNames.Pop();
        if (Name != expected)
            throw Error($"End tag mismatch: expected {expected} but found {Name}");
        HasEnd = true;
        m_handler?.OnEndElement(Name);
        Expect('>');
    }

    private void ReadProcessingInstruction()
    {
        (NodeType, Name) = (XmlNodeType.ProcessingInstruction, ReadName());
        SkipWhitespace();
        var text = ReadUpTo("?>");
        HasEnd = true;
        m_handler?.OnProcessingInstruction(Name, text);
    }

    private void ReadDeclaration()
    {
        if (TryTake('['))
            ReadCData();
        else if (TryTake('-'))
            ReadComment();
        else
            throw Error(ReadName() == "DOCTYPE" ? "This parser does not support document type." : "Invalid declaration markup.");
    }

    private void ReadCData()
    {
        if (ReadName() != "CDATA")
            throw Error("Invalid declaration markup");
        Expect('[');
        (NodeType, Value) = (XmlNodeType.CDATA, ReadUpTo("]]>"));
        if (Value != "")
            m_handler?.OnChars(Value);
    }

    private void ReadComment()
    {
        Expect('-');
        (NodeType, Value) = (XmlNodeType.Comment, ReadUpTo("--"));
        if (TakeChar() != '>')
            throw Error("'--' is not allowed inside comment markup.");
    }
}
