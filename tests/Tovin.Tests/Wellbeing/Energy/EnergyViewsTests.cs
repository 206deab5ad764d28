/*
 * Shows the gauge, the chart, the slider and the popup in the program's window and reads them
 * mostly through their accessible names, as a screen reader would. The constructor opens the
 * program, sets the budget and prepares one event; tests then move the clock and wait for the
 * calendar answer to arrive. The last test needs no control and checks the spoken text of a curve
 * directly.
 */
using System.Numerics;
using Avalonia;
using Avalonia.Automation;
using Avalonia.Controls;
using Avalonia.Headless;
using Avalonia.Headless.XUnit;
using Avalonia.Input;
using Avalonia.Threading;
using Avalonia.VisualTree;
using Tovin.Calendar;
using Tovin.Wellbeing;

namespace Tovin.Tests.Wellbeing;

/// <summary>What shows and takes energy, in the program's window, on Tuesday 4 March 2025 from 10:00 on.</summary>
public sealed class EnergyViewsTests : CalendarTest
{
    public EnergyViewsTests()
    {
        Open();
        var settings = app.userManager.energySettings;
        (settings.maxPerDay, settings.thresholdPerDay, settings.displayInAgenda) = (20, 12, true);
        // This event costs 8 over two hours, so 4 an hour: at 11:00 the gauge stands at 20 - 4 =
        // 16. The tests below count on it unless they give another answer.
        Answer(Event(1, "10:00", "12:00", energy: -8));
    }

    [AvaloniaFact]
    public async Task The_gauge_follows_the_time_and_the_events_and_the_chart_says_the_same_of_now()
    {
        var gauge = Show(new HomeEnergyGauge());
        Assert.False(gauge.IsVisible); // a full gauge would be a lie as long as nobody knows the events
        await UntilAsync(() => gauge.IsVisible);
        Assert.Equal("20 sur 20", Spoken(gauge));

        Pass(TimeSpan.FromHours(1));
        Assert.Equal("16 sur 20", Spoken(gauge));
        var chart = Show(new EnergyGraphView());
        chart.InitValues(Clock.Now.Date, app.calendarManager.GetValuesForGraphicFromItems(Clock.Now, CalendarManager.Period.Day, app.userManager.energySettings), CalendarManager.Period.Day);
        Assert.Contains("Maintenant\u00a0: 16.", AutomationProperties.GetName(chart));

        app.calendarManager.AddItem(new CalendarItem(Event(2, "10:00", "11:00", energy: -5)), true);
        // The added event is over at 11:00, so its 5 are gone in full: 16 - 5 = 11. Half an hour
        // later the first event has taken 2 more, which makes 9.
        Assert.Equal("11 sur 20", Spoken(gauge));

        Pass(TimeSpan.FromMinutes(30));
        Assert.Equal("9 sur 20", Spoken(gauge));
        // The chart got its values once, before the second event was added, so the 9 shows that it
        // follows the calendar and the clock by itself.
        Assert.Contains("Maintenant\u00a0: 9.", AutomationProperties.GetName(chart));

        app.userManager.energySettings.displayInAgenda = false;
        // The setting is changed directly on the settings object, so the gauge is told to look
        // again.
        gauge.Refresh();
        Assert.False(gauge.IsVisible);
    }

    [AvaloniaFact]
    public async Task After_midnight_the_gauge_asks_for_the_new_day()
    {
        var gauge = Show(new HomeEnergyGauge());
        await UntilAsync(() => gauge.IsVisible);
        SetNow("2025-03-04 23:59:30");
        Answer(Event(3, "2025-03-05T00:00", "2025-03-05T00:01", energy: -2));

        // Leads to 00:00:30, halfway through the new event. The next minute ends after it, so both
        // points are gone: 20 - 2 = 18.
        Pass(TimeSpan.FromMinutes(1));
        await UntilAsync(() => Spoken(gauge) != "20 sur 20");
        Pass(TimeSpan.FromMinutes(1));

        Assert.Equal("18 sur 20", Spoken(gauge));
        // One request for each day, so passing midnight asks once and the minutes in between ask
        // nothing.
        Assert.Equal(["?from=2025-03-04&to=2025-03-05", "?from=2025-03-05&to=2025-03-06"], Questions());
    }

    [AvaloniaFact]
    public async Task Without_the_server_the_gauge_waits_and_then_comes_by_itself()
    {
        server.Refuse("");
        var gauge = Show(new HomeEnergyGauge());
        // Waits until the request has ended, since a hidden gauge would otherwise only show that
        // the answer is still on its way.
        await UntilAsync(() => Questions().Length == 1 && !WebServiceBase.isAnyRunning);
        Assert.False(gauge.IsVisible);

        Answer();
        // Nothing but time passes here, so the gauge itself must ask again within 30 seconds.
        Pass(TimeSpan.FromSeconds(30));
        await UntilAsync(() => gauge.IsVisible);
        Assert.Equal("20 sur 20", Spoken(gauge));
    }

