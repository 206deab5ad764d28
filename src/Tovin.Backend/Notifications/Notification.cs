using Microsoft.EntityFrameworkCore;

namespace Tovin.Backend;

/// <summary>A row of a user's list of what has happened. A chat has one, which each new message takes over.</summary>
[Index(nameof(AccountId), nameof(ConversationId), IsUnique = true)]
[Index(nameof(AccountId), nameof(CreatedAt))]
sealed class Notification : IOwned
{
    public int Id { get; set; }

    public int AccountId { get; set; }

    public string Kind { get; set; } = "";

    public string Title { get; set; } = "";

    public string Body { get; set; } = "";

    /// <summary>The ids of what it is about, as a JSON object of texts.</summary>
    public string Data { get; set; } = "{}";

    public int? ConversationId { get; set; }

    [DeleteBehavior(DeleteBehavior.Cascade)]
    public Conversation? Conversation { get; set; }

    public int? MessageId { get; set; }

    public DateTime CreatedAt { get; set; }

    public bool IsRead { get; set; }
}

/// <summary>What a user chose for one type of notification; null where the program's default holds.</summary>
[Index(nameof(AccountId), nameof(Type), IsUnique = true)]
sealed class NotificationChoice : IOwned
{
    public const string AgendaReminder = "AgendaReminder";

    public int Id { get; set; }

    public int AccountId { get; set; }

    public string Type { get; set; } = "";

    public bool? Enabled { get; set; }

    /// <summary>As <c>HH:mm</c>.</summary>
    public string? Time { get; set; }
}

partial class Database
{
    public DbSet<Notification> Notifications => Set<Notification>();

    public DbSet<NotificationChoice> NotificationChoices => Set<NotificationChoice>();
}
