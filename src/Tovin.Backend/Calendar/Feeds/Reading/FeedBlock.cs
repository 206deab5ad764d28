using System.Text;
using System.Text.RegularExpressions;

namespace Tovin.Backend;

/// <summary>One line of a calendar file: <c>NAME;PARAMETER=…:value</c>.</summary>
sealed partial record FeedLine(string Name, string Parameters, string Value)
{
    /// <summary>The value as a text for people.</summary>
    public string Text => Escape().Replace(Value, match => match.ValueSpan[1] is 'n' or 'N' ? "\n" : match.Value[1..]);

    /// <summary>Null for what is no such line. Within quotes a colon belongs to its parameter.</summary>
    public static FeedLine? Read(ReadOnlySpan<char> line)
    {
        var (nameEnd, isQuoted) = (line.IndexOfAny(';', ':'), false);
        for (var index = nameEnd; index > 0 && index < line.Length; index++)
        {
            isQuoted ^= line[index] == '"';
            if (line[index] == ':' && !isQuoted)
                return new(line[..nameEnd].Trim().ToString().ToUpperInvariant(), line[nameEnd..index].ToString(), line[(index + 1)..].ToString());
        }
        return null;
    }

    public string? Parameter(string name) => ParameterForm().Matches(Parameters)
        .FirstOrDefault(match => match.Groups["name"].Value.Equals(name, StringComparison.OrdinalIgnoreCase))?.Groups["value"].Value;

    [GeneratedRegex(@"\\[\\;,nN]")]
    private static partial Regex Escape();

    [GeneratedRegex(""";(?<name>[^=;]+)=(?:"(?<value>[^"]*)"|(?<value>[^;]*))""")]
    private static partial Regex ParameterForm();
}

/// <summary>
/// What stands between a <c>BEGIN</c> and its <c>END</c>. Values stay texts until somebody asks for them, so that an odd line
/// costs no more than itself.
/// </summary>
sealed partial class FeedBlock(string kind)
{
    public string Kind => kind;

    public List<FeedLine> Lines { get; } = [];

    public FeedLine? this[string name] => Lines.Find(line => line.Name == name);

    public IEnumerable<FeedLine> All(string name) => Lines.Where(line => line.Name == name);

    public string Text(string name) => this[name]?.Text ?? "";

    /// <summary>Joins folded lines before the bytes become letters: some programs fold in the middle of a letter.</summary>
    public static byte[] Unfold(byte[] bytes) => Encoding.Latin1.GetBytes(Unfold(Encoding.Latin1.GetString(bytes)));

    /// <summary>All blocks in the order in which they begin, inner ones included.</summary>
    /// <exception cref="FormatException">This is no calendar, or one that was cut off: its missing events would count as cancelled.</exception>
    public static List<FeedBlock> ReadAll(string text)
    {
        var (blocks, open, isWhole, isLikeWhole) = (new List<FeedBlock>(), new Stack<FeedBlock>(), false, false);
        foreach (var characters in Unfold(text).Split(['\n', '\r'], StringSplitOptions.RemoveEmptyEntries))
        {
            isLikeWhole = blocks.Count > 1 && open.Count == 1 && MisspeltEnd().IsMatch(characters);
            if (FeedLine.Read(characters) is not { } line)
                continue;
            if (line.Name == "BEGIN")
            {
                blocks.Add(new(line.Value.Trim().ToUpperInvariant()));
                open.Push(blocks[^1]);
                isWhole &= blocks[^1].Kind != "VCALENDAR";
            }
            else if (line.Name == "END")
            {
                open.TryPop(out _);
                isWhole |= line.Value.Trim().Equals("VCALENDAR", StringComparison.OrdinalIgnoreCase);
            }
            else if (open.TryPeek(out var block))
            {
                block.Lines.Add(line);
            }
        }
        return isWhole || isLikeWhole ? blocks : throw new FormatException("No whole calendar.");
    }

    /// <summary>Blank lines go first: what follows them may belong to the line before.</summary>
    private static string Unfold(string text) => BlankLine().Replace(text.Replace("\r\n", "\n"), "").Replace("\n ", "").Replace("\n\t", "");

    [GeneratedRegex(@"\n[ \t]*(?=\n)")]
    private static partial Regex BlankLine();

    /// <summary>As a last line after all events this can only be the end of the calendar.</summary>
    [GeneratedRegex("^END|CALENDAR", RegexOptions.IgnoreCase)]
    private static partial Regex MisspeltEnd();
}
