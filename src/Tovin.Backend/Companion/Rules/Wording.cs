using System.Globalization;
using System.Text;
using System.Text.RegularExpressions;

namespace Tovin.Backend;

/// <summary>
/// What the user wrote. Rules look at <c>Plain</c>, which has no accents and no capitals. Each of its letters stands
/// at the same place in <c>Text</c>, so what a rule finds can be taken out as it was written.
/// </summary>
sealed partial record Wording(string Text, string Plain)
{
    /// <summary>The one character at which normalising fails although it may stand in JSON.</summary>
    private const char NoCharacter = '\uFFFE';

    public static Wording Of(string written)
    {
        var text = string.Concat(written.Replace(NoCharacter, ' ').Normalize(NormalizationForm.FormKC)
            .Where(letter => char.GetUnicodeCategory(letter) is not (UnicodeCategory.NonSpacingMark or UnicodeCategory.Format)));
        return new(text, string.Concat(text.Select(Simplify)));
    }

    /// <summary>Its sentences.</summary>
    public IEnumerable<Wording> Split() =>
        Sentence().Matches(Text).Select(match => new Wording(match.Value, Plain.Substring(match.Index, match.Length)));

    /// <summary>With blanks where the found words were, so that the rest keeps its place.</summary>
    public Wording Without(IEnumerable<Capture> found)
    {
        var (text, plain) = (Text.ToCharArray(), Plain.ToCharArray());
        foreach (var words in found)
        {
            Array.Fill(text, ' ', words.Index, words.Length);
            Array.Fill(plain, ' ', words.Index, words.Length);
        }
        return new(new(text), new(plain));
    }

    /// <summary>On one line, without punctuation at its ends, and cut after a word when it is too long.</summary>
    public string Excerpt(int length)
    {
        var line = Blanks().Replace(Text, " ").Trim(' ', '.', ',', ';', ':', '!', '?', '«', '»', '"');
        if (line.Length <= length)
            return line.Length > 0 ? line : Text.Trim().Cut(length);
        var beginning = line.Cut(length - 1);
        return (beginning.LastIndexOf(' ') is > 0 and var blank ? beginning[..blank] : beginning) + "…";
    }

    private static char Simplify(char letter) => letter switch
    {
        '’' or '‘' or 'ʼ' or '`' => '\'',
        _ when char.IsAscii(letter) || !char.IsLetter(letter) => char.ToLowerInvariant(letter),
        _ => char.ToLowerInvariant(letter.ToString().Normalize(NormalizationForm.FormD)[0]),
    };

    [GeneratedRegex(@"\S.*?(?:(?<!\b(?:M|Mme|Dr|Pr))[.!?](?=\s)|$)", RegexOptions.Multiline)]
    private static partial Regex Sentence();

    [GeneratedRegex(@"\s+")]
    private static partial Regex Blanks();
}
