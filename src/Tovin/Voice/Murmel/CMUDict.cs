using System.Diagnostics.CodeAnalysis;

namespace Tovin.Voice;

/// <summary>
/// How English words are pronounced, from a text with one word and its phonemes a line. The entries are places in that text:
/// some hundred thousand small objects would make the collector hold up the window.
/// </summary>
public sealed class CMUDict
{
    private readonly Dictionary<ReadOnlyMemory<char>, ReadOnlyMemory<char>> _dict;

    public CMUDict(string text)
    {
        _dict = new(text.AsSpan().Count('\n'), new WordComparer());
        foreach (var range in text.AsSpan().SplitAny('\n', '\r'))
        {
            var line = text.AsMemory(range).Trim();
            if (!line.Span.StartsWith(";;;") && line.Span.IndexOf(' ') is > 0 and var blank)
                _dict.TryAdd(line[..blank], line[blank..]);
        }
        AppLog.Info($"Loaded {_dict.Count} entries from CMUDict.");
    }

    public bool TryGetPhonemes(string word, [NotNullWhen(true)] out string[]? phonemes)
    {
        phonemes = _dict.TryGetValue(word.AsMemory(), out var found) ? found.ToString().Split(' ', StringSplitOptions.RemoveEmptyEntries) : null;
        return phonemes != null;
    }

    private sealed class WordComparer : IEqualityComparer<ReadOnlyMemory<char>>
    {
        public bool Equals(ReadOnlyMemory<char> x, ReadOnlyMemory<char> y) => x.Span.Equals(y.Span, StringComparison.OrdinalIgnoreCase);

        public int GetHashCode(ReadOnlyMemory<char> word) => string.GetHashCode(word.Span, StringComparison.OrdinalIgnoreCase);
    }
}
