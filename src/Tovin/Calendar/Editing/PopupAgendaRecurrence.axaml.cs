/*
 * Lets the user edit one recurrence rule and hands the outcome back through callbacks. Init comes
 * once, after construction: it builds the rule to edit, fills the controls and adds the weekday
 * toggles to their panel, so a second call would double them. Interval and frequency go into the
 * rule as soon as they are chosen, while weekdays and end stay in the controls until OK collects
 * them. OK passes the rule to the result callback; closing in another way calls the cancel
 * callback.
 */
using Avalonia.Input;
using static Tovin.Calendar.CalendarRecurrence;

namespace Tovin.Calendar;

/// <summary>The editor of a rule: how often, on which days and until when an event repeats. It works on a copy and sends nothing.</summary>
public partial class PopupAgendaRecurrence : Popup
{
    private const int MaxInterval = 30;
    private const int MaxCount = 9999;
    private const string Id = "PopupAgendaRecurrence_";

    private CalendarRecurrence _recurrence = null!;
    private Action<CalendarRecurrence>? _onResult;
    private Action? _onCancel;
    private EndType _end;
    /// <summary>
    /// Fingerprint taken at the end of Init. While it is null, leaving asks nothing.
    /// </summary>
    private string? _former;

    public PopupAgendaRecurrence()
    {
        InitializeComponent();
        _okButton.Click += (_, _) => OnOkClicked();
    }

    public override LeaveQuestion? leaveQuestion => _former == null || _former == GetFingerprint() ? null : LeaveQuestion.form;

    private IEnumerable<SkinnedToggleDay> dayToggles => _daysToSelectToggles.Children.Cast<SkinnedToggleDay>();

    /// <param name="recurrence">None for a new rule.</param>
    /// <param name="onCancel">Called when the user leaves without a rule.</param>
    public void Init(CalendarRecurrence? recurrence, Action<CalendarRecurrence> onResult, DateTime eventDate, Action? onCancel)
    {
        (_onResult, _onCancel) = (onResult, onCancel);
        _recurrence = new CalendarRecurrence(recurrence?.GetDataAsDic() ?? CreateNewDataDic());
        var date = eventDate == default ? Clock.Now.Date : eventDate.Date;
        InitFrequency();
        InitDays(date);
        InitEnd(date);
        _former = GetFingerprint();
    }

    protected override IInputElement FirstFocus() => (IInputElement)_intervalChoice.Content!;

    /// <summary>
    /// Runs on OK too, which is why OnOkClicked clears the callback first. PopupAgendaEvent uses it
    /// to set its repeat choice back to the rule still in force.
    /// </summary>
    protected override void OnClosed() => _onCancel?.Invoke();

    /// <summary>
    /// Reads the controls as well as the rule, because end and weekdays reach the rule only on OK.
    /// Hidden inputs count too.
    /// </summary>
    private string GetFingerprint() => string.Join(
        '|',
        [_recurrence.interval, _recurrence.frequency, _end, _endDate.DateString, _countInput.inputField.Text, .. dayToggles.Select(toggle => (object?)toggle.IsChecked)]);

    /// <summary>An interval beyond those offered has an entry of its own, so that it can stay.</summary>
    private void InitFrequency()
    {
        // Union drops duplicates and keeps the order: 3 stays at index 2, while 45 is appended at
        // index 30. The lookup below therefore finds the current interval.
        List<int> intervals = [.. Enumerable.Range(1, MaxInterval).Union([_recurrence.interval])];
        _intervalChoice.Init(
            "",
            intervals.ConvertAll(interval => $"{interval}"),
            intervals.IndexOf(_recurrence.interval),
            (index, _) => _recurrence.SetInterval(intervals[index]),
            L.Get(Id + "Interval"));
        var frequency = _recurrence.frequencyType == FrequencyType.NONE ? FrequencyType.DAILY : _recurrence.frequencyType;
        // The list index is cast straight to FrequencyType, so the real frequencies must be
        // numbered from 0 without gaps, in the order of the labels.
        _frequencyChoice.Init(
            L.Get(Id + "Frequency"),
            [.. Enum.GetValues<FrequencyType>().Except([FrequencyType.NONE]).Select(type => L.Get($"{Id}Frequency_{type}"))],
            (int)frequency,
            (index, _) => SetFrequency((FrequencyType)index));
        // Gives a rule without frequency the daily one even if the user touches nothing, and sets
        // the title and weekday part to match.
        SetFrequency(frequency);
    }

    private void SetFrequency(FrequencyType type)
    {
        _recurrence.SetFrequency(type);
        _intervalChoice.SetTitle(L.Get($"{Id}AllThe_{type}"));
        _daysToSelectPart.IsVisible = type == FrequencyType.WEEKLY;
    }

    /// <summary>A rule that names no day has that of the event.</summary>
    private void InitDays(DateTime eventDate)
    {
        foreach (var (index, code) in DayCodes.Index())
        {
            // DayCodes runs from Monday, DayOfWeek from Sunday: index 0 gives 1, Monday, and index
            // 6 gives 0, Sunday.
            var day = (DayOfWeek)((index + 1) % 7);
            var toggle = new SkinnedToggleDay { id = code, Content = L.Get("Global_Date_Init_" + day) };
            toggle.IsChecked = _recurrence.byWeekDay is { Length: > 0 } codes ? codes.Contains(code) : day == eventDate.DayOfWeek;
            AccessibleElement.Ensure(toggle).labelKey = $"Global_Date_Days_{index + 1}";
            _daysToSelectToggles.Children.Add(toggle);
        }
    }

    private void InitEnd(DateTime eventDate)
    {
        var hasDate = CalendarTime.TryParse(_recurrence.until, out var until);
        var lastDay = hasDate ? CalendarTime.ToDay(until) : eventDate.AddDays(1);
        _endDate.SetValue(lastDay.Day, lastDay.Month, lastDay.Year);
        // A count above the usual limit widens the range, so that 12000 remains valid.
        _countInput.SetNumberRange(1, Math.Max(MaxCount, _recurrence.count));
        _countInput.SetInputText($"{Math.Max(1, _recurrence.count)}");
        // An end date wins over a count. The entries below must follow the order of EndType.
        SetEnd(hasDate ? EndType.DATE : _recurrence.count > 0 ? EndType.COUNT : EndType.NEVER);
        _endChoice.Init(
            L.Get(Id + "End_Title"),
            [L.Get(Id + "End_Never"), L.Get(Id + "End_Date"), L.Get(Id + "End_Count")],
            (int)_end,
            (index, _) => SetEnd((EndType)index));
    }

    private void SetEnd(EndType end)
    {
        _end = end;
        _endDate.IsVisible = end == EndType.DATE;
        _countInput.IsVisible = end == EndType.COUNT;
    }

    /// <summary>The rule takes what is shown, and nothing of what is hidden. Its last day counts whole.</summary>
    private void OnOkClicked()
    {
        if (_end == EndType.COUNT && _countInput.number == null)
        {
            _countInput.TakeFocus(); // it says what is wrong
            return;
        }
        // 14 May becomes 14 May 23:59:59.999.
        _recurrence.SetEndType(_end, _end == EndType.DATE ? _endDate.DateTime.AddDays(1).AddMilliseconds(-1) : _countInput.number);
        _recurrence.SetByWeekDay(dayToggles.Where(toggle => _daysToSelectPart.IsVisible && toggle.IsChecked == true).Select(toggle => toggle.id!));
        _onCancel = null;
        _onResult?.Invoke(_recurrence);
        ClosePopup();
    }
}
