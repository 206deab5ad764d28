using Avalonia;
using Avalonia.Controls;
using static Tovin.Calendar.CalendarManager;

namespace Tovin.Calendar;

/// <summary>One page of the agenda: a day or a week as an hour grid, a month as day cells, a year as small months.</summary>
public partial class AgendaContainer : UserControl, ITextLocalizer
{
    private const int DaysInWeek = 7;
    private const double AddButtonRoom = 64;

    private DateTime _date;
    private Period? _period;
    private Period? _filledPeriod;
    private bool _isStale;
    private bool _isNewDate;
    private double _hourZoom = 1;
    private double _gridZoom = 1;

    public AgendaContainer()
    {
        InitializeComponent();
        for (var day = 0; day < DaysInWeek; day++)
            _allDayRoot.Children.Add(new StackPanel { Spacing = 4, Margin = new Thickness(3, 0, 2, 0) });
        _blocs.hours = _hours;
        _hourScroll.ScrollChanged += OnHoursScrolled;
        drag = new AgendaBlocDrag(this);
        var finger = new SlideableButton(_hours);
        finger.onClick += OnGridClicked;
        finger.onMoveStart += OnGridClicked;
        this.WhileAttached(lifetime =>
        {
            L.AddTextLocalizerListener(this, lifetime);
            UISkinManager.onSkinChanged.Listen(lifetime, MakeStale);
            AppManager.instance!.userManager.tags.onChanged.Listen(lifetime, MakeStale);
            MakeStale();
        });
    }

    /// <summary>A day of the month page was chosen.</summary>
    public event Action<DateTime>? onDayClicked;

    /// <summary>A month of the year page was chosen; told with its first day.</summary>
    public event Action<DateTime>? onMonthClicked;

    /// <summary>An event was chosen: its card is to open.</summary>
    public event Action<CalendarItem>? onEventClicked;

    /// <summary>A free place of the hour grid was tapped; told with its day and its second of that day.</summary>
    public event Action<DateTime, double>? onTimeClicked;

    /// <summary>The arrow keys or a carried event left the page backwards: the page before is to be shown on it.</summary>
    public event Action? onPrev;

    /// <summary>The arrow keys or a carried event left the page forwards: the next page is to be shown on it.</summary>
    public event Action? onNext;

    internal AgendaBlocDrag drag { get; }

    public static bool IsHourly(Period period) => period is Period.Day or Period.Week;

    /// <summary>Shows what the calendar holds for a date. It is drawn with the next frame, on a hidden page when it appears.</summary>
    public void ShowDate(DateTime date, Period period)
    {
        (_date, _period) = (date, period);
        MakeStale();
    }

    /// <summary>Stretches the hours of a day or week; the hour at the top stays there.</summary>
    public void SetHourZoom(float zoom)
    {
        if (_hourZoom == zoom)
            return;
        _hourZoom = zoom;
        MakeStale();
    }

    /// <summary>Enlarges the cells of a month or year.</summary>
    public void SetGridZoom(float zoom)
    {
        if (_gridZoom == zoom)
            return;
        _gridZoom = zoom;
        InvalidateMeasure();
    }

    /// <summary>While two fingers zoom, neither of them moves the page.</summary>
    public void SetPanLocked(bool locked) => _hourScroll.PanLocked = _monthScroll.PanLocked = _yearRoot.PanLocked = locked;

    public void OnLanguageChanged() => MakeStale();

    protected override void OnPropertyChanged(AvaloniaPropertyChangedEventArgs change)
    {
        base.OnPropertyChanged(change);
        if (change.Property == FontSizeProperty || change.Property == FontWeightProperty || change.Property == Layout.CoveredProperty)
            MakeStale();
    }

    /// <summary>The page is filled here: however often a date is asked for, it is only drawn once a frame and never while hidden.</summary>
    protected override Size MeasureOverride(Size availableSize)
    {
        if (_isStale && _period != null)
            Fill(_period.Value);
        Fit(availableSize);
        return base.MeasureOverride(availableSize);
    }

    protected override Size ArrangeOverride(Size finalSize)
    {
        var size = base.ArrangeOverride(finalSize);
        if (_isNewDate && _filledPeriod == Period.Month)
            RevealToday();
        else if (_hourlyRoot.IsVisible)
            PlaceHours(_isNewDate);
        _isNewDate = false;
        return size;
    }

    /// <summary>What the navigation bar and the add button cover can be scrolled up from under them.</summary>
    private void Fit(Size page)
    {
        var foot = Layout.GetCovered(this) + Edge;
        ((Control)_hourScroll.Content!).Margin = new Thickness(0, 0, 0, foot + AddButtonRoom);
        _monthGridRoot.Margin = new Thickness(Edge, 0, Edge, foot);
        _yearGridRoot.Margin = new Thickness(Edge, Edge, Edge, foot);
        var visible = page.WithHeight(Math.Max(0, page.Height - foot));
        _allDayScroll.MaxHeight = visible.Height * AllDayShare;
        FitMonth(visible);
        FitYear(visible);
    }

    private void MakeStale()
    {
        _isStale = true;
        InvalidateMeasure();
    }

    /// <summary>A carried event stays under the pointer.</summary>
    private void OnNewDate(bool isFirst)
    {
        _isNewDate = true;
        if (drag.move != null)
            KeepHours();
        else if (!isFirst)
            _hoursAtTop = null;
    }

    private void Fill(Period period)
    {
        var (formerFirstDay, isSamePeriod) = (firstDay, period == _filledPeriod);
        (_isStale, _filledPeriod, firstDay) = (false, period, GetFirstDate(_date, period));
        if (!isSamePeriod || firstDay != formerFirstDay)
            OnNewDate(isFirst: formerFirstDay == default);
        _hourlyRoot.IsVisible = IsHourly(period);
        _monthRoot.IsVisible = period == Period.Month;
        _yearRoot.IsVisible = period == Period.Year;
        if (period == Period.Month)
            FillMonth();
        else if (period == Period.Year)
            FillYear();
        else
            FillDays(period);
        drag.OnPageFilled(formerFirstDay, isSamePeriod);
    }
}
