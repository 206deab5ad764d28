using System.ComponentModel.DataAnnotations.Schema;
using System.Text.Json;
using System.Text.Json.Serialization;
using Microsoft.EntityFrameworkCore;
using Microsoft.EntityFrameworkCore.Metadata.Builders;
using Microsoft.EntityFrameworkCore.Storage.ValueConversion;

namespace Tovin.Backend;

/// <summary>What an event says. In a change, and in an occurrence of a series, what is null stays as it is.</summary>
readonly record struct EventWords(string? Title, string? Location, string? Description)
{
    /// <summary>The same, where null is as in others.</summary>
    public EventWords Or(EventWords others) => new(Title ?? others.Title, Location ?? others.Location, Description ?? others.Description);

    /// <summary>Without those that are the same as in others.</summary>
    public EventWords Unless(EventWords others) =>
        new(Title.Unless(others.Title), Location.Unless(others.Location), Description.Unless(others.Description));

    /// <summary>Without those that a change gives anew.</summary>
    public EventWords Without(EventWords change) => new(
        change.Title is null ? Title : null, change.Location is null ? Location : null, change.Description is null ? Description : null);

    public int Length => (Title?.Length ?? 0) + (Location?.Length ?? 0) + (Description?.Length ?? 0);

    public EventWords Check() => new(Title.AtMost(Limits.Name), Location.AtMost(Limits.Name), Description.AtMost(Limits.Notes));
}

/// <summary>What the user puts on an event. In a change, and in an occurrence of a series, what is null stays as it is.</summary>
readonly record struct EventMarks(string? Color, int? PlannedEnergy, string? Tags)
{
    public EventMarks Or(EventMarks others) => new(Color ?? others.Color, PlannedEnergy ?? others.PlannedEnergy, Tags ?? others.Tags);

    public EventMarks Unless(EventMarks others) =>
        new(Color.Unless(others.Color), PlannedEnergy == others.PlannedEnergy ? null : PlannedEnergy, Tags.Unless(others.Tags));

    public EventMarks Without(EventMarks change) =>
        new(change.Color is null ? Color : null, change.PlannedEnergy is null ? PlannedEnergy : null, change.Tags is null ? Tags : null);
}

/// <summary>Colour, energy and tags. Of an occurrence, the ranges of its series and the series itself, the first that has a value gives it.</summary>
abstract class MarkedRow
{
    public string? Color { get; set; }

    public int? PlannedEnergy { get; set; }

    /// <summary>Ids, joined with a comma.</summary>
    public string? Tags { get; set; }

    [NotMapped]
    public EventMarks Marks
    {
        get => new(Color, PlannedEnergy, Tags);
        set => (Color, PlannedEnergy, Tags) = value;
    }
}

/// <summary>A single event, or one occurrence of a series.</summary>
[EntityTypeConfiguration(typeof(CalendarColumns))]
[Index(nameof(AccountId), nameof(ShownStart))]
[Index(nameof(SeriesId), nameof(RuleStart))]
[Index(nameof(SourceId), nameof(ExternalId))]
sealed class CalendarEvent : MarkedRow, IOwned
{
    public int Id { get; set; }

    public int AccountId { get; set; }

    public int SourceId { get; set; }

    public CalendarSource? Source { get; set; }

    /// <summary>The name that a feed gives the event.</summary>
    public string? ExternalId { get; set; }

    public int? SeriesId { get; set; }

    [DeleteBehavior(DeleteBehavior.Cascade)]
    public CalendarSeries? Series { get; set; }

    /// <summary>The start that the rule of its series gives the occurrence, wherever it was moved.</summary>
    public DateTime? RuleStart { get; set; }

    /// <summary>Null here and in the next two: as in the series.</summary>
    public string? Title { get; set; }

    public string? Location { get; set; }

    public string? Description { get; set; }

    public DateTime Start { get; set; }

    public DateTime End { get; set; }

    public bool AllDay { get; set; }

    /// <summary>A deleted occurrence, which its series must not bring back.</summary>
    public bool IsGap { get; set; }

    /// <summary>Whether the user ever added something of their own.</summary>
    public bool IsAnnotated { get; set; }

    /// <summary>Null until the event has an actual value.</summary>
    public int? ActualEnergy { get; set; }

    public string? Thumb { get; set; }

    /// <summary>The user's own wording and times of a feed event.</summary>
    public EventOverride? Override { get; set; }

    public DateTime ShownStart
    {
        get => Override?.Start ?? Start;
        private set { }
    }

    /// <summary>This and the next are worked out by the database.</summary>
    public DateTime ShownEnd { get; private set; }

