using static Tovin.Calendar.CalendarRecurrence;

namespace Tovin.Calendar;

/// <summary>How the event repeats: by one of four presets or by a rule of the user's own making.</summary>
public partial class PopupAgendaEvent
{
    /// <summary>None for an event that does not repeat.</summary>
    private CalendarRecurrence? _currentRecurrence;

    /// <summary>The names stand in text ids. The presets are in the order of <see cref="FrequencyType"/>.</summary>
    public enum RepeatChoice { None, AllDays, AllWeeks, AllMonths, AllYears, Custom }

    /// <summary>Whether the form gives the event another rule than it has, or takes its rule away.</summary>
    private bool hasRuleChanged => values.HasOtherRule(_former);

    private static RepeatChoice GetChoice(CalendarRecurrence? rule) => rule switch
    {
        null or { isSimple: true, frequencyType: FrequencyType.NONE } => RepeatChoice.None,
        { isSimple: true } => RepeatChoice.AllDays + (int)rule.frequencyType,
        _ => RepeatChoice.Custom,
    };

    private static string GetLabel(RepeatChoice choice) => L.Get("PopupCalendarEvent_Repeat_" + choice);

    private void InitRepeat(CalendarRecurrence? rule)
    {
        _repeatChoice.Init(
            L.Get("PopupCalendarEvent_Repeat"), [.. Enum.GetValues<RepeatChoice>().Select(GetLabel)], 0, (choice, _) => OnRepeatChoice((RepeatChoice)choice));
        SetRepeat(rule);
    }

    private void OnRepeatChoice(RepeatChoice choice)
    {
        _errorLabel.Hide();
        if (choice == RepeatChoice.Custom)
            _app.popupManager.OpenPopup<PopupAgendaRecurrence>().Init(_currentRecurrence, OnCustomRepeat, _schedule.date, UpdateRepeatChoiceView);
        else
            SetRepeat(choice == RepeatChoice.None ? null : Every((FrequencyType)(choice - RepeatChoice.AllDays)));
    }

    /// <summary>The event takes place on a day that its rule names, and the form says on which.</summary>
    private void OnCustomRepeat(CalendarRecurrence rule)
    {
        SetRepeat(rule);
        ChangeSchedule(() => _schedule.date = rule.GetFirstDay(_schedule.date));
        ShowDate();
    }

    /// <summary>The weekdays of the rule follow the date, here as at the server.</summary>
    private void SetDate(DateTime date)
    {
        var days = (date.Date - _schedule.date).Days;
        _schedule.date = date.Date;
        _former = _former with { recurrence = _former.recurrence?.WithWeekDaysAfter(days) };
        SetRepeat(_currentRecurrence?.WithWeekDaysAfter(days));
    }

    private void SetRepeat(CalendarRecurrence? rule)
    {
        _currentRecurrence = GetChoice(rule) == RepeatChoice.None ? null : rule;
        UpdateRepeatChoiceView();
    }

    private void UpdateRepeatChoiceView()
    {
        var isEditable = isSourceInternal && _app.configManager.features.HasEventRecurrence;
        var choice = GetChoice(_currentRecurrence);
        var isCustom = choice == RepeatChoice.Custom;
        var sentence = isCustom ? _currentRecurrence!.GetDisplayText() : GetLabel(choice);
        _repeatChoice.IsVisible = isEditable;
        _repeatChoice.SetSelection((int)choice);
        _repeatLabel.IsVisible = isEditable ? isCustom : choice != RepeatChoice.None;
        _repeatLabel.Text = isEditable ? sentence : $"{L.Get("PopupCalendarEvent_Repeat")} · {sentence}";
    }

    /// <summary>The server refuses a rule that ends before the event begins; said here, it is in the user's language.</summary>
    private bool EndsBeforeItBegins() =>
        hasRuleChanged && CalendarTime.TryParse(_currentRecurrence?.until, out var until) && CalendarTime.ToDay(until).Date < _schedule.date;
}
