using System.Globalization;

namespace Tovin.Calendar;

/// <summary>
/// One occurrence of an event as the server serves it, with the user's layer on it. Screens show the values "with override":
/// what the user changed on an event that cannot be changed at its source comes first. Dates are the device's local ones.
/// </summary>
public sealed class CalendarItem
{
    public const string KEY_ID = "id";
    public const string KEY_SOURCE_ID = "source_id";
    public const string KEY_EXTERNAL_ID = "external_id";
    public const string KEY_RECURRENCE_ID = "recurrence_id";
    public const string KEY_SERIES_ID = "series_id";
    public const string KEY_START = "start";
    public const string KEY_END = "end";
    public const string KEY_LOCATION = "location";
    public const string KEY_TITLE = "title";
    public const string KEY_DESCRIPTION = "description";
    public const string KEY_ALL_DAY = "all_day";
    public const string KEY_ANNOTATION = "annotation";
    public const string KEY_RECURRENCE = "recurrence";
    public const string KEY_ANNOTATION_SOURCE = "annotation_source";
    public const string KEY_REMINDERS = "reminders";
    public const string KEY_HAS_TODO_LISTS = "has_todo_lists";
    public const string KEY_TZID = "tzid";

    // Only in what is sent to the server and in its answers to that.
    public const string KEY_CLEAR_RECURRENCE = "clear_recurrence";
    public const string KEY_SCOPE = "scope";
    public const string KEY_MODE = "mode";
    public const string KEY_EVENT_RESULT = "event";

    private string? _location;
    private string? _description;
    private bool? _allDay;

    public CalendarItem(Dictionary<string, object?> dic) => UpdateData(dic);

    /// <summary>Whether the energy of its day was below the user's threshold after it. Set with the total of the day, never stored.</summary>
    public bool energyAlert { get; set; }

    public string? id { get; private set; }

    public string? sourceId { get; private set; }

    public string? externalId { get; private set; }

    public string? recurrenceId { get; private set; }

    public string? seriesId { get; private set; }

    public string? title { get; private set; }

    public long startTimestamp { get; private set; }

    public long endTimestamp { get; private set; }

    public string location => _location ?? "";

    public string description => _description ?? "";

    public bool allDay => _allDay ?? false;

    public bool hasAllDayValue => _allDay.HasValue;

    public CalendarAnnotation? annotation { get; private set; }

    /// <summary>As the server counts it; <see cref="shownRecurrence"/> is for the user.</summary>
    public CalendarRecurrence? recurrence { get; private set; }

    /// <summary>The IANA name of the time zone in which its series began; none for a single event and for one of a feed.</summary>
    public string? zoneId { get; private set; }

    /// <summary>The rule by the user's own calendar.</summary>
    public CalendarRecurrence? shownRecurrence => recurrence is { } rule ? new SeriesClocks(zoneId, startTimestamp, allDay).ToShown(rule) : null;

    public CalendarAnnotationSource? annotationSource { get; private set; }

    public List<CalendarReminder>? reminders { get; private set; }

    public bool hasTodoLists { get; internal set; }

    public DateTime startDateUtc => CalendarTime.ToUtc(startTimestamp);

    public DateTime endDateUtc => CalendarTime.ToUtc(endTimestamp);

    public DateTime startDate => ToDate(startTimestamp, allDay);

    public DateTime endDate => ToDate(endTimestamp, allDay);

    public int startMinute => GetMinute(startDate);

    public int endMinute => GetMinute(endDate);

    /// <summary>What the user changed on this occurrence; none when the server says that nothing is changed.</summary>
    public CalendarItem? effectiveOverride =>
        annotationSource is { hasOccurrenceOverride: false, hasRangeOverride: false } ? null : annotation?.extra?.overridedItem;

    /// <summary>Whether the user's changes still differ from the event's own values.</summary>
    public bool hasOverride => effectiveOverride != null
        && (startTimestampWithOverride != startTimestamp
            || endTimestampWithOverride != endTimestamp
            || textsWithOverride != texts
            || allDayWithOverride != allDay);

    /// <summary>The event's own.</summary>
    public EventTexts texts => new(title ?? "", location, description);

    public EventTexts textsWithOverride => new(titleWithOverride ?? "", locationWithOverride, descriptionWithOverride);

    public string? titleWithOverride => Prefer(effectiveOverride?.title, title);

    public string locationWithOverride => Prefer(effectiveOverride?._location, location)!;

    public string descriptionWithOverride => Prefer(effectiveOverride?._description, description)!;

    public bool allDayWithOverride => effectiveOverride?._allDay ?? allDay;

    public long startTimestampWithOverride => effectiveOverride is { startTimestamp: > 0 } changed ? changed.startTimestamp : startTimestamp;

    /// <summary>Never before the start: the user may have moved that alone, and the feed the end since.</summary>
    public long endTimestampWithOverride =>
        Math.Max(effectiveOverride is { endTimestamp: > 0 } changed ? changed.endTimestamp : endTimestamp, startTimestampWithOverride);

