using Microsoft.EntityFrameworkCore;

namespace Tovin.Backend;

/// <summary>People who share a chat. Its members are those of the chat.</summary>
sealed class Group
{
    public const string Friends = "friends";
    public const string Class = "class";
    public const string Thematic = "thematic";

    public int Id { get; set; }

    /// <summary>Empty for the group of two contacts, which each of them knows by the other's name.</summary>
    public string Name { get; set; } = "";

    public string Type { get; set; } = Friends;

    public int? EstablishmentId { get; set; }

    public int CreatedBy { get; set; }

    /// <summary>A JSON object of the program's own.</summary>
    public string? Metadata { get; set; }

    public int? TeacherId { get; set; }

    public DateTime CreatedAt { get; set; }

    public DateTime UpdatedAt { get; set; }

    public Conversation Chat { get; set; } = null!;

    public static Group Create(string name, string type, int createdBy, DateTime now, params List<Member> members)
    {
        members.ForEach(member => member.JoinedAt = now);
        var chat = new Conversation { IsBroadcast = type == Class, CreatedAt = now, UpdatedAt = now, Members = members };
        return new() { Name = name, Type = type, CreatedBy = createdBy, CreatedAt = now, UpdatedAt = now, Chat = chat };
    }

    public static Group OfTwo(int one, int other, DateTime now) =>
        Create("", Friends, one, now, new Member { AccountId = one, PeerId = other }, new Member { AccountId = other, PeerId = one });
}

static class GroupRole
{
    public const string Owner = "owner";
    public const string Moderator = "moderator";
    public const string Member = "member";
}

partial class Database
{
    public DbSet<Group> Groups => Set<Group>();
}
