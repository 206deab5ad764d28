using System.Globalization;
using System.Numerics;
using System.Text;
using System.Text.RegularExpressions;
using Avalonia.Media;
using Tovin.Toolbox.Global;

namespace Tovin.Toolbox.Xml;

/// <summary>Builds an XML document as one text. Values are escaped; names are written as given.</summary>
/// <param name="formatting">Whether each element gets a line of its own, indented by tabs.</param>
/// <param name="encoding">The name that the header gives.</param>
public sealed partial class XmlWriter(bool formatting, string encoding)
{
    private readonly StringBuilder m_sData = new($"<?xml version=\"1.0\" encoding=\"{encoding}\"?>");
    private readonly Stack<string> m_sNames = [];
    private bool m_bPendingStart;
    private bool m_bNodeContainsText;

    public string GetString() => m_sData.ToString();

    public void WriteStartElement(string name)
    {
        ClosePendingStart();
        Indent(m_sNames.Count);
        m_sData.Append('<').Append(name);
        m_sNames.Push(name);
        m_bPendingStart = true;
    }

    /// <summary>Does nothing when no element is open.</summary>
    public void WriteEndElement()
    {
        if (!m_sNames.TryPop(out var name))
            return;
        if (m_bPendingStart)
        {
            m_sData.Append(" />");
            m_bPendingStart = false;
            return;
        }

        if (!m_bNodeContainsText)
            Indent(m_sNames.Count);
        m_sData.Append("</").Append(name).Append('>');
        m_bNodeContainsText = false;
    }

    public void WriteText(string? value)
    {
        ClosePendingStart();
        m_sData.Append(EscapeText(value));
        m_bNodeContainsText = true;
    }

    /// <summary>A comment knows no escapes, so a hyphen that would end it early gets a space after it.</summary>
    public void WriteCommentLine(string value, bool withSpaces)
    {
        ClosePendingStart();
        Indent(m_sNames.Count);
        m_sData.Append("<!--").Append(HyphenEndingComment().Replace(withSpaces ? $" {value} " : value, "- ")).Append("-->");
    }

    /// <summary>Appends markup as it is, even inside a start tag.</summary>
    public void AddText(string text) => m_sData.Append(text);

    public void WriteAttribute(string name, string? value) => m_sData.Append($" {name}=\"{EscapeAttribute(value)}\"");

    public void WriteAttributeFloat(string name, float value) => WriteNumbers(name, value);

    public void WriteAttributeInt(string name, int value) => WriteNumbers(name, value);

    public void WriteAttributeUint(string name, uint value) => WriteNumbers(name, value);

    public void WriteAttributeBool(string name, bool value) => WriteAttribute(name, value ? "true" : "false");

    public void WriteAttributeVector2(Vector2 vector)
    {
        WriteAttributeFloat("x", vector.X);
        WriteAttributeFloat("y", vector.Y);
    }

    public void WriteAttributeVector3(Vector3 vector)
    {
        WriteAttributeVector2(vector.AsVector2());
        WriteAttributeFloat("z", vector.Z);
    }

    /// <summary>Red, green, blue and, unless the colour is opaque, its opacity.</summary>
    public void WriteAttributeColor(string name, Vector4 color) =>
        WriteNumbers<float>(name, GlobalTools.AreSimilars(color.W, 1) ? [color.X, color.Y, color.Z] : [color.X, color.Y, color.Z, color.W]);

    /// <inheritdoc cref="WriteAttributeColor"/>
    public void WriteAttributeColor32(string name, Color color) =>
        WriteNumbers<byte>(name, color.A == byte.MaxValue ? [color.R, color.G, color.B] : [color.R, color.G, color.B, color.A]);

    // Other readers turn a plain carriage return into a line feed, and in an attribute all white space into spaces.
    private static string EscapeText(string? text) =>
        (text ?? "").Replace("&", "&amp;").Replace("<", "&lt;").Replace(">", "&gt;").Replace("\r", "&#13;");

    private static string EscapeAttribute(string? text) => EscapeText(text).Replace("\"", "&quot;").Replace("\n", "&#10;").Replace("\t", "&#9;");

    [GeneratedRegex(@"-(?=-|\z)")]
    private static partial Regex HyphenEndingComment();

    private void WriteNumbers<T>(string name, params T[] numbers) where T : IFormattable =>
        WriteAttribute(name, string.Join(',', numbers.Select(number => number.ToString(null, CultureInfo.InvariantCulture))));

    private void ClosePendingStart()
    {
        if (m_bPendingStart)
            m_sData.Append('>');
        m_bPendingStart = false;
    }

    private void Indent(int depth)
    {
        if (formatting)
            m_sData.Append("\r\n").Append('\t', depth);
    }
}
