/*
 * Fills one sample account's list from entities that the same Database already tracks: five kinds
 * of notice, the older ones read, the newer ones unread. It looks up its subjects first, turns
 * each into a Notice, and saves all rows together at the end.
 */
using System.Text.Json;

namespace Tovin.Backend;

/// <summary>What Léa was told lately: one of each kind that is listed.</summary>
static class NotificationSamples
{
    public static async Task AddAsync(Samples samples)
    {
        var (db, lea, paul) = (samples.Db, samples.Account("lea"), samples.Account("paul"));
        // Local sees only what this context tracks, and First throws when nothing matches, so the
        // samples for alerts, links, calendars and chats must be added earlier.
        var alert = db.Alerts.Local.First(alert => alert.AccountId == paul.Id);
        var request = db.Relationships.Local.First(link => link.To == lea && link.Status == LinkStatus.Pending);
        var source = db.CalendarSources.Local.First(source => source.AccountId == lea.Id && !source.Enabled);
        Add(Notice.ReferentRemoved(samples.Account("ines")), samples.Now.AddDays(-20), isRead: true);
        Add(Notice.FeedSwitchedOff(source), samples.Now.AddDays(-9), isRead: true);
        Add(Notice.Of(alert, paul), alert.CreatedAt, isRead: true);
        Add(Notice.Request(request), request.CreatedAt, isRead: false);
        foreach (var seat in db.Members.Local.Where(seat => seat.AccountId == lea.Id && seat.UnreadCount > 0).ToList())
        {
            // The highest Id counts as the newest message. Ids must be real by now, since the
            // notice also writes them into its texts.
            var last = db.Messages.Local.Where(message => message.ConversationId == seat.ConversationId).MaxBy(message => message.Id)!;
            var sender = db.Accounts.Local.First(account => account.Id == last.AccountId);
            Add(Notice.Of(last, sender, seat.Conversation, isDirect: seat.PeerId is not null), last.CreatedAt, isRead: false);
        }
        await db.SaveChangesAsync();

        // Builds the row directly and not through Notifier, which would stamp it with the present,
        // mark it unread and queue a push. Rows without a message have a null ConversationId, so
        // the unique index lets several stand side by side.
        void Add(Notice notice, DateTime at, bool isRead) => db.Add(new Notification
        {
            AccountId = lea.Id,
            Kind = notice.Kind,
            Title = notice.Title,
            Body = notice.Body,
            Data = JsonSerializer.Serialize(notice.Ids),
            ConversationId = notice.Message?.ConversationId,
            MessageId = notice.Message?.Id,
            CreatedAt = at,
            IsRead = isRead,
        });
    }
}
