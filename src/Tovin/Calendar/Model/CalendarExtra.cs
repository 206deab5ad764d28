namespace Tovin.Calendar;

/// <summary>What the user said of one occurrence: a thumb, and own values for an event that cannot be changed at its source.</summary>
public sealed class CalendarExtra(Dictionary<string, object?>? dic = null)
{
    public const string KEY_OVERRIDE = "override";
    public const string KEY_THUMB = "thumb";
    public const string THUMB_UP = "up";
    public const string THUMB_DOWN = "down";

    /// <summary>Holds the changed values only.</summary>
    public CalendarItem? overridedItem { get; } = DicTools.GetValueDictionary(dic, KEY_OVERRIDE) is { } changed ? new CalendarItem(changed) : null;

    public string? thumb { get; private set; } = DicTools.GetValueString(dic, KEY_THUMB);

    public void UpdateThumb(string? value) => thumb = value;

    public Dictionary<string, object?> GetDataAsDic()
    {
        var data = new Dictionary<string, object?>();
        if (overridedItem != null)
            data[KEY_OVERRIDE] = overridedItem.GetDataAsDic();
        if (thumb != null)
            data[KEY_THUMB] = thumb;
        return data;
    }
}
