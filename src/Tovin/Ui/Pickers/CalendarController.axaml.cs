/*
 * Lets the user choose a day, either in a grid of one month or in a second view with a typed date
 * and wheels for month and year. Clicks, keys and the typed date go through Select, which notes
 * the day of the month and calls Choose; Choose stores the date, redraws through ShowMonth and
 * raises OnDateSelect. A wheel goes straight to Choose when a date is set, and otherwise just
 * changes the month. Browsing moves _shown and leaves _date alone. SetDateTime sets the date from
 * outside without raising the event.
 */
using Avalonia;
using Avalonia.Automation;
using Avalonia.Controls;
using Avalonia.Input;
using Avalonia.Layout;
using FluentIcons.Common;

namespace Tovin.Ui;

/// <summary>A month to choose a day from. Behind its name, far dates are typed or reached with two wheels.</summary>
public partial class CalendarController : UserControl, ITextLocalizer, SkinnedInputDate.IValueChanged
{
    public const int FirstYear = 1900;
    public const int LastYear = 2199;

    private const int DaysInWeek = 7;
    /// <summary>
    /// Six weeks, because a month of 31 days that begins on a Sunday needs 6 + 31 = 37 cells, more
    /// than five rows hold.
    /// </summary>
    private const int Cells = 6 * DaysInWeek;

    private static readonly DateTime FirstDay = new(FirstYear, 1, 1);
    private static readonly DateTime LastDay = new(LastYear, 12, 31);

    private DateTime? _date;
    /// <summary>
    /// ShowMonth keeps this at midnight on the first of the month, which the month arithmetic and
    /// the cell lookup in focusedDay rely on.
    /// </summary>
    private DateTime _shown;
    /// <summary>
    /// Day of the month that the wheels aim for. From 31 January the wheel gives 28 February 2023
    /// and then 31 March, because OnWheelTurned shortens the date but not this number.
    /// </summary>
    private int _wantedDay;
    private WheelSteps _scrolled;

    public CalendarController()
    {
        InitializeComponent();
        (_years.Minimum, _years.Maximum) = (FirstYear, LastYear);
        for (var i = 0; i < DaysInWeek; i++)
            _weekDays.Children.Add(new TextBlock { Classes = { "Caption", "soft" }, HorizontalAlignment = HorizontalAlignment.Center });
        for (var i = 0; i < Cells; i++)
        {
            var cell = new CalendarDay();
            // The cells are reused for every month, so the handler reads the cell's date at the
            // moment of the click.
            cell.Click += (_, _) => Select(cell.date);
            _days.Children.Add(cell);
        }
        _days.KeyDown += OnDaysKeyDown;
        _days.TextInput += OnDaysTextInput;
        _days.PointerWheelChanged += OnDaysScrolled;
        _previous.Click += (_, _) => Browse(-1);
        _next.Click += (_, _) => Browse(1);
        _monthButton.Click += (_, _) => OnMonthClicked();
        _months.OnUserChange(_ => OnWheelTurned());
        _years.OnUserChange(_ => OnWheelTurned());
        _typedDate.ValueChangedCallback.AddListener(this);
        L.AddTextLocalizerListener(this);
        // Must come before OnLanguageChanged, which draws the month held here; the default would
        // be January of year 1.
        _shown = Clock.Now;
        OnLanguageChanged();
    }

    /// <summary>Told of every day that the user chooses.</summary>
    public event Action<DateTime>? OnDateSelect;

    /// <summary>The day that takes the keyboard.</summary>
    internal CalendarDay focusedDay => cells.FirstOrDefault(cell => cell.date == (_date ?? Clock.Now.Date)) ?? cells.First(cell => cell.date == _shown);

    private IEnumerable<CalendarDay> cells => _days.Children.Cast<CalendarDay>();

    /// <summary>Shows a date; none shows the present month with nothing chosen.</summary>
    public void SetDateTime(DateTime? date)
    {
        // A comparison with null is false, so no date and a date outside the range both end as
        // null, and the present month is shown.
        _date = date >= FirstDay && date <= LastDay ? date : null;
        _wantedDay = date?.Day ?? 1;
        ShowMonth(_date ?? Clock.Now);
    }

    /// <summary>Whether nothing half typed is left. If there is, it says so.</summary>
    public bool Validate() => !monthAndYearPicker.IsVisible || _typedDate.Validate();

    public void OnLanguageChanged()
    {
        _months.Format = month => AccessibilityLabels.Capitalize(AccessibilityLabels.culture.DateTimeFormat.GetMonthName(month));
        // Draws the title and, if the grid is visible, its weekday names again in the new
        // language.
        ShowMonth(_shown);
    }

    protected override void OnPropertyChanged(AvaloniaPropertyChangedEventArgs change)
    {
        base.OnPropertyChanged(change);
        if (change.Property == Layout.HasLargeTextProperty)
            ShowMonth(_shown);
    }

    void SkinnedInputDate.IValueChanged.OnDateValueChanged(SkinnedInputDate input, int day, int month, int year) =>
        Select(new DateTime(year, month, day));

    private void Select(DateTime date)
    {
        _wantedDay = date.Day;
        Choose(date);
    }

    private void Choose(DateTime date)
    {
        _date = date;
        // Redrawing gives the cells other dates, so the focus must move afterwards to the cell
        // that now holds the chosen day. It moves only if the grid had it, so that typing or
        // turning a wheel does not lose the focus.
        ShowMonth(date);
        if (_days.IsKeyboardFocusWithin)
            focusedDay.Focus(NavigationMethod.Directional);
        OnDateSelect?.Invoke(date);
    }

