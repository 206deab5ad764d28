/*
 * Registers message posting, maps the chat and message routes, adds the samples, and repairs
 * counters in CleanAsync. The repair matters because MessageCount and UnreadCount are stored
 * numbers, which go wrong when messages vanish without passing through MessagePosts.
 */
using Microsoft.AspNetCore.Routing;
using Microsoft.EntityFrameworkCore;
using Microsoft.Extensions.DependencyInjection;

namespace Tovin.Backend;

/// <summary>Chats and their messages.</summary>
sealed class ConversationsFeature : Feature
{
    public override void AddServices(IServiceCollection services) => services.AddScoped<MessagePosts>();

    public override void Map(IEndpointRouteBuilder routes)
    {
        ConversationRoutes.Map(routes);
        MessageRoutes.Map(routes);
    }

    public override Task AddSamplesAsync(Samples samples) => ConversationSamples.AddAsync(samples);

    /// <summary>An erased account takes its messages along. The chats are found first, so that writers do not wait for the counting.</summary>
    public override async Task CleanAsync(IServiceProvider services, DateTime now, CancellationToken cancellationToken)
    {
        var db = services.GetRequiredService<Database>();
        var miscounted = await db.Conversations.Where(chat => chat.MessageCount != db.Messages.Count(message => message.ConversationId == chat.Id))
            .Select(chat => chat.Id).ToListAsync(cancellationToken);
        // Counts again inside the update instead of reusing a number from the search, so messages
        // that came in between are included.
        await db.Conversations.Where(chat => EF.Parameter(miscounted).Contains(chat.Id)).ExecuteUpdateAsync(
            set => set.SetProperty(chat => chat.MessageCount, chat => db.Messages.Count(message => message.ConversationId == chat.Id)), cancellationToken);
        // Uses the same rule as marking a chat as read: messages above the mark, written by
        // others. Seats at zero are skipped, since lost messages can only lower the number.
        await db.Members.Where(seat => seat.UnreadCount > 0 && EF.Parameter(miscounted).Contains(seat.ConversationId)).ExecuteUpdateAsync(
            set => set.SetProperty(seat => seat.UnreadCount, seat => db.Messages.Count(message =>
                message.ConversationId == seat.ConversationId && message.Id > seat.ReadId && message.AccountId != seat.AccountId)),
            cancellationToken);
    }
}
