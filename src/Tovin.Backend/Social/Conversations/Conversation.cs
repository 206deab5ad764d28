using Microsoft.EntityFrameworkCore;
using Microsoft.EntityFrameworkCore.Metadata.Builders;

namespace Tovin.Backend;

/// <summary>The chat of a group or a course, or one person's private chat with the teachers of such a chat.</summary>
[EntityTypeConfiguration(typeof(ConversationTables))]
[Index(nameof(ParentId), nameof(InitiatorId), IsUnique = true)]
sealed class Conversation
{
    public int Id { get; set; }

    public int? GroupId { get; set; }

    [DeleteBehavior(DeleteBehavior.Cascade)]
    public Group? Group { get; set; }

    public int? CourseId { get; set; }

    [DeleteBehavior(DeleteBehavior.Cascade)]
    public Course? Course { get; set; }

    /// <summary>Of a private chat: the broadcast chat in which it began.</summary>
    public int? ParentId { get; set; }

    [DeleteBehavior(DeleteBehavior.Cascade)]
    public Conversation? Parent { get; set; }

    public int? InitiatorId { get; set; }

    /// <summary>Only teachers and staff speak to all.</summary>
    public bool IsBroadcast { get; set; }

    public DateTime CreatedAt { get; set; }

    public DateTime UpdatedAt { get; set; }

    /// <summary>Kept up to date with each message, so that a long chat opens as fast as a short one.</summary>
    public int MessageCount { get; set; }

    public List<Member> Members { get; set; } = [];

    public string Kind => ParentId is not null ? "private_to_admins" : CourseId is not null ? "course_chat" : "group_chat";

    public string? Title => Group?.Name ?? Course?.Name ?? Parent?.Title;
}

/// <summary>Somebody's seat in a chat, and with it in the chat's group.</summary>
[EntityTypeConfiguration(typeof(ConversationTables))]
[Index(nameof(ConversationId), nameof(AccountId), IsUnique = true)]
[Index(nameof(AccountId), nameof(PeerId), IsUnique = true)]
sealed class Member
{
    public int Id { get; set; }

    public int ConversationId { get; set; }

    public Conversation Conversation { get; set; } = null!;

    public int AccountId { get; set; }

    public Account Account { get; set; } = null!;

    /// <summary>In the chat of two contacts: the other one.</summary>
    public int? PeerId { get; set; }

    public string Role { get; set; } = GroupRole.Member;

    public DateTime JoinedAt { get; set; }

    /// <summary>The last message read.</summary>
    public int ReadId { get; set; }

    public int UnreadCount { get; set; }

    public bool IsMuted { get; set; }

    public bool SpeaksToAll => !Conversation.IsBroadcast || Account.Roles.Exists(role => role is Backend.Role.Teacher or Backend.Role.Staff);
}

/// <summary>Writers take turns, so ids rise in the order in which messages become visible: asking for those above an id misses none.</summary>
[Index(nameof(AccountId), nameof(ClientKey), IsUnique = true)]
[Index(nameof(PostedInId), nameof(AccountId))]
sealed class Message : IOwned
{
    public const int MaxLength = 8000;
    public const int PreviewLength = 120;

    public int Id { get; set; }

    public int ConversationId { get; set; }

    public Conversation? Conversation { get; set; }

    /// <summary>The sender.</summary>
    public int AccountId { get; set; }

    public string Content { get; set; } = "";

    public DateTime CreatedAt { get; set; }

    /// <summary>The broadcast chat in which it was written before it went to a private one. Its sender sees it there too.</summary>
    public int? PostedInId { get; set; }

    /// <summary>The sender's own name for it, by which a second try is told from a second message.</summary>
    public string? ClientKey { get; set; }
}

sealed class ConversationTables : IEntityTypeConfiguration<Conversation>, IEntityTypeConfiguration<Member>
{
    public void Configure(EntityTypeBuilder<Conversation> table) =>
        table.HasOne<Account>().WithMany().HasForeignKey(chat => chat.InitiatorId).OnDelete(DeleteBehavior.Cascade);

    /// <summary>The seats of a deleted account are hidden with it.</summary>
    public void Configure(EntityTypeBuilder<Member> table) => table.HasQueryFilter(member => member.Account.DeletedAt == null);
}

partial class Database
{
    public DbSet<Conversation> Conversations => Set<Conversation>();

    public DbSet<Member> Members => Set<Member>();

    public DbSet<Message> Messages => Set<Message>();
}
