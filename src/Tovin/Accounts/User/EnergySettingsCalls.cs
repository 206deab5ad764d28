namespace Tovin.Accounts;

/// <summary>Saves how much energy the user has and when to warn.</summary>
public sealed class WebServiceApiEnergySettingsSet(UserEnergySettings settings) : WebServiceApiBase(RequestType.PATCH, $"/energy/settings", new()
{
    ["max_per_day"] = settings.maxPerDay,
    ["max_per_event"] = settings.maxPerEvent,
    ["threshold_per_day"] = settings.thresholdPerDay,
    ["threshold_per_week"] = settings.thresholdPerWeek,
    ["display_in_agenda"] = settings.displayInAgenda,
    ["pause_reminders_per_day"] = settings.pauseRemindersPerDay,
});
