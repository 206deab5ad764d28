using System.Numerics;
using Tovin.Foundation;

namespace Tovin.Toolbox.Xml;

/// <summary>Steps through an XML text, forward only, and finds elements in it. A malformed text raises <see cref="XmlParserException"/>.</summary>
public sealed partial class XmlReader
{
    public const string INNER_SUBTREE_ROOT_NAME = "INNER_SUBTREE";

    private XmlParser? m_xr;

    public delegate void ItemParseDelegate(XmlReader reader);

    /// <summary>The parser gives the XML header as a processing instruction, and no node for white space.</summary>
    public enum XmlNodeType { None, Element, CDATA, ProcessingInstruction, EndElement, WhiteSpace, Comment, XmlDeclaration, Text }

    public XmlNodeType NodeType => Parser.NodeType;

    public string Name => Parser.Name;

    public string Value => Parser.Value;

    private XmlParser Parser => m_xr ?? throw new InvalidOperationException("The reader has no text: call Init first.");

    /// <summary>False, with nothing changed, for an empty text.</summary>
    public bool Init(string? text)
    {
        if (string.IsNullOrEmpty(text))
            return false;
        m_xr = new XmlParser();
        m_xr.Create(text);
        return true;
    }

    /// <summary>There are no further nodes after this.</summary>
    public void Close() => m_xr?.Close();

    /// <summary>The reader is of no use until the next <see cref="Init"/>.</summary>
    public void Clean() => m_xr = null;

    public bool Read() => Parser.Read();

    /// <inheritdoc cref="XmlParser.ReadInnerXml"/>
    public string ReadInnerXml() => Parser.ReadInnerXml();

    public XmlNodeType GetNodeType() => NodeType;

    public string GetName() => Name;

    public string GetValue() => Value;

    public bool IsNodeElement() => NodeType == XmlNodeType.Element;

    public bool HasEndElement() => Parser.HasEnd;

    /// <summary>Calls back at each start tag, at any depth, up to the end tag of that name in any letter case.</summary>
    public void ParseElement(string name, ItemParseDelegate callback)
    {
        while (Read() && !IsAt(XmlNodeType.EndElement, name))
        {
            if (IsNodeElement())
                callback(this);
        }
    }

    /// <summary>Reads up to the next start tag of that name in any letter case; false when the text ends first.</summary>
    public bool FindStartElement(string name)
    {
        while (Read())
        {
            if (IsAt(XmlNodeType.Element, name))
                return true;
        }
        return false;
    }

    /// <summary>The number in the next node; 0 when that holds none.</summary>
    public float ReadFloatFromXml() =>
        Read() && NodeType is XmlNodeType.Text or XmlNodeType.CDATA ? ParseTools.ParseFloatSafe(Value) : 0;

    /// <summary>From the next elements X and Y. The search for one that is missing uses up the text.</summary>
    public Vector2 ReadVector2() => new(ReadComponent("X"), ReadComponent("Y"));

    /// <summary>From the next elements X, Y and Z. The search for one that is missing uses up the text.</summary>
    public Vector3 ReadVector3() => new(ReadVector2(), ReadComponent("Z"));

    /// <summary>A reader of the current element's content, wrapped in one root; null without content. This reader moves past the element.</summary>
    public XmlReader? ReadSubtree()
    {
        var content = ReadInnerXml();
        if (content == "")
            return null;
        var subtree = new XmlReader();
        subtree.Init($"<{INNER_SUBTREE_ROOT_NAME}>{content}</{INNER_SUBTREE_ROOT_NAME}>");
        return subtree;
    }

    private float ReadComponent(string name) => FindStartElement(name) ? ReadFloatFromXml() : 0;

    private bool IsAt(XmlNodeType type, string name) => NodeType == type && Name.Equals(name, StringComparison.OrdinalIgnoreCase);
}
