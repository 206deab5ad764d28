using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Http;
using Microsoft.AspNetCore.Http.HttpResults;
using Microsoft.AspNetCore.Routing;

namespace Tovin.Backend;

/// <summary>The energy budget, asked and answered in the same form.</summary>
sealed record EnergySettings(
    int MaxPerDay,
    int MaxPerEvent,
    int ThresholdPerDay,
    int ThresholdPerWeek,
    bool DisplayInAgenda,
    int PauseRemindersPerDay)
{
    public static EnergySettings Of(Account account) => new(
        account.EnergyMaxPerDay,
        account.EnergyMaxPerEvent,
        account.EnergyThresholdPerDay,
        account.EnergyThresholdPerWeek,
        account.EnergyInAgenda,
        account.PauseRemindersPerDay);
}

/// <summary>Saves the energy budget; it is read with the account.</summary>
static class EnergyRoutes
{
    public static void Map(IEndpointRouteBuilder routes) => routes.MapPatch("/api/energy/settings", Save).InOneTransaction();

    /// <summary>The values are not held against each other: the event editor raises the maxima alone.</summary>
    private static NoContent Save(EnergySettings request, Caller caller)
    {
        if (request is { MaxPerDay: < 1 } or { MaxPerEvent: < 1 } or { ThresholdPerDay: < 0 } or { ThresholdPerWeek: < 0 } or { PauseRemindersPerDay: < 0 })
            throw Failure.Invalid();
        var account = caller.Account;
        account.EnergyMaxPerDay = request.MaxPerDay;
        account.EnergyMaxPerEvent = request.MaxPerEvent;
        account.EnergyThresholdPerDay = request.ThresholdPerDay;
        account.EnergyThresholdPerWeek = request.ThresholdPerWeek;
        account.EnergyInAgenda = request.DisplayInAgenda;
        account.PauseRemindersPerDay = request.PauseRemindersPerDay;
        return TypedResults.NoContent();
    }
}