    /// <summary>When the event begins for the user. Whole days begin, and end, at midnight wherever that is.</summary>
    public DateTime startDateUtcWithOverride => ToMoment(startTimestampWithOverride, allDayWithOverride);

    public DateTime endDateUtcWithOverride => ToMoment(endTimestampWithOverride, allDayWithOverride);

    public bool isOver => endDateUtcWithOverride <= Clock.UtcNow;

    public DateTime startDateWithOverride => ToDate(startTimestampWithOverride, allDayWithOverride);

    public DateTime endDateWithOverride => ToDate(endTimestampWithOverride, allDayWithOverride);

    public int startMinuteWithOverride => GetMinute(startDateWithOverride);

    public int endMinuteWithOverride => GetMinute(endDateWithOverride);

    /// <summary>By the clocks, except within the hour that comes twice, where they may show the end before the start.</summary>
    public TimeSpan duration => endDateWithOverride - startDateWithOverride is { Ticks: > 0 } length ? length : endDateUtcWithOverride - startDateUtcWithOverride;

    public DateTime lastDayWithOverride => CalendarTime.GetLastDay(startDateWithOverride, endDateWithOverride);

    public int plannedEnergy => annotation?.plannedEnergy ?? 0;

    public int actualEnergy => annotation?.actualEnergy ?? 0;

    public bool hasActualEnergy => annotation?.hasActualEnergy ?? false;

    /// <summary>The points that count: the actual ones once there are any, else the planned ones. Costs are negative.</summary>
    public int effectiveEnergy => hasActualEnergy ? actualEnergy : plannedEnergy;

    public List<string>? tags => annotation?.tags;

    public CalendarReminder? firstReminder => reminders?.FirstOrDefault();

    /// <summary>
    /// Takes the values of a record. What the record lacks is cleared, except the times and the annotation, which stay.
    /// </summary>
    /// <exception cref="FormatException">A value of the wrong kind.</exception>
    public void UpdateData(Dictionary<string, object?> dic)
    {
        id = ReadId(dic, KEY_ID);
        sourceId = ReadId(dic, KEY_SOURCE_ID);
        externalId = DicTools.GetValueString(dic, KEY_EXTERNAL_ID);
        recurrenceId = DicTools.GetValueString(dic, KEY_RECURRENCE_ID);
        seriesId = DicTools.GetValueString(dic, KEY_SERIES_ID);
        title = DicTools.GetValueString(dic, KEY_TITLE);
        _location = DicTools.GetValueString(dic, KEY_LOCATION);
        _description = DicTools.GetValueString(dic, KEY_DESCRIPTION);
        startTimestamp = CalendarTime.TryParse(DicTools.GetValueString(dic, KEY_START), out var start) ? start : startTimestamp;
        endTimestamp = CalendarTime.TryParse(DicTools.GetValueString(dic, KEY_END), out var end) ? end : endTimestamp;
        _allDay = dic.ContainsKey(KEY_ALL_DAY) ? DicTools.GetValueBool(dic, KEY_ALL_DAY) : null;
        hasTodoLists = DicTools.GetValueBool(dic, KEY_HAS_TODO_LISTS);
        UpdateAnnotation(DicTools.GetValueDictionary(dic, KEY_ANNOTATION));
        recurrence = DicTools.GetValueDictionary(dic, KEY_RECURRENCE) is { } rule ? new CalendarRecurrence(rule) : null;
        zoneId = DicTools.GetValueString(dic, KEY_TZID);
        annotationSource = DicTools.GetValueDictionary(dic, KEY_ANNOTATION_SOURCE) is { } source ? new CalendarAnnotationSource(source) : null;
        reminders = DicTools.GetValueList(dic, KEY_REMINDERS)?.OfType<Dictionary<string, object?>>().Select(reminder => new CalendarReminder(reminder)).ToList();
    }

    /// <summary>Takes the values of an annotation record; without one the annotation stays.</summary>
    public void UpdateAnnotation(Dictionary<string, object?>? dic)
    {
        if (dic == null)
            return;
        if (annotation == null)
            annotation = new CalendarAnnotation(dic);
        else
            annotation.UpdateData(dic);
        annotationSource?.SetOccurrenceOverride(annotation.extra?.overridedItem != null);
    }

