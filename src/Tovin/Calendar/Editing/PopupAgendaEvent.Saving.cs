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
    private void Submit(Button pressed, Func<Task<bool>> action) => this.Submit(
        _errorLabel,
        "PopupCalendarEvent_Error_Generic",
        async () => await action() ? this.Finish(isDeleted: pressed == _deleteButton) : null,
        pressed);

    /// <summary>Saves the event, then what hangs on it. Once it exists it is the one in edition, so that another try never makes a second one.</summary>
    private async Task<bool> SaveAsync(Scope? scope)
    {
        if (_itemInEdition?.recurrence == null && _currentRecurrence != null)
            _reminderSection.ReachWholeSeries();
        if (!(_itemInEdition == null ? await CreateEventAsync() : await _calendar.SaveEventAsync(_itemInEdition, values, _former, scope?.ToString())))
        {
            if (_itemInEdition != null && _calendar.GetItemFromId(_itemInEdition.id) == null)
                _errorLabel.Show("PopupCalendarEvent_Error_Gone");
            return false;
        }
        if (!isOpen)
            return true; // the user has signed out
        var hasReminder = await _reminderSection.SaveAsync(_itemInEdition!, scope ?? Scope.single);
        var hasLists = isOpen && await _todoLists.MigrateNewEventTodoListsAsync(_itemInEdition!);
        _calendar.NeedUpdateViews(); // only now does the server's answer hold everything
        if (scope != Scope.single && _itemInEdition?.recurrence != null)
            _calendar.RefreshSoon(); // the other dates are new, or have another reminder, also on days that no view shows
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
        InitRepeat(item.shownRecurrence);
        ShowAsEdited();
        _former = TakeValues();
    }

    private async Task<bool> CreateEventAsync() => (_itemInEdition = await _calendar.CreateEventAsync(values)) != null;
}
