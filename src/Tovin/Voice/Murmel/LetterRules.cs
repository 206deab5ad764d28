using System.Text.RegularExpressions;

namespace Tovin.Voice;

/// <summary>
/// How the letters of a language sound, from a table of "before&lt;letters&gt;after: sounds". Of the rules that fit a place in a word, the
/// first counts. All three are regular expressions, in which [V] is a vowel, N a place where the n before it only colours its vowel,
/// and F an ending before which a French e falls silent.
/// </summary>
internal sealed class LetterRules(string table)
{
    private const string Vowels = "aeiouyàâäéèêëîïôöùûüœæ";

    private readonly ILookup<char, Rule> _byLetter = table.Split(';', StringSplitOptions.TrimEntries).Select(Parse)
        .SelectMany(rule => rule.First.Select(letter => (letter, rule.Rule))).ToLookup(entry => entry.letter, entry => entry.Rule);

    /// <summary>Appends the sounds of a word in small letters.</summary>
    public void Read(string word, List<string> symbols)
    {
        for (var at = 0; at < word.Length;)
        {
            var (length, sounds) = _byLetter[word[at]].Select(rule => (rule.Letters.Match(word, at).Length, rule.Sounds))
                .FirstOrDefault(match => match.Length > 0, (1, []));
            symbols.AddRange(sounds);
            at += length;
        }
    }

    private static (string First, Rule Rule) Parse(string entry)
    {
        var parts = entry.Split('<', '>', ':');
        var first = parts[1][0] == '[' ? parts[1][1..parts[1].IndexOf(']')] : parts[1][..1];
        var pattern = $"\\G(?<={parts[0]}){parts[1]}(?={parts[2]})"
            .Replace("N", "(?![Vhn])").Replace("F", "(ment|r(a|ai|ait|aient|on|ont|ez|ion|iez))$").Replace("V", Vowels);
        return (first, new(new Regex(pattern, RegexOptions.CultureInvariant), Symbols.Of(parts[3])));
    }

    private sealed record Rule(Regex Letters, string[] Sounds);
}
