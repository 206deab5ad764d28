using Microsoft.EntityFrameworkCore;

namespace Tovin.Backend;

/// <summary>Who belongs in which chat. Every read, write and frame is decided here.</summary>
static class Seats
{
    /// <summary>The seats from which somebody may read: not those opposite a deleted account, or a person who blocked them.</summary>
    public static IQueryable<Member> SeatsOf(this Database db, int accountId) => db.Entitled().Where(seat => seat.AccountId == accountId
        && (seat.PeerId == null || (db.Accounts.Any(peer => peer.Id == seat.PeerId)
            && !db.Relationships.Any(link => link.FromId == seat.PeerId && link.ToId == accountId && link.Status == LinkStatus.Blocked))));

    /// <summary>Those in groups, without the chats of two.</summary>
    public static IQueryable<Member> GroupSeatsOf(this Database db, int accountId) =>
        db.Members.Where(seat => seat.AccountId == accountId && seat.PeerId == null && seat.Conversation.GroupId != null);

    /// <summary>
    /// The seats from which people write and hear each other. The chat of two is silent unless they are contacts:
    /// without a link, nobody could block the other.
    /// </summary>
    public static IQueryable<Member> Talking(this Database db) => db.Entitled().Where(seat => seat.PeerId == null || db.Relationships.Any(link =>
        link.Status == LinkStatus.Accepted
        && ((link.FromId == seat.AccountId && link.ToId == seat.PeerId) || (link.FromId == seat.PeerId && link.ToId == seat.AccountId))));

    public static Task<List<int>> AudienceAsync(this Database db, int chatId) =>
        db.Talking().Where(seat => seat.ConversationId == chatId).Select(seat => seat.AccountId).ToListAsync();

    /// <summary>The caller's seat with its chat.</summary>
    public static async Task<Member> GetSeatAsync(this Database db, Caller caller, int chatId) =>
        await db.SeatsOf(caller.Id).WithChat().FirstOrDefaultAsync(seat => seat.ConversationId == chatId)
        ?? throw await db.NoSeatAsync(caller, chatId);

    /// <summary>For a stranger the chat does not exist; a blocked person knows that it does.</summary>
    public static async Task<Failure> NoSeatAsync(this Database db, Caller caller, int chatId) =>
        await db.Members.AnyAsync(seat => seat.ConversationId == chatId && seat.AccountId == caller.Id) ? Closed() : Failure.NotFound();

    public static Failure Closed() => Failure.Forbidden("Cette discussion est fermée.");

    /// <summary>With all that the title of the chat needs.</summary>
    public static IQueryable<Member> WithChat(this IQueryable<Member> seats) => seats
        .Include(seat => seat.Conversation.Group).Include(seat => seat.Conversation.Course)
        .Include(seat => seat.Conversation.Parent!.Group).Include(seat => seat.Conversation.Parent!.Course);

    /// <summary>What somebody asks the teachers in private is for those who are teachers or staff today.</summary>
    private static IQueryable<Member> Entitled(this Database db) => db.Members.Where(seat =>
        seat.Conversation.ParentId == null || seat.Conversation.InitiatorId == seat.AccountId
        || seat.Account.Roles.Any(role => role == Role.Teacher || role == Role.Staff));
}
