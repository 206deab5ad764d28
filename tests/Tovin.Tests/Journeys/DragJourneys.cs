/*
 * Drives the agenda with mouse and keys in a headless window, then compares the start times that
 * come back from the server. ShowAsync makes the event, shows its page and hands over its block.
 * Lift holds the mouse down on the block until it counts as a long click, and DragAsync adds the
 * move and the release. The tests measure their way in hours and columns of the page on screen, so
 * they hold at whatever zoom the agenda has. StartsAsync closes most of them, because a block that
 * looks right need not have been saved.
 */
using Avalonia;
using Avalonia.Controls;
using Avalonia.Headless;
using Avalonia.Headless.XUnit;
using Avalonia.Input;
using Tovin.Calendar;
using static Tovin.Calendar.CalendarManager;

namespace Tovin.Tests.Journeys;

/// <summary>Events are carried to another time, and made by a tap where there is none.</summary>
public sealed class DragJourneys : AgendaJourney
{
    private const string Title = "Yoga";

    /// <summary>
    /// FreeDay is Tuesday 14 July 2026, as the expected labels show, so two days further is "jeu.
    /// 16 juil.".
    /// </summary>
    private static readonly DateTime Ten = FreeDay.AddHours(10);

    /// <summary>
    /// Looked up anew at each use, and only while MenuAgenda is the open menu: elsewhere the lookup
    /// gives null and the test breaks off.
    /// </summary>
    private AgendaContainer page => app.menuManager.GetInCurrent<MenuAgenda>()!._pages.pages[0].container;

    /// <summary>
    /// The line height is kept without the zoom, but the mouse moves in window coordinates, hence
    /// the factor.
    /// </summary>
    private double hour => page.hourLineHeight * zoom;

    /// <summary>
    /// Divides by seven days, so it fits the week page and not the day page.
    /// </summary>
    private double column => DayColumns.In(page.gridRT.Bounds.Width, 7).columnWidth * zoom;

    [AvaloniaFact]
    public async Task A_block_goes_to_another_day_and_time_also_when_the_page_is_filled_anew_meanwhile()
    {
        var at = Lift(await ShowAsync(Period.Week));
        // Made while the mouse button is still down, so the page has to give its blocks out again
        // under the lifted event.
        await CreateAsync("Avant", Ten.AddDays(-1)); // takes the first block of the page
        // 1.55 hours below ten is 11:33, which falls to the step of 11:30; two columns to the
        // right make it Thursday.
        window.MouseMove(at += new Vector(2 * column, 1.55 * hour));
        await SeeAsync("11:30 jeu. 16 juil.");
        window.MouseUp(at, MouseButton.Left);

        // The title leaves "Avant" out, so one start is expected: two days and 90 minutes later.
        // That no popup is open shows that the release was not taken for a click on the block.
        Assert.Equal([Ten.AddDays(2).AddMinutes(90)], await StartsAsync());
        Assert.Null(app.popupManager.topPopup);
    }

    [AvaloniaFact]
    public async Task Held_at_the_edge_it_comes_along_to_the_next_page()
    {
        // Only x changes, to 15 from the right edge; the height stays that of ten o'clock, so the
        // day alone may differ in the end.
        var at = Lift(await ShowAsync(Period.Day)).WithX(window.Width - 15);
        window.MouseMove(at);
        // Long enough for one page to turn, and too short for a second: the next day must be
        // showing, not the one after.
        Pass(TimeSpan.FromSeconds(1.1));
        await SeeAsync("Mercredi 15 juillet 2026");
        window.MouseUp(at, MouseButton.Left);

        Assert.Equal([Ten.AddDays(1)], await StartsAsync());
    }

    [AvaloniaFact]
    public async Task The_hours_stay_where_they_are_though_the_first_event_of_the_day_has_left_them()
    {
        // At five the event is the earliest of the day. Moved to nine it no longer fills the hours
        // in view before, and the scroll offset must not follow it.
        await ShowAsync(Period.Day, start: Ten.AddHours(-5));
        var top = page._hourScroll.Offset;
        await DragAsync(4 * hour);
        await stage.SettleAsync();
        Assert.Equal([Ten.AddHours(-1)], await StartsAsync());
        Assert.Equal(top, page._hourScroll.Offset);
    }

    [AvaloniaTheory]
    [InlineData("ArrowDown ArrowDown ArrowRight Enter", 24 * 60 + 30)]
    [InlineData("ArrowLeft ArrowLeft ArrowUp Enter", -2 * 24 * 60 - 15)]
    [InlineData("ArrowDown Escape", 0)]
    [InlineData("ArrowDown ArrowUp Enter", 0)]
    public async Task The_keyboard_carries_it_and_stays_with_it(string keys, int minutes)
    {
        (await ShowAsync(Period.Week)).Focus();
        // Alt with the first arrow lifts the block; later keys go without it. An arrow up or down
        // is 15 minutes, left or right a day: down, down, right gives 30 + 24 * 60 = 1470 minutes.
        foreach (var (i, key) in keys.Split(' ').Index())
            PressKey(Enum.Parse<PhysicalKey>(key), i == 0 ? RawInputModifiers.Alt : RawInputModifiers.None);

        Assert.Equal([Ten.AddMinutes(minutes)], await StartsAsync());
        // A move that is given up, or that ends where it began, must not reach the server at all.
        Assert.Equal(minutes != 0 ? 1 : 0, server.Calls("PATCH").Count);
        Assert.Null(app.popupManager.topPopup);
        Assert.True(window.FocusManager!.GetFocusedElement() is AgendaBloc { IsEffectivelyVisible: true, item.title: Title });
    }

