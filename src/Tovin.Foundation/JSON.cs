using System.Buffers;
using System.Globalization;
using System.Text;

namespace Tovin.Foundation;

/// <summary>
/// The one reader and writer of JSON. An object is a <c>Dictionary&lt;string, object?&gt;</c> in the order of the text,
/// an array a <c>List&lt;object?&gt;</c>; numbers are <c>long</c> or <c>double</c>.
/// </summary>
public static partial class JSON
{
    /// <summary>When the library, which can read a text in slices, pauses: after a number of values, or when a time budget is spent.</summary>
    public enum AsyncMethod { Cycles, TaskRegulator }

    /// <summary>
    /// Reads a text. Missing or repeated commas are forgiven, and an object or array that cannot be read is null.
    /// </summary>
    /// <exception cref="FormatException">A malformed character escape, or a text nested too deeply.</exception>
    public static object? Deserialize(string? sJSON) =>
        string.IsNullOrEmpty(sJSON) ? null : new Parser(sJSON).Parse();

    /// <param name="bPretty">Puts each member of an object on a line of its own, indented with tabs.</param>
    public static string Serialize(object? obj, bool bPretty = false) => new Serializer(bPretty).Serialize(obj);

    /// <summary>Reads one text from its first character to the end of its first value.</summary>
    internal class Parser(string text)
    {
        internal enum Token { None, ObjectStart, ObjectEnd, ArrayStart, ArrayEnd, Colon, Comma, String, Number, True, False, Null }

        // Deep enough for a saved scene, and far from the end of the stack.
        private protected const int MaxDepth = 512;

        private static readonly SearchValues<char> WordEnds = SearchValues.Create(
            "{}[],:\" \t\r\n\v\f\u0085\u00a0\u1680\u2000\u2001\u2002\u2003\u2004\u2005\u2006\u2007\u2008\u2009\u200a\u2028\u2029\u202f\u205f\u3000");
        private static readonly SearchValues<char> StringSpecials = SearchValues.Create("\"\\");

        // The members of a long list repeat the same few keys: each is kept once.
        private readonly HashSet<string>.AlternateLookup<ReadOnlySpan<char>> _keys =
            new HashSet<string>(StringComparer.Ordinal).GetAlternateLookup<ReadOnlySpan<char>>();

        private protected int _position;
        private protected int _depth;

        public object? Parse() => ParseValue(ReadToken());

        private protected object? ParseValue(Token token)
        {
            switch (token)
            {
                case Token.ObjectStart:
                case Token.ArrayStart:
                    if (++_depth > MaxDepth)
                        throw new FormatException("The JSON text is nested too deeply.");
                    object? container = token == Token.ObjectStart ? ParseObject() : ParseArray();
                    _depth--;
                    return container;
                case Token.String: return ParseString();
                case Token.Number: return ParseNumber();
                case Token.True: return true;
                case Token.False: return false;
                default: return null;
            }
        }

        private Dictionary<string, object?>? ParseObject()
        {
            var members = new Dictionary<string, object?>();
            while (true)
            {
                switch (ReadToken())
                {
                    case Token.Comma:
                        continue;
                    case Token.ObjectEnd:
                        return members;
                    case Token.String:
                        var key = ParseString(isKey: true);
                        if (ReadToken() != Token.Colon)
                            return null;
                        members[key] = ParseValue(ReadToken());
                        continue;
                    default:
                        return null;
                }
            }
        }

        private List<object?>? ParseArray()
        {
            var elements = new List<object?>();
            while (true)
            {
                var token = ReadToken();
                switch (token)
                {
                    case Token.Comma:
                        continue;
                    case Token.ArrayEnd:
                        return elements;
                    case Token.None:
                        return null;
                    default:
                        elements.Add(ParseValue(token));
                        continue;
                }
            }
        }

        /// <summary>Reads the next token; of strings only the opening quote, of numbers nothing.</summary>
        private protected Token ReadToken()
        {
            while (_position < text.Length && char.IsWhiteSpace(text[_position]))
                _position++;
            if (_position == text.Length)
                return Token.None;

            var token = text[_position] switch
            {
                '{' => Token.ObjectStart,
                '}' => Token.ObjectEnd,
                '[' => Token.ArrayStart,
                ']' => Token.ArrayEnd,
                ':' => Token.Colon,
                ',' => Token.Comma,
                '"' => Token.String,
                '-' or (>= '0' and <= '9') => Token.Number,
                _ => Token.None,
            };
            if (token == Token.None)
            {
                return ReadUntil(WordEnds) switch
                {
                    "true" => Token.True,
                    "false" => Token.False,
                    "null" or "NaN" => Token.Null,
                    _ => Token.None,
                };
            }
            if (token != Token.Number)
                _position++;
            return token;
        }

        private object? ParseNumber()
        {
            var word = ReadUntil(WordEnds);
            if (long.TryParse(word, NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out var integer))
                return integer;
            if (!double.TryParse(word, NumberStyles.Float, CultureInfo.InvariantCulture, out var number))
                return 0L;
            return double.IsFinite(number) ? number : null;
        }

        private protected string ParseString(bool isKey = false)
        {
            var run = ReadUntil(StringSpecials);
            if (_position == text.Length || text[_position] == '"')
            {
                _position = Math.Min(_position + 1, text.Length);
                return isKey ? KeepKey(run) : run.ToString();
            }

            var builder = new StringBuilder().Append(run);
            while (_position < text.Length && text[_position++] == '\\')
            {
                AppendEscaped(builder);
                builder.Append(ReadUntil(StringSpecials));
            }
            return builder.ToString();
        }

        private ReadOnlySpan<char> ReadUntil(SearchValues<char> ends)
        {
            var rest = text.AsSpan(_position);
            var length = rest.IndexOfAny(ends);
            var run = length < 0 ? rest : rest[..length];
            _position += run.Length;
            return run;
        }

        private void AppendEscaped(StringBuilder builder)
        {
            if (_position == text.Length)
                return;
            var unit = text[_position++];
            switch (unit)
            {
                case '"' or '\\' or '/': builder.Append(unit); break;
                case 'b': builder.Append('\b'); break;
                case 'f': builder.Append('\f'); break;
                case 'n': builder.Append('\n'); break;
                case 'r': builder.Append('\r'); break;
                case 't': builder.Append('\t'); break;
                case 'u':
                    var digits = text.AsSpan(_position, Math.Min(4, text.Length - _position));
                    if (digits.Length < 4 || !ushort.TryParse(digits, NumberStyles.AllowHexSpecifier, CultureInfo.InvariantCulture, out var code))
                        throw new FormatException("The JSON text has a malformed character escape.");
                    builder.Append((char)code);
                    _position += 4;
                    break;
            }
        }

        private string KeepKey(ReadOnlySpan<char> key)
        {
            if (!_keys.TryGetValue(key, out var kept))
            {
                kept = key.ToString();
                _keys.Set.Add(kept);
            }
            return kept;
        }
    }
}
