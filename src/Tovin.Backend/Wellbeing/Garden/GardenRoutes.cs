/*
 * Stores how a user wants the garden scored and works out its present state from the indicators.
 * GetStateAsync takes the settings, reads the figures once for all the days it needs, and has
 * GardenScore rate each of the last 14 days; today's score gives the look, and the run of good
 * days gives the animals and hours. Weights are stored by position and travel by criterion key, so
 * reading and saving both go through the order of Criterion.All.
 */
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Http;
using Microsoft.AspNetCore.Http.HttpResults;
using Microsoft.AspNetCore.Routing;
using Microsoft.EntityFrameworkCore;

namespace Tovin.Backend;

/// <summary>How a user wants the garden scored. There is no row until something is saved.</summary>
[Index(nameof(AccountId), IsUnique = true)]
sealed class Garden : IOwned
{
    public int Id { get; set; }

    public int AccountId { get; set; }

    public bool Enabled { get; set; } = true;

    /// <summary>In the order of <see cref="Criterion.All"/>; their sum is 100.</summary>
    public List<int> Weights { get; set; } = [34, 33, 33];

    public int WindowDays { get; set; } = 7;
}

partial class Database
{
    public DbSet<Garden> Gardens => Set<Garden>();
}

/// <summary>Asked and answered in the same form.</summary>
sealed record GardenSettings(bool Enabled, Dictionary<string, int> CriteriaWeights, int ScoringWindowDays);

/// <summary>The state of the garden, worked out at each call, and its settings.</summary>
static class GardenRoutes
{
    private const int MaxWindowDays = 14;
    private const int LastStagePercent = 75;
    /// <summary>
    /// Days that are scored, today included, and so also the cap on the run of good days:
    /// Stage4Hours ends at 24 * 14 = 336.
    /// </summary>
    private const int MaxDaysInLastStage = 14;
    private const int MaxAnimals = 8;
    private const double PercentPerFlow = 25;

    public static void Map(IEndpointRouteBuilder routes)
    {
        routes.MapGet("/api/wellness/garden/state", GetStateAsync);
        routes.MapGet("/api/wellness/garden/settings", GetSettingsAsync);
        routes.MapPut("/api/wellness/garden/settings", SaveSettingsAsync).InOneTransaction();
        routes.MapGet("/api/wellness/criteria", GetCriteria);
    }

    /// <summary>The last four keys are parsed by the program but mean nothing to it.</summary>
    internal sealed record StateAnswer(
        bool Enabled,
        double ScoreNote,
        string VisualState,
        List<GardenShare> Breakdown,
        int Animals,
        int AnimalsMax,
        double Stage4Hours,
        int FountainFlow,
        string[] Elements,
        double Eau = 0,
        int Fond = 0,
        int Richesse = 0);

    internal sealed record CriterionAnswer(string Key, string Description);

    private static async Task<StateAnswer> GetStateAsync(Caller caller, Indicators indicators, Database db, TimeProvider time)
    {
        var (settings, today) = (await GetSettingsAsync(caller, db), Days.Of(time.GetUtcNow().UtcDateTime, caller.Zone));
        // The oldest scored day is today - 13, and with a window of 7 days its figures start at
        // today - 19. Reading starts at today - 21, which covers that. Raising the number of
        // scored days moves both together.
        var figures = await indicators.ReadAsync(caller.Account, new(today.AddDays(-MaxDaysInLastStage - settings.ScoringWindowDays), today), caller.Zone);
        var scores = Enumerable.Range(0, MaxDaysInLastStage).Select(back => GardenScore.On(today.AddDays(-back), settings, figures)).ToList();
        // Counts back from today and stops at the first day below 75: with 80, 76, 70, 90 the run
        // is 2, and with today at 70 it is 0.
        var (score, goodDays) = (scores[0], scores.TakeWhile(one => one.Percent >= LastStagePercent).Count());
        // Without a score for tasks the fountain stands still, although the same gap counts as 50
        // in the garden's total.
        var tasks = score.Shares.Single(share => share.CriterionKey == Criterion.Tasks.Key).Score ?? 0;
        // The look changes at whole percents: 33 is dry, 34 and 66 are normal, 67 is lush. The
        // flow runs from 0 to 4, with halves rounded up: a tasks score of 62.5 gives 2.5 and so 3.
        return new(
            settings.Enabled,
            score.Note,
            score.Percent switch { <= 33 => "dry", <= 66 => "normal", _ => "lush" },
            score.Shares,
            Animals: Math.Min(goodDays, MaxAnimals),
            MaxAnimals,
            Stage4Hours: 24 * goodDays,
            FountainFlow: (int)Math.Round(tasks / PercentPerFlow, MidpointRounding.AwayFromZero),
            Elements: []);
    }

    private static async Task<GardenSettings> GetSettingsAsync(Caller caller, Database db)
    {
        // The defaults stand in when no row exists. They are not added to the context, so reading
        // creates no row.
        var garden = await db.Gardens.Of(caller).FirstOrDefaultAsync() ?? new();
        // Pairs keys and weights by index, so reordering Criterion.All would give stored weights
        // to other criteria. Zip stops at the shorter side, and GardenScore.On throws for a key
        // that is absent.
        return new(garden.Enabled, Criterion.All.Select(one => one.Key).Zip(garden.Weights).ToDictionary(), garden.WindowDays);
    }

    /// <summary>A criterion that is not named is switched off.</summary>
    private static async Task<NoContent> SaveSettingsAsync(GardenSettings request, Caller caller, Database db)
    {
        var weights = request.CriteriaWeights;
        if (weights.Keys.Except(Criterion.All.Select(one => one.Key)).Any())
            throw Failure.Invalid("Ce critère n’existe pas.");
        // The range is checked first, so the sum is only taken over values from 0 to 100 and
        // cannot overflow.
        if (weights.Values.Any(weight => weight is < 0 or > 100) || weights.Values.Sum() != 100)
            throw Failure.Invalid("Les poids doivent faire 100 en tout.");
        if (request.ScoringWindowDays is < 1 or > MaxWindowDays)
            throw Failure.Invalid("La période va de 1 à 14 jours.");

        // The first save creates the row; later ones change the tracked one, in keeping with the
        // unique index on AccountId.
        var garden = await db.Gardens.Of(caller).FirstOrDefaultAsync() ?? db.Gardens.Add(new() { AccountId = caller.Id }).Entity;
        (garden.Enabled, garden.WindowDays) = (request.Enabled, request.ScoringWindowDays);
        // Written in the order of Criterion.All with 0 for a key not named: only
        // tasks.completion_ratio at 100 becomes [0, 0, 100].
        garden.Weights = [.. Criterion.All.Select(one => weights.GetValueOrDefault(one.Key))];
        return TypedResults.NoContent();
    }

    private static IEnumerable<CriterionAnswer> GetCriteria() => Criterion.All.Select(one => new CriterionAnswer(one.Key, one.Description));
}
