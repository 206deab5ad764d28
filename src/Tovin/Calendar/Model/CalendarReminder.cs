namespace Tovin.Calendar;

/// <summary>A reminder of an event, sent by the server some minutes before it begins.</summary>
public sealed class CalendarReminder(Dictionary<string, object?> dic)
{
    public string? id { get; } = DicTools.GetValueString(dic, "id");

    public int offsetMinutes { get; } = DicTools.GetValueInt32(dic, "offset_minutes");

    /// <summary>The name of a <see cref="CalendarRecurrence.Scope"/>.</summary>
    public string? scope { get; } = DicTools.GetValueString(dic, "scope");

    public Dictionary<string, object?> GetDataAsDic()
    {
        var data = new Dictionary<string, object?>();
        if (!string.IsNullOrEmpty(id))
            data["id"] = id;
        data["offset_minutes"] = offsetMinutes;
        if (!string.IsNullOrEmpty(scope))
            data["scope"] = scope;
        return data;
    }
}
