using System.Numerics;
using Tovin.Accounts;

namespace Tovin.Calendar;

/// <summary>
/// The energy that the events leave: the total of a day or week, the curve through it, and what is left at this moment.
/// They agree about everything that is over. An event that is going on already counts in part for the moment, not yet in the curve.
/// </summary>
public sealed partial class CalendarManager
{
    /// <summary>What is left at the end of a day or week. Marks the events after which it is below the threshold of a day.</summary>
    public int GetTotalEnergy(DateTime date, Period period, UserEnergySettings energySettings)
    {
        var total = GetBudget(period, energySettings);
        foreach (var items in GetItems(date, period) ?? [])
        {
            foreach (var item in (items ?? []).OrderBy(item => item.startDateUtcWithOverride))
            {
                total += item.effectiveEnergy;
                item.energyAlert = total < energySettings.thresholdPerDay;
            }
        }
        return total;
    }

    /// <summary>What is left of today's energy now. An event that is going on counts by the part of it that has passed.</summary>
    public float GetEnergyNow(UserEnergySettings energySettings)
    {
        var now = Clock.UtcNow;
        return GetBudget(Period.Day, energySettings) + (GetItemsForDay(Clock.Now) ?? []).Sum(item => item.effectiveEnergy * GetElapsedShare(item, now));
    }

    /// <summary>
    /// The curve of what is left: hours since the period began, and points. An event counts from the next full hour after its end,
    /// in a week from the quarter of a day that holds this hour.
    /// </summary>
    public List<Vector2> GetValuesForGraphicFromItems(DateTime date, Period period, UserEnergySettings energySettings)
    {
        var (hours, count) = period == Period.Week ? (6, 28) : (1, 24);
        var start = GetFirstDate(date, period);
        float energy = GetBudget(period, energySettings);
        var points = new List<Vector2> { new(0, energy) };
        var last = 0;
        var ends = (GetItems(date, period) ?? [])
            .SelectMany(items => items ?? [])
            .Where(item => item.effectiveEnergy != 0)
            .GroupBy(item => (int)Math.Ceiling((item.endDateWithOverride - start).TotalHours) / hours)
            .OrderBy(group => group.Key);
        foreach (var group in ends)
        {
            StayUntil(group.Key);
            energy += group.Sum(item => item.effectiveEnergy);
            points.Add(new(group.Key * hours, energy));
            last = group.Key;
        }
        StayUntil(count + 1);
        return points;

        void StayUntil(int end)
        {
            for (var step = last + 1; step < end; step++)
                points.Add(new(step * hours, energy));
        }
    }

    private static int GetBudget(Period period, UserEnergySettings energySettings) => period switch
    {
        Period.Day => energySettings.maxPerDay,
        Period.Week => 7 * energySettings.maxPerDay,
        _ => 0,
    };

    private static float GetElapsedShare(CalendarItem item, DateTime now)
    {
        var (start, end) = (item.startDateUtcWithOverride, item.endDateUtcWithOverride);
        return now <= start ? 0 : now >= end ? 1 : (float)((now - start) / (end - start));
    }
}
