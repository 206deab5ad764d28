/*
 * Checks the typed layer over the parser: XmlReader's conversions and navigation, XmlWriter's
 * formatting and escaping, and the node copying in XmlTools. Most reading tests start with At,
 * which loads a text and steps onto its first node, so attributes can be read at once. The last
 * tests join the two sides by copying from reader to writer and by reading back what was written.
 */
using System.Globalization;
using System.Numerics;
using System.Xml.Linq;
using Avalonia.Media;
using Tovin.Toolbox.Xml;

namespace Tovin.Toolbox.Tests.Xml;

public class XmlReaderWriterTests
{
    private const string Header = "<?xml version=\"1.0\" encoding=\"utf-8\"?>";

    [Fact]
    public void AnEmptyAttributeGivesTheDefaultAndABadNumberZero()
    {
        var reader = At("<a none='' bad='12abc' yes='On' day='Friday' lower='friday' x='1.5' z='-2'/>");
        // An empty or missing number gives the default 7, whereas the malformed "12abc" gives 0.
        Assert.Equal((7, 7u, 0), (reader.GetAttributeInt("none", 7), reader.GetAttributeUint("missing", 7), reader.GetAttributeInt("bad", 7)));
        Assert.Equal((true, true), (reader.GetAttributeBool("yes", false), reader.GetAttributeBool("bad", true)));
        Assert.Equal(DayOfWeek.Friday, reader.GetAttributeEnum("day", DayOfWeek.Monday));
        // Enum names are case-sensitive, so "friday" falls back to the default.
        Assert.Equal(DayOfWeek.Monday, reader.GetAttributeEnum("lower", DayOfWeek.Monday));
        // Components are looked up one by one: y is absent and takes the 9 from the default.
        Assert.Equal(new Vector3(1.5f, 9, -2), reader.GetAttributeVector3(new Vector3(9)));
        Assert.False(reader.Init(""));
    }

    /// <summary>
    /// Attribute c wins over c32, a single number fills red, green and blue, and a missing alpha
    /// becomes 1. Bad components count as 0, such as x or the out-of-range 300. With neither
    /// attribute the default is limited to 0..1 and rounded to bytes: 0.5 becomes 128 / 255, and -1
    /// and 2 become 0 and 1.
    /// </summary>
    [Theory]
    [InlineData("c='0.5'", 0.5f, 0.5f, 0.5f, 1)]
    [InlineData("c='1,x,0.25'", 1, 0, 0.25f, 1)]
    [InlineData("c='1,0,0,0.5' c32='9'", 1, 0, 0, 0.5f)]
    [InlineData("c32='255,300,51'", 1, 0, 0.2f, 1)]
    [InlineData("c32='0,0,255,51'", 0, 0, 1, 0.2f)]
    [InlineData("c32='51'", 0.2f, 0.2f, 0.2f, 1)]
    [InlineData("", 0, 128 / 255f, 1, 0.2f)]
    public void ReadsColors(string attributes, float r, float g, float b, float a) =>
        Assert.Equal(new Vector4(r, g, b, a), At($"<a {attributes}/>").GetAttributeColor("c", new Vector4(-1, 0.5f, 2, 0.2f)));

    [Fact]
    public void AByteOrHexColorThatIsNoNumberIsAnError()
    {
        var reader = At("<a hex='FF8000' large='256' word='red'/>");
        Assert.Equal(new Vector4(1, 128 / 255f, 0, 1), reader.GetAttributeColorHex("hex", default));
        // Unlike GetAttributeColor, which turns 300 into 0, this method throws for a component
        // above 255.
        Assert.Throws<FormatException>(() => reader.GetAttributeColor32("large", default));
        Assert.Throws<FormatException>(() => reader.GetAttributeColorHex("word", default));
    }

    /// <summary>
    /// Elements are expected in the order X, Y, Z, ignoring case. Without Y the later Z is not
    /// picked up and both stay 0, while an empty Y counts as 0 and reading goes on to Z.
    /// </summary>
    [Theory]
    [InlineData("<x>1</x><Y>2</Y><Z>3</Z>", 1, 2, 3)]
    [InlineData("<X>1</X><Z>3</Z>", 1, 0, 0)]
    [InlineData("<X>1</X><Y></Y><Z>3</Z>", 1, 0, 3)]
    public void ReadsVectorsFromElements(string content, float x, float y, float z) =>
        Assert.Equal(new Vector3(x, y, z), At($"<v>{content}</v>").ReadVector3());

