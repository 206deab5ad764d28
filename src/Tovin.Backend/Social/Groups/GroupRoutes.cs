/*
 * Answers the HTTP calls under /api/groups. A handler that is given a group's id looks for the
 * caller's own seat there through SeatIn, so a group the caller does not sit in gives the same
 * NotFound as one that does not exist. GetSeatAsync then compares the seat's role with those
 * allowed and hands the tracked seat on to the handler. Handlers that answer with a group end in
 * GetAsync, which reads it from the database as this caller sees it, so what they add must be
 * saved before.
 */
using System.Text.Json;
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Http;
using Microsoft.AspNetCore.Http.HttpResults;
using Microsoft.AspNetCore.Routing;
using Microsoft.EntityFrameworkCore;

namespace Tovin.Backend;

/// <summary>The user's groups and their members.</summary>
static class GroupRoutes
{
    /// <summary>
    /// How long the same name from the same caller still means the same group. One created at
    /// 12:00:00 is found again by a repeat at 12:00:04, but no longer at 12:00:05, since the
    /// comparison is strict.
    /// </summary>
    private static readonly TimeSpan DoublePress = TimeSpan.FromSeconds(5);

    public static void Map(IEndpointRouteBuilder routes)
    {
        var groups = routes.MapGroup("/api/groups").InOneTransaction();
        groups.MapGet("", ListAsync);
        groups.MapPost("", CreateAsync);
        groups.MapPost("/direct", OpenDirectAsync);
        groups.MapGet("/{id:int}", GetAsync);
        groups.MapPatch("/{id:int}", ChangeAsync);
        groups.MapDelete("/{id:int}", DeleteAsync);
        groups.MapGet("/{id:int}/members", ListMembersAsync);
        groups.MapPost("/{id:int}/members", AddMemberAsync);
        groups.MapDelete("/{id:int}/members/{userId:int}", LeaveAsync);
    }

    internal sealed record CreateRequest(string Name, string Type, int? EstablishmentId = null, JsonElement? Metadata = null);

    /// <summary>
    /// Metadata has three states: left out keeps the old value, null clears it, an object replaces
    /// it. A null name keeps the old one.
    /// </summary>
    internal sealed record ChangeRequest(string? Name = null, Optional<JsonElement?> Metadata = default);

    internal sealed record DirectRequest(int FriendId);

    internal sealed record DirectAnswer(GroupAnswer Group);

    internal sealed record MemberRequest(int UserId, string Role = GroupRole.Member);

    internal sealed record MemberAnswer(int GroupId, int UserId, string Role, DateTime JoinedAt, string DisplayName, string? AvatarUrl);

    /// <summary>
    /// An empty type filters nothing, just like a missing one.
    /// </summary>
    private static Task<PageAnswer<GroupAnswer>> ListAsync(string? type, [AsParameters] PageRequest page, Caller caller, Database db) =>
        GroupAnswer.ReadAsync(db, db.GroupSeatsOf(caller.Id).Where(seat => string.IsNullOrEmpty(type) || seat.Conversation.Group!.Type == type), page);

    /// <summary>
    /// The pattern wants exactly one item; an empty page means that the caller has no seat in the
    /// group.
    /// </summary>
    private static async Task<GroupAnswer> GetAsync(int id, Caller caller, Database db) =>
        (await GroupAnswer.ReadAsync(db, SeatIn(id, caller, db), default)).Items is [var group] ? group : throw Failure.NotFound();

