/*
 * Holds the user's values for one event, read from a record and written back as one with the same
 * keys. UpdateData overwrites every value, both for the constructor and when
 * CalendarItem.UpdateAnnotation refreshes an existing instance. The setters and tag methods change
 * only this object, so a caller has to take GetDataAsDic to pass the result on.
 */
using Avalonia.Media;

namespace Tovin.Calendar;

/// <summary>The user's layer on an event: colour, energy points, tags, rating and own changes.</summary>
public sealed class CalendarAnnotation
{
    public const string KEY_COLOR = "color";
    public const string KEY_ENERGY_POINTS = "energy_points";
    public const string KEY_ENERGY_PLANNED_POINTS = "energy_planned_points";
    public const string KEY_TAGS = "tags";
    public const string KEY_EXTRA = "extra";

    public CalendarAnnotation(Dictionary<string, object?> dic) => UpdateData(dic);

    /// <summary>"#RRGGBB", or none.</summary>
    public string? colorString { get; private set; }

    /// <summary>Magenta when the text is no colour; <see cref="CalendarManager.GetColorFromItem"/> has a better answer.</summary>
    public Color color
    {
        get => UtilsColor.FromHTML(colorString, Colors.Magenta);
        set => colorString = UtilsColor.ToHTML(value);
    }

    public int actualEnergy { get; private set; }

    /// <summary>
    /// Tells an actual value of 0 from none given: CalendarItem.effectiveEnergy falls back to the
    /// planned points only while this is false.
    /// </summary>
    public bool hasActualEnergy { get; private set; }

    public int plannedEnergy { get; private set; }

    /// <summary>The ids of the event's tags.</summary>
    public List<string>? tags { get; private set; }

    public CalendarExtra? extra { get; private set; }

    public static CalendarAnnotation CreateDefaultAnnotation(Color color) =>
        new(new() { [KEY_COLOR] = UtilsColor.ToHTML(color), [KEY_TAGS] = new List<object?>() });

    public void UpdateData(Dictionary<string, object?> dic)
    {
        colorString = DicTools.GetValueString(dic, KEY_COLOR);
        actualEnergy = DicTools.GetValueInt32(dic, KEY_ENERGY_POINTS);
        hasActualEnergy = DicTools.GetValue(dic, KEY_ENERGY_POINTS) != null;
        plannedEnergy = DicTools.GetValueInt32(dic, KEY_ENERGY_PLANNED_POINTS);
        // A single id that is not a string makes the whole update throw.
        tags = DicTools.GetValueList(dic, KEY_TAGS)?.ConvertAll(tag => tag as string ?? throw new FormatException("The id of a tag is no text"));
        extra = DicTools.GetValueDictionary(dic, KEY_EXTRA) is { } data ? new CalendarExtra(data) : null;
    }

    public Dictionary<string, object?> GetDataAsDic()
    {
        // Without an actual value the key stays, holding null, which UpdateData reads back as none
        // given; a 0 here would come back as a real value.
        var dic = new Dictionary<string, object?>
        {
            [KEY_COLOR] = colorString,
            [KEY_ENERGY_POINTS] = hasActualEnergy ? actualEnergy : null,
            [KEY_ENERGY_PLANNED_POINTS] = plannedEnergy,
        };
        // The ids go into a new list, so later tag changes do not reach a record already handed
        // out.
        if (tags != null)
            dic[KEY_TAGS] = tags.ConvertAll<object?>(tag => tag);
        if (extra != null)
            dic[KEY_EXTRA] = extra.GetDataAsDic();
        return dic;
    }

    public void SetPlannedEnergy(int energy) => plannedEnergy = energy;

    /// <summary>
    /// Even 0 counts as given from here on; only UpdateData can clear the flag again.
    /// </summary>
    public void SetActualEnergy(int energy)
    {
        actualEnergy = energy;
        hasActualEnergy = true;
    }

    public void AddTag(string tagId)
    {
        tags ??= [];
        if (!tags.Contains(tagId))
            tags.Add(tagId);
    }

    public void RemoveTag(string tagId) => tags?.Remove(tagId);
}
