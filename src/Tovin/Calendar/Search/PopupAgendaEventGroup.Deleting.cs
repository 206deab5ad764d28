/*
 * Takes the selection of the group popup through deletion: a confirmation, a question of scope if
 * a deletable event recurs, then one call after another. Afterwards the calendar, not the answers
 * to the calls, decides which events are gone, and lists, rows and messages follow from that.
 */
namespace Tovin.Calendar;

/// <summary>Deletes the selected events, one after the other. What could not be deleted stays selected.</summary>
public partial class PopupAgendaEventGroup
{
    /// <summary>The events of feeds cannot be deleted.</summary>
    private int deletableCount => _selectedItems.Count(_calendar.IsInternal);

    private void OnRemoveActionClicked()
    {
        if (deletableCount == 0)
        {
            ShowError("PopupAgendaEventGroup_FeedEvents");
            return;
        }
        var question = _app.popupManager.Ask("PopupConfirm_DeleteAgendaEvent_Title", "PopupConfirm_DeleteAgendaEvent_Body", "CalendarSourceView_Delete");
        if (deletableCount > 1)
        {
            question.SetTitle(string.Format(L.Get("PopupAgendaEventGroup_Delete_Title"), deletableCount));
            question.SetBody(L.Get("PopupAgendaEventGroup_Delete_Body"));
        }
        question.SetDestructive();
        question.onValidPopup += OnDeleteEventValidated;
    }

    private void OnDeleteEventValidated()
    {
        // Only deletable events count here: a recurrent feed event in the selection raises no
        // question of scope. Without any recurrence the scope is null.
        if (!_selectedItems.Where(_calendar.IsInternal).Any(IsRecurrent))
            _app.Run(() => DeleteEventsAsync(null));
        else if (deletableCount > 1)
            ScopeQuestion.AskForSeveral(Delete);
        else
            ScopeQuestion.Ask(Delete);

        void Delete(CalendarRecurrence.Scope scope) => _app.Run(() => DeleteEventsAsync(scope.ToString()));
    }

    private async Task DeleteEventsAsync(string? scope)
    {
        _errorLabel.Hide();
        // Both are taken before the loop, since the announced number is the shrinkage of _items:
        // 10 before and 7 after announces 3, even if one event was selected and two more went with
        // its series.
        var (wanted, countBefore) = (targets, _items.Count);
        await this.WaitForAsync(async () =>
        {
            // The filter runs lazily, just before each event's turn. An event that went with an
            // earlier one's series is therefore skipped, and no further call starts once the
            // account has ended.
            foreach (var item in wanted.Where(item => !_account.hasEnded && _calendar.IsInternal(item) && !IsGone(item)))
            {
                if (!await _calendar.DeleteEventAsync(item, scope) && !Connection.current.isReachable)
                    break; // each further event would wait out a time-out of its own
            }
        });
        _items.RemoveAll(IsGone); // with its series an event may have gone that was not selected
        _selectedItems.RemoveWhere(IsGone);
        if (_account.hasEnded)
            return;
        PopulateEvents();
        AccessibilityManager.Announce(string.Format(L.Get("PopupAgendaEventGroup_Deleted"), countBefore - _items.Count));
        if (_app.popupManager.topPopup == this)
            TakeFocus();
        // Gone events have left the selection by now, so internal ones still in it were not
        // deleted. If there are none, whatever is left comes from feeds.
        if (deletableCount is > 0 and var left)
            ShowError("PopupAgendaEventGroup_NotDeleted", left);
        else if (_selectedItems.Count > 0)
            ShowError("PopupAgendaEventGroup_FeedEvents");
    }

    private bool IsGone(CalendarItem item) => _calendar.GetItemFromId(item.id) == null;
}
