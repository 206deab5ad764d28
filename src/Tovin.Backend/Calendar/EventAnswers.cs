using System.Text.Json.Serialization;

namespace Tovin.Backend;

/// <summary>An event as the program gets it. Texts and times are the source's own; what the user changed of them stands in the annotation.</summary>
/// <param name="Tzid">The zone in which its series counts days and hours, and in which the rule is meant.</param>
sealed record EventAnswer(
    int Id,
    int SourceId,
    string? ExternalId,
    string? RecurrenceId,
    string? SeriesId,
    string Title,
    string Location,
    string Description,
    DateTime Start,
    DateTime End,
    bool AllDay,
    AnnotationAnswer? Annotation,
    Recurrence? Recurrence,
    AnnotationSourceAnswer? AnnotationSource,
    IReadOnlyList<ReminderAnswer> Reminders,
    bool HasTodoLists,
    string? Tzid)
{
    private EventOverride? Override => Annotation?.Extra?.Override;

    /// <summary>What the user sees, who may have changed a feed's event.</summary>
    public EventWords GetShownWords() => (Override?.Words ?? default).Or(new(Title, Location, Description));

    public EventTimes GetShownTimes() => new(Override?.Start ?? Start, Override?.End ?? End, Override?.AllDay ?? AllDay);
}

/// <summary>A feed event that nobody gave a colour has none: the program goes on choosing it, also after a thumb or a tag.</summary>
sealed record AnnotationAnswer(string? Color, int? EnergyPoints, int EnergyPlannedPoints, string[] Tags, EventExtra? Extra);

/// <summary>Asked and answered in the same form.</summary>
sealed record EventExtra(
    [property: JsonIgnore(Condition = JsonIgnoreCondition.WhenWritingNull)] EventOverride? Override = null,
    [property: JsonIgnore(Condition = JsonIgnoreCondition.WhenWritingNull)] string? Thumb = null);

/// <summary>Which layers the annotation of a feed event comes from.</summary>
sealed record AnnotationSourceAnswer(bool HasSeriesBase, bool HasRangeOverride, bool HasOccurrenceOverride, DateTime? RangeEffectiveFromUtc);

sealed record ReminderAnswer(int Id, int OffsetMinutes, string Scope)
{
    public static ReminderAnswer Of(Reminder reminder) => new(reminder.Id, reminder.OffsetMinutes, reminder.Scope);
}
