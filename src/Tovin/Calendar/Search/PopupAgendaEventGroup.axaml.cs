/*
 * Shows the events given to Init in order of their start, in one of two modes. With a callback
 * each row is a button that closes the popup and hands its event over; without one, check boxes
 * fill _selectedItems, from which tagging and deleting take their targets. Rows come from MakeRow
 * as the container asks for them, so the selection lives in the set and a row built late reads its
 * mark there. Each change of the set or of _items has to end in UpdateGlobalSelection, which
 * brings buttons, toggle and count into line.
 */
using Tovin.Accounts;

namespace Tovin.Calendar;

/// <summary>The events that a search has found. Those selected can be deleted or tagged together; for a picker a tap chooses one.</summary>
public partial class PopupAgendaEventGroup : Popup
{
    private readonly AppManager _app = AppManager.instance!;
    private readonly Account _account = AppManager.instance!.account;
    private readonly CalendarManager _calendar = AppManager.instance!.calendarManager;

    /// <summary>The rows that have been built: those that were near the window.</summary>
    private readonly List<AgendaEventSelectable> _eventList = [];

    private readonly HashSet<CalendarItem> _selectedItems = [];
    private List<CalendarItem> _items = [];
    private Action<CalendarItem>? _onEventPicked;

    public PopupAgendaEventGroup()
    {
        InitializeComponent();
        _selectAllToggle.OnUserChange(_ => OnSelectAllChanged());
        _tagActionButton.Click += (_, _) => OnTagActionClicked();
        _removeActionButton.Click += (_, _) => OnRemoveActionClicked();
        _searchButton.Click += (_, _) => OnSearchClicked();
    }

    /// <summary>
    /// Worked out anew at each read, in the order of _items, which the set alone would not give.
    /// </summary>
    private List<CalendarItem> targets => _items.FindAll(_selectedItems.Contains);

    /// <param name="onEventPicked">Makes the list a picker.</param>
    public void Init(IEnumerable<CalendarItem> found, Action<CalendarItem>? onEventPicked = null)
    {
        _items = [.. found.OrderBy(item => item.startDateUtcWithOverride)];
        _onEventPicked = onEventPicked;
        _actions.IsVisible = onEventPicked == null;
        if (onEventPicked != null)
            TitleId = "PopupAgendaEventGroup_Pick";
        PopulateEvents();
        TakeFocus();
    }

    private static bool IsRecurrent(CalendarItem item) => item.recurrence is { frequencyType: not CalendarRecurrence.FrequencyType.NONE };

    private void PopulateEvents()
    {
        _noEventFoundFeedback.IsVisible = _items.Count == 0;
        _selectAllToggle.IsVisible = _items.Count > 0 && _onEventPicked == null;
        // Cleared before SetRows, because MakeRow adds each new row to this list; clearing
        // afterwards could drop rows already built.
        _eventList.Clear();
        _agendaEventContainer.SetRows(_items, MakeRow);
        UpdateGlobalSelection();
    }

    private AgendaEventSelectable MakeRow(CalendarItem item)
    {
        var row = new AgendaEventSelectable(isPicker: _onEventPicked != null);
        row.SetInfo(item);
        row.SelectEvent(_selectedItems.Contains(item));
        row.onSelectionUpdate += _onEventPicked != null ? OnEventPickedSingleSelect : OnEventSelection;
        _eventList.Add(row);
        return row;
    }

    private void OnEventPickedSingleSelect(CalendarItem item, bool isOn)
    {
        // Once the popup is closed a further click does nothing, so the callback does not run
        // twice.
        if (!isOpen)
            return;
        ClosePopup();
        // A refresh may have put a new object in the calendar under the same id, and that one is
        // preferred. If the event is no longer there, the listed object is handed over.
        _onEventPicked!(_calendar.GetItemFromId(item.id) ?? item);
    }

    private void OnEventSelection(CalendarItem item, bool isOn)
    {
        if (isOn)
            _selectedItems.Add(item);
        else
            _selectedItems.Remove(item);
        UpdateGlobalSelection();
    }

    /// <summary>From a partial selection too the way leads to all.</summary>
    private void OnSelectAllChanged()
    {
        // The toggle's own new value is ignored; the set decides. With 2 of 5 selected it grows to
        // 5, with 5 of 5 it is emptied.
        if (_selectedItems.Count < _items.Count)
            _selectedItems.UnionWith(_items);
        else
            _selectedItems.Clear();
        // The set now holds all or nothing, so one value fits every row.
        _eventList.ForEach(row => row.SelectEvent(_selectedItems.Count > 0));
        UpdateGlobalSelection();
    }

    private void UpdateGlobalSelection()
    {
        var count = _selectedItems.Count;
        _tagActionButton.IsEnabled = _removeActionButton.IsEnabled = count > 0;
        // Of 5 events, 0 selected gives false, 5 give true and 3 give null, the mixed state.
        // Comparing counts is enough because the set holds only events from _items.
        _selectAllToggle.SetValue(count == 0 ? false : count == _items.Count ? true : null);
        Look.SetDetail(_selectAllToggle, string.Format(L.Get("PopupAgendaEventGroup_Count"), count, _items.Count));
    }

    private void OnSearchClicked()
    {
        _app.popupManager.OpenPopup<PopupAgendaEventSearch>();
        ClosePopup();
    }

    private void OnTagActionClicked()
    {
        var chooser = _app.popupManager.OpenPopup<PopupGroupedTags>();
        chooser.Init(TagChange.GetMixedSelection(targets), _selectedItems.Any(IsRecurrent));
        chooser.onValidPopup += (selection, applyRecursive) => _app.Run(() => UpdateTagsAsync(selection, applyRecursive));
    }

    private async Task UpdateTagsAsync(IReadOnlyDictionary<string, bool> selection, bool applyRecursive)
    {
        // The change keeps its own list of targets, so the request and ApplyTo concern the same
        // events even if the selection changes during the wait. Null means that no tag would be
        // added or removed, and nothing is sent.
        if (TagChange.Between(targets, selection, applyRecursive) is not { } change)
            return;
        _errorLabel.Hide();
        var sign = new FailureSign(lifetime, _errorLabel) { form = this, title = L.Get("PopupAgendaEventGroup_Title"), textId = "PopupCalendarEvent_Error_Generic" };
        var isSaved = await _app.SaveAsync(new WebServiceApiCalendarEventsUpdateTags(change), sign);
        if (_app.popupManager.topPopup == this)
            _tagActionButton.Focus(); // it was off when the chooser gave the keyboard back
        if (!isSaved)
            return;
        // Reached only after the server has accepted the change; a failure leaves the local tags
        // untouched.
        change.ApplyTo(_calendar);
        // Each row reads its own item again, which shows the new tags without building rows anew.
        _eventList.ForEach(row => row.SetInfo(row.calendarItem));
        AccessibilityManager.Announce(L.Get("PopupAgendaEventGroup_Tagged"));
    }

    /// <summary>
    /// The label serves only while the popup is open. After that the message gets a popup of its
    /// own, or is dropped if the account has ended.
    /// </summary>
    private void ShowError(string textId, params object[] values)
    {
        if (isOpen)
            _errorLabel.ShowInView(Text);
        else if (!_account.hasEnded)
            _app.popupManager.Tell(L.Get("PopupAgendaEventGroup_Title"), Text());

        string Text() => string.Format(L.Get(textId), values);
    }
}
