/*
 * Runs the whole agenda through its window: keys, clicks, swipes, a movable clock and a scripted
 * server go in, and titles, names and visible texts are read back. The constructor opens the
 * window, sets a user and gives the server an empty calendar; a test then arranges its events,
 * answers and time and calls OpenAgenda. Timers wait for the test to move the clock, and a held
 * answer waits for Release, which lets a test look at the state in between. Everything limits the
 * searches of Press, Bloc and Title to visible controls.
 */
using Avalonia;
using Avalonia.Automation.Peers;
using Avalonia.Controls;
using Avalonia.Headless;
using Avalonia.Headless.XUnit;
using Avalonia.Input;
using Avalonia.Threading;
using Avalonia.VisualTree;
using Tovin.Calendar;
using static Tovin.Calendar.CalendarManager;

namespace Tovin.Tests;

/// <summary>The whole agenda, used as its user does it, on Tuesday 4 March 2025 at 10:00.</summary>
public sealed class MenuAgendaTests : CalendarTest
{
    public MenuAgendaTests()
    {
        Open();
        stage.SetFeatures("agenda_month_view", "agenda_year_view");
        BecomeUser(31);
        Answer();
    }

    /// <summary>Steps are keys, words that a button's name begins with, a swipe over a part of the page's width, or one on the touchpad.</summary>
    [AvaloniaTheory]
    [InlineData("PageDown", "Mercredi 5 mars 2025")]
    [InlineData("PageDown; PageDown; PageUp; Home", "Mardi 4 mars 2025")]
    [InlineData("Jour précédent; Jour précédent", "Dimanche 2 mars 2025")]
    [InlineData("Semaine", "03/03/2025 - 09/03/2025")]
    [InlineData("Semaine; Semaine suivante; dimanche 16", "Dimanche 16 mars 2025")]
    [InlineData("Mois; PageUp; samedi 22 février", "Samedi 22 février 2025")]
    [InlineData("Année; PageUp; mai 2024; PageDown", "Juin 2024")]
    [InlineData("Année; mars 2025; Semaine", "24/02/2025 - 02/03/2025")]
    [InlineData("-0.3", "Mercredi 5 mars 2025")]
    [InlineData("0.3; 0.3", "Dimanche 2 mars 2025")]
    [InlineData("0.15", "Mardi 4 mars 2025")]
    [InlineData("Mois; -0.5", "Avril 2025")]
    [InlineData("touchpad", "Mercredi 5 mars 2025")]
    [Stays("zoom=1 text=1", "large texts shorten the title")]
    public void Every_way_leads_to_its_period(string steps, string title)
    {
        // In "Année; mars 2025; Semaine" the month opens on 1 March, a Saturday, so the week that
        // follows runs from 24 February to 2 March.
        OpenAgenda();
        foreach (var step in steps.Split("; "))
        {
            // A step is tried as a number, then as the name of a key; only what is neither is
            // looked for as a button.
            if (double.TryParse(step, out var share))
                Swipe(share);
            else if (Enum.TryParse<Key>(step, out var key))
                window.KeyPress(key, RawInputModifiers.None, PhysicalKey.None, null);
            else if (step == "touchpad")
                Glide();
            else
                Press(step);
            // The next step may need a button that exists only on the page just opened.
            Dispatcher.UIThread.RunJobs();
        }
        Assert.Equal(title, Title());
    }

