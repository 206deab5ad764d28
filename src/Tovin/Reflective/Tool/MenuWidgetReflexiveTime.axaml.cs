/*
 * Lets the user pick a period and start a talk about it, above the lists of open and closed
 * sessions. Opening loads the default period unless SetInitialPeriod was called before, and each
 * activation reads the sessions again through one shared routine. Starting saves a new session and
 * opens its chat if this menu is still the current one. Failures to start appear in the error
 * line, failures to load in the notice.
 */
using Tovin.Wellbeing;

namespace Tovin.Reflective;

/// <summary>The companion's tool: starts a talk about a period, and lists all talks.</summary>
public partial class MenuWidgetReflexiveTime : MenuWidgetBase
{
    /// <summary>
    /// The companion card also uses this as the size of its search for open sessions.
    /// </summary>
    public const int PAGE_SIZE = 100;
    /// <summary>
    /// With 100 sessions a page, at most 500 are read.
    /// </summary>
    public const int HARD_CAP_PAGES = 5;

    /// <summary>503 is also the answer of a companion that is switched off.</summary>
    private static readonly (int status, string textId) Unavailable = (503, "ReflectiveError_503");

    private readonly AppManager _app = AppManager.instance!;
    private readonly Latest _refreshRoutine;
    /// <summary>
    /// Once set it stays set, so later openings do not load the default period either.
    /// </summary>
    private bool _hasInitialOverride;
    /// <summary>
    /// Whether the last successful load brought any sessions. It decides if a failed refresh may
    /// leave the lists as they are.
    /// </summary>
    private bool _hasList;
    private bool _starting;

    public MenuWidgetReflexiveTime()
    {
        InitializeComponent();
        _refreshRoutine = new Latest(lifetime);
        GuideAnchors.Register(this, "Period", _picker.tabs);
        GuideAnchors.Register(this, "StartButton", _startButton);
        // The picker's periods and ReflectivePeriod are cast into each other here and below, so
        // their numeric values must agree.
        _picker.InitTabs(period => ((ReflectivePeriod)period).ToLocKey());
        _startButton.Click += (_, _) => _app.Run(StartSessionAsync);
        _reviewSynthesesButton.Click += (_, _) => _app.menuManager.Open<MenuReflectiveSynthesesAll>();
    }

    /// <summary>Begins with this period instead of the one in the settings.</summary>
    public void SetInitialPeriod(ReflectivePeriod period, DateTime anchor)
    {
        _hasInitialOverride = true;
        _picker.Show((WellnessPeriod)period, anchor);
    }

    /// <summary>Says why no talk has begun.</summary>
    public void ShowStartFailure(int status) => _error.ShowInView(status == Unavailable.status ? Unavailable.textId : "ReflectiveError_Generic");

    public override void OnMenuStartOpening()
    {
        base.OnMenuStartOpening();
        if (!_hasInitialOverride)
            Run(LoadDefaultPeriodAsync);
    }

    public override void Activation()
    {
        base.Activation();
        Refresh();
    }

    /// <summary>It comes too late when the user has chosen meanwhile.</summary>
    private async Task LoadDefaultPeriodAsync()
    {
        // The tab is checked after the answer has come, because the user can pick one during the
        // wait. The anchor stays the picker's own.
        if (await new WebServiceApiReflectivePrefsGet().ReadAsync(closing) is { } prefs && !_picker.hasPickedTab)
            _picker.Show((WellnessPeriod)prefs.defaultPeriod, _picker.anchor);
    }

    private void Refresh() => _refreshRoutine.Run(RefreshSessionsAsync);

    private async Task RefreshSessionsAsync(CancellationToken replaced)
    {
        if (await _app.LoadQuietlyAsync(() => ReadSessionsAsync(replaced), lifetime) is not { } sessions)
        {
            // Rows from an earlier load stay without a notice. With none to show, the notice
            // offers Refresh as the retry.
            if (!_hasList)
                _notice.ShowFailure(Refresh);
            return;
        }
        _hasList = sessions.Count > 0;
        // Closed sessions are sorted by closing time, latest first, while open ones keep the order
        // in which the server sent them.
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
        // A page that is not full is the last. With 230 sessions the offsets are 0, 100 and 200,
        // and the third page's 30 items end the loop; with exactly 200 a third, empty page is
        // read.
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
        // The range is fixed before the wait, so changing the picker meanwhile does not affect
        // this call.
        var call = new WebServiceApiReflectiveSessionCreate(((ReflectivePeriod)_picker.period).PeriodRange(_picker.anchor));
        // A 503 shows its own text, as in ShowStartFailure; the general text stands for other
        // failures.
        var sign = new FailureSign(lifetime, _error)
        {
            title = L.Get("Widget_ReflexiveTime"),
            textId = "ReflectiveError_Generic",
            refusals = [Unavailable],
        };
        // The session may be saved after the user has gone to another menu or closed this one. It
        // then exists on the server, but no chat is opened over what the user is doing.
        if (await _app.SaveAsync(call, sign) is { session: { } session } created && _app.menuManager.currentMenu == this && !lifetime.hasEnded)
            await _app.menuManager.OpenAsync<MenuReflectiveChat>(chat => chat.SetSession(session, created.greeting));
        _starting = false;
    }
}
