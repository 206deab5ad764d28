/*
 * Keeps which indicators a user has withdrawn consent from, and answers with the state of each.
 * Only withdrawals are stored, so an account without rows consents to everything in Indicator.All.
 * GetConsentAsync subtracts the rows from that list, GetAsync turns the result into a yes or no
 * per name, and ChangeAsync replaces the rows of the names it is sent.
 */
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Http;
using Microsoft.AspNetCore.Http.HttpResults;
using Microsoft.AspNetCore.Routing;
using Microsoft.EntityFrameworkCore;

namespace Tovin.Backend;

/// <summary>An indicator that the user does not want worked out.</summary>
[Index(nameof(AccountId), nameof(Indicator), IsUnique = true)]
sealed class WithdrawnConsent : IOwned
{
    public int Id { get; set; }

    public int AccountId { get; set; }

    public string Indicator { get; set; } = "";
}

partial class Database
{
    public DbSet<WithdrawnConsent> WithdrawnConsents => Set<WithdrawnConsent>();
}

/// <summary>To which indicators the user consents: to all, until one is withdrawn.</summary>
static class ConsentRoutes
{
    public static void Map(IEndpointRouteBuilder routes)
    {
        routes.MapGet("/api/wellness/consent", GetAsync);
        routes.MapPatch("/api/wellness/consent", ChangeAsync).InOneTransaction();
    }

    /// <summary>The names of the indicators with consent, in their order.</summary>
    public static async Task<List<string>> GetConsentAsync(this Database db, int accountId) =>
        [.. Indicator.All.Except(await db.WithdrawnConsents.Where(row => row.AccountId == accountId).Select(row => row.Indicator).ToListAsync())];

    private static async Task<Dictionary<string, bool>> GetAsync(Caller caller, Database db) =>
        Indicator.All.ToDictionary(name => name, (await db.GetConsentAsync(caller.Id)).Contains);

    private static async Task<NoContent> ChangeAsync(Dictionary<string, bool> changes, Caller caller, Database db)
    {
        if (changes.Keys.Except(Indicator.All).Any())
            throw Failure.Invalid("Cet indicateur n’existe pas.");
        var names = changes.Keys.ToList();
        // Runs in the database at once, ahead of the inserts, so withdrawing the same indicator
        // twice does not break the unique index. The route's transaction keeps the delete and the
        // inserts together.
        await db.WithdrawnConsents.Of(caller).Where(row => names.Contains(row.Indicator)).ExecuteDeleteAsync();
        // Only names set to false get a row; for true the delete was enough. Names not sent keep
        // their state.
        db.WithdrawnConsents.AddRange(names.Where(name => !changes[name]).Select(name => new WithdrawnConsent { AccountId = caller.Id, Indicator = name }));
        return TypedResults.NoContent();
    }
}
