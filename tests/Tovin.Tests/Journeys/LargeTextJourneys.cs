/*
 * Opens screens in a window of 360 by 640 with text at twice its size and measures where things
 * end up. Shrink sets that size, PlaceOf gives a control's rectangle in the window, and
 * AssertInSightAsync checks that its foot is in view and free of other buttons. Positions are
 * right only after a layout, so a change is followed by UpdateLayout, SettleAsync or a wait before
 * anything is measured. Several tests change the size again midway, since a screen must also
 * follow a window that grows or shrinks.
 */
using Avalonia;
using Avalonia.Controls;
using Avalonia.Headless;
using Avalonia.Headless.XUnit;
using Avalonia.Input;
using Avalonia.VisualTree;
using Tovin.Accounts;
using Tovin.Calendar;
using Tovin.Gallery;
using Tovin.Social;
using Tovin.Wellbeing;

namespace Tovin.Tests.Journeys;

/// <summary>In the smallest window with the largest text, what matters is seen without scrolling.</summary>
[Stays("zoom=1 text=1", "nothing can be larger")]
public sealed class LargeTextJourneys : AgendaJourney
{
    [AvaloniaFact]
    public async Task A_refused_sign_in_shows_its_reason()
    {
        Start();
        Shrink();
        await SignInAsync("lea", "faux");
        await SeeAsync("MenuLogin_Error_Unknow");
        // The reason comes below fields that the large text has made tall, so it has to be brought
        // into view.
        await AssertInSightAsync(window.FindDescendantOfType<MessageLine>()!);
    }

    [AvaloniaFact]
    public async Task What_waits_to_be_saved_covers_no_title()
    {
        await OpenAsAsync();
        Shrink();
        await app.menuManager.OpenAsync<MenuWellnessConsent>();
        var title = (await SeeAsync<MenuWellnessConsent>()).GetVisualDescendants().OfType<TitleText>().First();
        // Noted before the sign appears, to see that the title returns to exactly this place when
        // it goes.
        var place = PlaceOf(title);
        app.shell.SetChecking(true);
        // Without a layout the title would still be measured where it was before the sign came.
        window.UpdateLayout();
        Assert.True(PlaceOf(title).Y >= window.root.pendingSign.Bounds.Bottom);
        app.shell.SetChecking(false);
        window.UpdateLayout();
        Assert.Equal(place, PlaceOf(title));
    }

    [AvaloniaFact]
    public async Task No_button_covers_the_digits_of_the_timer()
    {
        await OpenAsAsync();
        Shrink();
        var screen = await TimerScenes.OpenAsync(stage);
        // Looked at in three states, as the buttons change with each: ready, running and paused,
        // where another control shows the time.
        await AssertInSightAsync(screen._digits);
        await PressAsync("MenuWidgetTimeTimer_Start");
        await AssertInSightAsync(screen._digits);
        await PressAsync("MenuWidgetTimeTimer_Pause");
        await AssertInSightAsync(screen._visualPause);
    }

    [AvaloniaFact]
    public async Task The_tabs_of_a_form_stay_while_it_scrolls_and_open_their_page_at_its_top()
    {
        await OpenAsAsync();
        Shrink();
        app.popupManager.OpenPopup<PopupProfile>();
        var profile = await SeeAsync<PopupProfile>();
        var (form, place) = (profile._pages.FindAncestorOfType<ScrollViewer>()!, PlaceOf(profile._scrollTab));
        form.ScrollToEnd();
        window.UpdateLayout();
        // The offset proves that the form has scrolled at all; otherwise tabs that stay in place
        // would say nothing.
        Assert.Equal((true, place), (form.Offset.Y > 0, PlaceOf(profile._scrollTab)));
        await PressAsync("PopupProfil_Tab_Joignabilite");
        window.UpdateLayout();
        // The form was at its end, and the page chosen must not inherit that offset.
        Assert.Equal(0, form.Offset.Y);

        await PressAsync("PopupProfil_Tab_Etablissement"); // the shortest page
        window.Height = 1000;
        // The panel follows the window with a delay, so its height is awaited before the place is
        // noted.
        await UntilAsync(() => profile.panel!.Bounds.Height > 900);
        place = PlaceOf(profile._scrollTab);
        await PressAsync("PopupProfil_Tab_Personal");
        window.UpdateLayout();
        // Going from the shortest page to a longer one must not shift the tabs under the pointer.
        Assert.Equal(place, PlaceOf(profile._scrollTab));

        window.Height = 5000;
        await UntilAsync(() => profile.panel!.Bounds.Height > 1000);
        Assert.Equal(form.Extent.Height, form.Viewport.Height); // all of the first page is seen, and nothing below it
        // Equal to one decimal: the content takes the height it asks for and is not stretched to
        // fill the window.
        Assert.Equal(((Control)form.Content!).DesiredSize.Height, form.Extent.Height, 1);
    }

