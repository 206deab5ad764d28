using System.Globalization;
using System.Text;

namespace Tovin.Backend;

/// <summary>What people wrote, made ready to compare or to quote.</summary>
static class Words
{
    /// <summary>Without accents and capitals: the form in which names are searched and sorted.</summary>
    public static string Fold(string text) => string.Concat(Account.Key(text).Normalize(NormalizationForm.FormD)
        .Where(letter => char.GetUnicodeCategory(letter) != UnicodeCategory.NonSpacingMark));

    public static IOrderedEnumerable<T> ByName<T>(this IEnumerable<T> people, Func<T, string> name) =>
        people.OrderBy(person => Fold(name(person)), StringComparer.Ordinal);

    /// <summary>A name that somebody typed, trimmed; an empty one ends the request.</summary>
    public static string CheckName(string name) =>
        name.Trim().AtMost(Limits.Name) is { Length: > 0 } trimmed ? trimmed : throw Failure.Invalid("Il faut un nom.");
}
