/*
 * Turns a tree of values into JSON text by walking it recursively. JSON.Serialize makes a new
 * instance for each call; WriteValue picks the written form by the runtime type, and objects and
 * arrays call it again for their contents. The methods append to one shared builder, so the order
 * of calls is the order of the text. The depth counts open objects, not arrays: OpenObject raises
 * it, CloseObject lowers it, and NewLine turns it into tabs when the text is to be pretty.
 */
using System.Collections;
using System.Globalization;
using System.Numerics;
using System.Text;

namespace Tovin.Foundation;

public static partial class JSON
{
    /// <summary>Writes one value as text.</summary>
    private sealed class Serializer(bool pretty)
    {
        private readonly StringBuilder _builder = new();
        private int _depth;

        /// <summary>
        /// The builder is never emptied, so an instance serves for one call; a second would return
        /// the first text with the new one after it.
        /// </summary>
        public string Serialize(object? value)
        {
            WriteValue(value);
            return _builder.ToString();
        }

        private void WriteValue(object? value)
        {
            // Strings and maps can be enumerated too, so their cases must stand before
            // IEnumerable, which would take them for arrays.
            switch (value)
            {
                case null:
                // JSON has no number for these, so they read back as null.
                case double.NaN or double.PositiveInfinity or double.NegativeInfinity:
                case float.NaN or float.PositiveInfinity or float.NegativeInfinity:
                    _builder.Append("null");
                    break;
                case string text:
                    WriteString(text);
                    break;
                case bool flag:
                    _builder.Append(flag ? "true" : "false");
                    break;
                case Enum:
                    // A value without a matching name gives its digits, also in quotes.
                    WriteString(value.ToString()!);
                    break;
                case byte or sbyte or short or ushort or int or uint or long or ulong or float or double or decimal:
                    // The invariant culture keeps the decimal separator a dot on every computer. A
                    // double of 1.0 is written as 1, which the Parser reads back as a long.
                    _builder.Append(CultureInfo.InvariantCulture, $"{value}");
                    break;
                case Vector2 vector:
                    WriteVector2(vector);
                    break;
                case Vector3 vector:
                    WriteObject(new Dictionary<string, float> { ["x"] = vector.X, ["y"] = vector.Y, ["z"] = vector.Z });
                    break;
                case IDictionary map:
                    WriteObject(map);
                    break;
                case IEnumerable list:
                    WriteArray(list);
                    break;
                default:
                    WriteString(Convert.ToString(value, CultureInfo.InvariantCulture)!);
                    break;
            }
        }

        private void WriteObject(IDictionary map)
        {
            OpenObject();
            WriteMembers(map);
            CloseObject();
        }

        /// <summary>Stored documents hold a plane vector inside an array, with an empty line after its members.</summary>
        private void WriteVector2(Vector2 vector)
        {
            _builder.Append('[');
            OpenObject();
            WriteMembers(new Dictionary<string, float> { ["x"] = vector.X, ["y"] = vector.Y });
            NewLine();
            CloseObject();
            _builder.Append(']');
        }

        private void OpenObject()
        {
            // The break comes before the brace, so pretty text starts with an empty line when its
            // outermost value is an object.
            NewLine();
            _builder.Append('{');
            _depth++;
        }

        /// <summary>
        /// Walking the map as an IDictionary yields DictionaryEntry whatever its key type; an
        /// integer key 5 is written as "5".
        /// </summary>
        private void WriteMembers(IDictionary map)
        {
            var separator = "";
            foreach (DictionaryEntry member in map)
            {
                _builder.Append(separator);
                NewLine();
                WriteString(Convert.ToString(member.Key, CultureInfo.InvariantCulture)!);
                _builder.Append(':');
                WriteValue(member.Value);
                separator = ",";
            }
            // No member has broken the line here; together with the break in CloseObject this
            // leaves an empty line between the braces.
            if (pretty && map.Count == 0)
                _builder.Append('\n');
        }

        private void CloseObject()
        {
            // Lowered before the break, so that the closing brace is indented like its opening
            // one.
            _depth--;
            NewLine();
            _builder.Append('}');
        }

        private void NewLine()
        {
            if (pretty)
                _builder.Append('\n').Append('\t', _depth);
        }

        /// <summary>
        /// Adds no breaks or indentation of its own, even when pretty; those inside an array come
        /// from the objects it holds.
        /// </summary>
        private void WriteArray(IEnumerable list)
        {
            var separator = "";
            _builder.Append('[');
            foreach (var element in list)
            {
                _builder.Append(separator);
                WriteValue(element);
                separator = ",";
            }
            _builder.Append(']');
        }

        private void WriteString(string text)
        {
            _builder.Append('"');
            foreach (var unit in text)
            {
                switch (unit)
                {
                    case '"': _builder.Append("\\\""); break;
                    case '\\': _builder.Append("\\\\"); break;
                    case '\b': _builder.Append("\\b"); break;
                    case '\f': _builder.Append("\\f"); break;
                    case '\n': _builder.Append("\\n"); break;
                    case '\r': _builder.Append("\\r"); break;
                    case '\t': _builder.Append("\\t"); break;
                    case >= ' ' and <= '~': _builder.Append(unit); break;
                    default: _builder.Append("\\u").Append(((int)unit).ToString("x4", CultureInfo.InvariantCulture)); break;
                }
            }
            _builder.Append('"');
        }
    }
}