    [AvaloniaTheory]
    [InlineData("a failure", null)]
    [InlineData("the log-in page of a public network", "<html>")]
    public async Task Known_events_stand_there_at_once_and_stay_until_the_server_answers_again(string what, string? nonsense)
    {
        Answer(Event(1, "10:00", "11:00", title: "connu"));
        await app.calendarManager.LoadAsync();
        // This has to follow LoadAsync, which needs the good answer to learn "connu". The two
        // cases fail differently: a 503, or a 200 whose body is no JSON.
        server.Answer("", nonsense ?? "[]", nonsense == null ? 503 : 200);
        OpenAgenda();
        Assert.True(Sees("connu"), what);
        // Kept to show later that the block has really moved, and not only changed its text.
        var top = Bloc().Bounds.Y;
        Pass(TimeSpan.FromSeconds(1));
        await UntilAsync(() => Sees("Hors connexion, peut-être pas à jour"));
        Assert.True(Sees("connu"));
        window.KeyPress(Key.Home, RawInputModifiers.None, PhysicalKey.None, null);

        // The new event has the same id 1, so it takes the place of "connu"; with both on the page
        // Bloc would throw.
        Answer(Event(1, "11:00", "12:00", title: "nouveau"));
        Pass(TimeSpan.FromSeconds(30));
        await UntilAsync(() => Sees("nouveau"));
        Dispatcher.UIThread.RunJobs();
        Assert.Equal(top + Bloc().FindAncestorOfType<AgendaContainer>()!.hourLineHeight, Bloc().Bounds.Y, 0.5); // an hour later
        Assert.False(Sees("Hors connexion"));
    }

    [AvaloniaFact]
    public async Task An_empty_page_does_not_pass_for_a_free_day_while_nobody_knows()
    {
        server.Refuse("");
        // The refusal is held back, so the page can be seen first while it is still waiting and,
        // after Release, once the request has failed.
        server.Hold("");
        OpenAgenda();
        Pass(TimeSpan.FromSeconds(1));
        await UntilAsync(() => server.isHolding);
        Pass(TimeSpan.FromSeconds(1));
        await UntilAsync(() => Sees("Mise à jour"));
        server.Release();
        await UntilAsync(() => Sees("pas encore chargé"));
    }

    [AvaloniaFact]
    public void The_keyboard_goes_on_in_the_page_that_it_has_opened()
    {
        app.calendarManager.AddItem(new CalendarItem(Event(1, "2025-05-01T10:00", "2025-05-01T11:00", title: "muguet")), false);
        OpenAgenda();
        Press("Année");
        // Index 4 is May, as the months count from 0. The first Enter opens that month, and the
        // second can only open 1 May if the focus has gone to that day by itself.
        Everything().OfType<AgendaYearMonthMini>().ElementAt(4).Focus(NavigationMethod.Tab);
        PressKey(PhysicalKey.Enter);
        PressKey(PhysicalKey.Enter);
        Assert.True(Bloc().IsFocused);
    }

    [AvaloniaFact]
    [Stays("zoom=1 text=1", "large texts shorten the title")]
    public void Past_midnight_the_agenda_goes_on_to_the_new_day()
    {
        // The minute added below leads to 00:00:30 on the next day.
        SetNow("2025-03-04T23:59:30");
        OpenAgenda();
        time.Advance(TimeSpan.FromMinutes(1));
        Dispatcher.UIThread.RunJobs();
        Assert.Equal("Mercredi 5 mars 2025", Title());
    }

    [AvaloniaTheory]
    [InlineData("the window is used again", "America/Guadeloupe", "Mardi 4 mars 2025", "dentiste, mardi 4 mars, de 22 h à 23 h")]
    [InlineData("a minute has passed", "America/Guadeloupe", "Mardi 4 mars 2025", "dentiste, mardi 4 mars, de 22 h à 23 h")]
    [InlineData("a key is pressed after a sleep", "Asia/Tokyo", "Mercredi 5 mars 2025", "dentiste, mercredi 5 mars, de 11 h à 12 h")]
    [Stays("zone=Europe/Paris zoom=1 text=1", "the journey begins in Paris, and larger texts shorten the title")]
    public void On_a_journey_the_open_agenda_goes_by_the_clocks_there(string what, string zone, string day, string said)
    {
        SetNow("2025-03-04T18:00");
        // 02:00 UTC is 3:00 on 5 March in Paris, so the page of the 4th does not show it. In
        // Guadeloupe it is 22:00 on the 4th, in Tokyo 11:00 on the 5th.
        app.calendarManager.AddItem(new CalendarItem(Event(1, "2025-03-05T02:00:00Z", "2025-03-05T03:00:00Z", title: "dentiste")), false);
        OpenAgenda();
        Assert.False(Sees("dentiste"));
        time.SetLocalTimeZone(TimeZoneInfo.FindSystemTimeZoneById(zone));
        if (what == "a minute has passed")
        {
            Pass(TimeSpan.FromMinutes(1));
        }
        else if (what == "the window is used again")
        {
            app.shell.onWindowActivated.Raise();
        }
        else
        {
            time.AdjustTime(time.GetUtcNow().AddHours(1)); // the timers have stood still
            PressKey(PhysicalKey.ShiftLeft);
        }
        Dispatcher.UIThread.RunJobs();
        Assert.Equal((day, said), (Title(), NameOf(Bloc())));
    }

