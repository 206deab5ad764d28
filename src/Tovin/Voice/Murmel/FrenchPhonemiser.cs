using System.Text.RegularExpressions;

namespace Tovin.Voice;

/// <summary>Reads French with a small lexicon and rules for the letters, the longest first.</summary>
public sealed partial class FrenchPhonemiser : IPiperPhonemiser
{
    private const string Vowels = "aeiouyàâäéèêëîïôöùûüœæ";
    private const string Softening = "eiyèéê";

    public static List<string> TextToIpa(string? text)
    {
        List<string> symbols = [Symbols.Start];
        text = new string([.. (text ?? "").Where(letter => !char.IsSurrogate(letter) && letter < '\uFFFE')]).Normalize(); // which refuses half an emoji
        text = FrenchNumbers.ReplaceNumbersWithWords(LineBreaks().Replace(text, " . ")).Replace('-', ' ');
        foreach (var token in Delimiter().Split(text).Where(token => !string.IsNullOrWhiteSpace(token)))
        {
            if (Symbols.IsPause(token))
                symbols.Add(token);
            else
                WordToIpa(token.ToLowerInvariant(), symbols);
            symbols.Add(Symbols.Space);
        }
        Symbols.RemoveSpacesBeforePauses(symbols);
        symbols.Add(Symbols.End);
        return symbols;
    }

    public int[] TextToPhonemeIds(PiperModelConfig config, string text) => config.ToIds(TextToIpa(text));

    private static void WordToIpa(string word, List<string> symbols)
    {
        word = HandleElisions(word, symbols);
        if (FrenchLexicon.CommonWords.TryGetValue(word, out var known))
        {
            symbols.AddRange(known);
            return;
        }
        for (var at = 0; at < word.Length;)
        {
            var (length, sounds) = MatchAt(word, at);
            symbols.AddRange(Symbols.Of(sounds));
            at += length;
        }
    }

    /// <summary>Reads what stands before the first apostrophe, and gives the rest.</summary>
    private static string HandleElisions(string word, List<string> symbols)
    {
        var apostrophe = word.IndexOfAny(['\'', '’']);
        if (apostrophe <= 0 || apostrophe == word.Length - 1)
            return word;
        if (FrenchLexicon.Elisions.TryGetValue(word[..apostrophe], out var known))
            symbols.AddRange(known);
        else
            WordToIpa(word[..apostrophe], symbols);
        return word[(apostrophe + 1)..];
    }

    private static (int Length, string Sounds) MatchAt(string word, int at) =>
        word.AsSpan(at).StartsWith("eaux") ? (4, "o")
        : MatchThree(word, at) is { } three ? (3, three)
        : MatchTwo(word, at) is { } two ? (2, two)
        : (1, MatchOne(word, at));

    private static string? MatchThree(string word, int at) => at + 3 > word.Length ? null : word.AsSpan(at, 3) switch
    {
        "ain" or "ein" when IsNasal(word, at + 3) => "ɛ ~",
        "gne" when at + 3 == word.Length => "ɲ",
        "eau" => "o",
        "ill" when FrenchLexicon.WithSoundedL.Any(start => word.StartsWith(start, StringComparison.Ordinal)) => "i l",
        "ill" => at == 0 || IsVowel(word, at - 1) ? "j" : "i j",
        "oin" => "w ɛ ~",
        "quo" => "k ɔ",
        "qua" => "k a",
        _ => null,
    };

    private static string? MatchTwo(string word, int at) => at + 2 > word.Length ? null : word.AsSpan(at, 2) switch
    {
        "ie" when at + 2 == word.Length => "i",
        "er" when at + 2 == word.Length && at > 0 => "e",
        "ei" or "ai" or "aî" => "ɛ",
        "gn" => "ɲ",
        "th" => "t",
        "ph" => "f",
        "au" => "o",
        "qu" => "k",
        "ou" or "où" => "u",
        "ch" => "ʃ",
        "nn" => "n",
        "mm" => "m",
        "eu" or "œu" => at + 2 == word.Length || IsVowel(word, at + 2) ? "ø" : "œ",
        "oy" => "w a j",
        "oi" => "w a",
        _ when !IsNasal(word, at + 2) => null,
        "an" or "am" or "en" or "em" => "ɑ ~",
        "in" or "im" or "yn" or "ym" => "ɛ ~",
        "un" or "um" => "œ ~",
        "on" or "om" => "ɔ ~",
        _ => null,
    };

    private static string MatchOne(string word, int at)
    {
        var isLast = at == word.Length - 1;
        var next = isLast ? '\0' : word[at + 1];
        return word[at] switch
        {
            'd' or 'e' or 'p' or 's' or 't' or 'x' or 'z' when isLast => "",
            'a' or 'à' or 'â' or 'ä' => "a",
            'c' => Softening.Contains(next) ? "s" : "k",
            'ç' => "s",
            'e' => word.AsSpan(at + 1) is "s" || !IsClosedSyllableEnd(word, at) ? "ə" : "ɛ",
            'é' or 'æ' => "e",
            'è' or 'ê' or 'ë' => "ɛ",
            'g' => Softening.Contains(next) ? "ʒ" : "ɡ",
            'i' or 'y' => IsVowel(word, at + 1) ? "j" : "i",
            'î' or 'ï' => "i",
            'j' => "ʒ",
            'q' => "k",
            'l' => isLast && at > 0 && word[at - 1] == 'i' ? "" : "l",
            'o' => isLast || IsVowel(word, at + 1) ? "o" : "ɔ",
            'ô' or 'ö' => "o",
            'r' => "ʁ",
            's' => IsVowel(word, at - 1) && IsVowel(word, at + 1) ? "z" : "s",
            'u' => next == 'i' ? "ɥ" : "y",
            'ù' or 'û' or 'ü' => "y",
            'x' => "k s",
            'b' or 'd' or 'f' or 'k' or 'm' or 'n' or 'p' or 't' or 'v' or 'w' or 'z' or 'œ' => word[at].ToString(),
            _ => "",
        };
    }

    private static bool IsVowel(string word, int at) => at >= 0 && at < word.Length && Vowels.Contains(word[at]);

    /// <summary>Whether the n or m before this place makes its vowel nasal: not before a vowel, nor when it is doubled.</summary>
    private static bool IsNasal(string word, int after) => after == word.Length || (!IsVowel(word, after) && word[after] != word[after - 1]);

    private static bool IsClosedSyllableEnd(string word, int at) =>
        at + 1 < word.Length && !IsVowel(word, at + 1) && (!IsVowel(word, at + 2) || at + 2 == word.Length - 1);

    [GeneratedRegex(@"[\r\n]+")]
    private static partial Regex LineBreaks();

    [GeneratedRegex("""(\s+|[,;:.!?()"])""")]
    private static partial Regex Delimiter();
}
