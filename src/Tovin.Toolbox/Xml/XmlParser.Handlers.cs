namespace Tovin.Toolbox.Xml;

public sealed partial class XmlParser
{
    /// <summary>The attributes of a start tag, in the order of the text. They are valid until the next start tag.</summary>
    public interface IAttrList
    {
        int Length { get; }

        bool IsEmpty { get; }

        string[] Names { get; }

        string[] Values { get; }

        string GetName(int index);

        string GetValue(int index);

        /// <summary>That of the first attribute with exactly this name, or null.</summary>
        string? GetValue(string name);
    }

    /// <summary>Is told what <see cref="Parse"/> finds, in the order of the text.</summary>
    public interface IContentHandler
    {
        void OnStartParsing(XmlParser parser);

        void OnEndParsing(XmlParser parser);

        void OnStartElement(string name, IAttrList attributes);

        void OnEndElement(string name);

        void OnProcessingInstruction(string name, string text);

        /// <summary>A text, with the white space before it, or the content of a CDATA section.</summary>
        void OnChars(string text);

        /// <summary>White space that stands alone.</summary>
        void OnIgnorableWhitespace(string text);
    }

    /// <summary>The base of a handler that wants only some of the calls.</summary>
    public class DefaultHandler : IContentHandler
    {
        public virtual void OnStartParsing(XmlParser parser) { }

        public virtual void OnEndParsing(XmlParser parser) { }

        public virtual void OnStartElement(string name, IAttrList attributes) { }

        public virtual void OnEndElement(string name) { }

        public virtual void OnProcessingInstruction(string name, string text) { }

        public virtual void OnChars(string text) { }

        public virtual void OnIgnorableWhitespace(string text) { }
    }

    private sealed class AttrListImpl : IAttrList
    {
        private readonly List<string> m_attrNames = [];
        private readonly List<string> m_attrValues = [];

        public int Length => m_attrNames.Count;

        public bool IsEmpty => Length == 0;

        public string[] Names => [.. m_attrNames];

        public string[] Values => [.. m_attrValues];

        public string GetName(int index) => m_attrNames[index];

        public string GetValue(int index) => m_attrValues[index];

        public string? GetValue(string name) => m_attrNames.IndexOf(name) is >= 0 and var index ? m_attrValues[index] : null;

        public void Add(string name, string value)
        {
            m_attrNames.Add(name);
            m_attrValues.Add(value);
        }

        public void Clear()
        {
            m_attrNames.Clear();
            m_attrValues.Clear();
        }
    }
}
