/*
 * Rewrites the figures in a French text as words through a chain of regex passes whose order
 * matters. Special notations such as Roman numerals, times, prices, units and ordinals go first,
 * and the last pass spells the digits that are left. Passes feed each other: "XIVe" becomes "14e",
 * then "quatorzième". Spell decides how a run of digits is read and leaves plain numbers to
 * NumberToWords, which calls itself for the parts. Doubled spaces may remain, and FrenchPhonemiser
 * drops them when it splits the text.
 */
using System.Globalization;
using System.Text.RegularExpressions;

namespace Tovin.Voice;

/// <summary>Writes numbers and times of day out in French, without hyphens.</summary>
public static partial class FrenchNumbers
{
    /// <summary>
    /// The longest run read as one number. One digit more would give "mille milliard", as Groups
    /// has no larger name, and a run of this length also fits a long.
    /// </summary>
    private const int MostDigits = 12;
    /// <summary>
    /// Ends in white space, so the figure of the day must follow directly. It is a constant because
    /// attributes take nothing else, and its capital letters are covered by the IgnoreCase of both
    /// patterns that use it.
    /// </summary>
    private const string BeforeDay = @"\b(le|du|au|(lun|mar|mercre|jeu|vendre|same)di|dimanche),?\s+";

    /// <summary>
    /// The index is the value, 0 to 16. Spell also takes single digits from here.
    /// </summary>
    private static readonly string[] Units = "zéro un deux trois quatre cinq six sept huit neuf dix onze douze treize quatorze quinze seize".Split(' ');
    private static readonly string[] Tens = ["dix", "vingt", "trente", "quarante", "cinquante", "soixante"];
    /// <summary>
    /// Largest first, since NumberToWords takes the first size that fits.
    /// </summary>
    private static readonly (long Size, string Name)[] Groups = [(1_000_000_000, "milliard"), (1_000_000, "million"), (1000, "mille"), (100, "cent")];

    /// <summary>
    /// The index is the value. The empty entry makes "XX" come out as 20 + 0.
    /// </summary>
    private static readonly string[] Romans = ["", "I", "II", "III", "IV", "V", "VI", "VII", "VIII", "IX"];

    public static string ReplaceNumbersWithWords(string text)
    {
        text = Roman().Replace(text, roman => $"{10 * roman.Groups[1].Length + Array.IndexOf(Romans, roman.Groups[2].Value)}");
        text = Page().Replace(DecimalPoint().Replace(text, ","), "page ");
        // Minutes lose their zeros in front: "14h05" gives "quatorze heures cinq", and "14h00" has
        // none left to say. This comes before Mark, which finds "24h/24" by the word "heures".
        text = Time().Replace(text, time =>
            Hours(time.Groups[1].Value) + (time.Groups[2].Value.TrimStart('0') is [_, ..] minutes ? " " + Spell(minutes) : ""));
        text = First().Replace(text, first => first.Groups[1].Value == "er" ? "premier" : "première");
        text = Second().Replace(text, "second$1$2");
        // "12,50 €" becomes "12 € 50", and "12,00 €" loses its cents. It must run before
        // DecimalComma, which would put "virgule" there, and after DecimalPoint, which turns
        // "12.50 €" into this form.
        text = Price().Replace(Minus().Replace(text, " moins "), "$1 € $2");
        text = Fraction().Replace(text, part => part.Value[..1] + (part.Value[2] switch { '2' => " demi", '3' => " tiers", _ => " quart" }));
        // Must run before Unit, which would turn "7j/7" into "7 jours /7", where no j stands
        // before the slash.
        text = Mark().Replace(text, " sur ");
        text = Unit().Replace(Height().Replace(text, " mètre "), unit => $" {Measure(unit.Value)} ");
        text = Ordinal().Replace(text, ordinal => ToOrdinal(Spell(ordinal.Groups[1].Value)));
        // Thousands are joined first, so that "12 000,5" is spelled as 12000, "virgule", 5.
        text = DecimalComma().Replace(ThousandsSpace().Replace(text, ""), " virgule ");
        return Digits().Replace(text, digits => $" {Spell(digits.Value)} ");
    }

    /// <summary>
    /// Needs zero or more, since a negative number would index Units below its start. The minus
    /// sign is said by an earlier pass.
    /// </summary>
    public static string NumberToWords(long number)
    {
        // Returns on its first turn, with the largest size that fits. 250 000 gives "deux cent
        // cinquante" + "mille" and no rest.
        foreach (var (size, name) in Groups.Where(group => number >= group.Size))
        {
            // One is left out before "mille" and "cent", but said in "un million".
            var count = number / size == 1 && size <= 1000 ? "" : NumberToWords(number / size) + " ";
            return count + name + Rest(number % size);
        }
        // Below 100 here, and the order of the arms counts. 75 is "soixante" + 15, 91 is "quatre
        // vingt" + 11, and 21 takes "et un". Only 17 to 69 reach Tens, at index 0 to 5.
        return number switch
        {
            <= 16 => Units[number],
            >= 80 => "quatre vingt" + Rest(number - 80),
            71 => "soixante et onze",
            >= 70 => "soixante" + Rest(number - 60),
            _ => Tens[number / 10 - 1] + (number % 10 == 1 ? " et un" : Rest(number % 10)),
        };

        // Drops a zero, or 20 would end in "zéro".
        static string Rest(long rest) => rest == 0 ? "" : " " + NumberToWords(rest);
    }

    private static string Measure(string unit) => unit switch
    {
        "m" => "mètres",
        "m²" => "mètres carrés",
        "g" => "grammes",
        "s" => "secondes",
        "j" => "jours",
        _ => "litres",
    };

