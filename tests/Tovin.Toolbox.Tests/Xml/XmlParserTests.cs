/*
 * Checks XmlParser in both ways of driving it: pulling nodes with Create and Read, and pushing
 * them to a handler with Parse. Nodes runs the pull loop and turns nodes into strings through
 * Describe, and PlatformNodes does the same with System.Xml, so the two lists can be compared.
 * RandomElement supplies well-formed documents for that comparison, while Recorder logs handler
 * callbacks in order. The random input has fixed seeds, so a failing round comes back on the next
 * run.
 */
using System.Xml.Linq;
using Tovin.Toolbox.Xml;
using Kind = Tovin.Toolbox.Xml.XmlReader.XmlNodeType;

namespace Tovin.Toolbox.Tests.Xml;

public class XmlParserTests
{
    /// <summary>
    /// Text loses its leading whitespace but keeps the trailing part. Blanks between two pieces of
    /// markup give no node, yet a blank after the last tag gives a Text node with an empty value.
    /// The repeated attribute b is reported twice, in source order, rather than refused.
    /// </summary>
    [Theory]
    [InlineData("<a\r\n b = '1\"' c=\"<\" b='2'/>", "Element a b=1\" c=< b=2 /")]
    [InlineData("<a>  x &amp; y &#65;&#x1F600;  </a> ", "Element a|Text x & y A😀  |EndElement a|Text ")]
    [InlineData("<?xml version='1.0'?>\n<?go?><!--a-b-->", "ProcessingInstruction xml|ProcessingInstruction go|Comment a-b")]
    [InlineData("<a> <![CDATA[a]>]]]><![CDATA[]]></a >", "Element a|CDATA a]>]|CDATA |EndElement a")]
    public void GivesTheNodes(string text, string nodes) => Assert.Equal(nodes, string.Join('|', Nodes(text)));

    /// <summary>
    /// Messages are compared whole, including doubled full stops and the position. In the fourth
    /// case 99 is the character code of the 'c' that follows eight accepted characters, and -1
    /// stands for the end of input. The open elements are listed innermost first: "b,a" leaves out
    /// c, whose start tag is still incomplete.
    /// </summary>
    [Theory]
    [InlineData("<a></b>", "End tag mismatch: expected a but found b. At (1,6)")]
    [InlineData("<a>\n<b>", "Insufficient close tag: b. At (2,4)")]
    [InlineData("<a b=1>", "Invalid attribute value markup.. At (1,6)")]
    [InlineData("<a b='1'c='2'>", "Whitespace is expected, got 99. At (1,8)")]
    [InlineData("<a", "Whitespace is expected, got -1. At (1,2)")]
    [InlineData("<a/ >", "Expected '>' but got  . At (1,4)")]
    [InlineData("<1>", "XML name start character is expected.. At (1,1)")]
    [InlineData("<!DOCTYPE a>", "This parser does not support document type.. At (1,9)")]
    [InlineData("<!ELEMENT a>", "Invalid declaration markup.. At (1,9)")]
    [InlineData("<![IF[", "Invalid declaration markup. At (1,5)")]
    [InlineData("<!-- a -- b -->", "'--' is not allowed inside comment markup.. At (1,10)")]
    [InlineData("&nbsp;", "General non-predefined entity reference is not supported in this parser.. At (1,6)")]
    [InlineData("&#x110000;", "Invalid character reference.. At (1,10)")]
    [InlineData("<a><b><c d='", "Unexpected end of stream. Element stack content is b,a. At (1,13)")]
    [InlineData("</a>", "Unexpected end of stream. Element stack content is . At (1,1)")]
    public void NamesTheFaultAndItsPlace(string text, string message) =>
        Assert.Equal(message, Assert.Throws<XmlParserException>(() => Nodes(text)).Message);

    [Fact]
    public void AgreesWithThePlatformOnWellFormedDocuments()
    {
        var random = new Random(1);
        for (var round = 0; round < 500; round++)
        {
            // Even rounds are indented and odd ones are not, so whitespace between tags is covered
            // both ways. Line ends are reduced to \n because the platform reader normalises \r\n,
            // and the input should be the same on every system.
            var text = RandomElement(random, 3).ToString(round % 2 == 0 ? SaveOptions.None : SaveOptions.DisableFormatting).Replace("\r\n", "\n");
            Assert.Equal(PlatformNodes(text), Nodes(text));
        }
    }

    [Fact]
    public void EveryCutOfADocumentFailsAndNoDamageFailsInAnotherWay()
    {
        const string Whole = "<a b='&lt;' c=\"&#x41;\"><?go on?><!-- c --><d/>t&#66;<![CDATA[x]]></a>";
        // A proper prefix leaves the root unclosed, so it has to fail. The loop starts at 1, which
        // keeps the empty string out of this rule.
        for (var length = 1; length < Whole.Length; length++)
            Assert.Throws<XmlParserException>(() => Nodes(Whole[..length]));

        var random = new Random(2);
        for (var round = 0; round < 5000; round++)
        {
            // About one unit in twenty is swapped for another from the same document, which keeps
            // the damage close to real markup. Even rounds also swap in arbitrary UTF-16 units,
            // lone surrogates included; in odd rounds a 1 falls through to the unchanged unit.
            var damaged = string.Concat(Whole.Select(unit => random.Next(20) switch
            {
                0 => Whole[random.Next(Whole.Length)],
                1 when round % 2 == 0 => (char)random.Next(0x10000),
                _ => unit,
            }));
            // Damage may still leave a readable document, so no exception is accepted too. The
            // damaged text is the assertion message, to allow replaying it.
            Assert.True(Record.Exception(() => Nodes(damaged)) is null or XmlParserException, damaged);
        }

        // Deep nesting must end in the parser's own exception. A stack overflow could not be
        // caught and would end the test process.
        Assert.Throws<XmlParserException>(() => Nodes(string.Concat(Enumerable.Repeat("<a>", 200_000))));
    }

