/*
 * Holds the shown date and period of the calendar menu and turns tabs, clicks, page keys and clock
 * changes into a new view. Page turns, tabs, clicked days and the Home key all end in ShowDate,
 * which sets both fields, shows what is already known through Show, announces it and then asks the
 * server through FetchSoon. What the calendar manager reports comes back through OnCalendarEvents,
 * which draws again. The constructor wires all this up and ends with a first Show; the first
 * question to the server waits for Activation.
 */
using Avalonia.Controls;
using Avalonia.Input;
using Avalonia.Interactivity;
using Tovin.Wellbeing;
using static Tovin.Calendar.CalendarManager;

namespace Tovin.Calendar;

/// <summary>The user's calendar, a day, week, month or year at a time, with the energy that it leaves.</summary>
public partial class MenuAgenda : Menu, ITextLocalizer
{
    private const int HalfHour = 1800;
    private const int DaySeconds = 24 * 3600;
    /// <summary>
    /// In seconds from midnight: eight o'clock, for the add button, which knows a day but no time.
    /// </summary>
    private const int UsualStart = 8 * 3600;

    private readonly AppManager _app = AppManager.instance!;
    private readonly AgendaZoom _zoom;
    /// <summary>
    /// Any moment of the shown period, with its time of day; the first day or the bare date is
    /// derived where it is needed.
    /// </summary>
    private DateTime _currentDate = Clock.Now;
    /// <summary>
    /// The day last taken for today. FollowToday needs the old value to tell whether today was on
    /// show before the clock moved on.
    /// </summary>
    private DateTime _today = Clock.Now.Date;
    private Period _currentPeriod = Period.Day;

    public MenuAgenda()
    {
        InitializeComponent();
        foreach (var page in _pages.pages)
            Listen(page);
        _zoom = new AgendaZoom(this, [.. _pages.pages.Select(page => page.container)]);
        _pages.canTurn = () => !_zoom.isPinching;
        _pages.onTurned += Turn;
        _prev.Click += (_, _) => OnPrevClicked();
        _next.Click += (_, _) => OnNextClicked();
        _add.Click += (_, _) => OnAddClicked();
        _param.Click += (_, _) => _app.popupManager.OpenPopup<PopupAgendaParam>();
        _retry.Click += (_, _) => Run(FetchEventsAsync);
        _energyBtn.Click += (_, _) => OnEnergyClicked();
        // Stands before the listeners below, because a new day or the window's activation leads to
        // FetchSoon, which uses it.
        _fetch = new Latest(lifetime);
        // Tunnelling lets the window see the key before the focused control does. The handler sits
        // on the window and not on this menu, so its removal is handed to the lifetime.
        lifetime.Keep(_app.shell.window.AddDisposableHandler(KeyDownEvent, OnPageKey, RoutingStrategies.Tunnel));
        Clock.onDayChanged.Listen(lifetime, FollowToday);
        _app.shell.onWindowActivated.Listen(lifetime, FetchSoon);
        _app.calendarManager.onCalendarEventAction.Listen(lifetime, change => OnCalendarEvents(change.kind, change.item));
        _app.userManager.onEnergySettingsUpdated.Listen(lifetime, UpdateTotalEnergyDisplay);
        GuideAnchors.Register(this, "Add", _add);
        GuideAnchors.Register(this, "Param", _param);
        PlaceAddButton();
        InitPeriodTab();
        Show();
    }

    public override bool isRoot => true;

    public override bool showsNavBar => true;

    public override UISkinDefinition.SkinColorDefinitions pageColor => UISkinDefinition.SkinColorDefinitions.AgendaBkg;

    public DateTime currentViewedDate => _currentDate;

    public override void Activation()
    {
        base.Activation();
        FetchSoon();
    }

    public override void OnMenuReady()
    {
        base.OnMenuReady();
        _pages.Prepare();
    }

    /// <summary>
    /// The longest date depends on the language, so the head is fitted first. FitHead rewrites the
    /// texts only when they change between short and full, so Show has to follow.
    /// </summary>
    public void OnLanguageChanged()
    {
        FitHead();
        Show();
    }

    public void SwitchToPeriod(Period period) => ShowDate(_currentDate, period);

    /// <summary>Shows the period that holds a date.</summary>
    public void ShowDate(DateTime date, Period period)
    {
        // A clicked day or month changes the period without the tabs, which have to be told.
        if (period != _currentPeriod)
            _periodTab.SetElemSelected(period.ToString());
        (_currentDate, _currentPeriod) = (date, period);
        Show();
        // Comes after Show, because the spoken title and total are read from the labels that Show
        // has just written.
        AccessibilityManager.Announce(spokenTotal is { } total ? $"{spokenTitle}. {total}" : spokenTitle, nameof(MenuAgenda));
        FetchSoon();
    }

    private void Listen(AgendaPage page)
    {
        page.weekDays.onDayClicked += OnDayClicked;
        page.container.onDayClicked += OnDayClicked;
        page.container.onMonthClicked += month => OpenDate(month, Period.Month);
        page.container.onTimeClicked += OnTimeClicked;
        page.container.onPrev += OnPrevClicked;
        page.container.onNext += OnNextClicked;
        page.container.onEventClicked += item => _app.popupManager.OpenPopup<PopupAgendaShowEvent>().Init(item);
    }

