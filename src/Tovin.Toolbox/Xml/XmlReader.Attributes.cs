using System.Globalization;
using System.Numerics;
using Avalonia.Media;
using Tovin.Foundation;
using Tovin.Toolbox.Global;

namespace Tovin.Toolbox.Xml;

// An attribute that is missing or empty gives the default; a number that cannot be read gives 0.
public sealed partial class XmlReader
{
    public string[] GetAttributeNames() => Parser.GetAttributeNames();

    public string[] GetAttributeValues() => Parser.GetAttributeValues();

    public string? GetAttribute(string name, string? defaultValue = null) => Parser.GetAttribute(name) is { Length: > 0 } text ? text : defaultValue;

    public float GetAttributeFloat(string name, float defaultValue) => GetAttribute(name) is { } text ? ParseTools.ParseFloatSafe(text) : defaultValue;

    public int GetAttributeInt(string name, int defaultValue) => GetAttribute(name) is { } text ? ParseTools.ParseIntSafe(text) : defaultValue;

    public uint GetAttributeUint(string name, uint defaultValue) => GetAttribute(name) is { } text ? ParseTools.ParseUIntSafe(text) : defaultValue;

    public bool GetAttributeBool(string name, bool defaultValue) => GlobalTools.ReadBool(GetAttribute(name), defaultValue);

    public T GetAttributeEnum<T>(string name, T defaultValue) where T : struct, Enum => ParseTools.ParseEnumSafe(GetAttribute(name), defaultValue);

    public Vector2 GetAttributeVector2(Vector2 defaultValue) => new(GetAttributeFloat("x", defaultValue.X), GetAttributeFloat("y", defaultValue.Y));

    public Vector3 GetAttributeVector3(Vector3 defaultValue) =>
        new(GetAttributeVector2(defaultValue.AsVector2()), GetAttributeFloat("z", defaultValue.Z));

    /// <summary>Red, green, blue and opacity from 0 to 1, or one grey. Without the attribute, the one with "32" after its name is read.</summary>
    public Vector4 GetAttributeColor(string name, Vector4 defaultValue)
    {
        if (GetAttribute(name) is not { } text)
            return ToChannels(GetAttributeColor32(name + "32", ToBytes(defaultValue)));

        return Array.ConvertAll(text.Split(','), part => ParseTools.ParseFloatSafe(part)) switch
        {
            [var grey] => new Vector4(grey, grey, grey, 1),
            [var r, var g, var b] => new Vector4(r, g, b, 1),
            [var r, var g, var b, var a, ..] => new Vector4(r, g, b, a),
            _ => defaultValue,
        };
    }

    /// <summary>Red, green, blue and opacity from 0 to 255, or one grey.</summary>
    /// <exception cref="FormatException">The grey is no byte.</exception>
    public Color GetAttributeColor32(string name, Color defaultValue) => GetAttribute(name)?.Split(',').Select(ParseByte).ToArray() switch
    {
        [{ } grey] => new Color(255, grey, grey, grey),
        [null] => throw new FormatException($"The attribute {name} is no number from 0 to 255."),
        [var r, var g, var b] => new Color(255, r ?? 0, g ?? 0, b ?? 0),
        [var r, var g, var b, var a, ..] => new Color(a ?? 0, r ?? 0, g ?? 0, b ?? 0),
        _ => defaultValue,
    };

    /// <summary>An opaque colour written as RRGGBB.</summary>
    /// <exception cref="FormatException">The text is no hexadecimal number of 32 bits.</exception>
    public Vector4 GetAttributeColorHex(string name, Vector4 defaultValue)
    {
        if (GetAttribute(name) is not { } text)
            return defaultValue;
        var digits = text is ['0', 'x' or 'X', .. var rest] ? rest : text;
        return uint.TryParse(digits, NumberStyles.HexNumber, CultureInfo.InvariantCulture, out var rgb)
            ? ToChannels(Color.FromUInt32(0xFF000000 | rgb))
            : throw new FormatException($"The attribute {name} is no hexadecimal colour.");
    }

    private static byte? ParseByte(string text) => byte.TryParse(text, CultureInfo.InvariantCulture, out var value) ? value : null;

    private static Vector4 ToChannels(Color color) => new Vector4(color.R, color.G, color.B, color.A) / 255;

    private static Color ToBytes(Vector4 color)
    {
        var bytes = Vector4.Round(Vector4.Clamp(color, Vector4.Zero, Vector4.One) * 255);
        return new Color((byte)bytes.W, (byte)bytes.X, (byte)bytes.Y, (byte)bytes.Z);
    }
}
