/*
 * Lists the messages of a talk, hands what the user writes to Companion.AnswerAsync, and settles
 * the proposals that come out of it. Each handler first looks up the session or message for the
 * caller. Confirming and cancelling share GetProposalAsync, which lets only a waiting action
 * through. No handler saves by itself, and CancelAsync merely changes the row it loaded.
 */
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Mvc;
using Microsoft.AspNetCore.Routing;
using Microsoft.EntityFrameworkCore;

namespace Tovin.Backend;

/// <summary>The last three keys are for servers that answer with a language model; this one has none.</summary>
sealed record CompanionMessageAnswer(
    int Id,
    int SessionId,
    string Role,
    string Content,
    DateTime CreatedAt,
    CompanionMetadata? Metadata,
    int TokenCount = 0,
    string? LlmModel = null,
    int LatencyMs = 0)
{
    /// <param name="figures">What a greeting may tell.</param>
    public static CompanionMessageAnswer Of(CompanionMessage message, GreetingFigures? figures = null) => new(
        message.Id,
        message.SessionId,
        message.Kind is CompanionMessageKind.Talk or CompanionMessageKind.Order ? "user" : "assistant",
        message.Kind == CompanionMessageKind.Greeting && figures is not null ? figures.AddTo(message.Content) : message.Content,
        message.CreatedAt,
        message.Action is null ? null : new(message.Action));
}

/// <summary>
/// Null in the answer when the message proposes nothing. A settled action still comes along, told
/// from a waiting one by its ConfirmedAt or CancelledAt.
/// </summary>
sealed record CompanionMetadata(PendingAction PendingAction);

/// <summary>The messages of a talk, and the user's yes or no to what the companion proposes.</summary>
static class CompanionMessageRoutes
{
    /// <summary>
    /// Bounds only the check for blank text; a longer message is not refused here.
    /// </summary>
    private const int MaxLength = 8000;
    /// <summary>
    /// Both the default page and the largest one.
    /// </summary>
    private const int MaxPage = 200;

    /// <summary>
    /// Twenty messages a minute, counted for each account and not for each talk.
    /// </summary>
    private static readonly RateLimit Messages = new("companion", 20, TimeSpan.FromMinutes(1));

    public static void Map(IEndpointRouteBuilder routes)
    {
        var messages = routes.MapGroup("/api/reflective/sessions/{id:int}/messages").InOneTransaction(); // of two confirmations at once the second finds the proposal settled
        messages.MapGet("", GetAsync);
        messages.MapPost("", PostAsync);
        messages.MapPost("/{messageId:int}/confirm-action", ConfirmAsync);
        messages.MapPost("/{messageId:int}/cancel-action", CancelAsync);
    }

    /// <summary>
    /// HasMore speaks of newer messages when after_id is given, and of older ones when it is not.
    /// </summary>
    internal sealed record ListAnswer(List<CompanionMessageAnswer> Items, bool HasMore);

    internal sealed record PostRequest(string Content, string? Timezone = null);

    internal sealed record PairAnswer(CompanionMessageAnswer UserMessage, CompanionMessageAnswer AssistantMessage);

    internal sealed record EmptyAnswer;

    /// <summary>From the start it is the newest messages that come, because the chat asks for one page only.</summary>
    private static async Task<ListAnswer> GetAsync(int id, [FromQuery(Name = "after_id")] int? afterId, int? limit, Caller caller, Database db)
    {
        // The message query below filters by session id alone, so this lookup is what ties the
        // talk to the caller.
        var session = await db.CompanionSessions.GetAsync(caller, id);
        // No limit gives 200, 500 gives 200 and -5 gives 0. With 0 the list is empty, yet HasMore
        // tells whether there are messages.
        var size = Math.Clamp(limit ?? MaxPage, 0, MaxPage);
        var all = db.CompanionMessages.AsNoTracking().Where(message => message.SessionId == id);
        // A missing, zero or negative after_id means the newest messages, since null > 0 is false.
        var wanted = afterId > 0 ? all.Where(message => message.Id > afterId).OrderBy(message => message.Id) : all.OrderByDescending(message => message.Id);
        // One row beyond the page shows whether more exist: with a limit of 50, a 51st row sets
        // HasMore. It must be cut off before the rows are sorted by id, or the newest message
        // would be lost instead of the extra one.
        var rows = await wanted.Take(size + 1).ToListAsync();
        var figures = session.Figures.Of(await db.GetConsentAsync(caller.Id));
        return new([.. rows.Take(size).OrderBy(message => message.Id).Select(message => CompanionMessageAnswer.Of(message, figures))], rows.Count > size);
    }

    private static async Task<PairAnswer> PostAsync(
        int id, PostRequest request, Caller caller, Companion companion, RateLimits limits, Database db, TimeProvider time)
    {
        var session = await db.CompanionSessions.GetAsync(caller, id);
        // A match skips every check in this block, so the message is answered even in a closed
        // talk, with the companion switched off or the limit used up.
        if (!SelfHarm.IsIn(Wording.Of(request.Content))) // somebody who writes that is never turned away
        {
            if (string.IsNullOrWhiteSpace(request.Content.AtMost(MaxLength)))
                throw Failure.Invalid("Le message est vide.");
            if (session.ClosedAt is not null)
                throw Failure.Conflict("Cette session est terminée.");
            await CompanionPrefsRoutes.GetEnabledAsync(caller, db);
            // Comes last, so that a message refused for another reason takes nothing from the
            // allowance.
            if (!limits.TryTake(Messages, $"{caller.Id}"))
                throw Failure.TooMany();
        }
        var (message, reply) = await companion.AnswerAsync(caller.Account, session, request.Content, time.GetUtcNow().UtcDateTime, request.Timezone);
        return new(CompanionMessageAnswer.Of(message), CompanionMessageAnswer.Of(reply));
    }

    private static async Task<CompanionMessageAnswer> ConfirmAsync(int id, int messageId, Caller caller, Companion companion, Database db, TimeProvider time)
    {
        var reply = await companion.ConfirmAsync(await GetProposalAsync(db, caller, id, messageId), time.GetUtcNow().UtcDateTime);
        // A null reply becomes a 409 that is marked to keep the changes made before it, unlike the
        // other failures here.
        return CompanionMessageAnswer.Of(reply ?? throw new Failure(409, "conflict", "Cet événement n’est plus dans l’agenda.") { SavesChanges = true });
    }

    private static async Task<EmptyAnswer> CancelAsync(int id, int messageId, Caller caller, Database db, TimeProvider time)
    {
        var proposal = await GetProposalAsync(db, caller, id, messageId);
        // The action is stored as one JSON value and its record is replaced whole. It cannot be
        // null here, because GetProposalAsync has refused that.
        proposal.Action = proposal.Action! with { CancelledAt = time.GetUtcNow().UtcDateTime };
        return new();
    }

    /// <summary>A message whose action still waits.</summary>
    private static async Task<CompanionMessage> GetProposalAsync(Database db, Caller caller, int sessionId, int id)
    {
        // The session is loaded too, because Companion.ConfirmAsync is given only the message. A
        // message id from another talk does not match.
        var message = await db.CompanionMessages.Include(row => row.Session).Where(row => row.SessionId == sessionId).GetAsync(caller, id);
        return message.Action switch
        {
            null => throw Failure.Conflict("Ce message ne propose rien."),
            { ConfirmedAt: not null } => throw Failure.Conflict("Cette proposition a déjà été confirmée."),
            { CancelledAt: not null } => throw Failure.Conflict("Cette proposition a déjà été annulée."),
            _ => message,
        };
    }
}
