using System.Text.RegularExpressions;

namespace Tovin.Ui;

/// <summary>
/// Breaks a short text into lines: between words, in words that are longer than a line between syllables, as French divides them.
/// What does not fit into the last line is replaced by dots.
/// </summary>
internal sealed partial class TextFlow(double width, int lines, double space, Func<string, double> measure)
{
    private const string Dots = "…";
    private const string Vowel = "[aeiouyàâäéèêëîïôöùûüœæ]";
    private const string Consonant = "[bcdfghjklmnpqrstvwxzç]";

    private readonly List<Piece> _pieces = [];
    private int _line;

    public int lineCount => _line + 1;

    /// <summary>How far the last line reaches.</summary>
    public double end { get; private set; }

    public IReadOnlyList<Piece> Break(string text)
    {
        var words = text.Split(' ', StringSplitOptions.RemoveEmptyEntries);
        foreach (var (i, word) in words.Index())
        {
            if (!Add(word, i == words.Length - 1))
                break;
        }
        return _pieces;
    }

    /// <summary>False when there is no room for anything more.</summary>
    private bool Add(string word, bool isLast)
    {
        var gap = end > 0 ? space : 0;
        if (end > 0 && end + gap + measure(word) > width && _line < lines - 1)
        {
            gap = 0;
            NextLine();
        }
        while (end + gap + measure(word) + (isLast || _line < lines - 1 ? 0 : measure(Dots)) > width)
        {
            if (_line == lines - 1)
            {
                var start = CutLetters(word, width - end - gap, Dots);
                Put(start + Dots, start == "" ? 0 : gap);
                return false;
            }
            var head = CutSyllables(word);
            if (head != "")
                Put(WithHyphen(head), 0);
            else
                Put(head = CutLetters(word, width, ""), 0);
            word = word[head.Length..];
            NextLine();
        }
        Put(word, gap);
        return true;
    }

    private void Put(string text, double gap)
    {
        _pieces.Add(new Piece(text, _line, end + gap));
        end += gap + measure(text);
    }

    private void NextLine()
    {
        _line++;
        end = 0;
    }

    private string CutSyllables(string word) => Joints().Matches(word)
        .Select(joint => word[..(joint.Index + joint.Groups["end"].Length)])
        .LastOrDefault(head => head.Length > 1 && measure(WithHyphen(head)) <= width, "");

    private static string WithHyphen(string head) => head.EndsWith('-') ? head : head + "-";

    private string CutLetters(string word, double room, string mark)
    {
        var count = Math.Clamp((int)(word.Length * room / measure(word)), 0, word.Length - 1);
        while (count > 0 && measure(word[..count] + mark) > room)
            count--;
        return word[..(mark == "" ? Math.Max(1, count) : count)];
    }

    /// <summary>
    /// After a hyphen, and where a vowel is followed by the beginning of another syllable: one consonant, or two that are spoken as one.
    /// </summary>
    [GeneratedRegex($"(?<=-)|(?<={Vowel})(?<end>{Consonant}*?)(?:[bcdfgkptv][lr]|[cpst]h|gn|qu|{Consonant})(?={Vowel}\\w|é)", RegexOptions.IgnoreCase)]
    private static partial Regex Joints();

    public readonly record struct Piece(string text, int line, double x);
}
