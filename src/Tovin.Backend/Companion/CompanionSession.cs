using System.Text.Json;
using System.Text.Json.Serialization;
using Microsoft.EntityFrameworkCore;
using Microsoft.EntityFrameworkCore.Metadata.Builders;
using Microsoft.EntityFrameworkCore.Storage.ValueConversion;

namespace Tovin.Backend;

/// <summary>One talk about one period.</summary>
[EntityTypeConfiguration(typeof(CompanionColumns))]
sealed class CompanionSession : IOwned
{
    public int Id { get; set; }

    public int AccountId { get; set; }

    public DateOnly FirstDay { get; set; }

    public DateOnly LastDay { get; set; }

    /// <summary>As they were at the start: later changes hold for new talks.</summary>
    public CompanionPrefs Prefs { get; set; } = new();

    /// <summary>Kept apart from the greeting's text, so that a consent that is withdrawn later takes its figure out.</summary>
    public GreetingFigures Figures { get; set; } = new([]);

    /// <summary>How many messages the user has sent.</summary>
    public int Turns { get; set; }

    public DateTime CreatedAt { get; set; }

    public DateTime UpdatedAt { get; set; }

    public DateTime? ClosedAt { get; set; }

    public Period Period => new(FirstDay, LastDay);

    /// <summary>What the companion can say now. Each talk begins at another place in the lists.</summary>
    public Sentences Sentences => new(Prefs.AddressForm == "vous", Id + Turns);
}

enum CompanionMessageKind
{
    /// <summary>The user talks.</summary>
    Talk,

    /// <summary>The user asks for a change of the agenda.</summary>
    Order,

    Greeting,

    Reply,
}

[EntityTypeConfiguration(typeof(CompanionColumns))]
sealed class CompanionMessage : IOwned
{
    public int Id { get; set; }

    public int AccountId { get; set; }

    public int SessionId { get; set; }

    public CompanionSession? Session { get; set; }

    public CompanionMessageKind Kind { get; set; }

    public string Content { get; set; } = "";

    public PendingAction? Action { get; set; }

    public DateTime CreatedAt { get; set; }
}

/// <summary>A change of the agenda that the companion proposes. It waits until it is confirmed or cancelled.</summary>
sealed record PendingAction(string Action, ActionParams Params, DateTime? ConfirmedAt = null, DateTime? CancelledAt = null)
{
    public const string Create = "create_event";
    public const string Update = "update_event";
    public const string Delete = "delete_event";
    public const string LogEnergy = "log_energy";
}

sealed record ActionParams(
    string Title,
    [property: JsonIgnore(Condition = JsonIgnoreCondition.WhenWritingNull)] int? EventId = null,
    [property: JsonIgnore(Condition = JsonIgnoreCondition.WhenWritingNull)] DateTime? StartIso = null,
    [property: JsonIgnore(Condition = JsonIgnoreCondition.WhenWritingNull)] DateTime? EndIso = null,
    [property: JsonIgnore(Condition = JsonIgnoreCondition.WhenWritingNull)] int? EnergyPoints = null);

partial class Database
{
    public DbSet<CompanionSession> CompanionSessions => Set<CompanionSession>();

    public DbSet<CompanionMessage> CompanionMessages => Set<CompanionMessage>();
}

/// <summary>Records that are only ever read and replaced whole are kept as JSON.</summary>
sealed class CompanionColumns :
    IEntityTypeConfiguration<CompanionSession>,
    IEntityTypeConfiguration<CompanionMessage>,
    IEntityTypeConfiguration<CompanionSetting>,
    IEntityTypeConfiguration<Synthesis>
{
    public void Configure(EntityTypeBuilder<CompanionSession> table)
    {
        table.Property(row => row.Prefs).HasConversion<AsJson<CompanionPrefs>>();
        table.Property(row => row.Figures).HasConversion<AsJson<GreetingFigures>>();
    }

    public void Configure(EntityTypeBuilder<CompanionMessage> table) => table.Property(row => row.Action).HasConversion<AsJson<PendingAction>>();

    public void Configure(EntityTypeBuilder<CompanionSetting> table) => table.Property(row => row.Prefs).HasConversion<AsJson<CompanionPrefs>>();

    public void Configure(EntityTypeBuilder<Synthesis> table) => table.Property(row => row.Lists).HasConversion<AsJson<SynthesisLists>>();

    private sealed class AsJson<T>() : ValueConverter<T, string>(
        value => JsonSerializer.Serialize(value, Json.Options), text => JsonSerializer.Deserialize<T>(text, Json.Options)!);
}
