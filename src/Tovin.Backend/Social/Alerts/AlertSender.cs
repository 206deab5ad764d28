using Microsoft.EntityFrameworkCore;

namespace Tovin.Backend;

/// <summary>
/// Sends an alert. A recipient counts as reached only with a notification that is stored, and a device on which it shows.
/// Call it within a transaction.
/// </summary>
sealed class AlertSender(
    Database db, Referents referents, Notifier notifier, OutboxFolder outbox, AfterCommit afterCommit, TimeProvider time)
{
    private const int MaxLately = 5;
    private static readonly TimeSpan Lately = TimeSpan.FromMinutes(10);

    /// <summary>Shorter than the program's countdown: somebody who really sends again is always heard again.</summary>
    private static readonly TimeSpan DoubleRequest = TimeSpan.FromSeconds(2);

    /// <summary>A program that got no answer tries again, perhaps after a night's sleep. What was urgent then must not look so now.</summary>
    private static readonly TimeSpan Life = TimeSpan.FromMinutes(10);

    /// <summary>Somebody who stopped being an emergency contact a moment ago does not keep the alert from the others.</summary>
    /// <param name="age">For how long the program has been trying to send it.</param>
    public async Task<Alert> SendAsync(Caller caller, string typeKey, HashSet<string> recipientIds, TimeSpan age = default)
    {
        var all = await referents.OfAsync(caller.Id);
        if (all.Count == 0)
            throw Failure.Conflict("Tu n’as pas encore de contact d’urgence.");
        var chosen = all.FindAll(referent => recipientIds.Contains(referent.Id));
        if (chosen.Count == 0)
            throw recipientIds.Count == 0 ? Failure.Invalid("Choisis au moins une personne.") : Failure.Conflict("Ces personnes ne sont plus tes contacts d’urgence.");
        var alert = Alert.Create(caller.Id, await db.GetAlertTypeAsync(caller, typeKey), chosen, time.GetUtcNow().UtcDateTime);
        if (await FindTwinAsync(alert) is { } twin)
            return twin;
        if (age > Life)
            throw new Failure(410, "too_late", "Cette alerte n’est pas partie à temps.");
        // Only those that were really sent: a full disk or a busy server must not use up somebody's calls for help.
        if (await db.Alerts.Of(caller).CountAsync(other => other.CreatedAt > alert.CreatedAt - Lately) >= MaxLately)
            throw Failure.TooMany();

        db.Add(alert);
        await db.SaveChangesAsync();
        await notifier.TellAsync(Notice.Of(alert, caller.Account), chosen.Select(referent => referent.Link?.ToId).OfType<int>());
        // Text messages are not counted, so one that fails does not make the alert look failed. They never tell its type: the program promises that.
        var text = $"{caller.Account.DisplayName} vous envoie une alerte depuis Tovin. Prenez de ses nouvelles dès que possible.";
        foreach (var phone in chosen.Select(referent => referent.Invite?.Phone).OfType<string>())
            afterCommit.Do(() => outbox.SendSmsAsync("alerte", phone, text));
        return alert;
    }

    private async Task<Alert?> FindTwinAsync(Alert alert)
    {
        var justNow = alert.CreatedAt - DoubleRequest;
        var recent = await db.Alerts.Include(other => other.Recipients)
            .Where(other => other.AccountId == alert.AccountId && other.Type == alert.Type && other.CreatedAt > justNow).ToListAsync();
        var ids = alert.Recipients.Select(to => to.ReferentId).ToHashSet();
        return recent.Find(other => ids.SetEquals(other.Recipients.Select(to => to.ReferentId)));
    }
}
