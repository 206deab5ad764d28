using Avalonia.Automation;
using Avalonia.Controls;
using static Tovin.Calendar.CalendarRecurrence;

namespace Tovin.Calendar;

/// <summary>When to be reminded of an event. It edits the event's first reminder, and saves it once the event itself is saved.</summary>
public partial class ReminderSectionView : UserControl
{
    private const int None = 0;
    private const int Custom = 4;

    /// <summary>Offered only to keep a reminder that comes with the start, which the server does not let anybody make anew.</summary>
    private const int AtStart = 5;

    private static readonly int[] Presets = [15, 30, 60];
    private static readonly string[] Labels = ["None", "15min", "30min", "1h", "Custom", "AtStart"];

    private int _selectedChoice;
    private int _customMinutes;
    private int _savedMinutes;
    private bool _reachesWholeSeries;

    public ReminderSectionView()
    {
        InitializeComponent();
        _minutesInput.inputField.LostFocus += (_, _) =>
        {
            if (_selectedChoice == Custom)
                _minutesInput.SetInputText($"{reminderMinutes}"); // what is no number gives way to the one that will be saved
        };
    }

    /// <summary>Minutes before the start, -1 for no reminder.</summary>
    public int reminderMinutes => _selectedChoice switch
    {
        None => -1,
        AtStart => 0,
        Custom when int.TryParse(_minutesInput.inputField.Text, out var typed) && typed > 0 => typed,
        _ => _customMinutes,
    };

    public bool hasReminder => _selectedChoice != None;

    public void InitNew() => Init(null);

    public void Init(CalendarItem? item)
    {
        var reminder = item?.firstReminder;
        _customMinutes = reminder is { offsetMinutes: > 0 } ? reminder.offsetMinutes : Presets[0];
        _selectedChoice = reminder == null ? None
            : reminder.offsetMinutes <= 0 ? AtStart
            : Presets.Contains(_customMinutes) ? Presets.IndexOf(_customMinutes) + 1
            : Custom;
        string[] labels = [.. Labels.Take(Math.Max(Custom, _selectedChoice) + 1).Select(label => L.Get("PopupCalendarEvent_Reminder_" + label))];
        _reminderChoice.Init(L.Get("PopupCalendarEvent_Reminder"), labels, _selectedChoice, (choice, _) => OnChoiceSelected(choice));
        _seriesLabel.IsVisible = GetScope(reminder) != Scope.single;
        UpdateView();
        _savedMinutes = reminderMinutes;
    }

    /// <summary>An event that becomes a series gives its reminder to every occurrence.</summary>
    public void ReachWholeSeries() => _reachesWholeSeries = true;

    /// <summary>Brings the server in line with the choice. The new reminder is made before the old one goes: a failure never leaves none.</summary>
    /// <param name="item">The event as saved: when its series has just been split, its reminder is another one than before.</param>
    /// <param name="scope">How far the change of the event reaches. A reminder that reaches further keeps doing so.</param>
    public async Task<bool> SaveAsync(CalendarItem item, Scope scope)
    {
        var (former, minutes) = (item.firstReminder, reminderMinutes);
        var widens = _reachesWholeSeries && item.recurrence != null && minutes > 0;
        if (minutes == _savedMinutes && !widens)
            return true;
        var reach = (widens ? Scope.all : (Scope)Math.Max((int)scope, (int)GetScope(former))).ToString();
        var wanted = item.reminders?.Find(reminder => reminder.offsetMinutes == minutes && reminder.scope == reach); // left by an earlier try
        if (hasReminder && (wanted ??= await new WebServiceApiCalendarCreateReminder(item.id!, minutes, reach).ReadAsync()) == null)
            return false;
        if (former != null && former != wanted && !await new WebServiceApiCalendarDeleteReminder(item.id!, former.id!, $"{GetScope(former)}").RunAsync())
            return false;
        if (wanted == null)
            item.ClearReminders();
        else
            item.SetReminder(wanted);
        (_savedMinutes, _reachesWholeSeries) = (minutes, false);
        return true;
    }

    private static Scope GetScope(CalendarReminder? reminder) => ParseTools.TryParseEnum<Scope>(reminder?.scope, out var scope) ? scope : Scope.single;

    private void OnChoiceSelected(int choice)
    {
        if (choice is > None and < Custom)
            _customMinutes = Presets[choice - 1];
        else if (_selectedChoice == Custom)
            _customMinutes = reminderMinutes; // what was typed stays
        _selectedChoice = choice;
        UpdateView();
    }

    private void UpdateView()
    {
        _minutesInput.IsVisible = _selectedChoice == Custom;
        _minutesInput.SetInputText($"{_customMinutes}");
        _closedLabel.IsVisible = hasReminder;
        AutomationProperties.SetHelpText(_reminderChoice, hasReminder ? _closedLabel.Text : null);
    }
}
