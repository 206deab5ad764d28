using System.Text;
using System.Text.RegularExpressions;

namespace Tovin.Voice;

/// <summary>Reads French with a small lexicon, and with rules for the letters of all other words.</summary>
public sealed partial class FrenchPhonemiser : IPiperPhonemiser
{
    public static List<string> TextToIpa(string? text)
    {
        List<string> symbols = [Symbols.Start];
        text = new string([.. (text ?? "").Where(letter => !char.IsSurrogate(letter) && letter < '\uFFFE')]).Normalize(); // which refuses half an emoji
        var isShouted = !text.Any(char.IsLower);
        text = ForeignLetter().Replace(text, letter => letter.Value.Normalize(NormalizationForm.FormD)[..1]);
        text = MissingApostrophe().Replace(AddressPoint().Replace(text, " point "), "'"); // before "L1" becomes "L un"
        text = LinkingZ().Replace(LinkingT().Replace(FrenchNumbers.ReplaceNumbersWithWords(LineBreaks().Replace(text, " . ")), " t"), " z'");
        text = Gaps().Replace(text, " ");
        text = Wires().Replace(AllThe().Replace(Feel().Replace(text, "sent"), "tout"), "fil");
        text = Beginning().Replace(Possessive().Replace(text, "s"), letter => letter.Value.ToLowerInvariant()); // so that a capital tells a name
        string? link = null;
        foreach (var token in Delimiter().Split(text).Where(token => !string.IsNullOrWhiteSpace(token)))
        {
            if (link != null && StartsWithVowel().IsMatch(token))
                symbols.Insert(symbols.Count - 1, link);
            if (Symbols.IsPause(token))
                symbols.Add(token);
            else
                WordToIpa(token, isShouted, symbols);
            symbols.Add(Symbols.Space);
            var word = token[(token.LastIndexOfAny(['\'', '’']) + 1)..];
            link = FrenchLexicon.IsSpelled(word) ? null : FrenchLexicon.Links.GetValueOrDefault(word.ToLowerInvariant());
        }
        Symbols.RemoveSpacesBeforePauses(symbols);
        symbols.Add(Symbols.End);
        return symbols;
    }

    public int[] TextToPhonemeIds(PiperModelConfig config, string text) => config.ToIds(TextToIpa(text));

    private static void WordToIpa(string word, bool isShouted, List<string> symbols)
    {
        word = HandleElisions(word, isShouted, symbols);
        var small = word.ToLowerInvariant();
        small = FrenchLexicon.Respelled.GetValueOrDefault(small) ?? FrenchLexicon.Respelled.GetValueOrDefault(small.TrimEnd('s'), small);
        if (FrenchLexicon.IsSpelled(word) || (word != "Y" && FrenchLexicon.Letters.ContainsKey(word)))
            Spell(word, symbols);
        else if (FrenchLexicon.CommonWords.TryGetValue(small, out var known))
            symbols.AddRange(known);
        else if (!isShouted && Abbreviation().IsMatch(word) && !FrenchLexicon.IsReadInCapitals(small))
            Spell(word, symbols);
        else if (FrenchLexicon.CommonWords.TryGetValue(small.TrimEnd('s'), out known)
            || (small.Length > 1 && FrenchLexicon.Elisions.TryGetValue(small, out known)))
            symbols.AddRange(known);
        else if (EnglishWords.TryRead(small, symbols))
            return;
        else if (Unpronounceable().IsMatch(small))
            Spell(word, symbols);
        else
            FrenchRules.Read(isShouted || !char.IsUpper(word[0]) ? small : FinalEr().Replace(SoundedE().Replace(small, "é"), "ère"), symbols);
    }

    private static void Spell(string word, List<string> symbols) =>
        symbols.AddRange(word.SelectMany(letter => FrenchLexicon.Letters.GetValueOrDefault(char.ToUpperInvariant(letter).ToString()) ?? []));

    /// <summary>Reads what stands before the first apostrophe, and gives the rest.</summary>
    private static string HandleElisions(string word, bool isShouted, List<string> symbols)
    {
        var apostrophe = word.IndexOfAny(['\'', '’']);
        if (apostrophe <= 0 || apostrophe == word.Length - 1)
            return word;
        if (FrenchLexicon.Elisions.TryGetValue(word[..apostrophe].ToLowerInvariant(), out var known))
            symbols.AddRange(known);
        else
            WordToIpa(word[..apostrophe], isShouted, symbols);
        return word[(apostrophe + 1)..];
    }

    /// <summary>The t that is heard in "a-t-il", "est-elle" and "peut-être".</summary>
    [GeneratedRegex(@"-t-|(?<=[td])-(?=(ils?|elles?|on|être)\b)")]
    private static partial Regex LinkingT();

