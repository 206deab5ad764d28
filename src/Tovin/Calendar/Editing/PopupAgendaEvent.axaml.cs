using Avalonia.Input;
using Avalonia.Media;

namespace Tovin.Calendar;

/// <summary>The editor of an event: a new one, or one occurrence of the user's own calendar or of a feed. It tells the calendar, nobody else.</summary>
public partial class PopupAgendaEvent : Popup
{
    private readonly AppManager _app = AppManager.instance!;
    private readonly CalendarManager _calendar = AppManager.instance!.calendarManager;
    private EventSchedule _schedule = null!;

    /// <summary>None while the event is new.</summary>
    private CalendarItem? _itemInEdition;

    /// <summary>The colour that a feed's event has from its calendar. It is not saved, so that the event goes on following that calendar.</summary>
    private Color? _followedColor;

    /// <summary>The form as it was when it opened.</summary>
    private string? _baseline;

    /// <summary>What the event had when the form was filled: only what the user has changed since is saved.</summary>
    private EventValues _former = null!;

    public PopupAgendaEvent()
    {
        InitializeComponent();
        _okButton.Click += (_, _) => OnOkClicked();
        _deleteButton.Click += (_, _) => OnDeleteClicked();
        _resetButton.Click += (_, _) => Submit(_resetButton, () => _calendar.ResetAnnotationAsync(_itemInEdition!));
        _restoreButton.Click += (_, _) => Restore();
        _scrollTab.InitElems(
            Enum.GetNames<EventTab>().Select(name => new ScrollTabElem(name, "PopupCalendarEvent_Tab_" + name)),
            tab => ShowPage(Enum.Parse<EventTab>(tab.id)));
        _scrollTab.SetElemSelected(nameof(EventTab.Classic));
        ListenToFields();
        ListenToEnergy();
        GuideAnchors.Register(this, "Title", _title);
        GuideAnchors.Register(this, "When", _fieldDate, _startTime, _endTime);
        GuideAnchors.Register(this, "Tabs", _scrollTab);
        GuideAnchors.Register(this, "Energy", _plannedEnergy, _actualEnergy);
        GuideAnchors.Register(this, "Save", _okButton);
        GuideAnchors.Register(this, "EnergyTab", _scrollTab.GetElem(nameof(EventTab.Energy)));
    }

    /// <summary>The pages in their order. The names stand in text ids.</summary>
    public enum EventTab { Classic, Energy, TodoList }

    public override LeaveQuestion? leaveQuestion => _baseline == null || _baseline == GetFingerprint() ? null : new LeaveQuestion("PopupCalendarEvent_QuitConfirm")
    {
        leaveId = "PopupCalendarEvent_QuitConfirm_Quit",
        stayId = "PopupCalendarEvent_QuitConfirm_Stay",
    };

    private bool isSourceInternal => _itemInEdition == null || _calendar.IsInternal(_itemInEdition);

    private EventValues values => new(_schedule, new(TextIn(_title), TextIn(_location), TextIn(_description)))
    {
        color = _fieldColor.color != _followedColor ? _fieldColor.color : null,
        plannedEnergy = _plannedEnergy.value,
        actualEnergy = _actualEnergy.value,
        tags = _tagIdList,
        thumb = _thumbDisplay.thumb,
        recurrence = _currentRecurrence,
    };

    /// <summary>A new event.</summary>
    /// <param name="startTime">Seconds of the day, as the end.</param>
    /// <param name="color">Without one it is that of the hour at which the event starts.</param>
    public void Init(DateTime date, float startTime, float endTime, Color color = default)
    {
        Fill(new EventSchedule(date, startTime, endTime, allDay: false), EventTexts.None);
        _fieldColor.SetColor(color != default ? color : CalendarManager.GetDefaultColorFromMinute(_schedule.start / 60));
        _reminderSection.InitNew();
        InitRepeat(null);
        InitEnergy(0, 0, null, null);
        _todoLists.Init(null, canEdit: true, lifetime);
        UpdateViews();
        (_baseline, _former) = (GetFingerprint(), TakeValues());
    }

