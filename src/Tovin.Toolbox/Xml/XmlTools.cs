using static Tovin.Toolbox.Xml.XmlReader;

namespace Tovin.Toolbox.Xml;

/// <summary>Joins a reader to a writer.</summary>
public static class XmlTools
{
    /// <summary>Copies the current node without what is inside it. CDATA sections and processing instructions are left out.</summary>
    public static void WriteShallowNode(XmlReader reader, XmlWriter writer)
    {
        switch (reader.NodeType)
        {
            case XmlNodeType.Element:
                writer.WriteStartElement(reader.Name);
                foreach (var (name, value) in reader.GetAttributeNames().Zip(reader.GetAttributeValues()))
                    writer.WriteAttribute(name, value);
                if (reader.HasEndElement())
                    writer.WriteEndElement();
                break;
            case XmlNodeType.EndElement:
                writer.WriteEndElement();
                break;
            case XmlNodeType.Comment:
                writer.WriteCommentLine(reader.Value, withSpaces: false);
                break;
            case XmlNodeType.Text:
                writer.WriteText(reader.Value);
                break;
        }
    }
}