    /// <summary>Whether it goes on for more than <see cref="CalendarColumns.ShortDays"/>.</summary>
    public bool IsLong { get; private set; }

    [NotMapped]
    public EventTimes Times
    {
        get => new(Start, End, AllDay);
        set => (Start, End, AllDay) = value;
    }

    [NotMapped]
    public EventWords Words
    {
        get => new(Title, Location, Description);
        set => (Title, Location, Description) = value;
    }
}

/// <summary>What the user changed of a feed event; the rest is as the feed says.</summary>
sealed record EventOverride(
    [property: JsonIgnore(Condition = JsonIgnoreCondition.WhenWritingNull)] string? Title = null,
    [property: JsonIgnore(Condition = JsonIgnoreCondition.WhenWritingNull)] string? Location = null,
    [property: JsonIgnore(Condition = JsonIgnoreCondition.WhenWritingNull)] string? Description = null,
    [property: JsonIgnore(Condition = JsonIgnoreCondition.WhenWritingNull)] DateTime? Start = null,
    [property: JsonIgnore(Condition = JsonIgnoreCondition.WhenWritingNull)] DateTime? End = null,
    [property: JsonIgnore(Condition = JsonIgnoreCondition.WhenWritingNull)] bool? AllDay = null)
{
    [JsonIgnore]
    public EventWords Words => new(Title, Location, Description);
}

/// <summary>
/// A repeating event. Those of the user hold a first occurrence, from which the others are made when their days are first
/// asked for. Those of feeds only hold the rule: the feed's reader makes all their occurrences.
/// </summary>
[EntityTypeConfiguration(typeof(CalendarColumns))]
[Index(nameof(SourceId), nameof(ExternalId))]
sealed class CalendarSeries : IOwned
{
    public int Id { get; set; }

    public int AccountId { get; set; }

    public int SourceId { get; set; }

    public CalendarSource? Source { get; set; }

    public string? ExternalId { get; set; }

    public string Title { get; set; } = "";

    public string Location { get; set; } = "";

    public string Description { get; set; } = "";

    [NotMapped]
    public EventWords Words
    {
        get => new(Title, Location, Description);
        set => (Title, Location, Description) = (value.Title!, value.Location!, value.Description!);
    }

    /// <summary>Where the user was when the series began. Its days and times are those of the clocks there, wherever the user goes.</summary>
    public TimeZoneInfo Zone { get; set; } = Days.Zone;

    public DateOnly FirstDay { get; set; }

    public TimeOnly Time { get; set; }

    public TimeSpan Length { get; set; }

    public bool AllDay { get; set; }

    public Recurrence Rule { get; set; } = new("DAILY");

    /// <summary>Null for a rule without end.</summary>
    public DateOnly? LastDay { get; set; }

    /// <summary>From this day to <see cref="RowsTo"/> all occurrences have their row.</summary>
    public DateOnly? RowsFrom { get; set; }

    public DateOnly? RowsTo { get; set; }

    public List<SeriesLayer> Layers { get; set; } = [];

    /// <summary>The clocks by which its days are counted.</summary>
    public TimeZoneInfo Clocks => EventTimes.ClocksOf(AllDay, Zone);

    /// <summary>The days of its occurrences.</summary>
    public IEnumerable<DateOnly> DaysFrom(DateOnly day) => Rule.DaysBetween(FirstDay, day < FirstDay ? FirstDay : day, LastDay ?? EventTimes.LastDay);

    public EventTimes TimesOn(DateOnly day) => EventTimes.At(day.ToDateTime(Time), Length, AllDay, Zone);

    /// <summary>Counts a rule from a day, forward and back. A day that does not fit the rule gives way to the next one that does.</summary>
    public void Repeat(Recurrence rule, DateOnly origin, DateOnly earliest)
    {
        var days = rule.DaysBetween(origin, earliest, rule.EndDay(Clocks) ?? EventTimes.LastDay);
        FirstDay = days.Cast<DateOnly?>().FirstOrDefault() ?? throw Failure.Invalid("La répétition finit avant son début.");
        (Rule, LastDay, RowsFrom, RowsTo) = (rule, rule.LastDay(FirstDay, Clocks), null, null);
    }

    /// <summary>What an occurrence has in common with others.</summary>
    public EventMarks MarksAt(DateTime? ruleStart) => Layers.Where(layer => layer.Reaches(ruleStart)).OrderByDescending(layer => layer.From)
        .Aggregate(default(EventMarks), (marks, layer) => marks.Or(layer.Marks));
}

/// <summary>What a whole series has in common, or its occurrences from one on. The later one counts; what it does not say is as before.</summary>
[EntityTypeConfiguration(typeof(CalendarColumns))]
sealed class SeriesLayer : MarkedRow, IOwned
{
    public int Id { get; set; }

