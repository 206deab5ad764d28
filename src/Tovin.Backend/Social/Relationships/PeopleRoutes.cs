/*
 * Searches accounts by name or full mail address, and shows one person's public profile. Both
 * answers depend on how the caller is linked to the person: the search leaves out whoever has
 * blocked the caller and adds the state of the link, while the profile needs some connection and
 * shows mood and availability to accepted contacts only. Nothing is changed here, so the routes
 * run outside a transaction group.
 */
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Http;
using Microsoft.AspNetCore.Routing;
using Microsoft.EntityFrameworkCore;

namespace Tovin.Backend;

/// <summary>Finding other people, and what one may see of them.</summary>
static class PeopleRoutes
{
    public static void Map(IEndpointRouteBuilder routes)
    {
        routes.MapGet("/api/users/search", SearchAsync);
        routes.MapGet("/api/users/{id:int}/public", GetAsync);
    }

    internal sealed record HitAnswer(int Id, string Pseudo, string Firstname, string Lastname, string? Email, string? AvatarUrl, string? RelationshipStatus);

    /// <summary>
    /// UpdatedAt is the date of the picture, or that of the account when the picture has none. It
    /// does not follow changes to the other fields.
    /// </summary>
    internal sealed record PublicProfileAnswer(
        int Id,
        string Pseudo,
        string FirstName,
        string LastName,
        string? AvatarUrl,
        string? CanTalk,
        string? Emotion,
        IReadOnlyList<string> GlobalRoles,
        DateTime UpdatedAt);

    /// <summary>The roles as others see them on a badge.</summary>
    public static List<string> RolesOf(Account account) => account.IsAdmin ? [.. account.Roles, "admin"] : account.Roles;

    /// <summary>Names are compared here, not in the database, which knows no accents. A mail address is found only by who knows all of it.</summary>
    private static async Task<PageAnswer<HitAnswer>> SearchAsync(string? q, [AsParameters] PageRequest page, Caller caller, Database db)
    {
        var mail = Account.Key(q.AtMost(Limits.Name) ?? "");
        var words = Words.Fold(mail).Split(' ', StringSplitOptions.RemoveEmptyEntries);
        // Without this a blank search would find everybody, because a condition on all words holds
        // when there are none.
        if (words.Length == 0)
            return new([], 0);
        // The filter works one way only: people whom the caller has blocked still turn up, with
        // the status "blocked".
        var people = await db.Accounts
            .Where(account => account.Id != caller.Id
                && !db.Relationships.Any(link => link.FromId == account.Id && link.ToId == caller.Id && link.Status == LinkStatus.Blocked))
            .Select(account => new { account.Id, account.Pseudo, account.FirstName, account.LastName, account.AvatarUrl, HasMail = account.Email == mail })
            .ToListAsync();
        var links = (await db.LinksOf(caller.Id).AsNoTracking().ToListAsync()).ToLookup(link => link.Other(caller.Id).Id);
        // Each word may match anywhere in the three names, in any order, so "dup mar" finds Marie
        // Dupont. The mail address must match as a whole, and it is left out of the answer even
        // then.
        return people.Where(person => person.HasMail || words.All(Words.Fold($"{person.Pseudo} {person.FirstName} {person.LastName}").Contains))
            .ByName(person => Account.NameOf(person.FirstName, person.LastName, person.Pseudo)).ThenBy(person => person.Id)
            .ToPage(page, person => new HitAnswer(
                person.Id, person.Pseudo, person.FirstName, person.LastName, Email: null, person.AvatarUrl, StatusOf(links[person.Id], caller)));
    }

    private static string? StatusOf(IEnumerable<Relationship> links, Caller caller) =>
        links.Where(link => link.Status != LinkStatus.Declined).MinBy(link => (link.Status == LinkStatus.Pending, link.Id)) switch
        {
            { Status: LinkStatus.Pending } request => request.FromId == caller.Id ? "pending_out" : "pending_in",
            var link => link?.Status,
        };

    private static async Task<PublicProfileAnswer> GetAsync(int id, Caller caller, Database db)
    {
        var isClose = id == caller.Id || await db.AreContactsAsync(caller.Id, id);
        // Known means the caller's own account, an accepted contact, a visible link that was not
        // declined, or a conversation that both have a seat in.
        var isKnown = isClose
            || await db.LinksOf(caller.Id).AnyAsync(link => (link.FromId == id || link.ToId == id) && link.Status != LinkStatus.Declined)
            || await db.SeatsOf(caller.Id).AnyAsync(own => db.Members.Any(other => other.ConversationId == own.ConversationId && other.AccountId == id));
        // A stranger gets the same answer as an id that does not exist, so ids cannot be tried out
        // to see which are taken.
        var person = await db.Accounts.FirstOrDefaultAsync(account => isKnown && account.Id == id) ?? throw Failure.NotFound();
        return new(
            id,
            person.Pseudo,
            person.FirstName,
            person.LastName,
            person.AvatarUrl,
            isClose ? person.CanTalk : null,
            isClose ? person.Emotion : null,
            RolesOf(person),
            person.AvatarUpdatedAt ?? person.CreatedAt);
    }
}
