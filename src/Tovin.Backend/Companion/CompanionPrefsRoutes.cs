/*
 * Keeps one user's preferences for the companion and serves them with defaults where nothing is
 * stored. GetEnabledAsync is the gate that starting a talk and sending an ordinary message pass
 * through. A talk keeps the preferences it was started with, so a change here reaches only later
 * talks, except for Enabled, which is checked again for ordinary messages.
 */
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Routing;
using Microsoft.EntityFrameworkCore;

namespace Tovin.Backend;

/// <summary>How the companion behaves.</summary>
sealed record CompanionPrefs(
    bool Enabled = true,
    string AddressForm = "tu",
    int Warmth = 60,
    int Encouragement = 50,
    string DefaultPeriod = "week",
    bool SendIndicatorSummary = true);

/// <summary>The preferences of one user. There is no row until something is changed.</summary>
[EntityTypeConfiguration(typeof(CompanionColumns))]
[Index(nameof(AccountId), IsUnique = true)]
sealed class CompanionSetting : IOwned
{
    public int Id { get; set; }

    /// <summary>
    /// The unique index allows one row per account, so of two first changes at once the second
    /// insert fails.
    /// </summary>
    public int AccountId { get; set; }

    public CompanionPrefs Prefs { get; set; } = new();
}

partial class Database
{
    public DbSet<CompanionSetting> CompanionSettings => Set<CompanionSetting>();
}

/// <summary>Reads and changes the companion's preferences.</summary>
static class CompanionPrefsRoutes
{
    public static void Map(IEndpointRouteBuilder routes)
    {
        routes.MapGet("/api/reflective/prefs", GetAsync);
        routes.MapPatch("/api/reflective/prefs", ChangeAsync).InOneTransaction();
    }

    /// <summary>
    /// Null means "leave as it is", so going back to a default takes sending its value.
    /// </summary>
    internal sealed record PrefsChange(
        bool? Enabled = null,
        string? AddressForm = null,
        int? Warmth = null,
        int? Encouragement = null,
        string? DefaultPeriod = null,
        bool? SendIndicatorSummary = null);

    /// <summary>Ends the request when the user has switched the companion off.</summary>
    public static async Task<CompanionPrefs> GetEnabledAsync(Caller caller, Database db) =>
        await GetAsync(caller, db) is { Enabled: true } prefs ? prefs : throw Failure.Unavailable("Le compagnon est désactivé dans ses préférences.");

    /// <summary>
    /// Reading adds no row; without one the defaults of CompanionPrefs are returned.
    /// </summary>
    private static async Task<CompanionPrefs> GetAsync(Caller caller, Database db) =>
        (await db.CompanionSettings.Of(caller).FirstOrDefaultAsync())?.Prefs ?? new();

    private static async Task<CompanionPrefs> ChangeAsync(PrefsChange change, Caller caller, Database db)
    {
        // A new row starts with the default preferences, so the merge below works the same for a
        // first change.
        var row = await db.CompanionSettings.Of(caller).FirstOrDefaultAsync() ?? db.CompanionSettings.Add(new() { AccountId = caller.Id }).Entity;
        row.Prefs = new(
            change.Enabled ?? row.Prefs.Enabled,
            change.AddressForm ?? row.Prefs.AddressForm,
            change.Warmth ?? row.Prefs.Warmth,
            change.Encouragement ?? row.Prefs.Encouragement,
            change.DefaultPeriod ?? row.Prefs.DefaultPeriod,
            change.SendIndicatorSummary ?? row.Prefs.SendIndicatorSummary);
        // Checks the merged record, not just the change: a warmth of 100 passes and 101 fails. The
        // tracked row already holds the new values, so nothing may save it before this point.
        if (row.Prefs is not { AddressForm: "tu" or "vous", Warmth: >= 0 and <= 100, Encouragement: >= 0 and <= 100 }
            || !Period.Kinds.Contains(row.Prefs.DefaultPeriod))
            throw Failure.Invalid();
        return row.Prefs;
    }
}
