using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Http;
using Microsoft.AspNetCore.Http.HttpResults;
using Microsoft.AspNetCore.Routing;
using Microsoft.EntityFrameworkCore;

namespace Tovin.Backend;

/// <summary>A complaint about a person or a message. It holds a copy of the message, which outlives its chat and both accounts.</summary>
[Index(nameof(ReporterId), nameof(ReportedId))]
sealed class Report
{
    public int Id { get; set; }

    public int ReporterId { get; set; }

    public int ReportedId { get; set; }

    public string Reason { get; set; } = "";

    public int? MessageId { get; set; }

    public string? MessageContent { get; set; }

    public DateTime CreatedAt { get; set; }
}

partial class Database
{
    public DbSet<Report> Reports => Set<Report>();
}

/// <summary>Takes complaints. The reported person learns nothing of them.</summary>
sealed class ReportsFeature : Feature
{
    public override void Map(IEndpointRouteBuilder routes) => routes.MapPost("/api/reports", CreateAsync).InOneTransaction();

    internal sealed record ReportRequest(string Reason, int? MessageId = null, int? UserId = null);

    private static async Task<NoContent> CreateAsync(ReportRequest request, Caller caller, Database db, TimeProvider time)
    {
        if (request.Reason is not ("harassment" or "hate" or "sexual" or "spam" or "other") || request.MessageId.HasValue == request.UserId.HasValue)
            throw Failure.Invalid();
        var report = request.MessageId is { } messageId ? await AboutMessageAsync(messageId, caller, db) : await AboutUserAsync(request.UserId!.Value, db);
        if (report.ReportedId == caller.Id)
            throw Failure.Invalid();
        (report.ReporterId, report.Reason, report.CreatedAt) = (caller.Id, request.Reason, time.GetUtcNow().UtcDateTime);
        var yesterday = report.CreatedAt.AddDays(-1);
        if (!await db.Reports.AnyAsync(other => other.ReporterId == caller.Id && other.ReportedId == report.ReportedId
            && other.MessageId == report.MessageId && other.Reason == report.Reason && other.CreatedAt > yesterday))
        {
            db.Add(report);
        }
        return TypedResults.NoContent();
    }

    /// <summary>Any seat will do, also one in a closed chat: blocking somebody is no way to escape their complaint.</summary>
    private static async Task<Report> AboutMessageAsync(int id, Caller caller, Database db) => await db.Messages
        .Where(message => message.Id == id && db.Members.Any(seat => seat.ConversationId == message.ConversationId && seat.AccountId == caller.Id))
        .Select(message => new Report { ReportedId = message.AccountId, MessageId = message.Id, MessageContent = message.Content })
        .FirstOrDefaultAsync() ?? throw Failure.NotFound();

    private static async Task<Report> AboutUserAsync(int id, Database db) =>
        await db.Accounts.AnyAsync(account => account.Id == id) ? new() { ReportedId = id } : throw Failure.NotFound();
}
