/*
 * Loads the report for the chosen day, period and grouping, and shows one indicator of it as a
 * chart. Changes to the picker, the grouping or the consent, and coming back to the page, lead to
 * Refresh, which reads from the server; choosing an indicator, new tags or another language only
 * draw again through ShowIndicator. RefreshAsync updates the fields, UpdateIndicatorTabs derives
 * the tabs from them, and ShowIndicator draws from them, so the fields must be set before either
 * is called.
 */
using Avalonia;
using Avalonia.Controls;
using Tovin.Calendar;

namespace Tovin.Wellbeing;

/// <summary>What the user did and felt in a day, a week or up to a year, one indicator at a time.</summary>
public partial class MenuWidgetActivityReport : MenuWidgetBase, ITextLocalizer
{
    private const string Id = "MenuWidgetActivityReport_";
    private const double OutdatedOpacity = 0.4;

    /// <summary>What the page leaves free above and below its content in a roomy window.</summary>
    private const double RoomyMargins = 48;

    private readonly AppManager _app = AppManager.instance!;
    private readonly Latest _refreshRoutine;
    /// <summary>
    /// Null before the first answer and again after a failed reading; _isLoading tells the two
    /// apart.
    /// </summary>
    private WellnessSummary? _summary;
    /// <summary>
    /// The period of the bars on screen, which lags behind selectedPeriod until an answer arrives.
    /// A click on a bar must go by this one.
    /// </summary>
    private WellnessPeriod _shownPeriod = WellnessPeriod.Week;
    private List<string> _indicatorNames = [];
    /// <summary>
    /// Either null or one of _indicatorNames.
    /// </summary>
    private string? _selectedIndicatorName;
    private string _activityGrouping = "tag";
    private bool _isLoading = true;

    public MenuWidgetActivityReport()
    {
        InitializeComponent();
        // Must exist before the handlers below are hooked up, since Refresh runs through it.
        _refreshRoutine = new Latest(lifetime);
        GuideAnchors.Register(this, "Period", _picker.tabs);
        GuideAnchors.Register(this, "Indicators", _indicatorScrollBase);
        GuideAnchors.RegisterList(this, "Chart", _cardsParent);
        InitPicker();
        InitActivityGroupingTabs();
        _card.onBarClicked += ZoomInToBar;
        _app.userManager.onWellnessConsentChanged.Listen(lifetime, _ => Refresh());
        // Tags only change the colours of the bars, so drawing again is enough.
        _app.userManager.tags.onChanged.Listen(lifetime, ShowIndicator);
    }

    /// <summary>What was done on another screen meanwhile is in the bars when the user comes back.</summary>
    public override void Activation()
    {
        base.Activation();
        Refresh();
    }

    public void OnLanguageChanged() => ShowIndicator();

    protected override void OnPropertyChanged(AvaloniaPropertyChangedEventArgs change)
    {
        base.OnPropertyChanged(change);
        if (change.Property == BoundsProperty)
            Fit(Layout.GetShape(this) == WindowShape.Roomy);
    }

    /// <summary>
    /// Moves the companion panel beside the content in a roomy window and into it otherwise. In a
    /// roomy window 900 high, the cards take at least 852.
    /// </summary>
    private void Fit(bool isRoomy)
    {
        _cardsParent.MinHeight = isRoomy ? Math.Max(0, Bounds.Height - RoomyMargins) : 0;
        var place = isRoomy ? _context : _contentRoot;
        // Bounds change with every resize, but the panel moves only when its place differs.
        if (_companion.Parent == place)
            return;
        ((Panel)_companion.Parent!).Children.Remove(_companion);
        // A control can have only one parent in Avalonia, so it had to leave the old panel first.
        place.Children.Add(_companion);
    }

    private void InitActivityGroupingTabs()
    {
        _activityGroupingScrollBase.InitElems([new("tag", Id + "ActivityGrouping_Tag"), new("category", Id + "ActivityGrouping_Category")], tab =>
        {
            // Pressing the tab that is already in force reads nothing again.
            if (tab.id == _activityGrouping)
                return;
            _activityGrouping = tab.id;
            Refresh();
        });
        _activityGroupingScrollBase.SetElemSelected(_activityGrouping);
    }

    private void Refresh() => _refreshRoutine.Run(RefreshAsync);