    [AvaloniaFact]
    public void The_energy_slider_tells_every_new_value_and_none_while_it_is_locked()
    {
        var input = Show(new InputEnergy());
        var told = new List<int>();
        input.onValueChanged += told.Add;
        input.SetRange(-8, 8);
        // -12 is held at the lower end and told as -8. The narrower range then pushes it to -5,
        // and the key raises it to -4; the locked slider ignores the second key.
        input.SetValue(-12);
        input.SetRange(-5, 5);
        var slider = input.GetVisualDescendants().OfType<Slider>().Single();
        slider.Focus();
        Press(Key.Right);
        input.SetLocked(true);
        Press(Key.Right);

        Assert.Equal([-8, -5, -4], told);
        Assert.Equal("−4", input.energyView.label.Text);
    }

    [AvaloniaFact]
    [Stays("zoom=1", "the chart is compared with the window")]
    public void The_large_chart_is_enlarged_with_the_keyboard_moved_with_the_mouse_and_closed_with_a_click()
    {
        var popup = app.popupManager.OpenPopup<PopupGraphEnergy>();
        popup.InitValues(Clock.Now.Date, [new(0, 20), new(24, 12)], CalendarManager.Period.Day);
        popup.ToggleFullScreen(true);
        window.UpdateLayout();
        var chart = popup.GetVisualDescendants().OfType<EnergyGraphView>().Single();
        var scroll = chart.FindAncestorOfType<SinglePointerScrollRect>()!;
        (window.Width, window.Height) = (900, 600);
        // Lets the resized window finish its layout before sizes are compared.
        Dispatcher.UIThread.RunJobs();
        Assert.Equal(scroll.Bounds.Size, chart.Bounds.Size);
        Assert.Equal(window.Width, popup.panel!.Bounds.Width);
        var width = chart.Bounds.Width;

        // At the start the chart just fills its scroll area, and it can't get smaller than that.
        Press(Key.Subtract, "-");
        Assert.Equal(width, chart.Bounds.Width);
        foreach (var _ in Enumerable.Range(0, 20))
            Press(Key.Add, "+");
        Assert.Equal(width * 5, chart.Bounds.Width);
        // Enlarging keeps the middle in place: five widths less the visible one leave four to
        // scroll, half of them on the left.
        Assert.Equal(width * 2, scroll.Offset.X, 1);

        var middle = new Point(window.Width / 2, window.Height / 2);
        window.MouseDown(middle, MouseButton.Left);
        window.MouseMove(middle + new Point(30, 0));
        window.MouseUp(middle + new Point(30, 0), MouseButton.Left);
        // Dragging to the right by 30 uncovers what lies on the left, so the offset falls by 30. A
        // press that moved is no click and must leave the popup open.
        Assert.Equal(width * 2 - 30, scroll.Offset.X, 1);
        Assert.Equal(popup, app.popupManager.topPopup);

        window.MouseDown(middle, MouseButton.Left);
        window.MouseUp(middle, MouseButton.Left);
        Assert.Null(app.popupManager.topPopup);
    }

    /// <summary>
    /// Points are written as hour:energy, counted from the start of the period. Now is 10:00,
    /// halfway between 9:20 and 11:12, hence 16; yesterday has no now. The changes name the points
    /// whose energy differs from the one before, so 9:20 and 24:14 are left out.
    /// </summary>
    [AvaloniaTheory]
    [InlineData("today", 0, CalendarManager.Period.Day, "0:20 9:20 11:12 15:14 24:14", "Courbe d’énergie. Maintenant : 16. Point le plus bas : 12 à 11 h.", "11 h : 12, 15 h : 14")]
    [InlineData("yesterday", -1, CalendarManager.Period.Day, "0:20 10:20 11:-3 24:-3", "Courbe d’énergie. Point le plus bas : −3 à 11 h.", "11 h : −3")]
    [InlineData("a free day", 0, CalendarManager.Period.Day, "0:20 24:20", "Courbe d’énergie. Stable à 20.", "")]
    [InlineData("this week", -1, CalendarManager.Period.Week, "0:140 12:120 168:120", "Courbe d’énergie. Maintenant : 120. Point le plus bas : 120 à lundi 3 mars 12 h.", "lundi 3 mars 12 h : 120")]
    public void A_screen_reader_says_what_the_chart_shows(string what, int day, CalendarManager.Period period, string points, string summary, string changes)
    {
        var curve = new EnergyCurve(Clock.Now.Date.AddDays(day), [.. points.Split(' ').Select(point => point.Split(':')).Select(pair => new Vector2(float.Parse(pair[0]), float.Parse(pair[1])))], period);
        Assert.True((summary, changes) == (Plain(curve.summary), Plain(curve.changes)), $"{what}: {curve.summary} {curve.changes}");

        // The texts hold no-break spaces, which would look the same in a failed comparison.
        static string Plain(string text) => text.Replace('\u00a0', ' ');
    }

    private T Show<T>(T control) where T : Control
    {
        window.root.menus.Children.Add(control);
        window.UpdateLayout();
        return control;
    }

    private string[] Questions() => [.. server.Calls("GET /api/calendar/events").Select(call => call.path[call.path.IndexOf('?')..])];

    /// <summary>
    /// The energy is the last part of the accessible name, after the last comma and space.
    /// </summary>
    private static string Spoken(Control control) => AutomationProperties.GetName(control)!.Split(", ")[^1];

    private void Press(Key key, string? symbol = null) => window.KeyPress(key, RawInputModifiers.None, PhysicalKey.None, symbol);
}
