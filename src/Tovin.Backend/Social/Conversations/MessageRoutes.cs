/*
 * Lists the messages of a chat and accepts new ones. ListAsync checks the seat, then merges the
 * chat's messages with the caller's own questions that went from there to a private chat.
 * PostAsync leaves the work to MessagePosts, which relies on the transaction given to its route,
 * and answers with the chat where the message was really stored.
 */
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Mvc;
using Microsoft.AspNetCore.Routing;
using Microsoft.EntityFrameworkCore;

namespace Tovin.Backend;

/// <summary>Reading and writing in a chat.</summary>
static class MessageRoutes
{
    public static void Map(IEndpointRouteBuilder routes)
    {
        routes.MapGet("/api/conversations/{id:int}/messages", ListAsync);
        routes.MapPost("/api/conversations/{id:int}/messages", PostAsync).InOneTransaction();
    }

    internal sealed record PostRequest(string Content, string? ClientKey = null);

    /// <summary>The sender has no name once the account is deleted.</summary>
    internal sealed record MessageAnswer(
        int Id,
        int ConversationId,
        int SenderId,
        string Content,
        DateTime CreatedAt,
        string? SenderDisplayName,
        string? SenderAvatarUrl,
        bool WasRedirected)
    {
        public static MessageAnswer Of(Message message, Account? sender) => new(
            message.Id, message.ConversationId, message.AccountId, message.Content, message.CreatedAt, sender?.DisplayName, sender?.AvatarUrl,
            message.PostedInId is not null);
    }

    private static async Task<PageAnswer<MessageAnswer>> ListAsync(
        int id,
        [FromQuery(Name = "after_id")] int? afterId,
        [FromQuery(Name = "before_id")] int? beforeId,
        int? limit,
        Caller caller,
        Database db)
    {
        // Reads the stored count instead of counting the messages. Without a readable seat,
        // NoSeatAsync decides between not found and closed.
        var chat = await db.SeatsOf(caller.Id).Where(seat => seat.ConversationId == id)
            .Select(seat => new { seat.Conversation.MessageCount, seat.Conversation.IsBroadcast }).FirstOrDefaultAsync()
            ?? throw await db.NoSeatAsync(caller, id);
        // A missing limit means 50, and a negative one becomes 0. A missing, zero or negative
        // before_id sets no upper bound, so the newest messages come back.
        var (count, below) = (Math.Clamp(limit ?? 50, 0, Paging.MaxItems), beforeId > 0 ? beforeId.Value : int.MaxValue);
        var redirected = db.Messages.Of(caller).Where(message => message.PostedInId == id);
        // One command for both kinds: with two, a message that arrives in between could be skipped for good.
        var rows = await Nearest(Nearest(db.Messages.Where(message => message.ConversationId == id)).Concat(Nearest(redirected)))
            .LeftJoin(db.Accounts, message => message.AccountId, sender => sender.Id, (message, sender) => new { message, sender })
            .AsNoTracking().ToListAsync();
        // Reading backwards fetches the newest first, so the rows are sorted again to rise by id
        // either way. The total adds the caller's redirected questions, which MessageCount leaves
        // out because they are stored in another chat.
        return new(
            [.. rows.OrderBy(row => row.message.Id).Select(row => MessageAnswer.Of(row.message, row.sender))],
            chat.MessageCount + (chat.IsBroadcast ? await redirected.CountAsync() : 0));

        // With after_id the oldest messages above it come first, and before_id is ignored. Applied
        // to each source and again to the merged rows: for a count of 50, at most 50 from each,
        // then the nearest 50 of those 100.
        IQueryable<Message> Nearest(IQueryable<Message> all) => afterId is { } above
            ? all.Where(message => message.Id > above).OrderBy(message => message.Id).Take(count)
            : all.Where(message => message.Id < below).OrderByDescending(message => message.Id).Take(count);
    }

    private static async Task<MessageAnswer> PostAsync(int id, PostRequest request, Caller caller, MessagePosts posts)
    {
        // Refused before MessagePosts runs, so an empty message never opens a private chat.
        if (string.IsNullOrWhiteSpace(request.Content))
            throw Failure.Invalid("Ce message est vide.");
        var message = await posts.PostAsync(caller, id, request.Content.AtMost(Message.MaxLength), request.ClientKey.AtMost(Limits.Name));
        return MessageAnswer.Of(message, caller.Account);
    }
}
