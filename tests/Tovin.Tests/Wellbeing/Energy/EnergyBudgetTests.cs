/*
 * Drives the energy budget screen through typing, sliders and buttons, against a server whose
 * answer to the save call can be refused or held back. Typed values first change the live settings
 * as a preview; they last only once the server has taken them, so the tests compare the settings
 * before, during and after a save. Each test opens the screen through OpenBudgetAsync, except the
 * one that needs the budget to be unknown first.
 */
using Avalonia.Controls;
using Avalonia.Headless.XUnit;
using Avalonia.Input;
using Avalonia.VisualTree;
using Tovin.Accounts;
using Tovin.Wellbeing;

namespace Tovin.Tests.Wellbeing;

/// <summary>Trying out, saving and leaving the energy budget. Léa has 20 a day, 8 an event, and alerts at 5 and 35.</summary>
public sealed class EnergyBudgetTests : ProgramTest
{
    private const string Save = "PATCH /api/energy/settings";
    private const string PerDay = "MenuWidgetMyEnergy_MaxEnergyPerDay";

    /// <summary>
    /// Read anew at each use, so it shows the current preview. Whoever wants to compare with an
    /// earlier state must take a copy first.
    /// </summary>
    private UserEnergySettings settings => app.userManager.energySettings;

    [AvaloniaFact]
    public async Task The_energy_of_a_day_limits_the_sliders_and_is_previewed_after_a_pause()
    {
        // The ends are the maxima of the four sliders. They follow from the day's energy, with
        // halves cut off: 41 gives 41, 41 / 2 = 20, 41 * 7 / 2 = 143 and a fixed 10. Energy is
        // held between 10 and 1000000, and text that is no number leaves the former 41.
        var screen = await OpenBudgetAsync();
        (string typed, int taken, string ends)[] cases =
        [
            ("7", 10, "10 5 35 10"), ("41", 41, "41 20 143 10"), ("beaucoup", 41, "41 20 143 10"), ("2000000000", 1000000, "1000000 500000 3500000 10"),
        ];
        foreach (var (typed, taken, ends) in cases)
        {
            var former = settings.maxPerDay;
            await TypeAsync(typed);
            // After 0.2 seconds nothing may have changed, after 0.4 the preview must be there, so
            // the pause lies between the two.
            Pass(TimeSpan.FromSeconds(0.2));
            Assert.Equal(former, settings.maxPerDay);
            Pass(TimeSpan.FromSeconds(0.2));
            Assert.Equal(taken, settings.maxPerDay);
            Assert.Equal($"{taken}", screen.GetVisualDescendants().OfType<TextBox>().Single().Text);
            Assert.Equal(ends, string.Join(" ", screen.GetVisualDescendants().OfType<Slider>().Select(slider => $"{slider.Maximum:0}")));
            await SeeAsync($" sur {taken}");
        }
        Assert.Empty(server.Calls(Save));
    }

    [AvaloniaTheory]
    [InlineData(true)]
    [InlineData(false)]
    public async Task A_preview_leaves_no_trace(bool byNavigationBar)
    {
        await OpenBudgetAsync();
        // A copy, because the preview changes the settings in place. The record compares by value
        // at the end.
        var saved = settings with { };
        await TypeAsync("12");
        Pass(TimeSpan.FromSeconds(1));
        // The weekly alert of 35 stays, since a day of 12 allows up to 12 * 7 / 2 = 42.
        Assert.Equal((12, 35), (settings.maxPerDay, settings.thresholdPerWeek));

        if (byNavigationBar)
        {
            app.menuManager.SelectNavBarElem(NavBar.NavBarElemType.Agenda);
        }
        else
        {
            PressKey(PhysicalKey.Tab);
            PressKey(PhysicalKey.Escape);
        }
        await PressAsync("LeaveQuestion_Leave");
        await UntilAsync(() => app.menuManager.currentMenu is not MenuWidgetMyEnergy);

        Assert.Equal(saved, settings);
    }