    private void Browse(int months)
    {
        var month = _shown.AddMonths(months);
        // Scrolling gets here even when the arrow buttons are disabled, so the range is checked
        // again.
        if (month >= FirstDay && month <= LastDay)
            ShowMonth(month);
    }

    private void ShowMonth(DateTime day)
    {
        _shown = new DateTime(day.Year, day.Month, 1);
        _previous.IsEnabled = _shown > FirstDay;
        // From 1 December 2199 the next month would be 1 January 2200, past LastDay, so the button
        // goes off.
        _next.IsEnabled = _shown.AddMonths(1) <= LastDay;
        var name = AccessibilityLabels.Capitalize(_shown.ToString("MMMM yyyy", AccessibilityLabels.culture));
        _monthButton.Content = UITextStyleManager.isLarge ? AccessibilityLabels.Capitalize(_shown.ToString("MMM yyyy", AccessibilityLabels.culture)) : name;
        AutomationProperties.SetName(_monthButton, $"{name}, {L.Get("PopupCalendar_MonthAndYear")}");
        ShowOnWheels();
        // The hidden grid is left as it was; ShowMonthAndYearPicker calls ShowMonth again once it
        // is visible.
        if (_month.IsVisible)
            ShowDays();
    }

    private void ShowDays()
    {
        var names = AccessibilityLabels.culture.DateTimeFormat;
        var today = Clock.Now.Date;
        // The grid begins on the Monday on or before the first, so its leading cells may belong to
        // the month before.
        var first = GetMonday(_shown);
        for (var i = 0; i < DaysInWeek; i++)
            ((TextBlock)_weekDays.Children[i]).Text = AccessibilityLabels.Capitalize(names.GetShortestDayName(first.AddDays(i).DayOfWeek));
        foreach (var (i, cell) in cells.Index())
            cell.Show(first.AddDays(i), _shown.Month, today, _date);
    }

    private void ShowOnWheels()
    {
        _months.SetValue(_shown.Month);
        _years.SetValue(_shown.Year);
        // Zeros stand for no date in the typed field.
        var (day, month, year) = (_date?.Day ?? 0, _date?.Month ?? 0, _date?.Year ?? 0);
        if ((_typedDate.Day, _typedDate.Month, _typedDate.Year) != (day, month, year)) // what is being typed stays as it is
            _typedDate.SetValue(day, month, year);
    }

    private void OnMonthClicked()
    {
        ShowMonthAndYearPicker(!monthAndYearPicker.IsVisible);
        if (monthAndYearPicker.IsVisible)
            _typedDate.Type();
    }

    internal void ShowMonthAndYearPicker(bool show)
    {
        // Read while the month is still visible, since layout gives a hidden control no room.
        if (show)
            monthAndYearPicker.Height = _month.Bounds.Height; // the popup keeps its size
        monthAndYearPicker.IsVisible = show;
        _month.IsVisible = _previous.IsVisible = _next.IsVisible = !show;
        Look.SetEndIcon(_monthButton, show ? Symbol.ChevronUp : Symbol.ChevronDown);
        // Comes after the visibility is set, because ShowMonth skips the days while the grid is
        // hidden.
        ShowMonth(_shown);
    }

    /// <summary>The chosen day goes along to the other month. The 31st stays wanted while the wheel passes shorter months.</summary>
    private void OnWheelTurned()
    {
        var (year, month) = ((int)_years.Value, (int)_months.Value);
        if (_date == null)
            ShowMonth(new DateTime(year, month, 1));
        else
            Choose(new DateTime(year, month, Math.Min(_wantedDay, DateTime.DaysInMonth(year, month))));
    }

    private void OnDaysKeyDown(object? sender, KeyEventArgs e)
    {
        if (e.Source is not CalendarDay { date: var day })
            return;
        // AddMonths shortens the day where it must: Page Down on 31 January 2023 gives 28
        // February, and Select then makes 28 the wanted day.
        DateTime? next = e.Key switch
        {
            Key.Left => day.AddDays(-1),
            Key.Right => day.AddDays(1),
            Key.Up => day.AddDays(-DaysInWeek),
            Key.Down => day.AddDays(DaysInWeek),
            Key.PageUp => day.AddMonths(e.KeyModifiers == KeyModifiers.Shift ? -12 : -1),
            Key.PageDown => day.AddMonths(e.KeyModifiers == KeyModifiers.Shift ? 12 : 1),
            Key.Home => GetMonday(day),
            Key.End => GetMonday(day).AddDays(DaysInWeek - 1),
            _ => null,
        };
        if (next == null)
            return;
        // Handled even when the target is out of range, so that at the edge the key does not go on
        // to move something else.
        e.Handled = true;
        if (next >= FirstDay && next <= LastDay)
            Select(next.Value);
    }

    private void OnDaysScrolled(object? sender, PointerWheelEventArgs e)
    {
        // A positive count of steps goes back in time, hence the minus.
        Browse(-_scrolled.Add(e));
        e.Handled = true;
    }

    /// <summary>Who begins to type on a day types a date.</summary>
    private void OnDaysTextInput(object? sender, TextInputEventArgs e)
    {
        // Matches a text of exactly one character, a digit from 0 to 9; other input is left to go
        // on.
        if (e.Text is not [>= '0' and <= '9'])
            return;
        e.Handled = true;
        ShowMonthAndYearPicker(true);
        _typedDate.Type(e.Text);
    }

    /// <summary>
    /// DayOfWeek counts from Sunday = 0, so adding 6 modulo 7 gives the days since Monday.
    /// Wednesday 1 May 2024: (3 + 6) % 7 = 2, which leads to 29 April. A Sunday goes back 6 days.
    /// </summary>
    private static DateTime GetMonday(DateTime day) => day.AddDays(-(((int)day.DayOfWeek + 6) % DaysInWeek));
}
