namespace Tovin.Voice;

/// <summary>What both phonemisers know about lists of sound symbols.</summary>
internal static class Symbols
{
    public const string Start = "^";
    public const string End = "$";
    public const string Space = " ";

    public static bool IsPause(string symbol) => symbol is "." or "," or "!" or "?" or ";" or ":";

    /// <summary>Reads a table of the form "letters: symbols with blanks; letters: symbols". A "~" is the mark of a nasal vowel.</summary>
    public static Dictionary<string, string[]> Table(string entries, StringComparer? comparer = null) => entries
        .Split(';', StringSplitOptions.TrimEntries | StringSplitOptions.RemoveEmptyEntries)
        .Select(entry => entry.Split(':'))
        .ToDictionary(entry => entry[0], entry => Of(entry[1]), comparer);

    public static string[] Of(string symbols) => symbols.Replace('~', '\u0303').Split(' ', StringSplitOptions.RemoveEmptyEntries);

    public static void RemoveSpacesBeforePauses(List<string> symbols)
    {
        for (var i = symbols.Count - 1; i >= 1; i--)
        {
            if (i < symbols.Count && symbols[i - 1] == Space && (IsPause(symbols[i]) || symbols[i] == End))
                symbols.RemoveAt(i - 1);
        }
    }
}
