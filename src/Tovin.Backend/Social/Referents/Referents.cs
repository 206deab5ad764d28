using Microsoft.EntityFrameworkCore;

namespace Tovin.Backend;

/// <summary>Somebody who gets a user's alerts: another user by a link, or an outside person by an invitation.</summary>
/// <param name="IsReachable">
/// Whether an alert gets to a device of theirs. Who is signed in nowhere sees none, and text messages stay in the outbox.
/// </param>
sealed record Referent(string Id, string Name, string Type, bool IsReachable = false, Relationship? Link = null, ReferentInvite? Invite = null)
{
    public const string Other = "other";
    public const string Tutor = "tutor";
    public const string Caregiver = "caregiver";

    public string Channel => Link is null ? "sms" : "app";

    public static Referent Of(Relationship link, bool isSignedIn) => new(
        $"rel_{link.Id}", link.To.DisplayName, link.Type switch { LinkType.Tutor => Tutor, LinkType.Caregiver => Caregiver, _ => Other }, isSignedIn, link);

    public static Referent Of(ReferentInvite invite) => new($"ext_{invite.Id}", invite.Name, invite.ReferentType, Invite: invite);
}

/// <summary>Finds and invites emergency contacts.</summary>
sealed class Referents(Database db, OutboxFolder outbox, AfterCommit afterCommit, BackendSettings settings, TimeProvider time)
{
    private static readonly TimeSpan InviteLife = TimeSpan.FromDays(7);
    private static readonly TimeSpan DoublePress = TimeSpan.FromSeconds(10);

    public async Task<List<Referent>> OfAsync(int accountId)
    {
        var links = await db.LinksOf(accountId)
            .Where(link => link.FromId == accountId && link.Status == LinkStatus.Accepted && LinkType.Emergency.Contains(link.Type))
            .OrderBy(link => link.Id).ToListAsync();
        var people = links.ConvertAll(link => link.ToId);
        var signedIn = await db.ListeningDevices().Select(device => device.AccountId).Where(id => EF.Parameter(people).Contains(id)).ToListAsync();
        var invites = await db.ReferentInvites.Where(invite => invite.AccountId == accountId && invite.Status == ReferentInvite.Accepted)
            .OrderBy(invite => invite.Id).ToListAsync();
        return [.. links.Select(link => Referent.Of(link, signedIn.Contains(link.ToId))).Concat(invites.Select(Referent.Of)).ByName(referent => referent.Name)];
    }

    /// <summary>An address has one invitation: inviting it again sends a new link in place of the old one.</summary>
    public async Task<ReferentInvite> InviteAsync(Account from, string name, string email, string type)
    {
        var endsAt = time.GetUtcNow().UtcDateTime + InviteLife;
        var invite = await db.ReferentInvites
            .FirstOrDefaultAsync(known => known.AccountId == from.Id && known.Email == email && known.Status != ReferentInvite.Revoked)
            ?? db.Add(new ReferentInvite { AccountId = from.Id, Email = email }).Entity;
        (invite.Name, invite.ReferentType) = (name, type);
        if (invite.Status == ReferentInvite.Accepted || endsAt - invite.EndsAt < DoublePress)
            return invite;
        var token = Secret.Create();
        (invite.TokenHash, invite.EndsAt) = (Secret.Hash(token), endsAt);
        await db.SaveChangesAsync();
        await outbox.SendAsync(new Mail(
            "contact-urgence",
            email,
            $"{from.DisplayName} aimerait vous avoir comme contact d’urgence",
            $"Bonjour {name}. Si vous acceptez, {from.DisplayName} pourra vous envoyer une alerte par SMS depuis Tovin. Le lien est valable 7 jours.",
            $"{settings.Address}{InvitePage.Path}?token={token}",
            "Répondre à l’invitation"));
        return invite;
    }

    /// <summary>The counterpart of the notice that users of the program get. It leaves only once the end lasts.</summary>
    public void TellEnd(ReferentInvite invite, Account from)
    {
        var mail = new Mail(
            "fin-contact-urgence",
            invite.Email,
            $"Vous n’êtes plus contact d’urgence pour {from.DisplayName}",
            $"Bonjour {invite.Name}. {from.DisplayName} ne vous enverra plus d’alertes par SMS depuis Tovin. Il n’y a rien à faire.");
        afterCommit.Do(() => outbox.SendAsync(mail));
    }
}
