using Tovin.Wellbeing;

namespace Tovin.Calendar;

/// <summary>What a screen reader says of an event: all that others see on its block.</summary>
public static class SpokenEvent
{
    /// <summary>Title, day and times, place; then energy, tags and tasks, as far as it has any.</summary>
    public static string Describe(CalendarItem item)
    {
        var user = AppManager.instance!.userManager;
        var showsEnergy = user.energySettings.displayInAgenda && item.effectiveEnergy != 0;
        string?[] parts =
        [
            item.titleWithOverride,
            AccessibilityLabels.SpokenRange(item.startDateWithOverride, item.endDateWithOverride, item.allDayWithOverride),
            item.locationWithOverride,
            showsEnergy ? string.Format(L.Get("AgendaBloc_Energy"), EnergyView.Format(item.effectiveEnergy)) : null,
            showsEnergy && item.energyAlert ? L.Get("Accessibility_EnergyAlert") : null,
            user.tags.GetTagsAsString(item.tags),
            item.hasTodoLists ? L.Get("AgendaBloc_Tasks") : null,
        ];
        return string.Join(", ", parts.Where(part => !string.IsNullOrEmpty(part)));
    }
}