    public int AccountId { get; set; }

    public int SeriesId { get; set; }

    /// <summary>The first occurrence, by the start that the rule gives it; the earliest time of all for the whole series.</summary>
    public DateTime From { get; set; }

    /// <summary>The first occurrence that is out of reach again. A layer that reaches none still tells that there was one.</summary>
    public DateTime? To { get; set; }

    public bool IsWholeSeries => From == DateTime.MinValue;

    public bool Reaches(DateTime? ruleStart) => From <= ruleStart && (To is null || To > ruleStart);
}

/// <summary>Tells the user of an event some time before it.</summary>
[EntityTypeConfiguration(typeof(CalendarColumns))]
sealed class Reminder : IOwned
{
    public int Id { get; set; }

    public int AccountId { get; set; }

    /// <summary>For one event; null for occurrences of a series.</summary>
    public int? EventId { get; set; }

    [DeleteBehavior(DeleteBehavior.Cascade)]
    public CalendarEvent? Event { get; set; }

    public int? SeriesId { get; set; }

    [DeleteBehavior(DeleteBehavior.Cascade)]
    public CalendarSeries? Series { get; set; }

    /// <summary>The first occurrence that it reaches, by the start that the rule gives it; null for the whole series.</summary>
    public DateTime? From { get; set; }

    public int OffsetMinutes { get; set; }

    public DateTime SetAt { get; set; }

    public string Scope { get; set; } = Reach.Single;
}

/// <summary>How far a change of an occurrence reaches into its series.</summary>
static class Reach
{
    public const string Single = "single";
    public const string Following = "this_and_following";
    public const string All = "all";

    /// <summary>Nothing given means this occurrence only.</summary>
    public static string Check(string? scope) => scope switch
    {
        null or "" => Single,
        Single or Following or All => scope,
        _ => throw Failure.Invalid(),
    };
}

partial class Database
{
    public DbSet<CalendarEvent> CalendarEvents => Set<CalendarEvent>();

    public DbSet<CalendarSeries> CalendarSeries => Set<CalendarSeries>();

    public DbSet<Reminder> Reminders => Set<Reminder>();
}

/// <summary>Times as whole seconds, which are read far quicker than texts when months of events are asked for.</summary>
sealed class CalendarColumns :
    IEntityTypeConfiguration<CalendarEvent>, IEntityTypeConfiguration<CalendarSeries>, IEntityTypeConfiguration<SeriesLayer>, IEntityTypeConfiguration<Reminder>
{
    /// <summary>What lasts no longer is found by its start.</summary>
    public const int ShortDays = 3;

    public void Configure(EntityTypeBuilder<CalendarEvent> table)
    {
        table.Property(row => row.Override).HasConversion(
            value => JsonSerializer.Serialize(value, Json.Options), text => JsonSerializer.Deserialize<EventOverride>(text, Json.Options));
        table.Property(row => row.RuleStart).HasConversion<Seconds>();
        table.Property(row => row.Start).HasConversion<Seconds>();
        table.Property(row => row.End).HasConversion<Seconds>();
        table.Property(row => row.ShownStart).HasConversion<Seconds>();
        const string ShownEnd = """coalesce(unixepoch(Override ->> 'end'), "End")""";
        table.Property(row => row.ShownEnd).HasConversion<Seconds>().HasComputedColumnSql(ShownEnd, stored: false);
        table.Property(row => row.IsLong).HasComputedColumnSql($"{ShownEnd} - ShownStart > {ShortDays * 86400}", stored: false);
        table.HasIndex(row => new { row.AccountId, row.ShownEnd }).HasFilter(nameof(CalendarEvent.IsLong));
    }

    public void Configure(EntityTypeBuilder<CalendarSeries> table)
    {
        table.Property(row => row.Rule).HasConversion(rule => rule.ToText(), text => Recurrence.Parse(text));
        table.Property(row => row.Zone).HasConversion(zone => zone.Id, name => Days.FindZone(name) ?? Days.Zone);
    }

    public void Configure(EntityTypeBuilder<SeriesLayer> table)
    {
        table.Property(row => row.From).HasConversion<Seconds>();
        table.Property(row => row.To).HasConversion<Seconds>();
    }

    public void Configure(EntityTypeBuilder<Reminder> table) => table.Property(row => row.From).HasConversion<Seconds>();

    private sealed class Seconds() : ValueConverter<DateTime, long>(
        time => (time.Ticks - DateTime.UnixEpoch.Ticks) / TimeSpan.TicksPerSecond, seconds => DateTime.UnixEpoch.AddSeconds(seconds));
}