    /// <summary>"Vas-y", "prends-en".</summary>
    [GeneratedRegex(@"(?<=[sz])-(?=(y|en)\b)")]
    private static partial Regex LinkingZ();

    /// <summary>"Je me sens", which does not sound like "le sens".</summary>
    [GeneratedRegex(@"(?<=\b([jmnt]e|tu) )sens\b", RegexOptions.IgnoreCase)]
    private static partial Regex Feel();

    /// <summary>"Tous les jours", which does not sound like "merci à tous".</summary>
    [GeneratedRegex(@"\btous(?= ([lmtsc]es|[nv]os)\b)", RegexOptions.IgnoreCase)]
    private static partial Regex AllThe();

    /// <summary>"Les fils du chargeur", which do not sound like "mes fils".</summary>
    [GeneratedRegex(@"(?<=\b(les|des|ces) )fils\b", RegexOptions.IgnoreCase)]
    private static partial Regex Wires();

    /// <summary>"J ai", "c est". In "c bon" and "t où" the letter itself is the word.</summary>
    [GeneratedRegex(@"(?<=(?<![\w'’])[jJ]) (?=\p{L})|(?<=(?<![\w'’])[cdlmnst]|(^|[.!?] )[CDLMNST]) (?=(?!(où|ou|et)\b)[aàâeéèêhiîoôuy])")]
    private static partial Regex MissingApostrophe();

    /// <summary>Whether the word before is linked to this one: not with "onze", "et" or "handicapé", but with "heure" and "yeux".</summary>
    [GeneratedRegex(@"^(?!(onz|oui|(et|ou)$))([aàâeéèêëiîoôuœ€]|yeux|h(abi|alei|allu|arm|erb|é[bls]|érit|eur|is|iver|om[mo]|on[no]|ôp|ôt|or[ailr]|uil|um|y))",
        RegexOptions.IgnoreCase)]
    private static partial Regex StartsWithVowel();

    [GeneratedRegex(@"(?=\p{L})[^\u0000-\u007Fàâäçéèêëîïôöùûüÿœæ]", RegexOptions.IgnoreCase)]
    private static partial Regex ForeignLetter();

    /// <summary>"Lea.martin@univ.fr", "service-public.fr".</summary>
    [GeneratedRegex(@"\.(?=[\w.-]+@)|(?<=@[\w.-]+)\.(?=\w)|(?<=\bwww)\.|(?<=\w)\.(?=(fr|com|org|net|eu)\b)")]
    private static partial Regex AddressPoint();

    /// <summary>"Domino's".</summary>
    [GeneratedRegex(@"(?<=\w{3})['’]s\b")]
    private static partial Regex Possessive();

    [GeneratedRegex(@"(?<=^|[!?] +|(?<!\bM)\. +)\p{Lu}(?=\p{Ll})")]
    private static partial Regex Beginning();

    /// <summary>In the names "Mandela", "Pareto" and "Descartes".</summary>
    [GeneratedRegex("(?<![aeou])e(?=([^aeiounmy]|[nm][aeiou]).*(?<=[aiou])$)|(?<=^d)es(?=[cjmnp])")]
    private static partial Regex SoundedE();

    /// <summary>In the names "Weber" and "Fischer", but not "Fournier", "Roger" and "Boucher".</summary>
    [GeneratedRegex("(?<=[^cegioy]|gg|sch|ey)(?<![^s]ch)er$")]
    private static partial Regex FinalEr();

    [GeneratedRegex(@"[\r\n]+")]
    private static partial Regex LineBreaks();

    [GeneratedRegex("[-–—/]")]
    private static partial Regex Gaps();

    /// <summary>"VAE", "MST". Longer ones are read as words, if they can be.</summary>
    [GeneratedRegex("^[A-Z]{2,3}$")]
    private static partial Regex Abbreviation();

    /// <summary>No vowel at all, or a beginning or an end that no word has.</summary>
    [GeneratedRegex("^([b-df-hj-np-tv-xz]+$|[aeiou][b-df-gj-np-tv-xz]{2}[b-df-gj-np-rtv-xz]$|(?![bcdfgkptv][lr]|.h|[smnw]|[cfgp]n|p[st]|t[cswz]|[fbd]j|j|[rg]w|zl)[b-df-hj-np-tv-xz]{2})")]
    private static partial Regex Unpronounceable();

    /// <summary>White space, or a sign that is a word of its own.</summary>
    [GeneratedRegex("""(\s+|\bM\.(?= ?\p{Lu})|\bn°|°C|[,;:.!?()"€$%°&+=@×½])""")]
    private static partial Regex Delimiter();
}
