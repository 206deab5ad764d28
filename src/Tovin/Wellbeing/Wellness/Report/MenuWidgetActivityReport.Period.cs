using static Tovin.Wellbeing.IndicatorTexts;

namespace Tovin.Wellbeing;

/// <summary>Which time the report is about.</summary>
public partial class MenuWidgetActivityReport : SkinnedInputDate.IValueChanged
{
    /// <summary>The period or the day around which it lies has changed.</summary>
    public Signal onPeriodChanged { get; } = new();

    public WellnessPeriod selectedPeriod { get; private set; } = WellnessPeriod.Week;

    /// <summary>A day of the period, never later than today.</summary>
    public DateTime anchorDate { get; private set; } = Clock.Now.Date;

    public static string FormatPeriodRange(WellnessPeriod period, DateTime anchor) => period switch
    {
        WellnessPeriod.Day => anchor.ToString("d MMMM yyyy", dates),
        WellnessPeriod.Week => string.Create(dates, $"{SnapToMonday(anchor):d MMM} – {SnapToMonday(anchor).AddDays(6):d MMM yyyy}"),
        WellnessPeriod.Month => dates.TextInfo.ToTitleCase(anchor.ToString("MMMM yyyy", dates)),
        WellnessPeriod.SixMonths => string.Create(dates, $"{anchor.AddMonths(-5):MMM yyyy} – {anchor:MMM yyyy}"),
        WellnessPeriod.Year => $"{anchor.Year}",
        _ => anchor.ToString("d", dates),
    };

    void SkinnedInputDate.IValueChanged.OnDateValueChanged(SkinnedInputDate input, int day, int month, int year)
    {
        if (day > 0 && month > 0 && year > 0)
            GoTo(selectedPeriod, new DateTime(year, month, day));
    }

    private static DateTime SnapToMonday(DateTime date) => date.AddDays(-ConvertTools.ToMondayIdx(date.DayOfWeek));

    private void InitAnchorBar()
    {
        var periods = Enum.GetValues<WellnessPeriod>().ToDictionary(period => period.ToApiString());
        _periodScrollBase.InitElems(periods.Select(period => new ScrollTabElem(period.Key, $"{Id}Period_{period.Value}")), tab =>
        {
            if (periods[tab.id] != selectedPeriod)
                GoTo(periods[tab.id], Clock.Now.Date);
        });
        _anchorPrevButton.Click += (_, _) => ShiftAnchor(-1);
        _anchorNextButton.Click += (_, _) => ShiftAnchor(1);
        _anchorLabelButton.Click += (_, _) => _app.popupManager.OpenPopup<PopupCalendar>().SetDatePicker(this, anchorDate);
        _app.onMinute.Listen(lifetime, () => _anchorNextButton.IsVisible = anchorDate < Clock.Now.Date); // after midnight there is a next day
        UpdateAnchorLabel();
    }

    private void ShiftAnchor(int direction) => GoTo(selectedPeriod, selectedPeriod.Shift(anchorDate, direction));

    /// <summary>Goes by the bars that are seen, which may still be those of another tab.</summary>
    private void ZoomInToBar(DateTime bucket)
    {
        if (_shownPeriod == WellnessPeriod.Year)
            GoTo(WellnessPeriod.Month, bucket.AddDays(1 - bucket.Day));
        else if (_shownPeriod == WellnessPeriod.SixMonths)
            GoTo(WellnessPeriod.Week, SnapToMonday(bucket));
        else if (_shownPeriod != WellnessPeriod.Day)
            GoTo(WellnessPeriod.Day, bucket);
    }

    private void GoTo(WellnessPeriod period, DateTime date)
    {
        var anchor = (date < Clock.Now ? date : Clock.Now).Date;
        if ((period, anchor) == (selectedPeriod, anchorDate))
            return;
        (selectedPeriod, anchorDate) = (period, anchor);
        UpdateAnchorLabel();
        AccessibilityManager.Announce(FormatPeriodRange(period, anchor), nameof(anchorDate));
        onPeriodChanged.Raise();
        Refresh();
    }

    private void UpdateAnchorLabel()
    {
        _periodScrollBase.SetElemSelected(selectedPeriod.ToApiString());
        _anchorLabelButton.Content = FormatPeriodRange(selectedPeriod, anchorDate);
        if (anchorDate < Clock.Now.Date)
            _anchorNextButton.IsVisible = true;
        else
            _anchorNextButton.HideKeepingFocusIn(_anchorLabelButton);
    }
}
