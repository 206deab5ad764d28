/*
 * Drives an agenda page in a headless window and checks where the keyboard, the zoom, the scroll
 * position, a tap and a drag end up. The page only announces that it wants to turn, and the test
 * class plays its owner: onPrev or onNext calls Turn, which works out the neighbouring date from
 * _date and _period and hands it to Show. Show must therefore run before any key that can turn the
 * page. Show and Press both empty the dispatcher queue, so the next step meets a finished page.
 */
using Avalonia;
using Avalonia.Automation.Peers;
using Avalonia.Controls;
using Avalonia.Headless;
using Avalonia.Headless.XUnit;
using Avalonia.Input;
using Avalonia.Threading;
using Tovin.Calendar;
using static Tovin.Calendar.CalendarManager;

namespace Tovin.Tests;

/// <summary>The agenda's pages in the real window, with an owner that turns them.</summary>
public sealed class AgendaPagesTests : CalendarTest
{
    private readonly AgendaContainer _page = new();
    /// <summary>
    /// The place that Turn counts from; Show sets it together with _period before it calls the
    /// page.
    /// </summary>
    private DateTime _date;
    private Period _period;

    public AgendaPagesTests()
    {
        Open();
        _page.onPrev += () => Turn(-1);
        _page.onNext += () => Turn(1);
        stage.ShowAlone(_page);
    }

    /// <summary>Expected is what a screen reader says of the place that the keyboard has reached.</summary>
    [AvaloniaTheory]
    [InlineData("Day 2025-12-31", "Tab", "Rangement, mercredi 31 décembre, toute la journée")]
    [InlineData("Day 2025-12-31", "Tab Down", "Réveillon, mercredi 31 décembre, de 20 h à 2 h, Chez Inès")]
    [InlineData("Day 2025-12-31", "Tab Down Down Up Right", "jeudi 1er janvier 2026, rien de prévu")]
    [InlineData("Day 2025-12-31", "Tab Right Right Right", "Cours, samedi 3 janvier 2026, de 9 h à 10 h 30")]
    [InlineData("Week 2026-01-01", "Tab Down Right", "Cours, samedi 3 janvier 2026, de 9 h à 10 h 30")]
    [InlineData("Week 2026-01-01", "Tab Right Right", "Cours, samedi 10 janvier 2026, de 9 h à 10 h 30")]
    [InlineData("Week 2026-01-05", "Tab Left Left", "Réveillon, mercredi 31 décembre, de 20 h à 2 h, Chez Inès")]
    [InlineData("Week 2025-12-20", "Tab Right", "Ski, du vendredi 19 décembre à 18 h au dimanche 21 décembre à 17 h")]
    [InlineData("Month 2025-12-20", "Tab Down Down Right Right Right Right Right", "samedi 20 décembre, Ski")]
    [InlineData("Month 2025-12-31", "Tab Down Down Down Down Right Right", "mercredi 31 décembre, Rangement, Réveillon")]
    [InlineData("Month 2024-02-10", "Tab Down Down Down Down Right Right Right", "jeudi 29 février 2024, Anniversaire")]
    [InlineData("Month 2024-02-10", "Tab Up", "lundi 22 janvier 2024")]
    [InlineData("Year 2025-12-31", "Tab Left", "décembre 2024")]
    [InlineData("Year 2025-12-31", "Tab Down Right", "mai 2025")]
    [Stays("zoom=1 text=1", "a year has three months in a row")]
    public async Task The_arrow_keys_reach_every_event_and_day(string start, string keys, string said)
    {
        SetNow("2025-12-30T10:00");
        Answer();
        await app.calendarManager.LoadAsync(); // the days without events are free ones
        Add("2025-12-31T00:00", "2026-01-01T00:00", "Rangement", """{"all_day": true}""");
        Add("2025-12-31T20:00", "2026-01-01T02:00", "Réveillon", """{"location": "Chez Inès"}""");
        Add("2025-12-19T18:00", "2025-12-21T17:00", "Ski");
        Add("2026-01-03T09:00", "2026-01-03T10:30", "Cours");
        Add("2026-01-10T09:00", "2026-01-10T10:30", "Cours");
        Add("2024-02-29T09:00", "2024-02-29T10:30", "Anniversaire");
        Show(DateTime.Parse(start.Split(' ')[1]), Enum.Parse<Period>(start.Split(' ')[0]));
        // Tab enters the page and the arrows go on from there. In February 2024 the first cell is
        // Monday 29 January, so four times Down is 26 February and three times Right the 29th,
        // while Up leads to 22 January on the page before.
        foreach (var key in keys.Split(' '))
            Press(Enum.Parse<Key>(key));
        Assert.Equal(said, ControlAutomationPeer.CreatePeerForElement((Control)window.FocusManager!.GetFocusedElement()!).GetName());
    }

