using Microsoft.EntityFrameworkCore;

namespace Tovin.Backend;

/// <summary>A call for help that a user sent.</summary>
sealed class Alert : IOwned
{
    public int Id { get; set; }

    public int AccountId { get; set; }

    /// <summary>The key of its type.</summary>
    public string Type { get; set; } = "";

    /// <summary>What its type was called then.</summary>
    public string Title { get; set; } = "";

    public DateTime CreatedAt { get; set; }

    public List<AlertRecipient> Recipients { get; set; } = [];

    public static Alert Create(int accountId, AlertType type, IEnumerable<Referent> recipients, DateTime now) => new()
    {
        AccountId = accountId,
        Type = type.Key,
        Title = type.Title,
        CreatedAt = now,
        Recipients = [.. recipients.Select(to => new AlertRecipient { ReferentId = to.Id, Name = to.Name, Channel = to.Channel, Delivered = to.IsReachable })],
    };
}

sealed class AlertRecipient
{
    public int Id { get; set; }

    public int AlertId { get; set; }

    public string ReferentId { get; set; } = "";

    public string Name { get; set; } = "";

    public string Channel { get; set; } = "";

    public bool Delivered { get; set; }
}

/// <summary>Who is preselected for a type of alert.</summary>
[Index(nameof(AccountId), nameof(Type), IsUnique = true)]
sealed class AlertDefault : IOwned
{
    public int Id { get; set; }

    public int AccountId { get; set; }

    public string Type { get; set; } = "";

    /// <summary>May name people who are no emergency contacts any more; their ids are never used again.</summary>
    public List<string> ReferentIds { get; set; } = [];
}

sealed class OwnAlertType : IOwned
{
    public int Id { get; set; }

    public int AccountId { get; set; }

    public string Label { get; set; } = "";
}

/// <summary>A type of alert, built in or the user's own. The title is what its recipients read.</summary>
sealed record AlertType(int Id, string Key, string Title, OwnAlertType? Own = null)
{
    public static readonly AlertType NotWell = new(1, "not_well", "Alerte : je ne vais pas bien");
    public static readonly AlertType Crisis = new(2, "crisis", "Alerte : je suis en crise");

    public static readonly AlertType[] BuiltIn =
        [NotWell, Crisis, new(3, "lost", "Alerte : je ne sais plus où je suis"), new(4, "important_question", "Alerte : j’ai une question importante")];

    /// <summary>The ids of own types begin here, with room below for more built-in ones.</summary>
    private const int OwnIds = 100;

    public static AlertType Of(OwnAlertType own) => new(OwnIds + own.Id, $"custom_{own.Id}", $"Alerte : {own.Label}", own);
}

partial class Database
{
    public DbSet<Alert> Alerts => Set<Alert>();

    public DbSet<AlertDefault> AlertDefaults => Set<AlertDefault>();

    public DbSet<OwnAlertType> OwnAlertTypes => Set<OwnAlertType>();

    public async Task<List<AlertType>> AlertTypesAsync(Caller caller) =>
        [.. AlertType.BuiltIn, .. (await OwnAlertTypes.Of(caller).OrderBy(type => type.Id).ToListAsync()).Select(AlertType.Of)];

    public async Task<AlertType> GetAlertTypeAsync(Caller caller, string key) =>
        (await AlertTypesAsync(caller)).Find(type => type.Key == key) ?? throw Failure.NotFound("Ce type d’alerte n’existe pas ou plus.");
}