    [AvaloniaFact]
    public async Task Refused_moves_go_back_to_the_time_that_the_server_has_and_say_so()
    {
        var item = (await ShowAsync(Period.Day)).item;
        server.Refuse("");
        // Keeps the first answer back until the second drag is done, so that both moves are under
        // way when the refusals come.
        server.Hold("PATCH");
        await DragAsync(hour);
        // The item moves at once, before the server has answered.
        Assert.Equal(Ten.AddHours(1), item.startDateWithOverride);
        await DragAsync(hour);
        server.Release();

        await SeeAsync("AgendaBloc_NotMoved_Body");
        await stage.SettleAsync();
        // Back to ten, not to eleven, where the second drag began: that time was never accepted
        // either.
        Assert.Equal(Ten, item.startDateWithOverride);
    }

    [AvaloniaFact]
    public async Task A_series_moves_as_far_as_the_user_says_and_not_without_an_answer()
    {
        await ShowAsync(Period.Day, """{"frequency": "WEEKLY", "interval": 1, "count": 2}""");
        // The rule makes two dates a week apart, so the drop first asks how far it reaches. Escape
        // must leave both, and also take the block on screen back from eleven.
        await DragAsync(hour);
        await SeeAsync<PopupChoice>();
        PressKey(PhysicalKey.Escape);
        Assert.Equal([Ten, Ten.AddDays(7)], await StartsAsync());
        Assert.False(Sees("11:00 mar."));

        await DragAsync(hour);
        await PressAsync("PopupCalendarEvent_RepeatChoice_All");
        await PressAsync("Global_Validate");
        Assert.Equal([Ten.AddHours(1), Ten.AddDays(7).AddHours(1)], await StartsAsync());
    }

    [AvaloniaFact]
    public async Task An_event_of_a_feed_is_moved_twice_rated_and_keeps_its_colour()
    {
        await OpenAsAsync();
        // The earliest event that is not internal, thus one that a feed has brought.
        var item = calendar.allItems.Where(one => !calendar.IsInternal(one)).MinBy(one => one.startTimestamp)!;
        var (start, color) = (item.startDate, calendar.GetColorFromItem(item));
        // Both moves count from the first start, so the event ends up two hours later, not three.
        foreach (var hours in new[] { 1, 2 })
            Assert.True(await calendar.MoveEventAsync(item, start.AddHours(hours), start.AddHours(hours + 1), null));
        Assert.True(await calendar.SaveThumbAsync(item, CalendarExtra.THUMB_UP));

        var served = (await ServedAsync(item.title!, start)).Single(one => one.id == item.id);
        // The feed's own start stays in startDate while the move lives in startDateWithOverride.
        // Both the item at hand and the one served must agree on this and on the colour.
        Assert.All([item, served], one => Assert.Equal((start, start.AddHours(2), color), (one.startDate, one.startDateWithOverride, calendar.GetColorFromItem(one))));
    }

    [AvaloniaFact]
    public async Task A_tap_on_the_grid_makes_an_event_there()
    {
        // Counted from the middle of the block. If that lasts an hour, the middle is 10:30 and the
        // tap falls at 12:36 of the next day, which gives a start of 12:30.
        var at = CenterOf(await ShowAsync(Period.Week)) + new Vector(column, 2.1 * hour);
        window.MouseDown(at, MouseButton.Left);
        window.MouseUp(at, MouseButton.Left);
        await SeeAsync<PopupAgendaEvent>();
        // Typed without choosing a field first, so the popup must have put the focus on the title
        // by itself.
        window.KeyTextInput("Thé");
        await PressAsync("Global_Save");

        Assert.Equal(FreeDay.AddDays(1).AddHours(12.5), (await ServedAsync("Thé")).Single().startDate);
    }

    /// <summary>
    /// The rule is the recurrence as JSON, or null for a single event. The page is shown only after
    /// the event is made and has settled before its block is looked for, since positions are
    /// measured on it next.
    /// </summary>
    private async Task<AgendaBloc> ShowAsync(Period period, string? rule = null, DateTime? start = null)
    {
        var agenda = await OpenAgendaAsync();
        await CreateAsync(Title, start ?? Ten, rule);
        agenda.ShowDate(FreeDay, period);
        await PassAsync(TimeSpan.FromSeconds(1));
        await stage.SettleAsync();
        return await FindAsync<AgendaBloc>(Title);
    }

    /// <summary>
    /// Leaves the button down: the caller has to release it. The point returned is where the press
    /// was, from which moves are counted.
    /// </summary>
    private Point Lift(AgendaBloc bloc)
    {
        var at = Apart(CenterOf(bloc));
        window.MouseDown(at, MouseButton.Left);
        Pass(SlideableButton.LONG_CLICK_TIME);
        return at;
    }

    private async Task DragAsync(double down)
    {
        // An earlier drag may have filled the page anew, so it settles first and the block is
        // looked up again.
        await stage.SettleAsync();
        var at = Lift(await FindAsync<AgendaBloc>(Title)) + new Vector(0, down);
        window.MouseMove(at);
        window.MouseUp(at, MouseButton.Left);
    }

    private Point CenterOf(Control control)
    {
        AvaloniaHeadlessPlatform.ForceRenderTimerTick(); // a click goes by the last picture
        return control.TranslatePoint(new Rect(control.Bounds.Size).Center, window)!.Value;
    }

    private async Task<IEnumerable<DateTime>> StartsAsync() => (await ServedAsync(Title)).Select(item => item.startDateWithOverride);
}