    [AvaloniaFact]
    public void The_keyboard_stays_with_its_event_when_others_arrive()
    {
        Add("2025-03-04T09:00", "2025-03-04T10:00", "Cours");
        Show(new DateTime(2025, 3, 4), Period.Day);
        Press(Key.Tab);
        Add("2025-03-04T08:00", "2025-03-04T09:00", "Petit déjeuner");
        // The same day is shown again with an event that now comes first; a focus kept by position
        // would land on that one instead of on "Cours".
        Show(_date, _period);
        Assert.Equal("Cours", ((AgendaBloc)window.FocusManager!.GetFocusedElement()!).item!.title);
    }

    [AvaloniaFact]
    public void Zooming_keeps_the_hour_at_the_top_and_is_remembered()
    {
        var zoom = new AgendaZoom(_page, _page);
        zoom.ShowPeriod(Period.Day);
        Show(new DateTime(2025, 3, 4), Period.Day);
        _page.hoursAtTop = 5;
        Dispatcher.UIThread.RunJobs();
        var height = _page.hourLineHeight;

        // The wheel and the first key add a quarter each, 1 + 0.25 + 0.25 = 1.5; the second key
        // adds nothing because the test's clock has not moved in between.
        window.MouseWheel(new Point(200, 400), new Vector(0, 1), RawInputModifiers.Control);
        Press(Key.Add);
        Press(Key.Add); // held: the next step comes after 0.3 s
        Dispatcher.UIThread.RunJobs();
        Assert.Equal((1.5 * height, 5), (_page.hourLineHeight, _page.hoursAtTop));
        time.Advance(TimeSpan.FromSeconds(0.3));
        Press(Key.Add);
        Assert.Equal(1.75, zoom.currentZoom);

        // The week has a zoom of its own, so the 1.75 of the day does not show here.
        zoom.ShowPeriod(Period.Week);
        Assert.Equal(1, zoom.currentZoom);
        // The fingers go from 100 to 200 apart, which doubles the zoom of 1.
        var (one, other) = (window.TouchBegin(new Point(200, 400)), window.TouchBegin(new Point(200, 500)));
        window.TouchMove(other, new Point(200, 600));
        Assert.Equal((2, true), (zoom.currentZoom, zoom.isPinching));
        window.TouchEnd(one, new Point(200, 400));
        window.TouchEnd(other, new Point(200, 600));
        Assert.False(zoom.isPinching);

        // A second object starts with the day's 1.75, so the zoom outlives the object that set it,
        // and the pinch in the week has left it alone.
        var next = new AgendaZoom(_page, _page);
        next.ShowPeriod(Period.Day);
        Assert.Equal(1.75, next.currentZoom);
    }

