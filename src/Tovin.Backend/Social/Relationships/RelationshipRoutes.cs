/*
 * Lets users list, request, answer, block, file and delete their links to other people. Handlers
 * that work on one link load it through GetAsync, which finds only links the caller may see, and
 * then leave the change and the notices to Links; filing alone is done here. The lists all end in
 * ToPageAsync, which sorts in memory and builds the answers. The group runs in one transaction, as
 * Links requires.
 */
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Http;
using Microsoft.AspNetCore.Http.HttpResults;
using Microsoft.AspNetCore.Routing;
using Microsoft.EntityFrameworkCore;

namespace Tovin.Backend;

/// <summary>The user's contacts, requests and blocked people.</summary>
static class RelationshipRoutes
{
    public static void Map(IEndpointRouteBuilder routes)
    {
        var api = routes.MapGroup("/api").InOneTransaction();
        api.MapGet("/relationships", ListAsync);
        api.MapGet("/me/friend-requests", ListRequestsAsync);
        api.MapGet("/me/friends", ListFriendsAsync);
        api.MapPost("/relationships", AskAsync);
        api.MapPost("/relationships/{id:int}/accept", AcceptAsync);
        api.MapPost("/relationships/{id:int}/decline", DeclineAsync);
        api.MapPost("/relationships/{id:int}/block", BlockAsync);
        api.MapPatch("/relationships/{id:int}", FileAsync);
        api.MapDelete("/relationships/{id:int}", DeleteAsync);
    }

    internal sealed record AskRequest(int ToUserId, string Type);

    internal sealed record FilingRequest(HashSet<int> CategoryIds);

    /// <summary>
    /// An empty status or type does not filter. Declined links are left out first, so asking for
    /// that status gives an empty page.
    /// </summary>
    private static Task<PageAnswer<RelationshipAnswer>> ListAsync(string? status, string? type, [AsParameters] PageRequest page, Caller caller, Database db) =>
        ToPageAsync(
            db.LinksOf(caller.Id).Where(link => link.Status != LinkStatus.Declined
                && (string.IsNullOrEmpty(status) || link.Status == status) && (string.IsNullOrEmpty(type) || link.Type == type)),
            page,
            caller);

    private static Task<PageAnswer<RelationshipAnswer>> ListRequestsAsync(string? direction, [AsParameters] PageRequest page, Caller caller, Database db)
    {
        // Waiting emergency requests are not listed here; they appear in the general list of
        // relationships.
        var requests = db.LinksOf(caller.Id).Where(link => link.Status == LinkStatus.Pending && !LinkType.Emergency.Contains(link.Type));
        var asked = direction switch
        {
            null or "incoming" => requests.Where(link => link.ToId == caller.Id),
            "outgoing" => requests.Where(link => link.FromId == caller.Id),
            _ => throw Failure.Invalid(),
        };
        return ToPageAsync(asked, page, caller);
    }

    private static Task<PageAnswer<RelationshipAnswer>> ListFriendsAsync([AsParameters] PageRequest page, Caller caller, Database db) =>
        ListAsync(LinkStatus.Accepted, LinkType.Friend, page, caller, db);

    private static async Task<StatusCodeHttpResult> AskAsync(AskRequest request, Caller caller, Links links, Database db)
    {
        // Only friendship and the plain emergency link can be asked for. The other types are
        // refused, as is a request to oneself.
        if (request.ToUserId == caller.Id || request.Type is not (LinkType.Friend or LinkType.Referent))
            throw Failure.Invalid();
        var other = await db.Accounts.FirstOrDefaultAsync(account => account.Id == request.ToUserId) ?? throw Failure.NotFound();
        var (_, isNew) = await links.AskAsync(caller.Account, other, request.Type);
        // 200 means that a link of this kind was already there and nothing was sent.
        return TypedResults.StatusCode(isNew ? StatusCodes.Status201Created : StatusCodes.Status200OK);
    }

    private static Task<NoContent> AcceptAsync(int id, Caller caller, Links links, Database db) => AnswerAsync(id, LinkStatus.Accepted, caller, links, db);

    private static Task<NoContent> DeclineAsync(int id, Caller caller, Links links, Database db) => AnswerAsync(id, LinkStatus.Declined, caller, links, db);

    private static async Task<NoContent> AnswerAsync(int id, string status, Caller caller, Links links, Database db)
    {
        var link = await GetAsync(id, caller, db);
        // This check comes before the one on the person, so a second answer gets a conflict
        // whoever sends it. While the request waits, the one who sent it is refused, since only
        // the receiver may answer.
        if (link.Status != LinkStatus.Pending)
            throw Failure.Conflict("Cette demande a déjà eu sa réponse.");
        if (link.ToId != caller.Id)
            throw Failure.Forbidden();
        await links.AnswerAsync(link, status);
        return TypedResults.NoContent();
    }

