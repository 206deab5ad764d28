using Tovin.Toolbox.Xml;

namespace Tovin.Toolbox.Builds;

/// <summary>Who reads a build setting.</summary>
public enum ProjTarget { Runtime, Editor, Both, None }

/// <summary>One named setting of a build.</summary>
public class BuildVariable(string? sName, string? sValue, ProjTarget eTarget)
{
    internal const string ElementName = "VARIABLE";

    public string name { get; set; } = sName ?? "";

    public string value { get; set; } = sValue ?? "";

    public ProjTarget target { get; set; } = eTarget;

    /// <summary>Writes nothing for a variable without a name or a value.</summary>
    public void GenerateAsXml(XmlWriter xw)
    {
        if (name == "" || value == "")
            return;
        xw.WriteStartElement(ElementName);
        xw.WriteAttribute("name", name);
        xw.WriteAttribute("value", value);
        xw.WriteAttribute("target", target.ToString());
        xw.WriteEndElement();
    }

    internal static BuildVariable Read(XmlReader reader) =>
        new(reader.GetAttribute("name"), reader.GetAttribute("value"), reader.GetAttributeEnum("target", ProjTarget.Editor));
}
