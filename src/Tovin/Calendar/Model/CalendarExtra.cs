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

    /// <summary>Lays changed values over those that a record has; none takes one back.</summary>
    public static void SetOverride(Dictionary<string, object?> extra, Dictionary<string, object?> values)
    {
        var changed = values.UnionBy(DicTools.GetValueDictionary(extra, KEY_OVERRIDE) ?? [], member => member.Key).Where(member => member.Value != null).ToDictionary();
        if (changed.Count > 0)
            extra[KEY_OVERRIDE] = changed;
        else
            extra.Remove(KEY_OVERRIDE);
    }

    public static void SetThumb(Dictionary<string, object?> extra, string? thumb)
    {
        if (thumb != null)
            extra[KEY_THUMB] = thumb;
        else
            extra.Remove(KEY_THUMB);
    }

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
