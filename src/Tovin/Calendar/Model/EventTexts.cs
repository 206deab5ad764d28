/*
 * Keeps an event's three texts together as one value and writes them under the keys that
 * CalendarItem defines, empty ones included.
 */
namespace Tovin.Calendar;

/// <summary>What an event says.</summary>
public sealed record EventTexts(string title, string location, string description)
{
    public static readonly EventTexts None = new("", "", "");

    public Dictionary<string, object?> GetDataAsDic() => new()
    {
        [CalendarItem.KEY_TITLE] = title,
        [CalendarItem.KEY_LOCATION] = location,
        [CalendarItem.KEY_DESCRIPTION] = description,
    };
}
