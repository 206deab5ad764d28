namespace Tovin.Ui;

/// <summary>
/// Breaks a short text into lines, between words and after their hyphens. A word is never spread over lines, which would leave scraps:
/// one that is longer than a line ends with dots, and so does what does not fit into the last line.
/// </summary>
internal sealed class TextFlow(double width, int lines, double space, Func<string, double> measure)
{
    private const string Dots = "…";

    private readonly List<Piece> _pieces = [];
    private int _line;

    public int lineCount => _line + 1;

    /// <summary>How far the last line reaches.</summary>
    public double end { get; private set; }

    private bool isInLastLine => _line == lines - 1;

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
        if (end > 0 && end + space + measure(word) > width && !isInLastLine)
            NextLine();
        var gap = end > 0 ? space : 0;
        if (end + gap + measure(word) + (isLast || !isInLastLine ? 0 : measure(Dots)) <= width)
        {
            Put(word, gap);
            return true;
        }
        if (!isInLastLine && word[..(word.IndexOf('-') + 1)] is { Length: > 1 } head && head != word && measure(head) <= width)
        {
            Put(head, 0);
            NextLine();
            return Add(word[head.Length..], isLast);
        }
        var start = CutLetters(word, width - end - gap);
        Put(start + Dots, start == "" ? 0 : gap);
        return !isInLastLine;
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

    private string CutLetters(string word, double room)
    {
        var count = Math.Clamp((int)(word.Length * room / measure(word)), 0, word.Length - 1);
        while (count > 0 && measure(word[..count] + Dots) > room)
            count--;
        return word[..count];
    }

    public readonly record struct Piece(string text, int line, double x);
}
