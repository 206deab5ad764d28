/*
 * Drives the activity report and the consent screen through the running app, with a server whose
 * answers can be held, refused or replaced. Most tests open the report with OpenReportAsync, then
 * choose tabs with ChooseAsync or press buttons with GoAsync, both of which wait until the report
 * is seen again. What is shown is read from the visual tree through report, bars and
 * indicatorTabs, and what was asked is read from the server's recorded calls. The expected dates
 * rest on a today of 12 March 2025.
 */
using Avalonia.Automation.Peers;
using Avalonia.Headless.XUnit;
using Avalonia.Input;
using Avalonia.VisualTree;
using Tovin.Accounts;
using Tovin.Calendar;
using Tovin.TodoLists;
using Tovin.Wellbeing;

namespace Tovin.Tests.Wellbeing;

/// <summary>The report and its consent, against the real server.</summary>
public sealed class ActivityReportTests : ProgramTest
{
    private const string Id = "MenuWidgetActivityReport_";
    private const string Summary = "GET /api/wellness/summary";
    private const string Consent = "/api/wellness/consent";

    /// <summary>
    /// Looked up anew at each access, so that it follows navigation to another report page; it must
    /// not be used while another menu is current.
    /// </summary>
    private MenuWidgetActivityReport report => app.menuManager.GetInCurrent<MenuWidgetActivityReport>()!;

    /// <summary>
    /// A snapshot of the bars drawn at this moment. After a change of period or page it has to be
    /// read again.
    /// </summary>
    private List<BilanBar> bars => [.. report.GetVisualDescendants().OfType<BilanBar>()];

    /// <summary>
    /// Period and grouping tabs are of the same control type, so the ids are narrowed to the
    /// indicator names. The order is that of the screen.
    /// </summary>
    private string[] indicatorTabs => [.. report.GetVisualDescendants().OfType<ScrollBaseElem>().Select(tab => tab.id).Intersect(WellnessIndicator.AllNames)];

    [AvaloniaFact]
    [Stays("zone=Europe/Paris time=10:30", "it is about the yesterday of the sample person")]
    public async Task Every_indicator_has_its_bars_in_every_period()
    {
        await OpenReportAsync();
        await RateYesterdayAsync();
        await ChooseAsync("day");
        await GoAsync(Id + "Previous"); // yesterday is over, and Léa has done a task then
        // March gives 31 bars for the month, and half a year is drawn in 26 weeks.
        foreach (var (period, count) in new[] { ("day", 1), ("week", 7), ("month", 31), ("6months", 26), ("year", 12) })
        {
            await ChooseAsync(period);
            foreach (var name in WellnessIndicator.AllNames)
            {
                await ChooseAsync(name);
                Assert.True(bars.Count == count, $"{period}, {name}: {bars.Count} bars");
                Assert.Equal(name == "activity_type", Sees(Id + "ActivityGrouping_Category"));
            }
        }
        // Opening, the day tab and Previous make three requests. The loop adds four, for week,
        // month, half-year and year, as "day" is already chosen when it starts.
        Assert.Equal(7, server.Calls(Summary).Count); // another indicator asks nothing
    }

    [AvaloniaFact]
    public async Task What_the_user_does_moves_the_bars()
    {
        await OpenReportAsync();
        await ChooseAsync("year");
        var before = await ReadMarchAsync();

        // Leaving the report and coming back with Global_Back makes it load again, so the changes
        // made in between can show.
        await app.menuManager.OpenAsync<MenuWidgetCalmMeDown>();
        await RateYesterdayAsync();
        // A list that belongs to an event, with a task still open: ticking off a finished one
        // would change nothing.
        var (list, task) = app.userManager.todoLists.todoLists.Where(one => one.eventId != null)
            .SelectMany(one => one.items.Select(item => (one, item))).First(pair => !pair.item.isDone);
        Assert.True(await app.userManager.todoLists.SetDoneAsync(list, task, true));
        await new WebServiceApiEventsSend(EventsManager.EventType.EMOTION, new() { ["value"] = "Sad" }, Clock.UtcNow).RunAsync();
        await GoAsync("Global_Back");

        // Each indicator is compared with itself: the thumb moves activity_quality, the emotion
        // feelings, the task tasks_completion. This relies on the year still being chosen after
        // the return, as bars[2] is March only then.
        Assert.All(before.Zip(await ReadMarchAsync()), pair => Assert.NotEqual(pair.First, pair.Second));

        async Task<List<string>> ReadMarchAsync()
        {
            var spoken = new List<string>();
            foreach (var name in new[] { "activity_quality", "feelings", "tasks_completion" })
            {
                await ChooseAsync(name);
                spoken.Add(ControlAutomationPeer.CreatePeerForElement(bars[2]).GetName());
            }
            return spoken;
        }
    }

