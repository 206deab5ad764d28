/*
 * Puts whole numbers into words, either one by one or wherever they stand in a text, by taking off
 * the largest group first and calling itself for how many of that group there are.
 */
using System.Text.RegularExpressions;

namespace Tovin.Voice;

/// <summary>Writes numbers out in English.</summary>
public static partial class DigitsToWords
{
    private static readonly string[] Units =
        "zero one two three four five six seven eight nine ten eleven twelve thirteen fourteen fifteen sixteen seventeen eighteen nineteen".Split(' ');

    private static readonly string[] Tens = ["twenty", "thirty", "forty", "fifty", "sixty", "seventy", "eighty", "ninety"];
    private static readonly (ulong Size, string Name)[] Groups = [(1_000_000_000, "billion"), (1_000_000, "million"), (1000, "thousand"), (100, "hundred")];

    /// <summary>
    /// Digits that touch a letter, as in "3rd", do not match, and a number too long for a long
    /// stays in digits.
    /// </summary>
    public static string ReplaceNumbersWithWords(string input) =>
        WholeNumber().Replace(input, match => long.TryParse(match.Value, out var number) ? NumberToWords(number) : match.Value);

    /// <summary>
    /// Int128 is needed because the absolute value of long.MinValue does not fit in a long.
    /// </summary>
    public static string NumberToWords(long number) => (number < 0 ? "minus " : "") + ToWords((ulong)Int128.Abs(number));

    private static string ToWords(ulong number)
    {
        List<string> words = [];
        foreach (var (size, name) in Groups)
        {
            if (number >= size)
                words.Add($"{ToWords(number / size)} {name}");
            number %= size;
        }
        // 1001 gives "one thousand and one", but 1100 leaves no remainder here and stays "one
        // thousand one hundred".
        if (number > 0 && words.Count > 0)
            words.Add("and");
        if (number >= 20)
        {
            words.Add(Tens[number / 10 - 2]);
            number %= 10;
        }
        // Zero is said only when nothing else was: 40 ends at "forty", 0 gives "zero".
        if (number > 0 || words.Count == 0)
            words.Add(Units[number]);
        return string.Join(' ', words);
    }

    [GeneratedRegex(@"\b\d+\b")]
    private static partial Regex WholeNumber();
}