    /// <summary>The record, as the server and the stored months hold it.</summary>
    public Dictionary<string, object?> GetDataAsDic()
    {
        var dic = new Dictionary<string, object?>();
        Add(KEY_ID, string.IsNullOrEmpty(id) ? null : long.Parse(id, CultureInfo.InvariantCulture));
        Add(KEY_SOURCE_ID, string.IsNullOrEmpty(sourceId) ? null : long.Parse(sourceId, CultureInfo.InvariantCulture));
        Add(KEY_EXTERNAL_ID, externalId);
        Add(KEY_RECURRENCE_ID, recurrenceId);
        Add(KEY_SERIES_ID, seriesId);
        Add(KEY_START, CalendarTime.ToText(startTimestamp));
        Add(KEY_END, CalendarTime.ToText(endTimestamp));
        Add(KEY_LOCATION, _location);
        Add(KEY_TITLE, title);
        Add(KEY_DESCRIPTION, _description);
        Add(KEY_ALL_DAY, _allDay);
        Add(KEY_ANNOTATION, annotation?.GetDataAsDic());
        Add(KEY_RECURRENCE, recurrence?.GetDataAsDic());
        Add(KEY_ANNOTATION_SOURCE, annotationSource?.GetDataAsDic());
        Add(KEY_REMINDERS, reminders is { Count: > 0 } ? reminders.ConvertAll<object?>(reminder => reminder.GetDataAsDic()) : null);
        Add(KEY_HAS_TODO_LISTS, hasTodoLists ? true : null);
        Add(KEY_TZID, zoneId);
        return dic;

        void Add(string key, object? value)
        {
            if (value is not (null or ""))
                dic[key] = value;
        }
    }

    /// <summary>Gives the event an annotation of its own, in its default colour.</summary>
    public void CreateAnnotation() =>
        annotation = CalendarAnnotation.CreateDefaultAnnotation(AppManager.instance!.calendarManager.GetDefaultColorFromItem(this));

    public void AddTag(string tagId) => annotation?.AddTag(tagId);

    public void RemoveTag(string tagId) => annotation?.RemoveTag(tagId);

    /// <summary>Puts a reminder in the place of the first one. It comes with its id, without which it could not be changed again.</summary>
    public void SetReminder(CalendarReminder reminder) => reminders = [reminder, .. reminders?.Skip(1) ?? []];

    public void ClearReminders() => reminders = null;

    /// <summary>Takes a deleted tag off the event, and the tag's energy with it. An actual value that was never given stays open.</summary>
    public void RemoveTagAndAdjustEnergy(string tagId, int tagEnergy)
    {
        if (annotation?.tags?.Contains(tagId) != true)
            return;
        annotation.RemoveTag(tagId);
        annotation.SetPlannedEnergy(annotation.plannedEnergy - tagEnergy);
        if (startDateUtcWithOverride > Clock.UtcNow)
            annotation.SetActualEnergy(annotation.plannedEnergy);
        else if (annotation.hasActualEnergy)
            annotation.SetActualEnergy(annotation.actualEnergy - tagEnergy);
    }

    /// <summary>Whether the event stands among those of whole days on a day that it fills, and not on its hours.</summary>
    public bool FillsWhole(DateTime day) => allDayWithOverride || startDateWithOverride.Date < day.Date;

    /// <summary>Day, times and title in one line; the last day too where the event has several.</summary>
    public string GetEventSummaryLine()
    {
        var (start, end) = (startDateWithOverride, endDateWithOverride);
        var format = (allDayWithOverride, AccessibilityLabels.GetLastDay(start, end, allDayWithOverride)) switch
        {
            (true, null) => "{0:d} - {3}",
            (true, _) => "{0:d} - {2:d}",
            (_, null) => "{0:d} - {0:HH:mm} - {1:HH:mm}",
            _ => "{0:d} {0:HH:mm} - {1:d} {1:HH:mm}",
        };
        return string.Format(AccessibilityLabels.culture, format + " - {4}", start, end, lastDayWithOverride, L.Get("PopupCalendarEvent_AllDay"), titleWithOverride);
    }

    /// <summary>The same in words, for a screen reader.</summary>
    public string GetSpokenSummary() =>
        $"{titleWithOverride}, {AccessibilityLabels.SpokenRange(startDateWithOverride, endDateWithOverride, allDayWithOverride)}";

    public override string ToString() =>
        string.Create(CultureInfo.InvariantCulture, $"{startDate:dd/MM/yyyy HH:mm} --> {endDate:dd/MM/yyyy HH:mm}:\n{title}\n{description}\n{location}\n");

    private static DateTime ToDate(long timestamp, bool isWholeDay) => isWholeDay ? CalendarTime.ToDay(timestamp) : CalendarTime.ToLocal(timestamp);

    private static DateTime ToMoment(long timestamp, bool isWholeDay) =>
        CalendarTime.ToUtc(isWholeDay ? CalendarTime.ToTimestamp(CalendarTime.ToDay(timestamp)) : timestamp);

    private static int GetMinute(DateTime date) => date.Hour * 60 + date.Minute;

    private static string? Prefer(string? changed, string? own) => string.IsNullOrEmpty(changed) ? own : changed;

    private static string? ReadId(Dictionary<string, object?> dic, string key) =>
        DicTools.GetValue(dic, key) is { } value ? ConvertTools.ToLong(value).ToString(CultureInfo.InvariantCulture) : null;
}