    [AvaloniaFact]
    public async Task An_alert_can_be_taken_back_in_a_window_that_shrinks_meanwhile()
    {
        await OpenAsAsync();
        Shrink();
        // Only the height grows; the narrow width and the large text remain.
        window.Height = 1000;
        app.popupManager.OpenPopup<PopupAlertRecipients>().SetAlertType(AlertTypes.ALL[0]);
        var alert = await SeeAsync<PopupAlertRecipients>();
        await PressAsync("PopupAlert_Send");
        Shrink();
        await stage.SettleAsync();
        // This button also takes the alert back, so it must stay within reach after the window has
        // become small again.
        Assert.InRange(PlaceOf(alert._sendButton).Bottom, 0, window.Height);
    }

    [AvaloniaFact]
    public async Task The_head_of_the_report_makes_way_for_its_chart()
    {
        await OpenAsAsync();
        await app.menuManager.OpenAsync<MenuWidgetActivityReport>();
        var report = await SeeAsync<MenuWidgetActivityReport>();
        Shrink();
        await PressAsync("MenuWidgetActivityReport_Previous");
        // At most 100 may go to what stands above the chart; the rest of the head has to scroll
        // with it.
        Assert.InRange(PlaceOf(report._contentRoot.FindAncestorOfType<ScrollViewer>()!).Top, 0, 100);
        // The label holds non-breaking spaces, which are made plain for the comparison.
        Assert.Equal("3 – 9 mars", $"{report._picker._anchorLabelButton.Content}".Replace('\u00A0', ' '));

        (window.Width, window.Height) = (1280, 800);
        // In the wide window the picker stands outside the scrolling part again. It has changed
        // its parent on the way and must not lose the keyboard focus.
        await UntilAsync(() => report._picker.FindAncestorOfType<ScrollViewer>() == null && report._picker.IsKeyboardFocusWithin);
    }

    [AvaloniaTheory]
    [InlineData(0)] // no room above it
    [InlineData(10)]
    public async Task A_carried_event_and_its_label_are_seen_apart(int hour)
    {
        var agenda = await OpenAgendaAsync();
        Shrink();
        agenda.ShowDate(FreeDay, CalendarManager.Period.Week);
        await stage.SettleAsync();
        await CreateAsync("Chimie", FreeDay.AddHours(hour));
        (await FindAsync<AgendaBloc>("Chimie")).Focus();
        // Alt with an arrow lifts the event by keyboard, so the label shows without a mouse.
        PressKey(PhysicalKey.ArrowRight, RawInputModifiers.Alt);
        await stage.SettleAsync();
        var lifted = window.GetVisualDescendants().OfType<LiftedBloc>().Single(layer => layer.IsVisible);
        var (bloc, label, seen) = (PlaceOf(lifted.bloc), PlaceOf(lifted.Children[1]), PlaceOf(lifted.FindAncestorOfType<ScrollViewer>()!));
        // The label must not touch the block and must be seen whole. Of the block the top left
        // corner is enough, as it may be taller than the view.
        Assert.Equal((false, true, true), (label.Intersects(bloc), seen.Contains(label), seen.Contains(bloc.TopLeft)));
    }

    [AvaloniaFact]
    public async Task The_agenda_scrolls_to_a_new_event()
    {
        var agenda = await OpenAgendaAsync();
        Shrink();
        agenda.ShowDate(FreeDay, CalendarManager.Period.Day);
        // An early hour and a late one, so the view has to travel for the second wherever the
        // first has left it.
        foreach (var hour in new[] { 2, 21 })
        {
            await stage.SettleAsync();
            await CreateAsync($"Chimie {hour}", FreeDay.AddHours(hour));
            await stage.SettleAsync();
            var blocs = agenda._pages.pages[0].GetVisualDescendants().OfType<AgendaBloc>();
            await AssertInSightAsync(blocs.First(bloc => bloc.item?.title == $"Chimie {hour}"));
        }
    }

    private Rect PlaceOf(Control control) => new(control.TranslatePoint(default, window)!.Value, control.Bounds.Size);

    private void Shrink() => (window.Width, window.Height, UITextStyleManager.scale) = (360, 640, 2);

    /// <summary>Its foot lies in the window, and nothing that can be pressed lies over it.</summary>
    private async Task AssertInSightAsync(Control control)
    {
        // The agenda or form may still be scrolling to the control.
        await stage.SettleAsync();
        window.CaptureRenderedFrame()?.Dispose(); // only what is drawn can be hit
        // A point 6 above the lower edge, in the middle: if the foot is seen, the text above it
        // was not cut off at the bottom.
        var foot = control.TranslatePoint(new Point(control.Bounds.Width / 2, control.Bounds.Height - 6), window)!.Value;
        var page = control.FindAncestorOfType<ScrollViewer>()!;
        // Measured against the scrolling part too, as a point can lie in the window and yet be
        // scrolled out of view.
        Assert.InRange(control.TranslatePoint(new Point(0, control.Bounds.Height - 6), page)!.Value.Y, 0, page.Bounds.Height);
        // Takes the nearest button at that point, the hit control included. None is fine, and so
        // is the control itself if it is a button; another one means that it lies on top.
        Assert.Contains((window.InputHitTest(foot) as Visual)?.FindAncestorOfType<Button>(true), new[] { null, control as Button });
    }
}