    private static async Task<NoContent> BlockAsync(int id, Caller caller, Links links, Database db)
    {
        // BlockAsync turns the link so that it starts from the caller. From then on the other
        // person's requests for this id find nothing.
        await links.BlockAsync(await GetAsync(id, caller, db), caller.Account);
        return TypedResults.NoContent();
    }

    /// <summary>It is the person who is filed: all accepted links of the two go into the same categories.</summary>
    private static async Task<NoContent> FileAsync(int id, FilingRequest request, Caller caller, Categories categories, Database db)
    {
        var link = await GetAsync(id, caller, db);
        var chosen = (await categories.OfAsync(caller.Id, Filed.Contacts)).FindAll(category => request.CategoryIds.Contains(category.Id));
        // The ids are a set, so a shorter result means that one of them is not a contact category
        // of the caller. With 4 and 9 asked for and only 4 found, 1 differs from 2 and nothing is
        // changed.
        if (chosen.Count != request.CategoryIds.Count)
            throw Failure.NotFound();
        if (!chosen.TrueForAll(category => category.TakesContacts))
            throw Failure.Invalid("Cette catégorie se remplit toute seule.");
        // The named link is filed whatever its status; other links of the two join in only when
        // accepted.
        var links = WithFilings(db.LinksBetween(link.FromId, link.ToId)).Where(other => other.Id == id || other.Status == LinkStatus.Accepted);
        foreach (var filings in (await links.ToListAsync()).Select(other => other.Filings))
        {
            // The other person's filings lie on the same link and must stay, hence the check on
            // the owner. If the caller had filed under 1 and 2 and now chooses 2 and 3, 1 goes
            // here and 3 is added below. An empty choice removes all of the caller's filings.
            filings.RemoveAll(filing => filing.Category.AccountId == caller.Id && !chosen.Contains(filing.Category));
            // Only missing categories are added, because a link and a category together form the
            // key of a filing and a second one would clash.
            filings.AddRange([.. chosen.Except(filings.Select(filing => filing.Category)).Select(category => new Filing { Category = category })]);
        }
        return TypedResults.NoContent();
    }

    /// <summary>Deleting a contact ends all that the two had accepted, else the person would come back through another link.</summary>
    private static async Task<NoContent> DeleteAsync(int id, Caller caller, Links links, Database db)
    {
        var link = await GetAsync(id, caller, db);
        // A link that was not accepted ends alone. This is how a request is withdrawn, or a block
        // lifted by the one who made it.
        var ending = link.Status == LinkStatus.Accepted
            ? await db.LinksBetween(link.FromId, link.ToId).Where(other => other.Status == LinkStatus.Accepted).ToListAsync()
            : [link];
        await links.EndAsync(ending, caller.Id);
        return TypedResults.NoContent();
    }

    /// <summary>
    /// LinksOf hides links of strangers and blocks made by the other person, so both answer as not
    /// found. Filings are loaded too, because FileAsync edits them in place.
    /// </summary>
    private static async Task<Relationship> GetAsync(int id, Caller caller, Database db) =>
        await WithFilings(db.LinksOf(caller.Id)).FirstOrDefaultAsync(link => link.Id == id) ?? throw Failure.NotFound();

    /// <summary>Each link names all categories of its person, whichever link of the two a screen shows.</summary>
    private static async Task<PageAnswer<RelationshipAnswer>> ToPageAsync(IQueryable<Relationship> links, PageRequest page, Caller caller)
    {
        var found = await WithFilings(links).AsNoTracking().ToListAsync();
        // The status is part of the key, so a waiting request does not take over the categories of
        // an accepted link with the same person.
        var ofPerson = found.ToLookup(link => (link.Other(caller.Id).Id, link.Status));
        return found.ByName(link => link.Other(caller.Id).DisplayName).ThenBy(link => link.Id).ToPage(
            page, link => RelationshipAnswer.Of(link, caller.Id, ofPerson[(link.Other(caller.Id).Id, link.Status)].SelectMany(other => other.Filings)));
    }

    /// <summary>
    /// The category itself is needed as well as its id, since its owner tells whose filing it is.
    /// </summary>
    private static IQueryable<Relationship> WithFilings(IQueryable<Relationship> links) =>
        links.Include(link => link.Filings).ThenInclude(filing => filing.Category);
}