    [AvaloniaFact]
    public void Every_day_that_a_page_shows_is_asked_for()
    {
        for (var day = new DateTime(2026, 1, 1); day.Year == 2026; day = day.AddDays(1))
        {
            var (from, to) = MenuAgenda.GetFetchWindow(day, Period.Month);
            // A month page has six weeks, 42 cells, so the last one is 41 days after the first.
            // For March 2026 that is 23 February to 5 April.
            var firstCell = GetFirstDayOfWeek(new DateTime(day.Year, day.Month, 1));
            Assert.True(from <= firstCell && firstCell.AddDays(41) <= to, $"{day:d}");
            Assert.Equal((new DateTime(2025, 12, 31), new DateTime(2026, 12, 31)), MenuAgenda.GetFetchWindow(day, Period.Year));
        }
    }

    [AvaloniaFact]
    public async Task A_thumb_is_saved_though_its_card_closes_and_of_quick_changes_the_last_one_counts()
    {
        Answer(Event(1, "08:00", "09:00", title: "passé"));
        server.Answer("PATCH", Saved(Event(1, "08:00", "09:00", title: "passé")));
        server.Hold("PATCH");
        OpenAgenda();
        Pass(TimeSpan.FromSeconds(1));
        await UntilAsync(() => Sees("passé"));
        Press("passé");
        // The first "Bien" is sent and held. The other three presses fall into that wait, and only
        // the last of them, "Mal", leads to a second call.
        foreach (var thumb in new[] { "Bien", "Mal", "Bien", "Mal" })
            Press(thumb);
        window.KeyPress(Key.Escape, RawInputModifiers.None, PhysicalKey.None, null);
        server.Release();
        // Two calls alone would not do: waiting until none is running also gives a superfluous
        // third one the time to show up.
        await UntilAsync(() => Thumbs().Length > 1 && !WebServiceBase.isAnyRunning);
        Assert.Equal(["up", "down"], Thumbs());
    }

    [AvaloniaTheory]
    [InlineData(true)]
    [InlineData(false)]
    public async Task A_thumb_that_is_not_saved_goes_back_and_says_so(bool staysOpen)
    {
        // The event starts with a thumb down, so going back can be told from merely having no
        // thumb.
        var item = new CalendarItem(Event(1, "08:00", "09:00", title: "passé", more: """{"annotation": {"extra": {"thumb": "down"}}}"""));
        app.calendarManager.AddItem(item, false);
        server.Refuse("PATCH");
        server.Hold("PATCH");
        OpenAgenda();
        Press("passé");
        Press("Bien passé");
        // Fetched while the card is open, because after Escape it could no longer be found in the
        // window.
        var thumbs = window.GetVisualDescendants().OfType<ThumbsDisplay>().Single();
        if (!staysOpen)
            window.KeyPress(Key.Escape, RawInputModifiers.None, PhysicalKey.None, null);
        server.Release();
        await UntilAsync(() => Sees("Ça n’a pas marché"));
        Assert.Equal(CalendarExtra.THUMB_DOWN, thumbs.thumb);
    }

