/*
 * Takes a message from the caller to its chat, its counters, the notifications and the live
 * listeners. PostAsync first looks for an earlier try, then picks the chat: those who may not
 * speak to all in a broadcast chat are led to their private chat by OpenPrivateAsync. The message
 * is saved before the rest, which needs its id, and listeners hear of it only after the commit.
 */
using Microsoft.EntityFrameworkCore;

namespace Tovin.Backend;

/// <summary>Stores a message and tells everybody who should know. Call it within a transaction.</summary>
sealed class MessagePosts(Database db, Notifier notifier, ChatHub hub, AfterCommit afterCommit, TimeProvider time)
{
    private DateTime Now => time.GetUtcNow().UtcDateTime;

    public async Task<Message> PostAsync(Caller caller, int chatId, string content, string? clientKey)
    {
        var seat = await db.GetSeatAsync(caller, chatId);
        // Comes before anything is opened or counted, so a repeated request returns the stored
        // message and tells nobody twice.
        if (await FindFirstTryAsync(caller, chatId, content, clientKey) is { } known)
            return known;
        var chat = seat.SpeaksToAll ? seat.Conversation : await OpenPrivateAsync(seat.Conversation, caller.Id);
        var audience = await db.Talking().Where(member => member.ConversationId == chat.Id)
            .Select(member => new { member.AccountId, member.IsMuted }).ToListAsync();
        // In a chat of two the audience is empty when the two are not contacts. In a private chat,
        // a caller left alone has no teacher to read the question. A group with a single member
        // may still be written in.
        if (audience.Count == 0 || (chat.ParentId is not null && audience is [var alone] && alone.AccountId == caller.Id))
            throw Seats.Closed(); // nobody would read it

        // The nullable cast makes the maximum of an empty chat null instead of an error, so the
        // first message has 0 before it.
        var previousId = await db.Messages.Where(other => other.ConversationId == chat.Id).MaxAsync(other => (int?)other.Id) ?? 0;
        var message = new Message { Conversation = chat, AccountId = caller.Id, Content = content, CreatedAt = Now, ClientKey = clientKey };
        // Set only when the message was redirected: written in chat 7 and stored in chat 12, it
        // keeps 7 here.
        message.PostedInId = chat.Id == chatId ? null : chatId;
        db.Add(message);
        (chat.MessageCount, chat.UpdatedAt) = (chat.MessageCount + 1, message.CreatedAt);
        await db.SaveChangesAsync();
        // The database adds the one itself, to muted seats too and to those of deleted accounts,
        // which the query filter would hide.
        await db.Members.IgnoreQueryFilters().Where(member => member.ConversationId == chat.Id && member.AccountId != caller.Id)
            .ExecuteUpdateAsync(set => set.SetProperty(member => member.UnreadCount, member => member.UnreadCount + 1));
        await notifier.TellAsync(
            Notice.Of(message, caller.Account, chat, isDirect: seat.PeerId is not null),
            audience.Where(member => !member.IsMuted && member.AccountId != caller.Id).Select(member => member.AccountId));
        // Waits for the commit, so that a listener who fetches the message finds it and a rollback
        // announces nothing.
        afterCommit.Do(() => TellListeners(message, caller, previousId, [.. audience.Select(member => member.AccountId)]));
        return message;
    }

    private void TellListeners(Message message, Caller caller, int previousId, List<int> listeners)
    {
        if (message.Conversation!.IsBroadcast) // its readers see their own questions in between, so the message before is not the same for all
            hub.TellMessage(message.ConversationId, message.Id, listeners);
        else
            hub.TellMessage(MessageRoutes.MessageAnswer.Of(message, caller.Account), previousId, listeners);
        // The sender also sees the message in the broadcast chat, so that chat is announced to the
        // sender alone.
        if (message.PostedInId is { } chatId)
            hub.TellMessage(chatId, message.Id, [caller.Id]);
    }

    /// <summary>Somebody's private chat with those who are teachers or staff in a broadcast chat today.</summary>
    public async Task<Conversation> OpenPrivateAsync(Conversation broadcast, int accountId)
    {
        var teachers = await db.Members
            .Where(member => member.ConversationId == broadcast.Id && member.Account.Roles.Any(role => role == Role.Teacher || role == Role.Staff))
            .Select(member => member.AccountId).ToListAsync();
        if (teachers.Count == 0)
            throw Failure.Conflict("Aucun enseignant ne peut recevoir ce message.");
        var chat = await db.Conversations.Include(chat => chat.Members)
            .FirstOrDefaultAsync(chat => chat.ParentId == broadcast.Id && chat.InitiatorId == accountId)
            ?? db.Add(new Conversation { Parent = broadcast, InitiatorId = accountId, CreatedAt = Now, UpdatedAt = Now }).Entity;
        // Runs for existing chats too: a teacher who came later gets a seat with the next
        // question. Except drops people already seated and duplicates.
        var missing = teachers.Append(accountId).Except(chat.Members.Select(member => member.AccountId)).ToList();
        chat.Members.AddRange(missing.Select(id => new Member { AccountId = id, JoinedAt = Now }));
        await db.SaveChangesAsync();
        return chat;
    }

    /// <summary>The answer to the first try may have been lost with the connection.</summary>
    private async Task<Message?> FindFirstTryAsync(Caller caller, int chatId, string content, string? clientKey)
    {
        if (clientKey is null || await db.Messages.Of(caller).FirstOrDefaultAsync(message => message.ClientKey == clientKey) is not { } first)
            return null;
        // A redirected message is compared by the chat it was written in, since the second try
        // names that one again. The same key with another chat or text is a conflict, not a
        // repeat.
        return (first.PostedInId ?? first.ConversationId) == chatId && first.Content == content
            ? first
            : throw Failure.Conflict("Un autre message a déjà été envoyé à sa place.");
    }
}