    [Fact]
    public void AHandlerHearsEverythingInOrderAndTheParserIsFreshAfterwards()
    {
        var (parser, handler) = (new XmlParser(), new Recorder());
        // Shows where callbacks differ from pulled nodes: the text keeps its leading space, CDATA
        // arrives through OnChars, and the empty element b gives both a start and an end call. A
        // '?' not followed by '>' stays in the instruction's text, hence "a?b?".
        parser.Parse(new StringReader("<?go a?b??>\n<a k='v'> t<b/><![CDATA[c]]></a>"), handler);
        Assert.Equal("start|?go a?b?|space|<a v|' t'|<b |/b|'c'|/a|end", string.Join('|', handler.Calls));

        Assert.Equal((Kind.None, false), (parser.NodeType, parser.Read()));
        // The same parser is used again after a finished run, and a null handler is accepted: the
        // unclosed element is still what gets reported.
        var error = Assert.Throws<XmlParserException>(() => parser.Parse(new StringReader("<a>"), null));
        Assert.Equal((1, 3), (error.Line, error.Column));
    }

    private static List<string> Nodes(string text)
    {
        var parser = new XmlParser();
        parser.Create(text);
        List<string> nodes = [];
        while (parser.Read())
        {
            // Names and values are paired by index. Zip is lazy, so Describe has to consume the
            // pairs before the next Read moves the parser on.
            var attributes = parser.GetAttributeNames().Zip(parser.GetAttributeValues());
            nodes.Add(Describe(parser.NodeType.ToString(), parser.Name, parser.Value, attributes, parser.HasEnd));
        }
        return nodes;
    }

    private static List<string> PlatformNodes(string text)
    {
        using var reader = System.Xml.XmlReader.Create(new System.IO.StringReader(text), new() { IgnoreWhitespace = true });
        List<string> nodes = [];
        while (reader.Read())
        {
            // These are read before the attribute loop, because MoveToNextAttribute makes the
            // reader report the attribute's own type, name and value.
            var (kind, name, isEmpty) = (reader.NodeType.ToString(), reader.Name, reader.IsEmptyElement);
            // Matches the tested parser, which drops leading whitespace from text but not from
            // CDATA or comments.
            var value = kind == "Text" ? reader.Value.TrimStart() : reader.Value;
            List<(string, string)> attributes = [];
            while (reader.MoveToNextAttribute())
                attributes.Add((reader.Name, reader.Value));
            nodes.Add(Describe(kind, name, value, attributes, isEmpty));
        }
        return nodes;
    }

    /// <summary>
    /// Kinds are matched by enum member name, which lets two unrelated enums share this method. An
    /// instruction's text is left out here; the handler test looks at it.
    /// </summary>
    private static string Describe(string kind, string name, string value, IEnumerable<(string, string)> attributes, bool isEmpty) => kind switch
    {
        "Element" => $"{kind} {name}{string.Concat(attributes.Select(pair => $" {pair.Item1}={pair.Item2}"))}{(isEmpty ? " /" : "")}",
        "EndElement" or "ProcessingInstruction" => $"{kind} {name}",
        _ => $"{kind} {value}",
    };

    private static XElement RandomElement(Random random, int depth)
    {
        // The index keeps names distinct, since XElement refuses duplicate attributes: drawing "a"
        // twice gives a0 and a1.
        var attributes = Enumerable.Range(0, random.Next(3)).Select(index => new XAttribute(Name() + index, Text()));
        // Values 4 to 6 make a child element, and at depth 0 only 0 to 3 can be drawn, which ends
        // the recursion. The number of children runs from 0 to depth + 1, so at most four at depth
        // 3.
        var content = Enumerable.Range(0, random.Next(depth + 2)).Select(XNode (_) => random.Next(depth > 0 ? 7 : 4) switch
        {
            0 => new XText(Text()),
            1 => new XCData(Text()),
            2 => new XComment(Text()),
            3 => new XProcessingInstruction(Name(), Text()),
            _ => RandomElement(random, depth - 1),
        });
        return new XElement(Name(), attributes, content);

        string Name() => random.GetItems(["a", "B", "_c-1.d", "été", "名"], 1)[0];

        string Text() =>
            string.Concat(random.GetItems(["x", " ", "\n", "\t", "<", ">", "&", "\"", "'", "]", "-", "?", ";", "é", "😀"], random.Next(8)));
    }

    private sealed class Recorder : XmlParser.DefaultHandler
    {
        public List<string> Calls { get; } = [];

        public override void OnStartParsing(XmlParser parser) => Calls.Add("start");

        public override void OnEndParsing(XmlParser parser) => Calls.Add("end");

        /// <summary>
        /// Only attribute k is logged; an element without it leaves nothing after the space, as in
        /// "&lt;b ".
        /// </summary>
        public override void OnStartElement(string name, XmlParser.IAttrList attributes) => Calls.Add($"<{name} {attributes.GetValue("k")}");

        public override void OnEndElement(string name) => Calls.Add("/" + name);

        public override void OnProcessingInstruction(string name, string text) => Calls.Add($"?{name} {text}");

        public override void OnChars(string text) => Calls.Add($"'{text}'");

        public override void OnIgnorableWhitespace(string text) => Calls.Add("space");
    }
}
