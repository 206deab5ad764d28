/*
 * Shows energy values as badges, sliders, gauges and graphs. Curve turns a starting level and a
 * few timed changes into points, with hours as X and energy as Y; Graph and Fill tell a day from a
 * week by the last X. Gauge works differently: it puts a cost into the app's own calendar and
 * settings, and takes the calendar item out again when the gauge leaves the screen.
 */
using System.Numerics;
using Avalonia.Controls;
using Tovin.Calendar;
using Tovin.Wellbeing;
using static Tovin.Calendar.CalendarManager;

namespace Tovin.Gallery;

/// <summary>Energy: badges, sliders, gauge and curve.</summary>
static class WellbeingScenes
{
    public static readonly Scene[] All =
    [
        Scene.Of("Wellbeing/EnergyView", () => new StackPanel { Spacing = 12, Children = { Badge(-4), Badge(3), Badge(0), Badge(-6, true) } }),
        Scene.Of("Wellbeing/InputEnergy", () => new StackPanel { Spacing = 16, Children = { Input(-3), Input(5), Input(0), Input(-3, locked: true) } }),
        Scene.Of("Wellbeing/HomeEnergyGauge", () => Gauge(-8)),
        Scene.Of("Wellbeing/HomeEnergyGauge low", () => Gauge(-16)),
        Scene.Of("Wellbeing/HomeEnergyGauge empty", () => Gauge(-23)),
        Scene.Of("Wellbeing/EnergyGraphView", () => new StackPanel { Spacing = 12, Children = { Graph(Day), Graph(Week), Graph([new(0, 20), new(24, 20)]) } }),
        Scene.Popup<PopupGraphEnergy>("Wellbeing/PopupGraphEnergy", popup => Fill(popup, Day)),
        Scene.Popup<PopupGraphEnergy>("Wellbeing/PopupGraphEnergy week", popup => Fill(popup, Week)),
        Scene.Popup<PopupGraphEnergy>("Wellbeing/PopupGraphEnergy enlarged", popup =>
        {
            Fill(popup, Day);
            popup.SetZoomFactor(2);
        }),
        Scene.Popup<PopupGraphEnergy>("Wellbeing/PopupGraphEnergy panel", popup => popup.InitValues(Clock.Now.Date, Day, Period.Day)),
    ];

    /// <summary>
    /// Gives 25 hourly points. The level starts at 20, falls to 17 at 8 and 13 at 11, rises to 16
    /// at 13, falls to 10 at 17 and ends at 12 from 20 on.
    /// </summary>
    private static List<Vector2> Day => Curve(24, 1, 20, (8, -3), (11, -4), (13, 3), (17, -6), (20, 2));

    /// <summary>
    /// Covers 168 hours in steps of 6, which makes 29 points, with one change around the middle of
    /// each day: 140 becomes 126 at hour 12, then 114 at hour 36, and ends at 73.
    /// </summary>
    private static List<Vector2> Week => Curve(168, 6, 140, (12, -14), (36, -12), (60, -25), (84, -10), (108, -16), (132, 6), (156, 4));

    private static EnergyView Badge(int energy, bool showAlert = false)
    {
        var badge = new EnergyView();
        badge.Init(energy, showAlert);
        return badge;
    }

    private static InputEnergy Input(int energy, bool locked = false)
    {
        var input = new InputEnergy { Header = "Énergie estimée" };
        // The limits are set before the value, so the value arrives with its range in place.
        input.SetRange(-8, 8);
        input.SetValue(energy);
        input.SetLocked(locked);
        return input;
    }

    /// <summary>
    /// Each point is the starting energy plus all changes up to and including its hour, so a change
    /// lasts until the end. Both ends are included, hence the + 1. Changes should fall within the
    /// hours; one between two steps shows from the next step on.
    /// </summary>
    private static List<Vector2> Curve(int hours, int step, int energy, params (int At, int Energy)[] events) =>
        [.. Enumerable.Range(0, hours / step + 1).Select(i => new Vector2(i * step, energy + events.Where(e => e.At <= i * step).Sum(e => e.Energy)))];

    private static Border Graph(List<Vector2> points)
    {
        // A day's curve ends at X = 24 and a week's at 168, so anything beyond 24 counts as a
        // week. The list must not be empty.
        var (isWeek, graph) = (points[^1].X > 24, new EnergyGraphView { Height = 158 });
        graph.InitValues(isWeek ? GetFirstDate(Clock.Now, Period.Week) : Clock.Now.Date, points, isWeek ? Period.Week : Period.Day);
        return new Border { Classes = { "card" }, Child = graph };
    }

    private static void Fill(PopupGraphEnergy popup, List<Vector2> points)
    {
        // Same rule as in Graph. The period also decides the first date, so that the points start
        // at the beginning of that day or week.
        var period = points[^1].X > 24 ? Period.Week : Period.Day;
        popup.InitValues(GetFirstDate(Clock.Now, period), points, period);
        popup.ToggleFullScreen(true);
    }

    /// <summary>Something of last night has already cost this much. It has no id, so that the server's answer leaves it there.</summary>
    private static StackPanel Gauge(int energy)
    {
        // With a maximum of 20 and a threshold of 5, a cost of -8 leaves 12, -16 leaves 4, which
        // is under the threshold, and -23 goes 3 beyond the maximum.
        var (app, night) = (AppManager.instance!, CalendarTime.ToText(Clock.Now.Date));
        (app.userManager.energySettings.displayInAgenda, app.userManager.energySettings.maxPerDay, app.userManager.energySettings.thresholdPerDay) = (true, 20, 5);
        // Starts and ends at midnight today, so the item belongs to today but takes up no time.
        var cost = new CalendarItem(new()
        {
            [CalendarItem.KEY_START] = night,
            [CalendarItem.KEY_END] = night,
            [CalendarItem.KEY_ANNOTATION] = new Dictionary<string, object?> { [CalendarAnnotation.KEY_ENERGY_PLANNED_POINTS] = energy },
        });
        // Added before the gauge is created, so the gauge finds the cost from the start.
        app.calendarManager.AddItem(cost, true);
        var gauge = new HomeEnergyGauge();
        // Without this the cost would stay in the calendar and count in the scenes that follow.
        gauge.DetachedFromVisualTree += (_, _) => app.calendarManager.RemoveItem(cost, false);
        return new StackPanel { Children = { gauge } };
    }
}
