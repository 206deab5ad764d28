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

static class GroupOwners
{
    /// <summary>
    /// A group whose owner has deleted the account passes to its longest member: else nobody could rename or extend it.
    /// One in which only teachers and staff speak to all passes only to one of them.
    /// </summary>
    public static async Task PassOnGroupsAsync(this Database db)
    {
        var seats = await db.Members.Include(seat => seat.Account).Include(seat => seat.Conversation)
            .Where(seat => seat.PeerId == null && seat.Conversation.GroupId != null
                && !db.Members.Any(owner => owner.ConversationId == seat.ConversationId && owner.Role == GroupRole.Owner))
            .OrderBy(seat => seat.JoinedAt).ThenBy(seat => seat.Id).ToListAsync();
        foreach (var heir in seats.Where(seat => seat.SpeaksToAll).DistinctBy(seat => seat.ConversationId))
        {
            await db.Members.IgnoreQueryFilters().Where(seat => seat.ConversationId == heir.ConversationId && seat.Role == GroupRole.Owner)
                .ExecuteUpdateAsync(set => set.SetProperty(seat => seat.Role, GroupRole.Member));
            heir.Role = GroupRole.Owner;
        }
        await db.SaveChangesAsync();
    }
}

partial class Database
{
    public DbSet<Group> Groups => Set<Group>();
}