    /// <summary>Months and years are offered as the server allows.</summary>
    private void InitPeriodTab()
    {
        var features = _app.configManager.features;
        var periods = Enum.GetValues<Period>().Where(period => period switch
        {
            Period.Month => features.HasAgendaMonthView,
            Period.Year => features.HasAgendaYearView,
            _ => true,
        });
        // The period's name is the tab's id, is parsed back when the tab is chosen, and ends the
        // tab's text id, so a renamed period needs renamed texts.
        _periodTab.InitElems(
            periods.Select(period => new ScrollTabElem(period.ToString(), "MenuAgenda_Tab_" + period)),
            tab => SwitchToPeriod(Enum.Parse<Period>(tab.id)));
        _periodTab.SetElemSelected(_currentPeriod.ToString());
    }

    private void OnDayClicked(DateTime day) => OpenDate(day, Period.Day);

    /// <summary>What was pressed goes with its page: the keyboard goes on in the new one.</summary>
    private void OpenDate(DateTime date, Period period)
    {
        // Asked before ShowDate, which may take the pressed control off the screen. Directional
        // focus keeps the focus mark visible for the keyboard; after a pointer it stays hidden.
        var isByKeys = _app.shell.window.FocusManager?.GetFocusedElement() is Control pressed && pressed.Classes.Contains(":focus-visible");
        ShowDate(date, period);
        _pages.pages[0].container.TakeFocus(isByKeys ? NavigationMethod.Directional : NavigationMethod.Unspecified);
    }

    private void OnAddClicked() => CreateEvent(_currentDate.Date, UsualStart);

    /// <summary>From the nearest half hour on, but never after the day's last one.</summary>
    private void OnTimeClicked(DateTime day, double second)
    {
        // 10:20 is second 37200, nearest to 21 half hours, so the event starts at 10:30. 23:50
        // would round to midnight and is held at 84600, 23:30; CreateEvent then ends it at 86399,
        // the day's last second. An exact middle goes to the even half hour: 10:15 gives 10:00,
        // 10:45 gives 11:00.
        if (!_zoom.isPinching)
            CreateEvent(day, Math.Min((int)Math.Round(second / HalfHour) * HalfHour, DaySeconds - HalfHour));
    }

    /// <summary>Opens the editor for an hour from a second of the day on.</summary>
    private void CreateEvent(DateTime day, int start) =>
        _app.popupManager.OpenPopup<PopupAgendaEvent>().Init(day, start, Math.Min(start + 2 * HalfHour, DaySeconds - 1));

    private void OnPrevClicked() => Turn(-1);

    private void OnNextClicked() => Turn(1);

    private void OnTodayClicked() => ShowDate(Clock.Now, _currentPeriod);

    /// <summary>
    /// UpdateTotalEnergyDisplay enables the button only for hourly periods whose events are known,
    /// so the curve is not drawn from a day that merely looks empty.
    /// </summary>
    private void OnEnergyClicked()
    {
        var points = _app.calendarManager.GetValuesForGraphicFromItems(_currentDate, _currentPeriod, _app.userManager.energySettings);
        var popup = _app.popupManager.OpenPopup<PopupGraphEnergy>();
        popup.InitValues(GetFirstDate(_currentDate, _currentPeriod), points, _currentPeriod);
        popup.ToggleFullScreen(true);
    }

    private void Turn(int count) => ShowDate(AgendaPages.Move(_currentDate, _currentPeriod, count), _currentPeriod);

    /// <summary>Wherever the keyboard is: Page Up and Page Down turn the pages, Home goes back to today.</summary>
    private void OnPageKey(object? sender, KeyEventArgs e)
    {
        // The window passes on keys for other menus and popups too, so only the current menu
        // without a popup above it answers. With a modifier the keys keep their other meanings.
        if (e.KeyModifiers != KeyModifiers.None || _app.popupManager.topPopup != null || _app.menuManager.currentMenu != this)
            return;
        Action? action = e.Key switch
        {
            Key.PageUp => OnPrevClicked,
            Key.PageDown => OnNextClicked,
            Key.Home => OnTodayClicked,
            _ => null,
        };
        action?.Invoke();
        // Marks only the three page keys as handled, so that a focused list does not scroll as
        // well.
        e.Handled = action != null;
    }

    /// <summary>Shows the current period as it is known.</summary>
    private void Show()
    {
        // The zoom learns the period before the pages are drawn, which happens at the end of
        // UpdateTotalEnergyDisplay.
        _zoom.ShowPeriod(_currentPeriod);
        UpdateTitle();
        UpdateTotalEnergyDisplay();
    }

    private void OnCalendarEvents(CalendarEvent kind, CalendarItem? item)
    {
        // Draws the pages too, so a new event has its block before Reveal scrolls to it.
        UpdateTotalEnergyDisplay();
        if (kind == CalendarEvent.ITEM_ADDED && item is { allDayWithOverride: false } && AgendaContainer.IsHourly(_currentPeriod))
            _pages.pages[0].container.Reveal(item.startDateWithOverride.TimeOfDay); // out of sight, it would seem not to have been saved
        if (kind == CalendarEvent.NEED_UPDATED_VIEWS)
            FetchSoon();
        else if (kind == CalendarEvent.ITEM_INIT_DONE && isKnown)
            ShowState(null); // the server answers again
    }

    /// <summary>The window may stay open past midnight, and on a journey.</summary>
    private void FollowToday()
    {
        // Compared with the old day before that is replaced: who looked at today moves on with it,
        // who looked at another date stays there. Show is needed in both cases, because the mark
        // for today moves.
        if (_currentDate.Date == _today)
            _currentDate = Clock.Now;
        _today = Clock.Now.Date;
        Show();
        FetchSoon();
    }
}