    [AvaloniaFact]
    public async Task What_was_typed_outlasts_a_server_that_is_gone_and_then_slow()
    {
        var screen = await OpenBudgetAsync();
        server.Refuse(Save);
        await FillAsync(PerDay, "30");
        await PressAsync("Global_Save");
        await SeeAsync("Social_Error_Generic");

        server.Mend();
        // Drops the refused attempt from the record, so that the single call counted below belongs
        // to the double press.
        server.ForgetCalls();
        server.Hold(Save);
        await PressAsync("Global_Save", times: 2);
        await UntilAsync(() => server.isHolding);
        // 25 lies above the 20 that is saved but below the 30 just typed, so the slider can only
        // take it if its end already follows the new value. It moves after the request has left
        // and therefore needs a second save.
        screen.GetVisualDescendants().OfType<Slider>().First().Value = 25;
        server.Mend();
        await UntilAsync(() => !Sees("MenuWidgetMyEnergy_Saving"));
        Assert.Single(server.Calls(Save));

        await PressAsync("Global_Save"); // still there, for what was moved meanwhile
        await SeeAsync("MenuWidgetMyEnergy_Saved");
        Assert.False(screen.FindControl<Button>("_saveButton")!.IsVisible);
        await PressAsync("Global_Back");
        Assert.Equal((30, 25), (settings.maxPerDay, settings.maxPerEvent));
        // Asks the server afresh, so the comparison doesn't rest on what the program remembers.
        Assert.Equal(settings, (await new WebServiceApiGetMe().ReadAsync())!.energySettings);
    }

    [AvaloniaTheory]
    [InlineData(true, 30)]
    [InlineData(false, 20)]
    public async Task A_save_ends_without_its_screen(bool isTaken, int expected)
    {
        await OpenBudgetAsync();
        server.Hold(Save);
        await TypeAsync("30");
        await PressAsync("Global_Save");
        await UntilAsync(() => server.isHolding);
        app.menuManager.SelectNavBarElem(NavBar.NavBarElemType.Home);
        await SeeAsync("LeaveQuestion_Saving_Body");
        await PressAsync("LeaveQuestion_Leave");
        await SeeAsync<App.MenuHome>();
        // While the answer is still out, the program has gone back to the saved value.
        Assert.Equal(20, settings.maxPerDay);

        // The refusal must be set before the held call is released, as that call is the one to be
        // refused.
        if (!isTaken)
            server.Refuse(Save);
        server.Release();

        await UntilAsync(() => isTaken ? settings.maxPerDay != 20 : Sees("Wellbeing_NotSaved"));
        Assert.Equal(expected, settings.maxPerDay);
    }

    [AvaloniaFact]
    public async Task A_budget_that_is_not_known_cannot_be_overwritten()
    {
        await OpenAsAsync();
        // Blank settings stand for a budget that never arrived; the retry below fetches the real
        // one.
        app.userManager.UpdateEnergySettings(new());
        await app.menuManager.OpenAsync<MenuWidgetMyEnergy>();
        await SeeAsync("MenuWidgetMyEnergy_Unknown");
        Assert.False(Sees(PerDay));

        await PressAsync("Global_Retry");

        await SeeAsync(" sur 20");
    }

    private async Task<MenuWidgetMyEnergy> OpenBudgetAsync()
    {
        // Starts over from home, so that the budget lies above a screen that leaving can return
        // to.
        await OpenAsAsync();
        await app.menuManager.StartOverAsync(MenuId.MenuHome);
        await app.menuManager.OpenAsync<MenuWidgetMyEnergy>();
        return await SeeAsync<MenuWidgetMyEnergy>();
    }

    private async Task TypeAsync(string text)
    {
        await FillAsync(PerDay, text);
        PressKey(PhysicalKey.Enter);
    }
}
