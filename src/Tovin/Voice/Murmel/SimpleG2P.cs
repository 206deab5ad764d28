/*
 * Walks through a word from left to right, replaces the longest letter pattern it finds in Rules
 * by that pattern's sounds, and puts at most one stress mark into the list on the way.
 */
namespace Tovin.Voice;

/// <summary>Guesses from its letters how an English word sounds.</summary>
public static class SimpleG2P
{
    private const int LongestPattern = 4;
    private const string VowelSounds = "aeiouɑɒɛɜɪʊːə";

    private static readonly Dictionary<string, string[]> Rules = Symbols.Table("""
        tion: ʃ ə n; sion: ʒ ə n; cian: ʃ ə n; ture: t ʃ ə; sure: ʒ ə; igh: a ɪ; ear: ɪ ə; air: e ə; ph: f;
        ai: e ɪ; ay: e ɪ; ei: i ː; ie: a ɪ; oa: o ʊ; oo: u ː; ou: a ʊ; ow: a ʊ; oy: ɔ ɪ;
        ar: ɑː; or: ɔː; er: ɜː; ur: ɜː; ir: ɜː; ch: t ʃ; sh: ʃ; th: θ; ng: ŋ; wh: w;
        a: æ; e: ɛ; i: ɪ; o: ɒ; u: ʌ; x: k s; c: k; g: ɡ; j: d ʒ; q: k; y: j
        """);

    public static List<string> WordToPhonemes(string word)
    {
        word = word.ToLowerInvariant();
        // Groups are counted from 1, so "helicopter" with its four vowel letters gives 2 and the
        // mark goes before the sound of "i". With fewer than three vowel letters no group matches.
        var (stressedGroup, group) = (word.Count("aeiou".Contains) - 2, 0);
        List<string> symbols = [];
        for (var at = 0; at < word.Length;)
        {
            var length = Math.Min(LongestPattern, word.Length - at);
            while (length > 1 && !Rules.ContainsKey(word.Substring(at, length)))
                length--;
            var letters = word.Substring(at, length);
            if (Rules.TryGetValue(letters, out var sounds) && sounds.Any(sound => sound.Any(VowelSounds.Contains)) && ++group == stressedGroup)
                symbols.Add("ˈ");
            // A letter without a rule stands for itself.
            symbols.AddRange(sounds ?? [letters]);
            at += length;
        }
        return symbols;
    }
}
