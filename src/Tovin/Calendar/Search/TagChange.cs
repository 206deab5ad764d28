namespace Tovin.Calendar;

/// <summary>Tags to put on and take off many events at once.</summary>
/// <param name="applyRecursive">Whether it holds for the whole series of each event.</param>
public sealed record TagChange(IReadOnlyList<CalendarItem> targets, List<string> add, List<string> remove, bool applyRecursive)
{
    /// <summary>Every tag that one of the events has, and whether others lack it.</summary>
    public static Dictionary<string, bool> GetMixedSelection(IReadOnlyList<CalendarItem> items) =>
        items.SelectMany(item => item.tags?.Distinct() ?? []).CountBy(tag => tag).ToDictionary(tag => tag.Key, tag => tag.Value < items.Count);

    /// <summary>What leads from the events' tags to a selection; none when it is the same. Tags that are left mixed stay as they are.</summary>
    public static TagChange? Between(IReadOnlyList<CalendarItem> targets, IReadOnlyDictionary<string, bool> selection, bool applyRecursive)
    {
        var former = GetMixedSelection(targets);
        List<string> add = [.. selection.Where(tag => !tag.Value && former.GetValueOrDefault(tag.Key, true)).Select(tag => tag.Key)];
        List<string> remove = [.. former.Keys.Except(selection.Keys)];
        return add.Count + remove.Count > 0 ? new TagChange(targets, add, remove, applyRecursive) : null;
    }

    /// <summary>Shows the change that the server has made. What it means for the energies comes with the next answer.</summary>
    public void ApplyTo(CalendarManager calendar)
    {
        var series = targets.Select(item => item.seriesId).Where(id => applyRecursive && !string.IsNullOrWhiteSpace(id)).ToHashSet();
        foreach (var item in targets.Union(calendar.allItems.Where(other => series.Contains(other.seriesId))))
        {
            var annotation = item.annotation?.GetDataAsDic() ?? [];
            annotation[CalendarAnnotation.KEY_TAGS] = (item.tags ?? []).Union(add).Except(remove).ToList<object?>();
            if (calendar.GetItemFromId(item.id) == item)
                calendar.UpdateAnnotation(item, annotation, false);
        }
        calendar.NeedUpdateViews();
    }
}

/// <summary>Changes the tags of many events: of all, or of none.</summary>
public sealed class WebServiceApiCalendarEventsUpdateTags(TagChange change) : WebServiceApiBase(RequestType.POST, $"/calendar/events/tags/bulk/patch", new()
{
    ["add_tag_ids"] = ToNumbers(change.add),
    ["remove_tag_ids"] = ToNumbers(change.remove),
    ["event_ids"] = ToNumbers(change.targets.Select(item => item.id)),
    ["apply_to_series_or_ranges"] = change.applyRecursive,
})
{
    private static List<object?> ToNumbers(IEnumerable<string?> ids) => [.. ids.Select(id => ConvertTools.ToLong(id))];
}
