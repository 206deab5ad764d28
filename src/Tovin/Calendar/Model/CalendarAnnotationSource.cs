namespace Tovin.Calendar;

/// <summary>Where the annotation of a feed event comes from: its series, a range of it or the single occurrence.</summary>
public sealed class CalendarAnnotationSource(Dictionary<string, object?> dic)
{
    public bool hasSeriesBase { get; } = DicTools.GetValueBool(dic, "has_series_base");

    public bool hasRangeOverride { get; } = DicTools.GetValueBool(dic, "has_range_override");

    public bool hasOccurrenceOverride { get; private set; } = DicTools.GetValueBool(dic, "has_occurrence_override");

    public string? rangeEffectiveFrom { get; } = DicTools.GetValueString(dic, "range_effective_from_utc");

    /// <summary>Follows a change made here until the server's next answer.</summary>
    public void SetOccurrenceOverride(bool value) => hasOccurrenceOverride = value;

    public Dictionary<string, object?> GetDataAsDic() => new()
    {
        ["has_series_base"] = hasSeriesBase,
        ["has_range_override"] = hasRangeOverride,
        ["has_occurrence_override"] = hasOccurrenceOverride,
        ["range_effective_from_utc"] = rangeEffectiveFrom,
    };
}
