using Microsoft.EntityFrameworkCore;

namespace Tovin.Backend;

/// <summary>What the people around somebody are told when that person deletes the account. Call it inside a transaction.</summary>
sealed class Departure(Database db, Links links, Referents referents, Notifier notifier)
{
    /// <summary>Name and words go at once. Whom alerts no longer reach, or who no longer gets any, must know.</summary>
    public async Task TellOthersAsync(Account leaving)
    {
        await notifier.ForgetAsync(leaving);
        foreach (var link in await db.LinksOf(leaving.Id).ToListAsync())
            await links.TellEndAsync(link, leaving.Id);
        foreach (var invite in await db.ReferentInvites.Where(invite => invite.AccountId == leaving.Id && invite.Status == ReferentInvite.Accepted).ToListAsync())
            referents.TellEnd(invite, leaving);
    }
}
