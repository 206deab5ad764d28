using Avalonia.Controls;
using Tovin.Notifications;
using static Tovin.Calendar.CalendarRecurrence;

namespace Tovin.Calendar;

/// <summary>What the editor sends to the server. Whatever fails, it stays open with all that was typed.</summary>
public partial class PopupAgendaEvent
{
    private void OnOkClicked()
    {
        if (!IsEnabled || !CheckForm())
            return;
        if (!_app.notificationsManager.IsEnabled(NotificationsManager.Type.EnergyDailyThreshold)
            || !WouldExceedDailyEnergyThreshold(out var remaining, out var threshold))
        {
            ProceedWithSave();
            return;
        }
        const string Id = "PopupCalendarEvent_EnergyOver_";
        var question = _app.popupManager.Ask(Id + "Title", Id + "Body", "Global_Save");
        question.SetBody(L.Get(Id + "Body").Replace("%REMAINING%", $"{remaining}").Replace("%THRESHOLD%", $"{threshold}"));
        question.onValidPopup += ProceedWithSave;
    }

    private bool CheckForm()
    {
        _errorLabel.Hide();
        if (string.IsNullOrWhiteSpace(TextIn(_title)))
        {
            ShowPage(EventTab.Classic);
            _title.Refuse("PopupCalendarEvent_Error_MissingName");
            return false;
        }
        if (!_fieldDate.isValid)
            _errorLabel.Show("PopupCalendarEvent_Error_InvalidDate");
        else if (EndsBeforeItBegins())
            _errorLabel.Show("PopupCalendarEvent_Error_RepeatEnd");
        return !_errorLabel.IsVisible;
    }

    /// <summary>One occurrence has no rule of its own: a changed rule cannot be saved for it alone.</summary>
    private void ProceedWithSave() => AskScope(
        isSourceInternal ? "PopupCalendarEvent_RepeatChoice_Body" : "PopupCalendarEvent_RepeatChoice_FeedBody",
        hasRuleChanged ? Scope.this_and_following : Scope.single,
        scope => Submit(_okButton, () => SaveAsync(scope)));

    private void OnDeleteClicked()
    {
        var question = _app.popupManager.Ask("PopupConfirm_DeleteAgendaEvent_Title", "PopupConfirm_DeleteAgendaEvent_Body", "PopupCalendarEvent_Delete_Valid");
        question.SetDestructive();
        question.onValidPopup += () => AskScope(
            "PopupCalendarEvent_RepeatChoice_Body",
            Scope.single,
            scope => Submit(_deleteButton, () => _calendar.DeleteEventAsync(_itemInEdition!, scope?.ToString())));
    }

    /// <summary>An event that does not repeat has no scope, and nothing is asked.</summary>
    private void AskScope(string bodyId, Scope narrowest, Action<Scope?> onChosen)
    {
        if (_itemInEdition?.recurrence == null)
            onChosen(null);
        else
            ScopeQuestion.Ask(scope => onChosen(scope), bodyId, narrowest);
    }

    /// <summary>Runs one of the actions that end the editor.</summary>
    private void Submit(Button pressed, Func<Task<bool>> action) =>
        this.Submit(_errorLabel, "PopupCalendarEvent_Error_Generic", async () => await action() ? ClosePopup : null, pressed);

    /// <summary>Saves the event, then what hangs on it. Once it exists it is the one in edition, so that another try never makes a second one.</summary>
    private async Task<bool> SaveAsync(Scope? scope)
    {
        if (_itemInEdition?.recurrence == null && _repeatChoiceSelected != RepeatChoice.None)
            _reminderSection.ReachWholeSeries();
        if (!(_itemInEdition == null ? await CreateEventAsync() : await PatchEventAsync(_itemInEdition, scope)))
            return false;
        if (!isOpen)
            return true; // the user has signed out
        var hasReminder = await _reminderSection.SaveAsync(_itemInEdition!, scope ?? Scope.single);
        var hasLists = isOpen && await _todoLists.MigrateNewEventTodoListsAsync(_itemInEdition!);
        _calendar.NeedUpdateViews(); // only now does the server's answer hold everything
        if ((hasReminder && hasLists) || !isOpen)
            return true;
        ShowAsSaved(_itemInEdition!);
        _errorLabel.Show(hasReminder ? "PopupCalendarEvent_Error_TodoLists" : "PopupCalendarEvent_Error_Reminder");
        return false;
    }

    /// <summary>The server may have moved the event to the first day that fits its rule; another try must not move it back.</summary>
    private void ShowAsSaved(CalendarItem item)
    {
        Fill(item);
        InitRepeat(item.recurrence);
        ShowAsEdited();
    }

    private async Task<bool> CreateEventAsync()
    {
        var payload = BuildPayload(BuildAnnotation());
        payload[CalendarItem.KEY_MODE] = "internal";
        _itemInEdition = await _calendar.CreateEventAsync(payload);
        return _itemInEdition != null;
    }

    /// <summary>The calendar takes the payload for an event of the user's own, the annotation with its override for one of a feed.</summary>
    private Task<bool> PatchEventAsync(CalendarItem item, Scope? scope)
    {
        var payload = BuildPayload(BuildAnnotation(BuildExtra(null)));
        payload[CalendarItem.KEY_CLEAR_RECURRENCE] = item.recurrence != null && _repeatChoiceSelected == RepeatChoice.None;
        return _calendar.PatchEventAsync(item, payload, BuildAnnotation(BuildExtra(GetOverride(item))), scope?.ToString());
    }

    private Dictionary<string, object?> BuildPayload(Dictionary<string, object?> annotation) => new()
    {
        [CalendarItem.KEY_ALL_DAY] = _schedule.allDay,
        [CalendarItem.KEY_TITLE] = TextIn(_title),
        [CalendarItem.KEY_DESCRIPTION] = TextIn(_description),
        [CalendarItem.KEY_LOCATION] = TextIn(_location),
        [CalendarItem.KEY_START] = CalendarTime.ToText(_schedule.startTimestamp),
        [CalendarItem.KEY_END] = CalendarTime.ToText(_schedule.endTimestamp),
        [CalendarItem.KEY_ANNOTATION] = annotation,
        [CalendarItem.KEY_RECURRENCE] = ComputeDicRecurrence(),
        [CalendarItem.KEY_TZID] = CalendarTime.ZONE_ID,
    };

    private Dictionary<string, object?> BuildAnnotation(Dictionary<string, object?>? extra = null)
    {
        var annotation = new Dictionary<string, object?>();
        if (_fieldColor.color != _followedColor)
            annotation[CalendarAnnotation.KEY_COLOR] = UtilsColor.ToHTML(_fieldColor.color);
        annotation[CalendarAnnotation.KEY_ENERGY_PLANNED_POINTS] = _plannedEnergy.value;
        annotation[CalendarAnnotation.KEY_ENERGY_POINTS] = _actualEnergy.value;
        if (extra != null)
            annotation[CalendarAnnotation.KEY_EXTRA] = extra;
        annotation[CalendarAnnotation.KEY_TAGS] = _tagIdList.ToList<object?>();
        return annotation;
    }

    private Dictionary<string, object?> BuildExtra(Dictionary<string, object?>? changes)
    {
        var extra = new Dictionary<string, object?>();
        if (changes is { Count: > 0 })
            extra[CalendarExtra.KEY_OVERRIDE] = changes;
        if (_thumbDisplay.thumb != null)
            extra[CalendarExtra.KEY_THUMB] = _thumbDisplay.thumb;
        return extra;
    }
}