    /// <summary>One occurrence of an event, with the values that the agenda shows.</summary>
    public void Init(CalendarItem item)
    {
        _itemInEdition = item;
        Fill(item);
        _fieldColor.SetColor(_calendar.GetColorFromItem(item));
        _followedColor = _fieldColor.color == _calendar.GetDefaultColorFromItem(item) && !isSourceInternal ? _fieldColor.color : null;
        _reminderSection.Init(item);
        InitRepeat(item.shownRecurrence);
        InitEnergy(item.plannedEnergy, item.effectiveEnergy, item.tags, _app.calendarManager.GetThumb(item));
        _todoLists.Init(item, canEdit: true, lifetime);
        ShowAsEdited();
        (_baseline, _former) = (GetFingerprint(), TakeValues());
        if (_calendar.sources.Count == 0)
            Run(FetchSourcesAsync);
    }

    protected override IInputElement FirstFocus() => _title.inputField;

    private static string TextIn(SkinnedInputFieldLabel field) => field.inputField.Text ?? "";

    private void ListenToFields()
    {
        _startTime.onTimeChanged += time => ChangeSchedule(() => _schedule.SetStart(time));
        _endTime.onTimeChanged += time => ChangeSchedule(() => _schedule.SetEnd(time));
        _fieldDate.onValueChanged += (field, day, _, _) => ChangeSchedule(() => SetDate(day > 0 ? field.DateTime : _schedule.date));
        _allDayToggle.OnUserChange(isOn => ChangeSchedule(() => _schedule.allDay = isOn));
        _title.inputField.OnUserChange(_ => _title.SetError(null));
        foreach (var field in new[] { _title, _location, _description })
            field.inputField.OnUserChange(_ => UpdateRestoreButton());
    }

    private void ChangeSchedule(Action change)
    {
        change();
        _errorLabel.Hide();
        UpdateViews();
    }

    private void Fill(CalendarItem item) => Fill(
        new EventSchedule(item.startDateWithOverride, item.endDateWithOverride, item.allDayWithOverride),
        item.textsWithOverride);

    private void Fill(EventSchedule schedule, EventTexts texts)
    {
        _schedule = schedule;
        _title.SetInputText(texts.title);
        _title.inputField.CaretIndex = texts.title.Length;
        _description.SetInputText(texts.description);
        _location.SetInputText(texts.location);
        _allDayToggle.SetValue(schedule.allDay);
        ShowDate();
    }

    private void ShowDate() => _fieldDate.SetValue(_schedule.date.Day, _schedule.date.Month, _schedule.date.Year);

    /// <summary>The values of this moment, which stay as they are when the form goes on.</summary>
    private EventValues TakeValues() => values with { schedule = _schedule with { }, tags = [.. _tagIdList] };

    /// <summary>Until the calendars are known nobody can tell the user's own event from a feed's.</summary>
    private async Task FetchSourcesAsync()
    {
        if (await _calendar.FetchSourcesAsync() && isOpen)
            ShowAsEdited();
    }

    private void ShowAsEdited()
    {
        TitleId = "PopupCalendarEvent_Title_Edit";
        _deleteButton.IsVisible = isSourceInternal;
        UpdateRepeatChoiceView();
        UpdateViews();
    }

    /// <summary>Shows the schedule and all that follows from it.</summary>
    private void UpdateViews()
    {
        _startTime.SetTime(_schedule.start);
        _endTime.SetRange(_schedule.earliestEnd, EventSchedule.LAST_SECOND);
        _endTime.SetTime(_schedule.end);
        _startTime.Locked = _endTime.Locked = _schedule.allDay;
        _lastDayLabel.IsVisible = _schedule.lastDate != _schedule.date;
        _lastDayLabel.Text = L.Get("PopupCalendarEvent_LastDay").Replace("%DATE%", AccessibilityLabels.SpokenDay(_schedule.lastDate));
        UpdateEnergyLocks();
        UpdateRestoreButton();
    }

    private void ShowPage(EventTab tab)
    {
        _scrollTab.SetElemSelected(tab.ToString());
        TurnTo(_pages, (int)tab);
    }

    private string GetFingerprint() => $"{values.GetFingerprint()}|{_reminderSection.reminderMinutes}";
}
