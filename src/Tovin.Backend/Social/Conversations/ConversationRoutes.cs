/*
 * Serves the caller's list of chats and the two settings kept on their seat in each one, the read
 * mark and the mute flag. A chat is reached only through the caller's own Member row: the list
 * starts from SeatsOf, the two writes from GetSeatAsync, which throws when there is no readable
 * seat. Both writes change a tracked seat and do not call SaveChangesAsync themselves, so they
 * belong inside the InOneTransaction group.
 */
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Http;
using Microsoft.AspNetCore.Http.HttpResults;
using Microsoft.AspNetCore.Routing;
using Microsoft.EntityFrameworkCore;

namespace Tovin.Backend;

/// <summary>The user's chats, how far they have read each, and which are muted.</summary>
static class ConversationRoutes
{
    public static void Map(IEndpointRouteBuilder routes)
    {
        var chats = routes.MapGroup("/api/conversations").InOneTransaction();
        chats.MapGet("", ListAsync);
        chats.MapPost("/{id:int}/reads", MarkReadAsync);
        chats.MapPut("/{id:int}/mute", MuteAsync);
    }

    internal sealed record ConversationAnswer(
        int Id,
        string Kind,
        int? GroupId,
        int? CourseId,
        int? ParentConversationId,
        int? InitiatorUserId,
        bool BroadcastMode,
        DateTime CreatedAt,
        DateTime UpdatedAt,
        string? Title,
        string? LastMessagePreview,
        int UnreadCount,
        bool Muted,
        int PeerUserId,
        string? PeerName,
        bool Closed)
    {
        /// <param name="isClosed">Nothing can be written there any more: the two are no contacts.</param>
        public static ConversationAnswer Of(Member seat, Account? peer, string? lastMessage, bool isClosed)
        {
            var chat = seat.Conversation;
            // In a chat of two the other person's name is the title, since such a chat has no
            // group or course to take one from. Without a peer the id is sent as 0, not null.
            return new(
                chat.Id, chat.Kind, chat.GroupId, chat.CourseId, chat.ParentId, chat.InitiatorId, chat.IsBroadcast, chat.CreatedAt, chat.UpdatedAt,
                peer?.DisplayName ?? chat.Title,
                lastMessage is null ? null : lastMessage.Cut(Message.PreviewLength),
                seat.UnreadCount, seat.IsMuted, peer?.Id ?? 0, peer?.DisplayName, isClosed);
        }
    }

    internal sealed record ReadRequest(int MessageId);

    internal sealed record MuteRequest(bool Muted);

    private static Task<PageAnswer<ConversationAnswer>> ListAsync([AsParameters] PageRequest page, Caller caller, Database db)
    {
        // SeatsOf decides what may be read, Talking what may be written. A chat of two whose
        // accepted link is gone stays in the list and is marked closed.
        var talking = db.Talking();
        // DefaultIfEmpty keeps the seats without a peer, which a plain join would drop. An account
        // has one seat per chat, so ordering by ConversationId gives each row a fixed place across
        // pages.
        return db.SeatsOf(caller.Id).WithChat().AsNoTracking()
            .SelectMany(seat => db.Accounts.Where(peer => peer.Id == seat.PeerId).DefaultIfEmpty(), (seat, peer) => new
            {
                seat,
                peer,
                Last = db.Messages.Where(message => message.ConversationId == seat.ConversationId)
                    .OrderByDescending(message => message.Id).Select(message => message.Content).FirstOrDefault(),
                IsClosed = !talking.Any(open => open.Id == seat.Id),
            })
            .OrderBy(row => row.seat.ConversationId)
            .ToPageAsync(page, row => ConversationAnswer.Of(row.seat, row.peer, row.Last, row.IsClosed));
    }

    /// <summary>The mark only moves forward: marks can overtake each other on their way.</summary>
    private static async Task<NoContent> MarkReadAsync(int id, ReadRequest request, Caller caller, Database db)
    {
        var seat = await db.GetSeatAsync(caller, id);
        // The caller's own questions that went to a private chat count as well, because the
        // message list of the broadcast chat shows them. An id from elsewhere is refused, as it
        // could push the mark past unread messages.
        if (!await db.Messages.AnyAsync(message =>
            message.Id == request.MessageId && (message.ConversationId == id || (message.PostedInId == id && message.AccountId == caller.Id))))
        {
            throw Failure.NotFound();
        }
        // With ReadId 40, a late request for 35 leaves the mark at 40.
        var mark = seat.ReadId = Math.Max(seat.ReadId, request.MessageId);
        // Counted afresh from the mark, so repeating a request gives the same number. The caller's
        // own messages do not count.
        seat.UnreadCount = await db.Messages.CountAsync(message => message.ConversationId == id && message.Id > mark && message.AccountId != caller.Id);
        var isAllRead = seat.UnreadCount == 0;
        // Once nothing is unread, the chat's notifications above the mark are cleared too;
        // otherwise only those up to it.
        await db.Notifications.Of(caller).Where(row => row.ConversationId == id && (isAllRead || row.MessageId <= mark))
            .ExecuteUpdateAsync(set => set.SetProperty(row => row.IsRead, true));
        return TypedResults.NoContent();
    }

    private static async Task<NoContent> MuteAsync(int id, MuteRequest request, Caller caller, Database db)
    {
        (await db.GetSeatAsync(caller, id)).IsMuted = request.Muted;
        return TypedResults.NoContent();
    }
}
