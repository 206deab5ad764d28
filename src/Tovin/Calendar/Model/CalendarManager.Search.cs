using System.Text.RegularExpressions;

namespace Tovin.Calendar;

/// <summary>The search in the events that are known here.</summary>
public sealed partial class CalendarManager
{
    /// <summary>
    /// The events that hold one of the words, or one of the phrases in double quotes, and one of the tags. No words or no tags match all.
    /// A feed's event that the user has renamed is found under both names.
    /// </summary>
    public List<CalendarItem> GetItemsWithConditions(string? keyword, IReadOnlyCollection<string>? tags) =>
        Filter(_itemsByDay.Values.SelectMany(items => items), keyword, tags);

    public List<CalendarItem> GetItemsWithConditions(string? keyword, IReadOnlyCollection<string>? tags, DateTime startDate, DateTime endDate) =>
        Filter(GetShownItems(startDate, endDate), keyword, tags);

    private static List<CalendarItem> Filter(IEnumerable<CalendarItem> items, string? keyword, IReadOnlyCollection<string>? tags)
    {
        var words = string.IsNullOrWhiteSpace(keyword) ? [] : Words().Matches(keyword).Select(match => match.Value.Trim('"')).ToArray();
        if (words.Length > 0)
            items = items.Where(item => Mentions(item, words) || Mentions(item.effectiveOverride, words));
        if (tags is { Count: > 0 })
            items = items.Where(item => item.tags?.Any(tags.Contains) == true);
        return [.. items];
    }

    private static bool Mentions(CalendarItem? item, string[] words) =>
        item != null && (Holds(item.title, words) || Holds(item.description, words) || Holds(item.location, words));

    private static bool Holds(string? text, string[] words)
    {
        foreach (var word in words)
        {
            if (text?.Contains(word, StringComparison.OrdinalIgnoreCase) == true)
                return true;
        }
        return false;
    }

    [GeneratedRegex("\".+?\"|[^ ]+")]
    private static partial Regex Words();
}
