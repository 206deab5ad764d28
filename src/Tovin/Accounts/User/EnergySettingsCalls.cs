namespace Tovin.Accounts;

/// <summary>Saves how much energy the user has and when to warn.</summary>
public sealed class WebServiceApiEnergySettingsSet(
    int maxPerDay, int maxPerEvent, int thresholdPerDay, int thresholdPerWeek, bool displayInAgenda, int pauseRemindersPerDay)
    : WebServiceApiBase(RequestType.PATCH, $"/energy/settings", new()
    {
        ["max_per_day"] = maxPerDay,
        ["max_per_event"] = maxPerEvent,
        ["threshold_per_day"] = thresholdPerDay,
        ["threshold_per_week"] = thresholdPerWeek,
        ["display_in_agenda"] = displayInAgenda,
        ["pause_reminders_per_day"] = pauseRemindersPerDay,
    });
