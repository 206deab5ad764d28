/*
 * Shows the dates of the surrounding report's period and, on a click, opens a chat about them. The
 * click handler takes period and anchor from the report, looks among the open sessions for one
 * with the same dates, and creates a session if there is none. A failed search ends in a popup,
 * while a failed creation leads to the tool with the same period and the error code.
 */
using Avalonia.Controls;
using Avalonia.VisualTree;
using Tovin.Wellbeing;

namespace Tovin.Reflective;

/// <summary>The card of the report that leads into a talk about the period shown: the open one, or else a new one.</summary>
public partial class MenuWidgetReflectiveCompanion : UserControl, ITextLocalizer
{
    private readonly AppManager _app = AppManager.instance!;
    private MenuWidgetActivityReport? _parentReport;
    private bool _starting;

    public MenuWidgetReflectiveCompanion()
    {
        InitializeComponent();
        _ctaButton.Click += (_, _) => (_parentReport?.lifetime ?? _app.account.lifetime).Run(OnCtaClickedAsync);
        L.AddTextLocalizerListener(this);
        this.WhileAttached(lifetime =>
        {
            // The report can be looked up once the card is in the visual tree, so this waits for
            // attachment and not for the constructor.
            _parentReport = this.FindAncestorOfType<MenuWidgetActivityReport>();
            _parentReport?.onPeriodChanged.Listen(lifetime, RefreshLabel);
            RefreshLabel();
        });
    }

    /// <summary>
    /// Both dates must be equal: for a range of 3 to 9 March, a session from 3 to 31 March does not
    /// match. A null list gives null.
    /// </summary>
    public static ReflectiveSession? FindMatchingSession(IEnumerable<ReflectiveSession>? sessions, ReflectivePeriod period, DateTime anchor) =>
        sessions?.FirstOrDefault(session => session.isOpen && (session.periodStart.Date, session.periodEnd.Date) == period.PeriodRange(anchor));

    public void OnLanguageChanged() => RefreshLabel();

    private void RefreshLabel() =>
        _currentSessionLabel.Text = _parentReport is { } report ? MenuWidgetActivityReport.FormatPeriodRange(report.selectedPeriod, report.anchorDate) : "";

    private async Task OnCtaClickedAsync()
    {
        // A second click while the first still waits is dropped, as it could create a second
        // session for the same period.
        if (_starting)
            return;
        _starting = true;
        // Without a report the talk is about the week that holds today.
        var period = (ReflectivePeriod?)_parentReport?.selectedPeriod ?? ReflectivePeriod.Week;
        await StartSessionAsync(period, _parentReport?.anchorDate ?? Clock.Now.Date, (_parentReport?.lifetime ?? _app.account.lifetime).closing);
        _starting = false;
    }

    private async Task StartSessionAsync(ReflectivePeriod period, DateTime anchor, CancellationToken closing)
    {
        var search = new WebServiceApiReflectiveSessionList(MenuWidgetReflexiveTime.PAGE_SIZE, 0, ReflectiveStatus.Open);
        var create = new WebServiceApiReflectiveSessionCreate(period.PeriodRange(anchor));
        // A failed search gives null before the creation is sent, since an open session may exist
        // unseen. A found one is wrapped like a new one, so that both open the chat the same way.
        var talk = await _app.RunQuietlyAsync(async () =>
            await search.ReadAsync(closing) is not { } open ? null
            : FindMatchingSession(open.items, period, anchor) is { } found ? new ReflectiveSessionCreated { session = found }
            : await create.ReadAsync(closing));
        if (!IsEffectivelyVisible) // a notification has led elsewhere
            return;
        if (talk is { session: { } session })
            await _app.menuManager.OpenAsync<MenuReflectiveChat>(chat => chat.SetSession(session, talk.greeting));
        else if (search.hasFailed)
            _app.popupManager.Tell(null, L.Get("ReflectiveError_Generic"));
        else
            await OpenToolAsync(period, anchor, create.errorCode);
    }

    /// <summary>There the user can try again, or switch the companion on.</summary>
    private Task OpenToolAsync(ReflectivePeriod period, DateTime anchor, int status) => _app.menuManager.OpenAsync<MenuWidgetReflexiveTime>(tool =>
    {
        tool.SetViewType(MenuHomeViewAssets.EViewType.ReflexiveTime);
        // This also sets the flag that keeps OnMenuStartOpening from loading the default period.
        tool.SetInitialPeriod(period, anchor);
        tool.ShowStartFailure(status);
    });
}
