/*
 * Runs a chat websocket from its opening to its end and turns the client's frames into calls on
 * the hub. ServeAsync registers the socket, enters it into the hub and stays in RunAsync while the
 * connection lasts; each text that arrives goes through Read to ReceiveAsync. Whom a typing or
 * presence frame may reach is read from the database each time and handed to the hub, which picks
 * the sockets that subscribed.
 */
using System.Text.Json;
using Microsoft.AspNetCore.Http;
using Microsoft.EntityFrameworkCore;
using Microsoft.Extensions.DependencyInjection;
using Microsoft.Extensions.Hosting;

namespace Tovin.Backend;

/// <summary>Serves the chat's websockets. Each question to the database has a scope of its own: a socket lives for hours.</summary>
sealed class ChatSockets(ChatHub hub, OpenSockets sockets, RateLimits limits, IServiceScopeFactory scopes, IHostApplicationLifetime lifetime)
{
    /// <summary>Far above what typing makes, far below what would flood the others' sockets.</summary>
    private static readonly RateLimit Typing = new("typing", 40, TimeSpan.FromSeconds(10));

    private sealed record ClientFrame(string Type, int ConversationId);

    public async Task ServeAsync(HttpContext context, SocketTickets.Holder holder)
    {
        // Registered before the session is checked, so that a sign-out right after the check
        // already finds a socket to close.
        using var socket = sockets.Open(holder.AccountId, holder.SessionId);
        if (!await AskAsync(db => db.Sessions.AnyAsync(session => session.Id == holder.SessionId && session.EndedAt == null)))
            throw Failure.Unauthorized();
        if (!context.WebSockets.IsWebSocketRequest)
            throw Failure.Invalid();
        // From here on Leave must follow, hence the try. Requests refused above never enter, and
        // Leave would fail on an account the hub does not know.
        var isFirst = hub.Enter(socket);
        try
        {
            if (isFirst)
                await TellPresenceAsync(socket.AccountId);
            await socket.RunAsync(context, frame => ReceiveAsync(socket, Read(frame.Span)));
        }
        finally
        {
            // Leave stands first so that it runs during a shutdown too; only the telling is
            // skipped then.
            if (hub.Leave(socket) && !lifetime.ApplicationStopping.IsCancellationRequested)
                await TellPresenceAsync(socket.AccountId);
        }
    }

    private async Task ReceiveAsync(LiveSocket socket, ClientFrame? frame)
    {
        // A frame that is unreadable, of unknown type or over the typing limit matches no case and
        // is dropped without an answer.
        switch (frame?.Type)
        {
            case "subscribe":
                // Read once for two uses: to see whether the user belongs to the chat, and to tell
                // who of it is online.
                var members = await AskAsync(db => db.AudienceAsync(frame.ConversationId));
                if (members.Contains(socket.AccountId))
                    hub.Subscribe(socket, frame.ConversationId, members);
                break;
            case "unsubscribe":
                hub.Unsubscribe(socket, frame.ConversationId);
                break;
            // Starts and stops draw on one allowance per account, shared by all of its sockets.
            case "typing_start" or "typing_stop" when limits.TryTake(Typing, $"{socket.AccountId}"):
                var watchers = await AskAsync(db => FindWatchersAsync(db, frame.ConversationId, socket.AccountId));
                hub.TellTyping(frame.ConversationId, socket.AccountId, frame.Type == "typing_start", watchers);
                break;
        }
    }

    /// <summary>A question to the teachers is private, and so is the typing of it.</summary>
    private static async Task<List<int>> FindWatchersAsync(Database db, int chatId, int typistId)
    {
        var typist = await db.Talking().Include(member => member.Account).Include(member => member.Conversation)
            .FirstOrDefaultAsync(member => member.ConversationId == chatId && member.AccountId == typistId);
        // An empty list, for someone without a seat or who does not speak to all, means that
        // nobody is told.
        return typist is { SpeaksToAll: true } ? (await db.AudienceAsync(chatId)).FindAll(id => id != typistId) : [];
    }

    private async Task TellPresenceAsync(int accountId)
    {
        var others = await AskAsync(db => db.Talking()
            .Where(other => other.AccountId != accountId
                && db.Members.Where(own => own.AccountId == accountId).Select(own => own.ConversationId).Contains(other.ConversationId))
            .Select(other => new { other.AccountId, other.ConversationId }).ToListAsync());
        // Two shared chats give two rows: account 7 in chats 3 and 5 becomes one entry, 7 with [3,
        // 5], so each of its sockets gets the frame at most once.
        hub.TellPresence(accountId, others.ToLookup(other => other.AccountId, other => other.ConversationId));
    }

    /// <summary>
    /// The scope ends with the call, so the question must return loaded data, not a query still to
    /// be run.
    /// </summary>
    private async Task<T> AskAsync<T>(Func<Database, Task<T>> ask)
    {
        await using var scope = scopes.CreateAsyncScope();
        return await ask(scope.ServiceProvider.GetRequiredService<Database>());
    }

    /// <summary>
    /// Null for malformed JSON; an exception let through would end the connection.
    /// </summary>
    private static ClientFrame? Read(ReadOnlySpan<byte> frame)
    {
        try
        {
            return JsonSerializer.Deserialize<ClientFrame>(frame, Json.Options);
        }
        catch (JsonException)
        {
            return null;
        }
    }
}