    /// <summary>
    /// "quatre" loses its e, "cinq" gains a u, and "neuf" changes f to v: "quatrième", "cinquième",
    /// "neuvième".
    /// </summary>
    private static string ToOrdinal(string number) => number switch
    {
        [.., 'e'] => number[..^1],
        [.., 'n', 'q'] => number + "u",
        [.., 'e', 'u', 'f'] => number[..^1] + "v",
        _ => number,
    } + "ième";

    /// <summary>
    /// Parsing drops a zero in front, so "08" is "huit heures", where Spell would say the zero. 1
    /// and 21 become "une" and "vingt et une".
    /// </summary>
    private static string Hours(string digits) => NumberToWords(int.Parse(digits, CultureInfo.InvariantCulture)) switch
    {
        "zéro" => "zéro heure",
        var count when count.EndsWith("un", StringComparison.Ordinal) => count + "e heure",
        var count => count + " heures",
    };

    /// <summary>A telephone number is read in pairs, a zero in front is said, and a very long number goes digit by digit.</summary>
    private static string Spell(string digits) => digits switch
    {
        ['0', ..] and { Length: 10 } => string.Join(' ', digits.Chunk(2).Select(pair => Spell(new string(pair)))),
        { Length: > MostDigits } => string.Join(' ', digits.Select(digit => Units[digit - '0'])),
        ['0', _, ..] => "zéro " + Spell(digits[1..]),
        _ => NumberToWords(long.Parse(digits, CultureInfo.InvariantCulture)),
    };

    /// <summary>
    /// Both notations, "9h05" and "9:05", fill the group numbered 2, so the caller reads one group
    /// for either.
    /// </summary>
    [GeneratedRegex(@"\b([01]?[0-9]|2[0-4])(?:\s?[hH](?:\s?(?<2>[0-5][0-9])(?:\s?min)?)?|:(?<2>[0-5][0-9]))\b")]
    private static partial Regex Time();

    [GeneratedRegex(@"\b1(er|re|ère)\b")]
    private static partial Regex First();

    /// <summary>Also a class: "en 2nde".</summary>
    [GeneratedRegex(@"\b2(?:nd(e?s?)|d(es?))\b")]
    private static partial Regex Second();

    [GeneratedRegex(@"\b([0-9]{1,9})[eè](me)?\b")]
    private static partial Regex Ordinal();

    /// <summary>
    /// A hyphen after a letter, a digit or a closing bracket is no sign, so "2020-2021" stays as it
    /// is.
    /// </summary>
    [GeneratedRegex(@"(?<![\w)-])-(?=[0-9])")]
    private static partial Regex Minus();

    /// <summary>Of a king, a century or a chapter.</summary>
    [GeneratedRegex(@"\b(?=[IVX]{2}|[VX]e\b|Ier)(X{0,2})(IX|IV|V?I{0,3})(?<=[IVX])(?=(e|er)?\b)")]
    private static partial Regex Roman();

    [GeneratedRegex(@"\bp\.\s?(?=[0-9])")]
    private static partial Regex Page();

    /// <summary>"12.5", but no date and no telephone number.</summary>
    [GeneratedRegex(@"(?<=(?<![0-9.])[0-9]+)\.(?=[0-9]+(?!\.?[0-9]))")]
    private static partial Regex DecimalPoint();

    /// <summary>"1m65".</summary>
    [GeneratedRegex(@"(?<=\b[0-9])m(?=[0-9]{2}\b)")]
    private static partial Regex Height();

    /// <summary>"3/4 d'heure", but not "le 3/4" or "2/3 jours".</summary>
    [GeneratedRegex("(?<!" + BeforeDay + @")(?<![0-9/,])(1/[234]|[23]/[34](?! [^d\W]))(?![0-9/])", RegexOptions.IgnoreCase)]
    private static partial Regex Fraction();

    /// <summary>"16/20", "7j/7", and "8/10" unless that is a day in October: "14/10", "le 8/10", "lundi 8/10".</summary>
    [GeneratedRegex(@"(?<=(?<![0-9/,])[0-9]+(,[0-9]+)?)(?<!((?<![0-9,])(1[1-9]|[2-9][0-9])|" + BeforeDay + @"[0-9]+)(?=/10\b))"
        + @"/(?=[125]?0+(?![0-9/]))|(?<=j|heures)/(?=(7|24)\b)", RegexOptions.IgnoreCase)]
    private static partial Regex Mark();

    [GeneratedRegex(@"(?<=[0-9]\s?)(m²|[mlLgsj]\b(?!['’]))")]
    private static partial Regex Unit();

    /// <summary>The comma of a price, where its currency is said.</summary>
    [GeneratedRegex(@"([0-9]),(?:00|([0-9]{2}))\s?€")]
    private static partial Regex Price();

    /// <summary>
    /// Exactly three digits must follow, so the pairs of "06 12 34" stay apart.
    /// </summary>
    [GeneratedRegex(@"(?<=\b[0-9]{1,3})[ \u00A0\u202F](?=[0-9]{3}\b)")]
    private static partial Regex ThousandsSpace();

    [GeneratedRegex("(?<=[0-9]),(?=[0-9])")]
    private static partial Regex DecimalComma();

    /// <summary>
    /// Not \d, which also takes digits of other scripts that Spell cannot turn into an index by
    /// subtracting '0'.
    /// </summary>
    [GeneratedRegex("[0-9]+")]
    private static partial Regex Digits();
}
