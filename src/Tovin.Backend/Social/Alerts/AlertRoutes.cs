using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Http;
using Microsoft.AspNetCore.Http.HttpResults;
using Microsoft.AspNetCore.Mvc;
using Microsoft.AspNetCore.Routing;
using Microsoft.EntityFrameworkCore;

namespace Tovin.Backend;

/// <summary>Sending alerts, their history, their types and who is preselected for each.</summary>
static class AlertRoutes
{
    private const int MaxOwnTypes = 10;

    public static void Map(IEndpointRouteBuilder routes)
    {
        routes.MapPost("/api/alerts", SendAsync).InOneTransaction().WithMetadata(new Vital());
        var me = routes.MapGroup("/api/me").InOneTransaction();
        me.MapGet("/alerts", ListAsync);
        me.MapGet("/alert-types", ListTypesAsync);
        me.MapPost("/alert-types", CreateTypeAsync);
        me.MapDelete("/alert-types/{id:int}", DeleteTypeAsync);
        me.MapGet("/alert-recipients", ListDefaultsAsync);
        me.MapPut("/alert-recipients/{key}", SetDefaultsAsync);
    }

    internal sealed record SendRequest(string Type, HashSet<string> RecipientIds);

    /// <param name="Unreached">The names of those who get it on no device.</param>
    /// <param name="MissingIds">Those who are no emergency contacts any more, whom the program knows by name.</param>
    internal sealed record SentAnswer(int DeliveredCount, IReadOnlyList<string> Unreached, IReadOnlyList<string> MissingIds);

    internal sealed record AlertAnswer(int Id, string Type, DateTime CreatedAt, IReadOnlyList<RecipientAnswer> Recipients);

    internal sealed record RecipientAnswer(string Name, string Channel, bool Delivered);

    internal sealed record TypeRequest(string Label);

    internal sealed record TypeAnswer(int Id, string Key, string? Label, bool Builtin);

    internal sealed record DefaultsRequest(List<string> RecipientIds);

    internal sealed record DefaultsAnswer(string Type, IReadOnlyList<string> RecipientIds);

    /// <param name="age">For how many seconds the program has been trying to send it.</param>
    private static async Task<SentAnswer> SendAsync(SendRequest request, [FromHeader(Name = "Alert-Age")] int? age, Caller caller, AlertSender sender)
    {
        var alert = await sender.SendAsync(caller, request.Type, request.RecipientIds, TimeSpan.FromSeconds(Math.Max(0, age ?? 0)));
        var recipients = alert.Recipients.ToLookup(to => to.Delivered, to => to.Name);
        return new(recipients[true].Count(), [.. recipients[false]], [.. request.RecipientIds.Except(alert.Recipients.Select(to => to.ReferentId))]);
    }

    private static async Task<PageAnswer<AlertAnswer>> ListAsync(Caller caller, Database db)
    {
        var alerts = await db.Alerts.AsNoTracking().Of(caller).Include(alert => alert.Recipients).OrderByDescending(alert => alert.Id).ToListAsync();
        return new(
            alerts.ConvertAll(alert => new AlertAnswer(
                alert.Id, alert.Type, alert.CreatedAt, alert.Recipients.ConvertAll(to => new RecipientAnswer(to.Name, to.Channel, to.Delivered)))),
            alerts.Count);
    }

    private static async Task<ListAnswer<TypeAnswer>> ListTypesAsync(Caller caller, Database db) =>
        new((await db.AlertTypesAsync(caller)).ConvertAll(type => new TypeAnswer(type.Id, type.Key, type.Own?.Label, type.Own is null)));

    private static async Task<NoContent> CreateTypeAsync(TypeRequest request, Caller caller, Database db)
    {
        var label = Words.CheckName(request.Label);
        var labels = await db.OwnAlertTypes.Of(caller).Select(type => type.Label).ToListAsync();
        if (labels.Contains(label))
            return TypedResults.NoContent();
        if (labels.Count >= MaxOwnTypes)
            throw Failure.Conflict($"Tu as déjà {MaxOwnTypes} types d’alerte à toi.");
        db.Add(new OwnAlertType { AccountId = caller.Id, Label = label });
        return TypedResults.NoContent();
    }

    private static async Task<NoContent> DeleteTypeAsync(int id, Caller caller, Database db)
    {
        var type = (await db.AlertTypesAsync(caller)).Find(type => type.Id == id) ?? throw Failure.NotFound();
        db.Remove(type.Own ?? throw Failure.Forbidden("Ce type d’alerte ne peut pas être supprimé."));
        await db.AlertDefaults.Of(caller).Where(row => row.Type == type.Key).ExecuteDeleteAsync();
        return TypedResults.NoContent();
    }

    private static async Task<ListAnswer<DefaultsAnswer>> ListDefaultsAsync(Caller caller, Referents referents, Database db)
    {
        var current = (await referents.OfAsync(caller.Id)).ConvertAll(referent => referent.Id);
        var rows = await db.AlertDefaults.Of(caller).OrderBy(row => row.Id).ToListAsync();
        return new(rows.ConvertAll(row => new DefaultsAnswer(row.Type, row.ReferentIds.FindAll(current.Contains))));
    }

    private static async Task<NoContent> SetDefaultsAsync(string key, DefaultsRequest request, Caller caller, Referents referents, Database db)
    {
        await db.GetAlertTypeAsync(caller, key);
        if (request.RecipientIds.Except((await referents.OfAsync(caller.Id)).Select(referent => referent.Id)).Any())
            throw Failure.NotFound("Ce contact d’urgence n’existe pas ou plus.");
        var row = await db.AlertDefaults.Of(caller).FirstOrDefaultAsync(row => row.Type == key)
            ?? db.Add(new AlertDefault { AccountId = caller.Id, Type = key }).Entity;
        row.ReferentIds = [.. request.RecipientIds.Distinct()];
        return TypedResults.NoContent();
    }
}
