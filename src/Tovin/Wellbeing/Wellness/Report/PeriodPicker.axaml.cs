using Avalonia.Controls;

namespace Tovin.Wellbeing;

/// <summary>Chooses a day, a week or up to a year that has begun: tabs for its length, arrows and a calendar for its place.</summary>
public partial class PeriodPicker : UserControl, SkinnedInputDate.IValueChanged, ITextLocalizer
{
    private readonly AppManager _app = AppManager.instance!;

    public PeriodPicker()
    {
        InitializeComponent();
        _anchorPrevButton.Click += (_, _) => GoTo(period, period.Shift(anchor, -1));
        _anchorNextButton.Click += (_, _) => GoTo(period, period.Shift(anchor, 1));
        _anchorLabelButton.Click += (_, _) => _app.popupManager.OpenPopup<PopupCalendar>().SetDatePicker(this, anchor);
        L.AddTextLocalizerListener(this);
        this.WhileAttached(lifetime => Clock.onDayChanged.Listen(lifetime, () =>
        {
            Show(period, anchor);
            onChanged?.Invoke();
        }));
    }

    /// <summary>The user has gone to another period, or the clocks to another day: then there may be a next page, and the days may be counted otherwise.</summary>
    public event Action? onChanged;

    public WellnessPeriod period { get; private set; } = WellnessPeriod.Week;

    /// <summary>A day of the period, never later than today.</summary>
    public DateTime anchor { get; private set; } = Clock.Now.Date;

    /// <summary>The user has pressed a tab, be it the one that was chosen.</summary>
    public bool hasPickedTab { get; private set; }

    public Control tabs => _periodScrollBase;

    private string range => MenuWidgetActivityReport.FormatPeriodRange(period, anchor);

    /// <param name="textIdOf">The name of each tab.</param>
    public void InitTabs(Func<WellnessPeriod, string> textIdOf)
    {
        var periods = Enum.GetValues<WellnessPeriod>().ToDictionary(one => one.ToApiString());
        _periodScrollBase.InitElems(periods.Select(one => new ScrollTabElem(one.Key, textIdOf(one.Value))), tab =>
        {
            hasPickedTab = true;
            if (periods[tab.id] != period)
                GoTo(periods[tab.id], Clock.Now);
        });
        Show(period, anchor);
    }

    /// <summary>Shows the period around a day, without telling anybody.</summary>
    public void Show(WellnessPeriod length, DateTime day)
    {
        (period, anchor) = (length, (day < Clock.Now ? day : Clock.Now).Date);
        _periodScrollBase.SetElemSelected(period.ToApiString());
        UpdateAnchorLabel();
    }

    /// <summary>The same as a choice of the user.</summary>
    public void GoTo(WellnessPeriod length, DateTime day)
    {
        var former = (period, anchor);
        Show(length, day);
        if ((period, anchor) == former)
            return;
        AccessibilityManager.Announce(range, nameof(anchor));
        onChanged?.Invoke();
    }

    public void FocusLabel() => _anchorLabelButton.Focus();

    public void OnLanguageChanged() => UpdateAnchorLabel();

    void SkinnedInputDate.IValueChanged.OnDateValueChanged(SkinnedInputDate input, int day, int month, int year)
    {
        if (day > 0 && month > 0 && year > 0)
            GoTo(period, new DateTime(year, month, day));
    }

    private void UpdateAnchorLabel()
    {
        _anchorLabelButton.Content = AccessibilityLabels.KeepDatesWhole(
            UITextStyleManager.isLarge ? MenuWidgetActivityReport.FormatBriefRange(period, anchor) : range);
        _anchorNextButton.ShowOnlyIf(period.GetFirstDay(anchor) < period.GetFirstDay(Clock.Now), _anchorLabelButton);
    }
}
