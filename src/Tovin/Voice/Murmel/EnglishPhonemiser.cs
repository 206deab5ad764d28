/*
 * Turns English text into the phoneme ids of a Piper voice. The text is first cleaned, with line
 * breaks and hyphens made into pauses and numbers into words, then cut into sentences and tokens.
 * A word takes its reduced form, its entry in the CMUDict or the guess of SimpleG2P, in that
 * order, and becomes IPA symbols. These are matched to the voice's own phoneme map last, so the
 * same config has to serve both steps.
 */
using System.Text.RegularExpressions;

namespace Tovin.Voice;

/// <summary>Reads English with a dictionary, and by rules what that lacks.</summary>
public sealed partial class EnglishPhonemiser(CMUDict dict) : IPiperPhonemiser
{
    /// <summary>
    /// AH and ER are missing here because their sound depends on the stress, which ToIpa settles.
    /// </summary>
    private static readonly Dictionary<string, string[]> ARPAbetToIPAMap = Symbols.Table("""
        AA: ɑ; AE: æ; AO: ɔ; AW: a ʊ; AY: a ɪ; EH: ɛ; EY: e ɪ; IH: ɪ; IY: i; OW: o ʊ; OY: ɔ ɪ; UH: ʊ; UW: u;
        B: b; CH: t ʃ; D: d; DH: ð; F: f; G: ɡ; HH: h; JH: d ʒ; K: k; L: l; M: m; N: n; NG: ŋ; P: p; R: ɹ; S: s; SH: ʃ;
        T: t; TH: θ; V: v; W: w; Y: j; Z: z; ZH: ʒ
        """);

    /// <summary>Small words as they sound in the middle of a sentence.</summary>
    private static readonly Dictionary<string, string[]> ReducedWordMap = Symbols.Table(
        "and: ə n; of: ə v; to: t ə; for: f ə; the: ð ə; a: ə; was: w ə z; her: h ə; you: j ə ʊ", StringComparer.OrdinalIgnoreCase);

    /// <summary>What stands in, best first, for a symbol that a voice does not know.</summary>
    private static readonly Dictionary<string, string[]> IPAFallbackTokenExpansions = Symbols.Table("ɜ: ɚ ə ɹ; g: ɡ");

    public static int[] IPASymbolsToPhonemeIDs(PiperModelConfig config, IEnumerable<string> symbols)
    {
        var map = config.GetPhonemeIdMap();
        return config.ToIds(symbols.Select(symbol =>
            map.ContainsKey(symbol) ? symbol : IPAFallbackTokenExpansions.GetValueOrDefault(symbol)?.FirstOrDefault(map.ContainsKey) ?? symbol));
    }

    /// <summary>The way back, to look at what a model is given.</summary>
    public static List<string> PhonemeIDsToIPASymbols(PiperModelConfig config, int[] ids) =>
        [.. ids.SelectMany(id => config.GetPhonemeIdMap().Where(entry => entry.Value == id).Take(1).Select(entry => entry.Key))];

    public int[] TextToPhonemeIds(PiperModelConfig config, string text) => IPASymbolsToPhonemeIDs(config, TextToIPASymbols(config, text));

    public List<string> TextToIPASymbols(PiperModelConfig config, string text)
    {
        var map = config.GetPhonemeIdMap();
        List<string> symbols = [];
        // The dictionary writes "I'm" with the plain apostrophe; the program's own texts have the curly one.
        text = DigitsToWords.ReplaceNumbersWithWords(Hyphens().Replace(LineBreaks().Replace(text.Replace('’', '\''), " . "), " , "));
        AppendIfPresent(Symbols.Start);
        foreach (var sentence in SentenceEnd().Split(text))
        {
            // The group in Delimiter makes Split return the marks as well. Blank tokens must go,
            // or the word in "hello ," would not see that a pause comes next.
            var tokens = Delimiter().Split(sentence).Where(token => !string.IsNullOrWhiteSpace(token)).ToList();
            foreach (var (index, token) in tokens.Index())
            {
                if (!Symbols.IsPause(token))
                {
                    AppendWord(token, index + 1 < tokens.Count && Symbols.IsPause(tokens[index + 1]), symbols);
                    continue;
                }
                AppendIfPresent(token);
                // Added even when the voice has no symbol for the mark, since the word before a
                // pause brings no space and would run into the next one.
                if (symbols is not [.., Symbols.Space])
                    symbols.Add(Symbols.Space);
            }
        }
        Symbols.RemoveSpacesBeforePauses(symbols);
        AppendIfPresent(Symbols.End);
        return symbols;

        void AppendIfPresent(string symbol)
        {
            if (map.ContainsKey(symbol))
                symbols.Add(symbol);
        }
    }

    private static IEnumerable<string> ToIpa(string phoneme)
    {
        var stress = phoneme.FirstOrDefault(char.IsAsciiDigit);
        var name = string.Concat(phoneme.Where(letter => !char.IsAsciiDigit(letter)));
        string[] mark = stress switch { '1' => ["ˈ"], '2' => ["ˌ"], _ => [] };
        // Only a vowel with the main stress is long: IY1 gives ˈ i ː, IY0 just i.
        string[] length = stress == '1' && name.ToUpperInvariant() is "IY" or "UW" or "ER" or "AO" or "AA" ? ["ː"] : [];
        string[] sound = name.ToUpperInvariant() switch
        {
            "AH" => [stress == '1' ? "ʌ" : "ə"],
            "ER" => ["ɜ", .. length],
            _ => ARPAbetToIPAMap.TryGetValue(name, out var known) ? [.. known, .. length] : [name],
        };
        return mark.Concat(sound);
    }

    private void AppendWord(string word, bool isBeforePause, List<string> symbols)
    {
        // Before a pause a small word keeps its full sound, as "for" does in "What is it for?".
        if (!isBeforePause && ReducedWordMap.TryGetValue(word, out var reduced))
            symbols.AddRange(reduced);
        else
            symbols.AddRange(dict.TryGetPhonemes(word, out var phonemes) ? phonemes.SelectMany(ToIpa) : SimpleG2P.WordToPhonemes(word));
        if (!isBeforePause)
            symbols.Add(Symbols.Space);
    }

    [GeneratedRegex(@"[\r\n]+")]
    private static partial Regex LineBreaks();

    [GeneratedRegex("-+")]
    private static partial Regex Hyphens();

    [GeneratedRegex(@"(?<=[.!?])\s+")]
    private static partial Regex SentenceEnd();

    [GeneratedRegex("""(\s+|[,;:.!?()"]+)""")]
    private static partial Regex Delimiter();
}