    private async Task RefreshAsync(CancellationToken replaced)
    {
        // Kept from before the wait, as the picker may have moved on by the time the answer is
        // here.
        var period = selectedPeriod;
        var call = new WebServiceApiWellnessSummary(anchorDate, period.ToApiString(), _activityGrouping);
        var reading = _app.LoadQuietlyAsync(() => call.ReadAsync(replaced), lifetime); // the server works while the tabs are laid out
        (_isLoading, _card.Opacity) = (true, OutdatedOpacity);
        UpdateIndicatorTabs();
        // An old chart stays visible, dimmed, while the new one loads. Only without a chart, or
        // when the tabs have just lost the selected indicator, is the display brought up to date
        // at once.
        if (!_card.HasData || _selectedIndicatorName == null)
            ShowIndicator();
        var summary = await reading;
        // Stops a run that was replaced while it waited, before its answer can overwrite the
        // fields.
        replaced.ThrowIfCancellationRequested();
        (_summary, _isLoading, _card.Opacity) = (summary, false, 1);
        // Needed a second time, because without a known consent the tabs depend on the report that
        // has just come.
        UpdateIndicatorTabs();
        if (summary != null)
        {
            var asked = $"date={anchorDate:yyyy-MM-dd} period={period} grouping={_activityGrouping}";
            AppLog.Info($"[ActivityReport] got {summary.indicators.Count} indicators for {asked}");
            _shownPeriod = period;
            // Keeps the user's choice if the report has it; otherwise takes the first tab with
            // data, or null if there is none.
            if (!summary.indicators.ContainsKey(_selectedIndicatorName ?? ""))
                _selectedIndicatorName = _indicatorNames.Find(summary.indicators.ContainsKey);
        }
        ShowIndicator();
    }

    /// <summary>While the consent is not known the report itself tells it: the server answers with nothing else.</summary>
    private void UpdateIndicatorTabs()
    {
        var consent = _app.userManager.wellnessConsent;
        // The consent decides if it is known, then the last report; with neither, the present tabs
        // stay.
        var names = WellnessIndicator.AllNames
            .Where(name => consent?.IsEnabled(name) ?? _summary?.indicators.ContainsKey(name) ?? _indicatorNames.Contains(name))
            .ToList();
        // Leaves the tabs alone when the names are the same, instead of building them anew on each
        // refresh.
        if (names.SequenceEqual(_indicatorNames))
            return;
        _indicatorNames = names;
        _indicatorScrollBase.InitElems(names.Select(name => new ScrollTabElem(name, IndicatorTexts.IndicatorLocKey(name))), tab =>
        {
            _selectedIndicatorName = tab.id;
            ShowIndicator();
        });
        if (!names.Contains(_selectedIndicatorName ?? ""))
            _selectedIndicatorName = null;
        _indicatorScrollBase.SetElemSelected(_selectedIndicatorName ?? "");
    }

    private void ShowIndicator()
    {
        var name = _selectedIndicatorName;
        // Asked before the card is filled again, because clearing its bars takes the focus away
        // with them.
        var hadKeyboard = _card.IsKeyboardFocusWithin || _notice.IsKeyboardFocusWithin;
        _indicatorScrollBase.IsVisible = _indicatorNames.Count > 0;
        _indicatorScrollBase.SetElemSelected(name ?? "");
        (_head.IsVisible, _title.Text) = (name != null, IndicatorTexts.TitleFor(name ?? ""));
        _activityGroupingContainer.IsVisible = name == WellnessIndicator.NAME_ACTIVITY_TYPE;
        _card.SetIndicator(_summary?.indicators.GetValueOrDefault(name ?? ""));
        // A failed reading offers Refresh as a way to try again; otherwise a notice appears only
        // where there is no chart.
        if (!_isLoading && _summary == null)
            _notice.ShowFailure(Refresh, GetNoticeId());
        else
            _notice.Show(_card.HasData ? null : GetNoticeId());
        // If the chart is gone, the keyboard user goes on from the picker; if there are bars, the
        // card has seen to the focus itself.
        if (hadKeyboard && !_card.HasData)
            _picker.FocusLabel();
    }

    /// <summary>Why there is no chart.</summary>
    private string GetNoticeId() => _isLoading ? "Global_Loading"
        : _summary == null ? "Social_Error_Generic"
        : _indicatorNames.Count == 0 ? Id + "NoConsent"
        : Id + "Empty";
}
