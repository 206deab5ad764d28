using System.Text.Json;
using Microsoft.EntityFrameworkCore;

namespace Tovin.Backend;

/// <summary>How links between people begin and end. Call it inside a transaction.</summary>
sealed class Links(Database db, Categories categories, Notifier notifier, RateLimits limits, TimeProvider time)
{
    /// <summary>From one person to another. Who asks and withdraws in turn could flood the other, and leaves nothing to block.</summary>
    private static readonly RateLimit Requests = new("request", 5, TimeSpan.FromDays(1));

    private DateTime Now => time.GetUtcNow().UtcDateTime;

    /// <summary>Two people have one friendship, and one emergency link each way: asking again finds the one that is there.</summary>
    public async Task<(Relationship Link, bool IsNew)> AskAsync(Account from, Account to, string type)
    {
        var links = await db.LinksBetween(from.Id, to.Id).ToListAsync();
        if (links.Exists(link => link.Status == LinkStatus.Blocked))
            throw Failure.Forbidden("Cette demande ne peut pas être envoyée.");
        var alike = links.FindAll(link => type == LinkType.Friend ? link.Type == type : link.IsEmergency && link.FromId == from.Id);
        if (alike.Find(link => link.Status != LinkStatus.Declined) is { } known)
            return (known, false);
        if (!limits.TryTake(Requests, $"{from.Id} {to.Id}"))
            throw Failure.TooMany();
        db.RemoveRange(alike);
        var request = db.Add(new Relationship { From = from, To = to, Type = type, CreatedAt = Now, UpdatedAt = Now }).Entity;
        await db.SaveChangesAsync();
        await notifier.TellAsync(Notice.Request(request), to.Id);
        return (request, true);
    }

    /// <summary>An accepted link goes into the category of its type, on both sides.</summary>
    public async Task AnswerAsync(Relationship link, string status)
    {
        await SettleRequestAsync(link);
        (link.Status, link.RespondedAt, link.UpdatedAt) = (status, Now, Now);
        if (status != LinkStatus.Accepted)
            return;
        await notifier.TellAsync(Notice.Accepted(link), link.FromId);
        var kind = link.IsEmergency ? CategoryKind.Referents : link.Type == LinkType.Teacher ? CategoryKind.Teachers : CategoryKind.Friends;
        foreach (var accountId in new[] { link.FromId, link.ToId })
        {
            var category = (await categories.OfAsync(accountId, Filed.Contacts)).First(category => category.Kind == kind);
            if (!link.Filings.Exists(filing => filing.CategoryId == category.Id))
                link.Filings.Add(new() { Category = category });
        }
    }

    /// <summary>All links of the two end in this one, which only the blocker sees.</summary>
    public async Task BlockAsync(Relationship link, Account blocker)
    {
        var other = link.Other(blocker.Id);
        await EndAsync(await db.LinksBetween(blocker.Id, other.Id).Where(rest => rest.Id != link.Id).ToListAsync(), blocker.Id);
        await SettleRequestAsync(link);
        await TellEndAsync(link, blocker.Id);
        // The other one can no longer open their chat, nor what was said in it.
        await db.Notifications.Where(row => row.AccountId == other.Id && db.Members.Any(seat =>
            seat.ConversationId == row.ConversationId && seat.AccountId == other.Id && seat.PeerId == blocker.Id)).ExecuteDeleteAsync();
        link.Filings.Clear();
        (link.From, link.To, link.Status, link.UpdatedAt) = (blocker, other, LinkStatus.Blocked, Now);
    }

    public async Task EndAsync(List<Relationship> links, int byAccountId)
    {
        foreach (var link in links)
        {
            await SettleRequestAsync(link);
            await TellEndAsync(link, byAccountId);
        }
        db.RemoveRange(links);
    }

    /// <summary>A request that no longer waits is no longer counted as unread.</summary>
    private async Task SettleRequestAsync(Relationship link)
    {
        if (link.Status != LinkStatus.Pending)
            return;
        var ids = JsonSerializer.Serialize(Notice.Request(link).Ids);
        await db.Notifications.Where(row => row.AccountId == link.ToId && row.Data == ids)
            .ExecuteUpdateAsync(set => set.SetProperty(row => row.IsRead, true));
    }

    /// <summary>
    /// Nobody should go on believing that somebody would get their alerts, or that they would get somebody's. Who has ended it
    /// knows, and the other one never learns why.
    /// </summary>
    public async Task TellEndAsync(Relationship link, int byAccountId)
    {
        if (link.Status != LinkStatus.Accepted)
            return;
        link.UpdatedAt = Now;
        await notifier.TellAsync(Notice.Ended(link), link.Other(byAccountId).Id);
        if (!link.IsEmergency)
            return;
        if (link.ToId != byAccountId)
            await notifier.TellAsync(Notice.ReferentRemoved(link.From), link.ToId);
        else
            await notifier.TellAsync(Notice.ReferentLost(link.To), link.FromId);
    }
}