    [Fact]
    public void CutsOutAndVisitsSections()
    {
        var reader = At("<root><a> <a>&lt;</a><b/> </a><none></none><list><i><j/></i><k>1</k></list><after/></root>");
        reader.FindStartElement("A");
        // The inner a does not end the section, though it has the same name. The outer reader is
        // left on the closing tag, and the copy is a reader of its own whose first node is a
        // wrapper element. Its inner XML keeps entities escaped and loses the blank before the
        // closing tag.
        var subtree = reader.ReadSubtree()!;
        Assert.Equal((XmlReader.XmlNodeType.EndElement, "a"), (reader.NodeType, reader.Name));
        Assert.Equal((true, "INNER_SUBTREE", " <a>&lt;</a><b/>"), (subtree.Read(), subtree.Name, subtree.ReadInnerXml()));

        reader.Read();
        Assert.Null(reader.ReadSubtree());

        List<string> visited = [];
        reader.FindStartElement("list");
        // Visits start elements at every depth below list, so j is seen as well as i and k, and
        // stops so that the next Read reaches the following sibling.
        reader.ParseElement("LIST", item => visited.Add(item.Name));
        Assert.Equal(["i", "j", "k"], visited);
        Assert.Equal((true, "after", ""), (reader.Read(), reader.Name, reader.ReadInnerXml()));
        reader.Close();
        Assert.False(reader.Read());
    }

    [Theory]
    [InlineData(true, "\r\n<r>\r\n\t<!--c-->\r\n\t<a k=\"v\" />\r\n\t<b>\r\n\t\t<c>t</c>\r\n\t</b>\r\n</r>")]
    [InlineData(false, "<r><!--c--><a k=\"v\" /><b><c>t</c></b></r>")]
    public void CopiesADocumentNodeByNodeInItsOwnLayout(bool formatting, string expected)
    {
        // At has already stepped onto the declaration, so the loop begins after it and the header
        // in the result comes from the writer alone.
        var (reader, writer) = (At("<?xml?><r> <!--c--><a k='v'/><b><c>t</c></b></r>"), new XmlWriter(formatting, "utf-8"));
        while (reader.Read())
            XmlTools.WriteShallowNode(reader, writer);
        writer.WriteEndElement();
        Assert.Equal(Header + expected, writer.GetString());
    }

    [Fact]
    public void WritesNumbersTheSameInEveryCulture()
    {
        var culture = CultureInfo.CurrentCulture;
        var writer = new XmlWriter(false, "utf-8");
        // French uses a decimal comma, which would make 0.5 look like two components in a
        // comma-separated colour.
        CultureInfo.CurrentCulture = CultureInfo.GetCultureInfo("fr-FR");
        writer.WriteStartElement("a");
        writer.WriteAttributeVector3(new Vector3(1.5f, -2, 3));
        // An alpha this close to 1 is treated as opaque and left out; the 0.5 in the next call is
        // written as a fourth component.
        writer.WriteAttributeColor("c", new Vector4(0.5f, 0, 1, 0.9999999f));
        writer.WriteAttributeColor("d", new Vector4(0, 0, 1, 0.5f));
        writer.WriteAttributeColor32("e", new Color(255, 1, 2, 3));
        // Avalonia's Color takes alpha first, but the attribute has it last, giving 1,2,3,4.
        writer.WriteAttributeColor32("f", new Color(4, 1, 2, 3));
        // Restored before the assertion, so a failed comparison does not leave the French culture
        // in place.
        CultureInfo.CurrentCulture = culture;
        Assert.Equal(Header + "<a x='1.5' y='-2' z='3' c='0.5,0,1' d='0,0,1,0.5' e='1,2,3' f='1,2,3,4'".Replace('\'', '"'), writer.GetString());
    }

    [Fact]
    public void WhateverIsWrittenComesBackFromBothReaders()
    {
        // Holds what XML restricts or alters: an ampersand that already looks like an entity,
        // "]]>" in text, "--" and a final "-" in comments, and \r\n and tabs, which a reader
        // normalises unless they are escaped.
        const string Awkward = "a&amp;<b>\"'\r\n\t]]>--->-";
        var writer = new XmlWriter(false, "utf-8");
        writer.WriteStartElement("a");
        writer.WriteAttribute("k", Awkward);
        writer.WriteText(Awkward);
        writer.WriteCommentLine(Awkward, withSpaces: false);
        writer.WriteEndElement();

        var element = XElement.Parse(writer.GetString());
        Assert.Equal((Awkward, Awkward), (element.Attribute("k")!.Value, element.Value));
        var reader = At(writer.GetString());
        // At stands on the declaration, so the first Read reaches the element and the second its
        // text.
        Assert.Equal((true, Awkward, true, Awkward), (reader.Read(), reader.GetAttribute("k"), reader.Read(), reader.Value));
    }

    private static XmlReader At(string text)
    {
        var reader = new XmlReader();
        Assert.True(reader.Init(text) && reader.Read());
        return reader;
    }
}
