/*
 * Holds the id of the chosen event and shows it as a button, with a second button to clear it. The
 * picker, the clear button and the owning form all assign eventId, whose setter redraws the field.
 * The event itself is looked up by id whenever it is needed, so the field keeps no copy of it.
 */
using Avalonia.Controls;
using Avalonia.Layout;
using FluentIcons.Common;
using Tovin.Calendar;

namespace Tovin.TodoLists;

/// <summary>The event that a list or a single task belongs to: pressed to choose one, with a button that cuts the link.</summary>
public class TodoEventField : Field
{
    private readonly Button _eventButton = new() { Classes = { "field" } };
    private readonly Button _eventClearButton = new() { Classes = { "icon" }, Margin = new(4, 0, 0, 0), VerticalAlignment = VerticalAlignment.Center };

    public TodoEventField()
    {
        Look.SetIcon(_eventButton, Symbol.Calendar);
        Look.SetIcon(_eventClearButton, Symbol.Dismiss);
        TextLocalisation.SetTipId(_eventClearButton, "PopupEditTodoList_Event_Clear");
        var row = new Grid { ColumnDefinitions = new("*,Auto"), Children = { _eventButton, _eventClearButton } };
        Grid.SetColumn(_eventClearButton, 1);
        Content = row;
        AccessibleElement.Ensure(_eventButton).valueGetter = () => linkedEvent?.GetSpokenSummary() ?? _eventButton.Content as string;
        _eventButton.Click += (_, _) => PickEvent(picked => eventId = picked);
        _eventClearButton.Click += (_, _) =>
        {
            // Focus moves first, because clearing the id hides the button that was just pressed
            // and the keyboard would lose its place.
            _eventButton.Focus();
            eventId = null;
        };
    }

    public string? eventId
    {
        get;
        set
        {
            field = value;
            RefreshEventField();
        }
    }

    protected override Control Target => _eventButton;

    private CalendarItem? linkedEvent => AppManager.instance?.calendarManager.GetItemFromId(eventId);

    /// <summary>Lets the user search an event; who leaves without one is not answered.</summary>
    public static void PickEvent(Action<string?> onPicked) =>
        AppManager.instance!.popupManager.OpenPopup<PopupAgendaEventSearch>().InitAsPicker(item => onPicked(item.id));

    /// <summary>
    /// The button's text is a plain string already translated, so it has to be built again in the
    /// new language.
    /// </summary>
    public override void OnLanguageChanged()
    {
        base.OnLanguageChanged();
        RefreshEventField();
    }

    private void RefreshEventField()
    {
        // Three cases: a null id shows the "none" text, an id the calendar finds shows that
        // event's summary, and an id it does not find shows the general "linked" text, still with
        // the clear button.
        _eventButton.Content = linkedEvent?.GetEventSummaryLine()
            ?? L.Get(eventId == null ? "PopupEditTodoList_Event_None" : "PopupEditTodoList_Event_Linked");
        _eventButton.Classes.Set("empty", eventId == null);
        _eventClearButton.IsVisible = eventId != null;
        AccessibleElement.Ensure(_eventButton).SetNodeProperties();
    }
}