    [AvaloniaFact]
    public async Task Arrows_and_bars_lead_through_the_past_and_never_beyond_today()
    {
        await OpenReportAsync();
        await SeeAsync("10\u00A0mars\u00A0– 16\u00A0mars\u00A02025");
        Assert.False(Sees(Id + "Next"));
        await ChooseAsync("year");
        // Focus on January, one step right to February, and Enter opens that month.
        bars[0].Focus();
        PressKey(PhysicalKey.ArrowRight);
        PressKey(PhysicalKey.Enter);
        await SeeAsync<MenuWidgetActivityReport>();
        await SeeAsync("Février 2025");

        PressKey(PhysicalKey.End); // the keyboard has stayed in the chart
        PressKey(PhysicalKey.Enter);
        await SeeAsync<MenuWidgetActivityReport>();
        await SeeAsync("28 février 2025");
        await GoAsync(Id + "Next");
        await SeeAsync("1 mars 2025");

        await ChooseAsync("month");
        await ChooseAsync("category");
        // bars[20] is 21 March, which is still to come. Opening it leads to today, the 12th, and
        // the chosen grouping goes along in the request.
        bars[20].Focus();
        PressKey(PhysicalKey.Enter);
        await SeeAsync<MenuWidgetActivityReport>();
        Assert.Equal("/api/wellness/summary?date=2025-03-12&period=day&activity_grouping=category", server.Calls(Summary)[^1].path);

        await ChooseAsync("year");
        bars[2].Focus();
        PressKey(PhysicalKey.Enter);
        await SeeAsync("Mars 2025");
        Assert.False(Sees(Id + "Next")); // the page of 1 March is also that of today
        // Twenty days after 12 March it is 1 April. March is then over, and Next appears without
        // anything being pressed.
        await PassAsync(TimeSpan.FromDays(20));
        await SeeAsync(Id + "Next");
    }

    [AvaloniaFact]
    public async Task A_late_answer_is_not_shown_and_a_missing_one_not_as_empty()
    {
        await OpenReportAsync();
        server.Hold(Summary + "?date=2025-03-12&period=month");
        await PressAsync(Id + "Period_Month");
        // The month's request must have reached the server before the year is pressed, or there
        // would be no late answer to test.
        await UntilAsync(() => server.isHolding);
        await PressAsync(Id + "Period_Year");
        await UntilAsync(() => bars.Count == 12);
        // This lets the held answer go. Were it taken, the twelve bars of the year would give way
        // to the 31 of the month.
        server.Mend();
        await SeeAsync<MenuWidgetActivityReport>();
        Assert.Equal(12, bars.Count);

        // An answer that is not JSON has to show the error with no bars at all, since empty bars
        // would claim that nothing was done.
        server.Answer(Summary, "<html>");
        await ChooseAsync("week");
        await SeeAsync("Social_Error_Generic");
        Assert.Empty(bars);
        server.Mend();
        await GoAsync("Global_Retry");
        Assert.Equal(7, bars.Count);
    }

