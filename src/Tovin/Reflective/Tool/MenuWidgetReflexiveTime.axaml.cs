using Tovin.Wellbeing;

namespace Tovin.Reflective;

/// <summary>The companion's tool: starts a talk about a period, and lists all talks.</summary>
public partial class MenuWidgetReflexiveTime : MenuWidgetBase, SkinnedInputDate.IValueChanged
{
    public const int PAGE_SIZE = 100;
    public const int HARD_CAP_PAGES = 5;

    private readonly AppManager _app = AppManager.instance!;
    private readonly Latest _refreshRoutine;
    private ReflectivePeriod _selectedPeriod = ReflectivePeriod.Week;
    private DateTime _anchorDate = Clock.Now.Date;

    /// <summary>The user has chosen, so the period of the settings comes too late.</summary>
    private bool _periodPicked;
    private bool _hasList;
    private bool _starting;

    public MenuWidgetReflexiveTime()
    {
        InitializeComponent();
        _refreshRoutine = new Latest(lifetime);
        GuideAnchors.Register(this, "Period", _periodScrollBase);
        GuideAnchors.Register(this, "StartButton", _startButton);
        _periodScrollBase.InitElems(ReflectivePeriodExtensions.Tabs(), tab => OnPeriodPicked(ReflectivePeriodExtensions.FromApiString(tab.id)));
        _anchorPrevButton.Click += (_, _) => ShiftAnchor(-1);
        _anchorNextButton.Click += (_, _) => ShiftAnchor(1);
        _anchorLabelButton.Click += (_, _) => _app.popupManager.OpenPopup<PopupCalendar>().SetDatePicker(this, _anchorDate);
        _startButton.Click += (_, _) => _app.Run(StartSessionAsync);
        _reviewSynthesesButton.Click += (_, _) => _app.menuManager.Open<MenuReflectiveSynthesesAll>();
        _app.onMinute.Listen(lifetime, UpdateAnchorLabel); // after midnight there is a next day
        UpdateAnchorLabel();
    }

    private string range => MenuWidgetActivityReport.FormatPeriodRange((WellnessPeriod)_selectedPeriod, _anchorDate);

    /// <summary>Begins with this period instead of the one in the settings.</summary>
    public void SetInitialPeriod(ReflectivePeriod period, DateTime anchor)
    {
        (_selectedPeriod, _periodPicked) = (period, true);
        SetAnchor(anchor);
    }

    /// <summary>Says why no talk has begun; 503 is also the answer of a companion that is switched off.</summary>
    public void ShowStartFailure(int status) => _error.ShowInView(status == 503 ? "ReflectiveError_503" : "ReflectiveError_Generic");

    public override void OnMenuStartOpening()
    {
        base.OnMenuStartOpening();
        if (!_periodPicked)
            Run(LoadDefaultPeriodAsync);
    }

    public override void Activation()
    {
        base.Activation();
        Refresh();
    }

    void SkinnedInputDate.IValueChanged.OnDateValueChanged(SkinnedInputDate input, int day, int month, int year)
    {
        if (day > 0 && month > 0 && year > 0)
            SetAnchor(new DateTime(year, month, day));
    }

    private async Task LoadDefaultPeriodAsync()
    {
        if (await new WebServiceApiReflectivePrefsGet().ReadAsync(closing) is not { } prefs || _periodPicked)
            return;
        _selectedPeriod = prefs.defaultPeriod;
        UpdateAnchorLabel();
    }

    private void OnPeriodPicked(ReflectivePeriod period)
    {
        _periodPicked = true;
        if (period == _selectedPeriod)
            return;
        _selectedPeriod = period;
        SetAnchor(Clock.Now);
    }

    private void ShiftAnchor(int direction)
    {
        SetAnchor(((WellnessPeriod)_selectedPeriod).Shift(_anchorDate, direction));
        AccessibilityManager.Announce(range, nameof(_anchorDate));
    }

    private void SetAnchor(DateTime date)
    {
        _anchorDate = (date < Clock.Now ? date : Clock.Now).Date;
        UpdateAnchorLabel();
    }

    private void UpdateAnchorLabel()
    {
        _periodScrollBase.SetElemSelected(_selectedPeriod.ToApiString());
        _anchorLabelButton.Content = range;
        if (_anchorDate < Clock.Now.Date)
            _anchorNextButton.IsVisible = true;
        else
            _anchorNextButton.HideKeepingFocusIn(_anchorLabelButton);
    }

    private void Refresh() => _refreshRoutine.Run(RefreshSessionsAsync);

    private async Task RefreshSessionsAsync(CancellationToken replaced)
    {
        if (await this.QuietlyAsync(ReadSessionsAsync(replaced)) is not { } sessions)
        {
            if (!_hasList)
                _notice.ShowFailure(Refresh);
            return;
        }
        _hasList = sessions.Count > 0;
        var closed = sessions.Where(session => !session.isOpen).OrderByDescending(session => session.closedAt).ToList();
        _sessionsListParent.SetRows(sessions.Where(session => session.isOpen), MakeRow);
        _closedSessionsListParent.SetRows(closed, MakeRow);
        _closedSectionRoot.IsVisible = closed.Count > 0;
        _notice.Show(_hasList ? null : "MenuReflectiveSessions_Empty");
    }

    /// <summary>None when a page fails: a part of the list would look like all of it.</summary>
    private static async Task<List<ReflectiveSession>?> ReadSessionsAsync(CancellationToken cancellation)
    {
        var sessions = new List<ReflectiveSession>();
        for (var number = 0; number < HARD_CAP_PAGES; number++)
        {
            if (await new WebServiceApiReflectiveSessionList(PAGE_SIZE, number * PAGE_SIZE).ReadAsync(cancellation) is not { } page)
                return null;
            sessions.AddRange(page.items);
            if (page.items.Count < PAGE_SIZE)
                break;
        }
        return sessions;
    }

    private ReflectiveSessionRow MakeRow(ReflectiveSession session) =>
        new ReflectiveSessionRow().SetSession(session, tapped => _app.menuManager.Open<MenuReflectiveChat>(chat => chat.SetSession(tapped, null)));

    private async Task StartSessionAsync()
    {
        if (_starting)
            return;
        _starting = true;
        _error.Hide();
        var call = new WebServiceApiReflectiveSessionCreate(_selectedPeriod.PeriodRange(_anchorDate));
        if (await this.QuietlyAsync(call.ReadAsync()) is not { session: { } session } created)
            ShowStartFailure(call.errorCode);
        else if (_app.menuManager.currentMenu == this && !lifetime.hasEnded)
            await _app.menuManager.OpenAsync<MenuReflectiveChat>(chat => chat.SetSession(session, created.greeting));
        _starting = false;
    }
}
