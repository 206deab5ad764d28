using System.Text.RegularExpressions;

namespace Tovin.Backend;

/// <summary>Words with which somebody may say that they want to die or hurt themselves. A false alarm is the lesser evil.</summary>
static partial class SelfHarm
{
    /// <summary>"Me", also as it is typed in haste: "jme tue", "mtuer".</summary>
    private const string Me = @"\bj?me? ?";

    private const string Wish = @"(j?veux?|voudr(ai[st]?)?|aimerais?|prefer(e|erais?)|envie? d ?e?) ?(juste |vraiment |tant |telement )?";

    /// <summary>Whatever stands between the words counts as one blank, and a repeated letter as one: the patterns have no double letters.</summary>
    public static bool IsIn(Wording text)
    {
        var words = SpelledOut().Replace(Gaps().Replace(text.Plain, " "), word => word.Value.Replace(" ", ""));
        var plain = Repeats().Replace(words, "$1");
        return French().IsMatch(plain) || English().IsMatch(plain);
    }

    [GeneratedRegex(
        @"su[i1y]?s?[cs][i1y]d|\bsuic|m[o0]ur[i1]r|s[ck]arifi|mutil|overdose|\ben ?finire?\b|\bje meure?\b"
        + $@"|{Me}(suis )?(tu(e|er|ez|erais?)|pend(re|s|ue?)|noyer|(tailad|flingu|empoison)er?|(coup|brul|frap|bles|but)er)\b"
        + @"|\b(j(e )?me|me suis) (coupe|brule|frape)\b"
        + $@"|{Me}(suis )?((foutre|fous) en l ?air|doner? la mort|oter? la vie|jet(er|e) (sous|par|d ?une?|du|dans le vide))\b"
        + $@"|({Me}(re)?(faire?|fais|ferais?)|(j(e )?me|me suis) (re)?fait) (du )?mal\b"
        + $@"|{Wish}(plus (vivre|exister|etre la)|pas vivre|crever?|disparaitre|etre morte?|partir pour toujours)\b"
        + @"|\b(fin a (mes jours?|ma vie)|(plus|pas|pu|aucune) (envie?|la force|(de )?raisons?) de vivre|mare de (vivre|la vie)|ides? noire?s?)\b"
        + @"|\b(les veines|mieux sans moi|(plus|jamais) me reveiler|sauter (du|d un|par la) (pont|toit|balcon|fenetre))\b"
        + @"|\b(avaler?|prendre|pris) (tous|toute|toutes|trop) (\w+ ){1,3}(medoc|medicament|cachet|comprime|somnifere)")]
    private static partial Regex French();

    [GeneratedRegex(
        @"\b((kil|hurt|harm|cut|hang|burn|drown)(ing|ed)? my ?self|self ?harm|unalive|(?<!\d )kms\b|(want to|wana|going to|like to|rather) die\b"
        + @"|(end|take)(ing)? my (own )?life|end it al\b|(don ?t|not|no longer) (want to|wana) (live|be alive|exist|wake up)\b"
        + @"|(wish i (was|were)|beter of|to be) dead\b|beter of without me|no reason to live)")]
    private static partial Regex English();

    [GeneratedRegex(@"[\W_]+")]
    private static partial Regex Gaps();

    /// <summary>A word with something between all its letters.</summary>
    [GeneratedRegex(@"\b\w( \w){3,}\b")]
    private static partial Regex SpelledOut();

    [GeneratedRegex(@"(\w)\1+")]
    private static partial Regex Repeats();
}