    [AvaloniaFact]
    public void In_the_evening_the_other_days_still_begin_with_their_morning()
    {
        SetNow("2025-03-04T22:10");
        for (var day = 3; day < 10; day++)
            Add($"2025-03-0{day}T08:00", $"2025-03-0{day}T10:00", "Cours");
        Show(new DateTime(2025, 3, 4), Period.Day);
        Assert.True(_page.hoursAtTop > 8, $"{_page.hoursAtTop}");
        window.MouseWheel(new Point(200, 400), new Vector(0, 0.1));
        // 7.75 is a quarter of an hour before the first event at 8:00. The week of 5 March
        // contains today and still begins there, although today's own page has opened late in the
        // evening.
        foreach (var (day, period) in new[] { (5, Period.Day), (5, Period.Week), (3, Period.Day) })
        {
            Show(new DateTime(2025, 3, day), period);
            // Both the drawn offset and the hour that the page reports are compared, so the two
            // cannot drift apart unnoticed.
            Assert.Equal((7.75 * _page.hourLineHeight, 7.75), (_page._hourScroll.Offset.Y, _page.hoursAtTop));
        }
        _page.SetHourZoom(8); // less than three hours fit
        Show(new DateTime(2025, 3, 6), Period.Day);
        Assert.Equal(7.75, _page.hoursAtTop);
        _page.SetHourZoom(1);
        Add("2025-03-15T21:00", "2025-03-15T22:00", "Concert");
        Show(new DateTime(2025, 3, 15), Period.Day);
        Assert.InRange(_page.hoursAtTop + _page._hourScroll.Viewport.Height / _page.hourLineHeight, 22, 24.5); // nor does it lie below the edge
    }

    [AvaloniaFact]
    public void A_tap_opens_an_event_and_a_drag_on_it_scrolls()
    {
        var opened = 0;
        _page.onEventClicked += _ => opened++;
        Add("2025-03-04T08:00", "2025-03-04T16:00", "Atelier");
        Show(new DateTime(2025, 3, 4), Period.Day);
        _page.hoursAtTop = 7;
        Dispatcher.UIThread.RunJobs();

        // The inherited zoom is the scale of the test's window, not that of AgendaZoom; lengths of
        // the page such as hourLineHeight need it to become window positions.
        var (place, anHour) = (new Point(200, 400) * zoom, new Vector(0, _page.hourLineHeight) * zoom);
        window.MouseDown(place, MouseButton.Left);
        // Moving up by the height of one hour takes the top from 7 to 8. The event is eight hours
        // long, so the same place still lies on it for the tap that follows.
        window.MouseMove(place - anHour / 2);
        window.MouseMove(place - anHour);
        window.MouseUp(place - anHour, MouseButton.Left);
        Assert.Equal((0, 8.0), (opened, Math.Round(_page.hoursAtTop, 2)));

        window.MouseDown(place, MouseButton.Left);
        window.MouseUp(place, MouseButton.Left);
        Assert.Equal(1, opened);
    }

    /// <summary>
    /// Steps are quarters from 1 to 2.5, and a value halfway goes to the even step: 1.125 is 4.5
    /// quarters and becomes 4, 1.375 is 5.5 quarters and becomes 6.
    /// </summary>
    [AvaloniaTheory]
    [InlineData(0.4, 1)]
    [InlineData(1.125, 1)]
    [InlineData(1.375, 1.5)]
    [InlineData(2.3, 2.25)]
    [InlineData(3.7, 2.5)]
    public void The_zoom_goes_in_steps_between_its_limits(float raw, float zoom) => Assert.Equal(zoom, AgendaZoom.QuantiseZoom(raw));

    /// <summary>
    /// The id comes from the text of the start, so events of one test need different starts to
    /// count as different events.
    /// </summary>
    private static void Add(string start, string end, string title, string? more = null) =>
        AppManager.instance!.calendarManager.AddItem(new CalendarItem(Event(start.GetHashCode(), start, end, 0, title, more)), false);

    private void Show(DateTime date, Period period)
    {
        (_date, _period) = (date, period);
        _page.ShowDate(date, period);
        Dispatcher.UIThread.RunJobs();
    }

    private void Turn(int direction) => Show(AgendaPages.Move(_date, _period, direction), _period);

    private void Press(Key key)
    {
        window.KeyPress(key, RawInputModifiers.None, PhysicalKey.None, null);
        Dispatcher.UIThread.RunJobs();
    }
}
