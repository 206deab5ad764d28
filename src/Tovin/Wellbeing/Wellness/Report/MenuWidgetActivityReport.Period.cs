using static Tovin.Ui.AccessibilityLabels;

namespace Tovin.Wellbeing;

/// <summary>Which time the report is about.</summary>
public partial class MenuWidgetActivityReport
{
    /// <summary>The period or the day around which it lies has changed.</summary>
    public Signal onPeriodChanged { get; } = new();

    public WellnessPeriod selectedPeriod => _picker.period;

    /// <summary>A day of the period, never later than today.</summary>
    public DateTime anchorDate => _picker.anchor;

    public static string FormatPeriodRange(WellnessPeriod period, DateTime anchor) => period switch
    {
        WellnessPeriod.Day => LongDate(anchor),
        WellnessPeriod.Week => $"{MediumDay(SnapToMonday(anchor))} – {MediumDate(SnapToMonday(anchor).AddDays(6))}",
        WellnessPeriod.Month => Capitalize(anchor.ToString("MMMM yyyy", culture)),
        WellnessPeriod.SixMonths => string.Create(culture, $"{anchor.AddMonths(-5):MMM yyyy} – {anchor:MMM yyyy}"),
        WellnessPeriod.Year => $"{anchor.Year}",
        _ => anchor.ToString("d", culture),
    };

    /// <summary>For large text: a day or week of this year says no more than it must, and so keeps to one line.</summary>
    public static string FormatBriefRange(WellnessPeriod period, DateTime anchor)
    {
        var (monday, sunday) = (SnapToMonday(anchor), SnapToMonday(anchor).AddDays(6));
        var isEnglish = culture.TwoLetterISOLanguageName == "en";
        return (anchor.Year == Clock.Now.Year, period) switch
        {
            (true, WellnessPeriod.Day) => BriefDay(anchor),
            (true, WellnessPeriod.Week) when monday.Month == sunday.Month =>
                isEnglish ? $"{MediumDay(monday)} – {sunday.Day}" : $"{monday.Day} – {MediumDay(sunday)}",
            _ => FormatPeriodRange(period, anchor),
        };
    }

    private static DateTime SnapToMonday(DateTime date) => WellnessPeriod.Week.GetFirstDay(date);

    private void InitPicker()
    {
        _picker.InitTabs(period => $"{Id}Period_{period}");
        _picker.onChanged += () =>
        {
            onPeriodChanged.Raise();
            Refresh();
        };
    }

    /// <summary>Goes by the bars that are seen, which may still be those of another tab.</summary>
    private void ZoomInToBar(DateTime bucket)
    {
        if (_shownPeriod == WellnessPeriod.Year)
            _picker.GoTo(WellnessPeriod.Month, bucket.AddDays(1 - bucket.Day));
        else if (_shownPeriod == WellnessPeriod.SixMonths)
            _picker.GoTo(WellnessPeriod.Week, SnapToMonday(bucket));
        else if (_shownPeriod != WellnessPeriod.Day)
            _picker.GoTo(WellnessPeriod.Day, bucket);
    }
}
