/*
 * Checks that leaving the consent screen with an unsaved change brings up a question, and that
 * leaving it unchanged does not. Both tests open the screen from the widgets menu, press an
 * indicator, and leave through GoAsync, which turns a Way into the matching user action. A leave
 * ends either in another menu or in a closed window, and the Closed handler records the latter in
 * _isClosed.
 */
using Avalonia.Headless.XUnit;
using Avalonia.Input;
using Tovin.App;
using Tovin.Notifications;
using Tovin.Wellbeing;

namespace Tovin.Tests.Ui;

/// <summary>The ways out of a screen in which something is not saved.</summary>
public sealed class LeavingTests : ProgramTest
{
    /// <summary>
    /// Starts false for each case, since xUnit creates a new instance of the class per case.
    /// </summary>
    private bool _isClosed;

    /// <summary>
    /// Public because a public theory method takes it as a parameter; a less accessible enum would
    /// not compile.
    /// </summary>
    public enum Way
    {
        NavigationBar,
        Escape,
        BackButton,
        Notice,
        Window,
    }

    [AvaloniaTheory]
    [InlineData(Way.NavigationBar)]
    [InlineData(Way.Escape)]
    [InlineData(Way.BackButton)]
    [InlineData(Way.Notice)]
    [InlineData(Way.Window)]
    public async Task A_withdrawn_consent_is_dropped_by_no_way_out_without_a_question(Way way)
    {
        await OpenAsAsync();
        await app.menuManager.StartOverAsync(MenuId.MenuWidgets);
        await app.menuManager.OpenAsync<MenuWellnessConsent>();
        await PressAsync("MenuWidgetActivityReport_Indicator_Energy");
        window.Closed += (_, _) => _isClosed = true;

        // The first attempt is answered with Stay, which must leave everything as it was: the save
        // button still shown and the widgets tab still checked, even when the attempt was a press
        // on Home.
        await GoAsync(way);
        await PressAsync("LeaveQuestion_Stay");
        Assert.Null(app.popupManager.topPopup);
        Assert.True((app.menuManager.currentMenu as MenuWellnessConsent)?._saveButton.IsVisible);
        Assert.True(window.root.navBar._widgets.IsChecked);

        // Asking a second time shows that Stay did not use up the question.
        await GoAsync(way);
        await PressAsync("LeaveQuestion_Leave");
        await UntilAsync(() => _isClosed || app.menuManager.currentMenu is not MenuWellnessConsent);
    }

    [AvaloniaFact]
    public async Task Nothing_is_asked_where_nothing_would_be_lost()
    {
        await OpenAsAsync();
        await app.menuManager.StartOverAsync(MenuId.MenuWidgets);
        await app.menuManager.OpenAsync<MenuWellnessConsent>();
        await PressAsync("MenuWidgetActivityReport_Indicator_Energy");
        // The second press undoes the first, so the screen is back at its starting state and has
        // nothing to lose.
        await PressAsync("MenuWidgetActivityReport_Indicator_Energy");
        await GoAsync(Way.NavigationBar);
        await SeeAsync<MenuHome>();
        window.Closed += (_, _) => _isClosed = true;
        await GoAsync(Way.Window);
        Assert.True(_isClosed);
    }

    private async Task GoAsync(Way way)
    {
        // A new Way needs a case here as well as an InlineData row; without a case, nothing is
        // done and no question appears.
        switch (way)
        {
            case Way.NavigationBar:
                await PressAsync("NavBar_Home");
                break;
            case Way.Escape:
                PressKey(PhysicalKey.Escape);
                break;
            case Way.BackButton:
                await PressAsync("Global_Back");
                break;
            case Way.Notice:
                app.notificationsManager.notices.Show("topic", "Agenda", "", () => app.menuManager.Open(MenuId.MenuAgenda));
                // Takes the newest notice, because the theory comes through here twice and shows
                // one each time.
                stage.desktop.notices[^1].onClicked();
                break;
            case Way.Window:
                PressWindowClose();
                break;
        }
    }
}
