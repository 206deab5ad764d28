using System.Globalization;
using Avalonia.Controls;
using static Tovin.Ui.SkinnedInputDate;
using static Tovin.Ui.UISkinDefinition;

namespace Tovin.Ui;

/// <summary>A date, changed in the calendar.</summary>
public class FieldLabeledDate : Field, IValueChanged, IErrorDetected, IOpenDate
{
    private static readonly CultureInfo French = CultureInfo.GetCultureInfo("fr-FR");

    private SkinnedInputDate.Error _state;
    private (int Day, int Month, int Year) _chosen;
    private bool _wasEmpty;

    public FieldLabeledDate()
    {
        Content = input;
        input.ValueChangedCallback.AddListener(this);
        input.OpenDateCallback.AddListener(this);
        input.ErrorDetectedCallback.AddListener(this);
        OpenOnDigit(input.m_datePickerButton);
    }

    /// <summary>The user chose another day, month and year; all three are -1 when the input reports an error.</summary>
    public event Action<FieldLabeledDate, int, int, int>? onValueChanged;

    public int Day { get; private set; }

    public int Month { get; private set; }

    public int Year { get; private set; }

    /// <summary>Whether a day before today is refused.</summary>
    public bool DisablePastDates { get; set; }

    public SkinnedInputDate input { get; } = new();

    public bool isValid => _state == SkinnedInputDate.Error.None;

    public DateTime DateTime => new(Year, Month, Day);

    /// <summary>Milliseconds from 1970 to the beginning of the day.</summary>
    public long TimeStamp => UtilsDateFormat.GetTimestampFromUnixEpoch(DateTime);

    /// <summary>The date in the short form of the language.</summary>
    public string DateString => UtilsDateFormat.GetDatePattern(UtilsDateFormat.DatePattern.SHORTDATE)
        .Replace("$day", $"{Day:D2}").Replace("$month", $"{Month:D2}").Replace("$yearMin", $"{Year:D4}");

    public override string? words => Date != null ? DateString : null;

    protected override Control Target => input.m_datePickerButton;

    /// <summary>The date shown, none while the field is empty or the calendar has no such day.</summary>
    private DateTime? Date =>
        input.Year is >= CalendarController.FirstYear and <= CalendarController.LastYear && input.Month is >= 1 and <= 12
        && input.Day >= 1 && input.Day <= DateTime.DaysInMonth(input.Year, input.Month)
            ? new DateTime(input.Year, input.Month, input.Day)
            : null;

    /// <summary>Shows a date, or none for a day of 0, without telling the owner.</summary>
    public void SetValue(int day, int month, int year) => Show(day, month, year, day > 0 ? Error.None : Error.NotCompleted);

    /// <summary>Shows the date of a French text, 1 January 2000 when there is none in it.</summary>
    public void SetValue(string? text)
    {
        if (!DateTime.TryParse(text, French, out var date))
            date = new DateTime(2000, 1, 1);
        SetValue(date.Day, date.Month, date.Year);
    }

    public void SetColor(SkinColorDefinitions color) => input.m_datePickerButton.Foreground = UISkinManager.GetBrush(color);

    /// <summary>Opens the calendar.</summary>
    public void OnDateButtonClicked(SkinnedInputDate input)
    {
        if (Locked)
            return;
        var calendar = Shell.current!.popups.OpenPopup<PopupCalendar>();
        (_wasEmpty, _chosen) = (Date == null, default);
        calendar.SetDatePicker(this, Date);
        calendar.onClosed += OnCalendarClosed;
    }

    /// <summary>A day was chosen in the calendar, or a choice taken back; all three are 0 when the field was empty before.</summary>
    public void OnDateSelect(int day, int month, int year)
    {
        SetValue(day, month, year);
        if (DisablePastDates && Date is { } date && date < Clock.Now.Date)
        {
            var today = Clock.Now;
            Show(today.Day, today.Month, today.Year, Error.DateTooOld);
        }
        _chosen = (day, month, year);
        if (!_wasEmpty)
            onValueChanged?.Invoke(this, day, month, year);
    }

    void IValueChanged.OnDateValueChanged(SkinnedInputDate input, int day, int month, int year) => OnDateSelect(day, month, year);

    void IErrorDetected.OnErrorDetected(SkinnedInputDate input, Error error)
    {
        (_state, Day, Month, Year) = (error, -1, -1, -1);
        onValueChanged?.Invoke(this, -1, -1, -1);
    }

    /// <summary>The first date of an empty field counts once it is confirmed: its owner has no former one to go back to.</summary>
    private void OnCalendarClosed()
    {
        var (day, month, year) = _chosen;
        if (_wasEmpty && day > 0)
            onValueChanged?.Invoke(this, day, month, year);
        _wasEmpty = false;
    }

    private void Show(int day, int month, int year, Error state)
    {
        (Day, Month, Year) = (day, month, year);
        _state = state;
        input.SetValue(day, month, year);
        SetError(state == Error.DateTooOld ? () => L.Get("Global_Date_ErrorDateTooOld") : null);
    }
}