    [AvaloniaFact]
    public async Task The_next_user_does_not_read_about_an_event_of_the_one_before()
    {
        app.calendarManager.AddItem(new CalendarItem(Event(1, "08:00", "09:00", title: "passé")), false);
        server.Refuse("PATCH");
        server.Hold("PATCH");
        OpenAgenda();
        Press("passé");
        Press("Bien passé");
        window.KeyPress(Key.Escape, RawInputModifiers.None, PhysicalKey.None, null);
        // The request must be under way before the user changes; otherwise it would not be one of
        // the user before.
        await UntilAsync(() => server.isHolding);
        BecomeUser(32);
        server.Release();
        await UntilAsync(() => !WebServiceBase.isAnyRunning);
        // A message still waiting in the queue would open here, before the check that there is
        // none.
        Dispatcher.UIThread.RunJobs();
        Assert.Null(app.popupManager.topPopup);
    }

    /// <summary>
    /// The cached data goes first, so that nothing of the previous user is left when the new id
    /// arrives.
    /// </summary>
    private void BecomeUser(long id)
    {
        app.userManager.ClearCachedData();
        app.userManager.UpdateData(new(new() { ["id"] = id }));
    }

    private void OpenAgenda()
    {
        app.menuManager.Open(MenuId.MenuAgenda);
        Dispatcher.UIThread.RunJobs();
    }

    /// <summary>What the server has been told.</summary>
    private string[] Thumbs() =>
        [.. server.Calls("PATCH").Select(call => call.body.Split("\"thumb\":\"")[1].Split('"')[0])];

    /// <summary>
    /// Throws unless exactly one event is visible, which makes it a check as well.
    /// </summary>
    private AgendaBloc Bloc() => Everything().OfType<AgendaBloc>().Single();

    private string Title() => Everything().OfType<TextBlock>().First(text => text.Name == "_title").Text!;

    private void Press(string name)
    {
        // The beginning of a name is enough, so "Bien" finds "Bien passé". The last match is taken
        // because what lies on top, such as an open card, comes later in the tree.
        var button = Everything().OfType<Button>().Last(button => NameOf(button).StartsWith(name));
        button.BringIntoView();
        // Scrolling changes the button's place only with the next layout, and the click needs the
        // final one.
        window.UpdateLayout();
        var place = button.TranslatePoint(new Rect(button.Bounds.Size).Center, window)!.Value;
        AvaloniaHeadlessPlatform.ForceRenderTimerTick(); // a click goes by the last picture
        window.MouseDown(place, MouseButton.Left);
        window.MouseUp(place, MouseButton.Left);
        Dispatcher.UIThread.RunJobs();
    }

    /// <summary>
    /// A negative share moves to the left and leads to the next period. The start is in the middle,
    /// so a share of 0.5 just reaches the edge.
    /// </summary>
    private void Swipe(double share)
    {
        var start = new Point(window.Width / 2, 600);
        var way = new Vector(share * window.Width, 0);
        window.MouseDown(start, MouseButton.Left);
        window.MouseMove(start + way / 2);
        window.MouseMove(start + way);
        window.MouseUp(start + way, MouseButton.Left);
    }

    /// <summary>
    /// Four wheel events make up one gesture and may turn only one page, from the 4th to the 5th;
    /// the 0.1 is a slight vertical drift that must not hinder it.
    /// </summary>
    private void Glide()
    {
        foreach (var way in new[] { -0.3, -0.8, -1.5, -0.7 })
            window.MouseWheel(new Point(200, 600), new Vector(way, 0.1), RawInputModifiers.None);
    }

    private IEnumerable<Control> Everything() => window.GetVisualDescendants().OfType<Control>().Where(control => control.IsEffectivelyVisible);

    private static string NameOf(Control control) => ControlAutomationPeer.CreatePeerForElement(control).GetName();
}
