using System.Globalization;
using System.Text;
using System.Text.RegularExpressions;

namespace Tovin.Foundation;

/// <summary>Turns names into words that can stand in an address.</summary>
public static partial class SlugHelper
{
    /// <summary>"  Été à la mer !" becomes "ete-a-la-mer".</summary>
    public static string ToSlug(string? text)
    {
        var letters = (text ?? "").ToLowerInvariant().Normalize(NormalizationForm.FormD)
            .Where(letter => CharUnicodeInfo.GetUnicodeCategory(letter) != UnicodeCategory.NonSpacingMark);
        return Gaps().Replace(Others().Replace(string.Concat(letters), ""), "-").Trim('-');
    }

    [GeneratedRegex(@"[^a-z0-9\s-]")]
    private static partial Regex Others();

    [GeneratedRegex(@"[\s-]+")]
    private static partial Regex Gaps();
}