    [AvaloniaFact]
    public async Task A_withdrawn_consent_takes_the_indicator_out_also_after_a_failed_save()
    {
        await OpenReportAsync();
        await ChooseAsync("energy");
        await PressAsync("MenuWellnessConsent_Title");
        await SeeAsync<MenuWellnessConsent>();
        await PressAsync(Id + "Indicator_Energy");
        await PressAsync(Id + "Indicator_Usage");
        server.Refuse("PATCH " + Consent);
        await PressAsync("Global_Save");
        await SeeAsync("Social_Error_Generic");
        // The stored consent changes only once the server has accepted it. The screen keeps the
        // unsaved switches, which is why Escape asks before leaving.
        Assert.True(app.userManager.wellnessConsent!.IsEnabled("energy"));
        PressKey(PhysicalKey.Escape);
        await PressAsync("LeaveQuestion_Stay");

        server.Mend();
        // Forgets the refused PATCH, so that Assert.Single below counts the second attempt alone.
        server.ForgetCalls();
        // The save stays under way until the end of the block, where the hold is released.
        using (server.Hold("PATCH " + Consent))
        {
            await PressAsync("Global_Save");
            Assert.False((await FindAsync<ToggleButton>(Id + "Indicator_Energy")).IsEffectivelyEnabled); // switched back now, it would be withdrawn all the same
        }
        await SeeAsync("MenuWellnessConsent_Saved");
        await GoAsync("Global_Back");

        // Only the switches that were changed are sent, not the whole consent.
        Assert.Equal("""{"energy":false,"usage":false}""", Assert.Single(server.Calls("PATCH " + Consent)).body.Replace(" ", ""));
        Assert.Equal(["activity_type", "activity_quality", "feelings", "tasks_completion"], indicatorTabs);
        // The indicator that was open, energy, is gone. The grouping belongs to activity_type
        // alone, so seeing it shows that the report has moved on to that one.
        Assert.True(Sees(Id + "ActivityGrouping_Tag"));
    }

    /// <summary>
    /// A list, an empty object and an object with only some of the indicators all count as unknown.
    /// </summary>
    [AvaloniaTheory]
    [InlineData("[]")]
    [InlineData("{}")]
    [InlineData("""{"energy": true}""")]
    public async Task A_consent_that_is_not_known_is_not_shown_as_given(string answer)
    {
        server.Answer("GET " + Consent, answer);
        await OpenAsAsync();
        // Withdrawn directly at the server, past the app's own screen, so the report must leave
        // feelings out without a usable consent to go by.
        await new WebServiceApiWellnessConsentPatch(new() { ["feelings"] = false }).RunAsync();
        await app.menuManager.OpenAsync<MenuWidgetActivityReport>();
        await SeeAsync<MenuWidgetActivityReport>();
        Assert.Equal(WellnessIndicator.AllNames.Except(["feelings"]), indicatorTabs);

        await PressAsync("MenuWellnessConsent_Title");
        var screen = await SeeAsync<MenuWellnessConsent>();
        await SeeAsync("Social_Error_Generic");
        Assert.False(Sees("MenuWellnessConsent_Explain_feelings"));
        server.Mend();
        await PressAsync("Global_Retry");
        await SeeAsync("MenuWellnessConsent_Explain_feelings");

        // After the retry the real consent is shown: the one switch that is off is the feelings
        // withdrawn above.
        Assert.Equal([true, true, false, true, true, true], screen.GetVisualDescendants().OfType<ToggleButton>().Select(toggle => toggle.IsChecked == true));
    }

    private async Task OpenReportAsync()
    {
        await OpenAsAsync();
        await app.menuManager.OpenAsync<MenuWidgetActivityReport>();
        await SeeAsync<MenuWidgetActivityReport>();
    }

    private async Task RateYesterdayAsync()
    {
        // Takes an item that has no thumb yet, so that the rating is a real change; First throws
        // if yesterday has none left.
        var unrated = app.calendarManager.GetItemsForDay(Clock.Now.AddDays(-1))!.First(item => item.annotation?.extra?.thumb == null);
        Assert.True(await app.calendarManager.SaveThumbAsync(unrated, "down"));
    }

    private async Task GoAsync(string button)
    {
        await PressAsync(button);
        await SeeAsync<MenuWidgetActivityReport>();
    }

    /// <summary>
    /// Checks the tab directly instead of pressing it. A tab that is already chosen stays as it is
    /// and causes no request. Single throws if the tab is missing or its id occurs twice.
    /// </summary>
    private async Task ChooseAsync(string tabId)
    {
        report.GetVisualDescendants().OfType<ScrollBaseElem>().Single(tab => tab.id == tabId).IsChecked = true;
        await SeeAsync<MenuWidgetActivityReport>();
    }
}
