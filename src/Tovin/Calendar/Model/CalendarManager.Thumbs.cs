namespace Tovin.Calendar;

/// <summary>How events went, as the user says with a thumb.</summary>
public sealed partial class CalendarManager
{
    /// <summary>The last choice for each event whose thumb is being saved.</summary>
    private readonly Dictionary<CalendarItem, string?> _thumbs = [];

    /// <summary>The thumb of an event, also while it is still on its way to the server.</summary>
    public string? GetThumb(CalendarItem item) => _thumbs.TryGetValue(item, out var chosen) ? chosen : item.annotation?.extra?.thumb;

    /// <summary>
    /// Saves a thumb, or none to take it back. Runs to its end even when its screen closes. Of quick changes of mind only the last
    /// one is sent after what is already on its way. False: the event keeps the thumb that it had.
    /// </summary>
    public async Task<bool> SaveThumbAsync(CalendarItem item, string? thumb)
    {
        var isSaving = _thumbs.ContainsKey(item);
        _thumbs[item] = thumb;
        if (isSaving)
            return true; // whoever saves takes this one too, and tells how it went
        try
        {
            bool isSaved;
            do
            {
                thumb = _thumbs[item];
                isSaved = await PatchThumbAsync(item, thumb);
            }
            while (thumb != _thumbs[item] && !_account.hasEnded);
            return isSaved;
        }
        finally
        {
            _thumbs.Remove(item);
        }
    }

    private Task<bool> PatchThumbAsync(CalendarItem item, string? thumb) => PatchEventAsync(item, () =>
    {
        var extra = GetExtra(item);
        CalendarExtra.SetThumb(extra, thumb);
        var annotation = new Dictionary<string, object?> { [CalendarAnnotation.KEY_EXTRA] = extra };
        return new(new() { [CalendarItem.KEY_ANNOTATION] = annotation }, annotation);
    });
}
