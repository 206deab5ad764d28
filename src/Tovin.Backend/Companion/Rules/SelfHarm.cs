using System.Text.RegularExpressions;

namespace Tovin.Backend;

/// <summary>Words with which somebody may say that they want to die or hurt themselves. A false alarm is the lesser evil.</summary>
static partial class SelfHarm
{
    /// <summary>Whatever stands between the words counts as one blank.</summary>
    public static bool IsIn(Wording text) => Words().IsMatch(Gaps().Replace(text.Plain, " "));

    [GeneratedRegex(
        @"suicid|mourr?ir|scarifi|mutil"
        + @"|\b(en finir|me (tuer?|tuerais?|pendre|couper les veines|taillader?|(foutre|fous) en l air|donner la mort|oter la vie|jeter (sous|par|d un|du)))\b"
        + @"|\b(me (re)?(faire|fais|ferais?)|(je me|me suis) (re)?fait) (du )?mal\b"
        + @"|\b(fin a (mes jours|ma vie)|(plus|pas) envie de vivre|(veux|voudrais) (plus vivre|crever|disparaitre|etre morte?)|idees noires)\b"
        + @"|\b((kill|hurt|harm|cut)(ing)? myself|self ?harm(ing)?|(want to|wanna) die|end my life)\b")]
    private static partial Regex Words();

    [GeneratedRegex(@"[\W_]+")]
    private static partial Regex Gaps();
}
