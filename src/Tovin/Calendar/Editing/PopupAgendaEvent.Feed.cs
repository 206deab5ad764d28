using Avalonia.Controls;

namespace Tovin.Calendar;

/// <summary>An event of a feed cannot be changed at its source: what the user changes is kept beside it, marked, and can be taken back.</summary>
public partial class PopupAgendaEvent
{
    private static EventSchedule GetOwnSchedule(CalendarItem item) => new(item.startDate, item.endDate, item.allDay);

    /// <summary>Marks the fields that differ from the feed, and offers the ways back.</summary>
    private void UpdateRestoreButton()
    {
        if (_itemInEdition is not { } item || _calendar.GetSourceFromId(item.sourceId) is not { isInternal: false } source)
            return;
        var (own, texts) = (GetOwnSchedule(item), values.texts);
        Mark(_fieldDate.input.m_datePickerButton, _schedule.date != own.date);
        Mark((Control)_startTime.Content!, _schedule.start != own.start);
        Mark((Control)_endTime.Content!, _schedule.end != own.end);
        Mark(_title.inputField, texts.title != item.texts.title);
        Mark(_location.inputField, texts.location != item.location);
        Mark(_description.inputField, texts.description != item.description);
        Mark(_allDayToggle, _schedule.allDay != own.allDay);
        _restoreButton.IsVisible = values.Overrides(item);
        _restoreButton.Content = L.Get("PopupCalendarEvent_Restore").Replace("%SOURCE%", source.displayName);
        _resetButton.IsVisible = item.annotationSource is { hasOccurrenceOverride: true } or { hasRangeOverride: true };
        _resetButton.Content = L.Get(item.annotationSource is { hasOccurrenceOverride: true } ? "PopupCalendarEvent_Reset" : "PopupCalendarEvent_ResetRange");
        _changedPart.IsVisible = _restoreButton.IsVisible || _resetButton.IsVisible;
        if (!_changedPart.IsVisible && _changedPart.Parent is Panel form && form.Children[0] == _changedPart)
            form.Children.Move(0, form.Children.Count - 1); // coming back at the top, it would push away the field that is being typed in

        static void Mark(Control control, bool differs) => control.Classes.Set("changed", differs);
    }

    /// <summary>Puts the feed's texts and times into the form; they count once it is saved. Energy, tags and rating are the user's, and stay.</summary>
    private void Restore()
    {
        var item = _itemInEdition!;
        Fill(GetOwnSchedule(item), item.texts);
        _title.inputField.Focus(); // the button goes
        UpdateViews();
    }
}
