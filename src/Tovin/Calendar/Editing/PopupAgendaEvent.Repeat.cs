using static Tovin.Calendar.CalendarRecurrence;

namespace Tovin.Calendar;

/// <summary>How the event repeats: by one of four presets or by a rule of the user's own making.</summary>
public partial class PopupAgendaEvent
{
    private RepeatChoice _repeatChoiceSelected;

    /// <summary>The rule of the event or of the rule editor; none once a preset has been chosen.</summary>
    private CalendarRecurrence? _currentRecurrence;

    /// <summary>The names stand in text ids. The presets are in the order of <see cref="FrequencyType"/>.</summary>
    public enum RepeatChoice { None, AllDays, AllWeeks, AllMonths, AllYears, Custom }

    /// <summary>Whether the form gives the event another rule than it has, or takes its rule away.</summary>
    private bool hasRuleChanged =>
        JSON.Serialize(ComputeDicRecurrence()) != JSON.Serialize(ToDic(GetChoice(_itemInEdition?.recurrence), _itemInEdition?.recurrence));

    private static RepeatChoice GetChoice(CalendarRecurrence? rule) => rule switch
    {
        null or { isSimple: true, frequencyType: FrequencyType.NONE } => RepeatChoice.None,
        { isSimple: true } => RepeatChoice.AllDays + (int)rule.frequencyType,
        _ => RepeatChoice.Custom,
    };

    private static Dictionary<string, object?>? ToDic(RepeatChoice choice, CalendarRecurrence? rule) => choice switch
    {
        RepeatChoice.None => null,
        RepeatChoice.Custom => rule?.GetDataAsDic(),
        _ => new() { ["frequency"] = ((FrequencyType)(choice - RepeatChoice.AllDays)).ToString() },
    };

    private static string GetLabel(RepeatChoice choice) => L.Get("PopupCalendarEvent_Repeat_" + choice);

    private Dictionary<string, object?>? ComputeDicRecurrence() => ToDic(_repeatChoiceSelected, _currentRecurrence);

    private void InitRepeat(CalendarRecurrence? rule)
    {
        _repeatChoice.Init(
            L.Get("PopupCalendarEvent_Repeat"), [.. Enum.GetValues<RepeatChoice>().Select(GetLabel)], 0, (choice, _) => OnRepeatChoice((RepeatChoice)choice));
        SetRepeat(GetChoice(rule), rule);
    }

    private void OnRepeatChoice(RepeatChoice choice)
    {
        _errorLabel.Hide();
        if (choice != RepeatChoice.Custom)
        {
            SetRepeat(choice, null);
            return;
        }
        var preset = ComputeDicRecurrence() is { } dic ? new CalendarRecurrence(dic) : null;
        _app.popupManager.OpenPopup<PopupAgendaRecurrence>().Init(preset, rule => SetRepeat(GetChoice(rule), rule), _schedule.date, UpdateRepeatChoiceView);
    }

    private void SetRepeat(RepeatChoice choice, CalendarRecurrence? rule)
    {
        (_repeatChoiceSelected, _currentRecurrence) = (choice, rule);
        UpdateRepeatChoiceView();
    }

    private void UpdateRepeatChoiceView()
    {
        var isEditable = isSourceInternal && _app.configManager.features.HasEventRecurrence;
        var isCustom = _repeatChoiceSelected == RepeatChoice.Custom;
        var sentence = isCustom ? _currentRecurrence!.GetDisplayText() : GetLabel(_repeatChoiceSelected);
        _repeatChoice.IsVisible = isEditable;
        _repeatChoice.SetSelection((int)_repeatChoiceSelected);
        _repeatLabel.IsVisible = isEditable ? isCustom : _repeatChoiceSelected != RepeatChoice.None;
        _repeatLabel.Text = isEditable ? sentence : $"{L.Get("PopupCalendarEvent_Repeat")} · {sentence}";
    }

    /// <summary>The server refuses a rule that ends before the event begins; said here, it is in the user's language.</summary>
    private bool EndsBeforeItBegins() =>
        hasRuleChanged && CalendarTime.TryParse(_currentRecurrence?.until, out var until) && CalendarTime.ToDay(until).Date < _schedule.date;
}
