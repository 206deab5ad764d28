/*
 * Lets users list and remove their emergency contacts and invite new ones. Contacts come from two
 * sources that Referents merges into one list: accepted links to other users, and accepted
 * invitations of people outside. Removing one therefore branches on its source, and inviting
 * branches on whether the address belongs to an account. The whole group runs in a transaction,
 * which Links asks for and which holds back the mail about an ended invitation until the commit.
 */
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Http;
using Microsoft.AspNetCore.Http.HttpResults;
using Microsoft.AspNetCore.Routing;
using Microsoft.EntityFrameworkCore;

namespace Tovin.Backend;

/// <summary>The user's emergency contacts and the invitations to become one.</summary>
static class ReferentRoutes
{
    /// <summary>
    /// Ten a day, counted by the mail address of the one who invites.
    /// </summary>
    private static readonly RateLimit Invitations = new("emergency invitation", 10, TimeSpan.FromDays(1));

    public static void Map(IEndpointRouteBuilder routes)
    {
        var me = routes.MapGroup("/api/me").InOneTransaction();
        me.MapGet("/referents", ListAsync);
        me.MapDelete("/referents/{id}", DeleteAsync);
        me.MapGet("/referent-invites", ListInvitesAsync);
        me.MapPost("/referent-invites", InviteAsync);
    }

    internal sealed record ReferentAnswer(string Id, string Kind, string Name, string Channel, bool Reachable, string ReferentType);

    internal sealed record InviteAnswer(int Id, string Name, string EmailMasked, string Status);

    internal sealed record InviteRequest(string Name, string Email, string? ReferentType = null);

    /// <summary>
    /// Only one of the two ids is set, and Mode tells which: RelationshipId for "internal_request",
    /// Id for "external_invite".
    /// </summary>
    internal sealed record InvitedAnswer(string Mode, string Status, int Id = 0, int RelationshipId = 0);

    private static async Task<ListAnswer<ReferentAnswer>> ListAsync(Caller caller, Referents referents) =>
        new((await referents.OfAsync(caller.Id)).ConvertAll(referent => new ReferentAnswer(
            referent.Id, referent.Link is null ? "external" : "internal", referent.Name, referent.Channel, referent.IsReachable, referent.Type)));

    private static async Task<NoContent> DeleteAsync(string id, Caller caller, Referents referents, Links links)
    {
        // Searching the caller's own list checks ownership as well: somebody else's id, or an
        // invitation not yet accepted, is simply not found. Ids look like "rel_12" or "ext_7".
        var referent = (await referents.OfAsync(caller.Id)).Find(referent => referent.Id == id) ?? throw Failure.NotFound();
        // An invitation is kept as revoked and loses its number. Its link then opens nothing, and
        // inviting the same address later creates a new row.
        if (referent.Invite is { } invite)
        {
            (invite.Status, invite.Phone) = (ReferentInvite.Revoked, null);
            referents.TellEnd(invite, caller.Account);
        }
        else
        {
            // A contact without an invitation was built from a relationship, so the link is there.
            await links.EndAsync([referent.Link!], caller.Id);
        }
        return TypedResults.NoContent();
    }

    /// <summary>
    /// "expired" is worked out on reading and never stored: it is a sent invitation whose end has
    /// passed. The mask keeps all from the last @ on, so the stored address must contain one.
    /// </summary>
    private static async Task<ListAnswer<InviteAnswer>> ListInvitesAsync(Caller caller, Database db, TimeProvider time) =>
        new((await db.ReferentInvites.Of(caller).OrderBy(invite => invite.Id).ToListAsync()).ConvertAll(invite => new InviteAnswer(
            invite.Id,
            invite.Name,
            $"{invite.Email.Cut(1)}***{invite.Email[invite.Email.LastIndexOf('@')..]}",
            invite.Status == ReferentInvite.Sent && invite.EndsAt <= time.GetUtcNow().UtcDateTime ? "expired" : invite.Status)));

    private static async Task<InvitedAnswer> InviteAsync(
        InviteRequest request, Caller caller, Referents referents, Links links, Database db, RateLimits limits, BackendSettings settings)
    {
        var (name, email, type) = (Words.CheckName(request.Name), Accounts.CheckEmail(request.Email), request.ReferentType ?? Referent.Other);
        if (type is not (Referent.Other or Referent.Tutor or Referent.Caregiver))
            throw Failure.Invalid();
        if (email == caller.Account.Email)
            throw new Failure(400, "self_invite", "C’est ta propre adresse.");
        // Comes after the checks, so a refused request does not use up one of the ten.
        if (!limits.TryTake(Invitations, caller.Account.Email))
            throw Failure.TooMany();

        // Anybody can register with an address; the request is for the person who has proved it.
        if (await db.Accounts.FirstOrDefaultAsync(account => account.Email == email && (account.EmailConfirmed || !settings.ConfirmMailAddress)) is { } user)
        {
            // AskAsync may return a link that already exists, so the status can be "accepted" as
            // well as "pending".
            var (link, _) = await links.AskAsync(caller.Account, user, LinkType.Referent);
            return new("internal_request", link.Status, RelationshipId: link.Id);
        }
        var invite = await referents.InviteAsync(caller.Account, name, email, type);
        return new("external_invite", invite.Status, invite.Id);
    }
}