    private static async Task<GroupAnswer> CreateAsync(CreateRequest request, Caller caller, Database db, TimeProvider time)
    {
        // Classes and thematic groups are refused here, so the group below can be created with a
        // fixed type.
        if (request.Type != Group.Friends)
            throw Failure.Forbidden("Seul un établissement peut créer ce type de groupe.");
        if (request.EstablishmentId is { } place && !await db.Establishments.AnyAsync(known => known.Id == place))
            throw Failure.NotFound("Cet établissement n’existe pas.");
        // The checked name serves both the search and the new group, so a repeat is compared in
        // the form that was stored.
        var (name, now) = (Words.CheckName(request.Name), time.GetUtcNow().UtcDateTime);
        var justNow = now - DoublePress;
        // A repeat within DoublePress gets the group of the first press instead of a second one.
        // It must still be among the caller's seats, and it takes over the establishment and
        // metadata of the latest request.
        var group = await db.GroupSeatsOf(caller.Id).Select(seat => seat.Conversation.Group!)
            .FirstOrDefaultAsync(known => known.CreatedBy == caller.Id && known.Name == name && known.CreatedAt > justNow)
            ?? db.Add(Group.Create(name, Group.Friends, caller.Id, now, new Member { AccountId = caller.Id, Role = GroupRole.Owner })).Entity;
        (group.EstablishmentId, group.Metadata) = (request.EstablishmentId, CheckMetadata(request.Metadata));
        // Gives a new group its id, which the next line needs to find it.
        await db.SaveChangesAsync();
        return await GetAsync(group.Id, caller, db);
    }

    private static async Task<DirectAnswer> OpenDirectAsync(DirectRequest request, Caller caller, Database db, TimeProvider time)
    {
        await CheckContactAsync(request.FriendId, caller, db);
        // The caller's seat carries the other's id as PeerId, so the chat is found whichever of
        // the two opened it, and opening it again adds nothing.
        var group = await db.SeatsOf(caller.Id).Where(seat => seat.PeerId == request.FriendId).Select(seat => seat.Conversation.Group).FirstOrDefaultAsync()
            ?? db.Add(Group.OfTwo(caller.Id, request.FriendId, time.GetUtcNow().UtcDateTime)).Entity;
        await db.SaveChangesAsync();
        return new(await GetAsync(group.Id, caller, db));
    }

    private static async Task<NoContent> ChangeAsync(int id, ChangeRequest request, Caller caller, Database db, TimeProvider time)
    {
        var group = (await GetSeatAsync(id, caller, db, GroupRole.Owner, GroupRole.Moderator)).Conversation.Group!;
        group.Name = Words.CheckName(request.Name ?? group.Name);
        // IsGiven tells a field that was left out from a null sent on purpose, which CheckMetadata
        // lets through to clear the column.
        group.Metadata = request.Metadata.IsGiven ? CheckMetadata(request.Metadata.Value) : group.Metadata;
        group.UpdatedAt = time.GetUtcNow().UtcDateTime;
        return TypedResults.NoContent();
    }

    private static async Task<NoContent> DeleteAsync(int id, Caller caller, Database db)
    {
        // Called only for its check: it throws unless the caller is the owner. The delete after it
        // goes straight to the database and does not look at roles itself.
        await GetSeatAsync(id, caller, db, GroupRole.Owner);
        await db.Groups.Where(group => group.Id == id).ExecuteDeleteAsync();
        return TypedResults.NoContent();
    }

    private static async Task<ListAnswer<MemberAnswer>> ListMembersAsync(int id, Caller caller, Database db)
    {
        // No roles are named, so any member may see the list.
        var chatId = (await GetSeatAsync(id, caller, db)).ConversationId;
        var members = await db.Members.AsNoTracking().Include(member => member.Account).Where(member => member.ConversationId == chatId).ToListAsync();
        // Sorted in memory once the rows are loaded; the account id settles equal names, so that
        // their order does not change between calls.
        return new([.. members.ByName(member => member.Account.DisplayName).ThenBy(member => member.AccountId)
            .Select(member => new MemberAnswer(id, member.AccountId, member.Role, member.JoinedAt, member.Account.DisplayName, member.Account.AvatarUrl))]);
    }

    private static async Task<NoContent> AddMemberAsync(int id, MemberRequest request, Caller caller, Database db, TimeProvider time)
    {
        var chatId = (await GetSeatAsync(id, caller, db, GroupRole.Owner, GroupRole.Moderator)).ConversationId;
        // The request can name a role, but nobody is made owner or moderator this way.
        if (request.Role != GroupRole.Member)
            throw Failure.Invalid();
        // Somebody who already has a seat is passed over with the same NoContent, so a repeat adds
        // no second one. Only newcomers must be contacts of the caller.
        if (!await db.Members.AnyAsync(member => member.ConversationId == chatId && member.AccountId == request.UserId))
        {
            await CheckContactAsync(request.UserId, caller, db);
            db.Add(new Member { ConversationId = chatId, AccountId = request.UserId, JoinedAt = time.GetUtcNow().UtcDateTime });
        }
        return TypedResults.NoContent();
    }

    /// <summary>Who leaves also leaves the private chats that began in the group.</summary>
    private static async Task<NoContent> LeaveAsync(int id, int userId, Caller caller, Database db)
    {
        // Owner is missing from the roles on purpose of the rule that an owner cannot walk out:
        // the call ends in Forbidden.
        var own = await GetSeatAsync(id, caller, db, GroupRole.Moderator, GroupRole.Member);
        // Members can take out only themselves, and neither side can leave a group of two, whose
        // seats carry a PeerId.
        if (userId != caller.Id || own.PeerId is not null)
            throw Failure.Forbidden();
        // Not run here but built into both deletes below. It asks for conversations, not seats, so
        // it still gives the same ids once the caller's seats are gone.
        var chats = db.Conversations.Where(chat => chat.Id == own.ConversationId || chat.ParentId == own.ConversationId).Select(chat => chat.Id);
        await db.Members.Where(seat => seat.AccountId == caller.Id && chats.Contains(seat.ConversationId)).ExecuteDeleteAsync();
        await db.Notifications.Of(caller).Where(row => chats.Contains(row.ConversationId!.Value)).ExecuteDeleteAsync();
        return TypedResults.NoContent();
    }

    private static IQueryable<Member> SeatIn(int groupId, Caller caller, Database db) =>
        db.SeatsOf(caller.Id).Where(seat => seat.Conversation.GroupId == groupId);

    /// <param name="roles">Who may do it; none for all members.</param>
    private static async Task<Member> GetSeatAsync(int groupId, Caller caller, Database db, params string[] roles)
    {
        // The group is loaded along with the seat because ChangeAsync edits it through there. A
        // missing seat is reported before the role is looked at.
        var seat = await SeatIn(groupId, caller, db).Include(seat => seat.Conversation.Group).FirstOrDefaultAsync() ?? throw Failure.NotFound();
        return roles.Length == 0 || roles.Contains(seat.Role) ? seat : throw Failure.Forbidden();
    }

    private static async Task CheckContactAsync(int accountId, Caller caller, Database db)
    {
        if (!await db.AreContactsAsync(caller.Id, accountId))
            throw Failure.Forbidden("Cette personne n’est pas dans tes contacts.");
    }

    /// <summary>It comes back inside every member's list of groups, so it must be an object that can be written there.</summary>
    private static string? CheckMetadata(JsonElement? metadata)
    {
        try
        {
            // Parsing again applies the depth limit: 16 nested objects pass, a 17th makes Parse
            // throw. Serializing at once tries out the writing, so text that can be read but not
            // written fails here and not later in somebody's list. Both failures end as Invalid
            // below.
            return metadata switch
            {
                null => null,
                { ValueKind: JsonValueKind.Object } given =>
                    JsonSerializer.Serialize(JsonElement.Parse(given.GetRawText().AtMost(Limits.Notes), new JsonDocumentOptions { MaxDepth = 16 })),
                _ => throw Failure.Invalid(),
            };
        }
        catch (Exception e) when (e is JsonException or InvalidOperationException)
        {
            throw Failure.Invalid();
        }
    }
}
