/*
 * Gathers words, tags and an optional range of dates, has the calendar fetch what is needed, then
 * filters locally and opens PopupAgendaEventGroup with the result. InitAsPicker only stores a
 * callback, which is passed on to that popup and makes it a picker; it has to be set before the
 * search is run. _isSearching spans the fetch and keeps a second search from starting beside it.
 */
using Avalonia.Input;

namespace Tovin.Calendar;

/// <summary>Looks for events by words, tags and dates, to change many at once or to pick one.</summary>
public partial class PopupAgendaEventSearch : Popup
{
    /// <summary>The server names the events of no longer time at once.</summary>
    private const int MostYears = 10;

    private const double VeiledOpacity = 0.4;

    private static readonly TimeSpan Patience = TimeSpan.FromSeconds(0.5);

    private readonly AppManager _app = AppManager.instance!;
    /// <summary>
    /// Null until tags have been chosen, and passed to the search as such.
    /// </summary>
    private IReadOnlyList<string>? _tagIdList;
    private DateTime _startDate;
    private DateTime _endDate;
    private Action<CalendarItem>? _onEventPicked;
    private bool _isSearching;

    public PopupAgendaEventSearch()
    {
        InitializeComponent();
        _searchButton.Click += (_, _) => Run(RefreshEventsAsync);
        _tagListView.Init(null, OnTagsClicked);
        _dateToggle.OnUserChange(OnDateToggleChanged);
        // A field that reports no day above 0 keeps the former date, so an incomplete entry does
        // not disturb the range.
        _fieldStartDate.onValueChanged += (field, day, _, _) => SetDates(day > 0 ? field.DateTime : _startDate, _endDate);
        _fieldEndDate.onValueChanged += (field, day, _, _) => SetDates(_startDate, day > 0 ? field.DateTime : _endDate);
        SetDates(Clock.Now.Date, Clock.Now.Date);
        OnDateToggleChanged(false);
    }

    /// <summary>The user is to choose one event. The callback is called at most once, with the calendar's own object.</summary>
    public void InitAsPicker(Action<CalendarItem> onEventPicked) => _onEventPicked = onEventPicked;

    protected override IInputElement FirstFocus() => _keyword.inputField;

    private void OnTagsClicked()
    {
        var chooser = _app.popupManager.OpenPopup<PopupTags>();
        chooser.Init(_tagIdList);
        chooser.onValidPopup += tagIds => _tagListView.UpdateViews(_tagIdList = tagIds);
    }

    private void OnDateToggleChanged(bool isOn)
    {
        _fieldStartDate.Locked = _fieldEndDate.Locked = !isOn;
        _fieldStartDate.Opacity = _fieldEndDate.Opacity = isOn ? 1 : VeiledOpacity;
    }

    /// <summary>The range never ends before it starts.</summary>
    private void SetDates(DateTime start, DateTime end)
    {
        (_startDate, _endDate) = (start, end < start ? start : end);
        // Both fields are written even if only one has changed, since the other may have been
        // corrected: a start of 10 May with an end of 3 May shows 10 May in both.
        _fieldStartDate.SetValue(_startDate.Day, _startDate.Month, _startDate.Year);
        _fieldEndDate.SetValue(_endDate.Day, _endDate.Month, _endDate.Year);
    }

    /// <summary>Without dates everything that is known here is searched, after it has been brought up to date.</summary>
    private async Task RefreshEventsAsync()
    {
        if (_isSearching)
            return;
        var calendar = _app.calendarManager;
        // The range is copied before the wait, so fetching and filtering use the same dates even
        // if the fields change meanwhile. Words and tags are read after it, and later edits to
        // them still count.
        var (hasDates, start, end) = (_dateToggle.IsChecked == true, _startDate, _endDate);
        // The end has to lie before the tenth anniversary of the start: from 1 March 2020, 28
        // February 2030 passes and 1 March 2030 is refused.
        if (hasDates && end >= start.AddYears(MostYears))
        {
            _state.ShowInView("PopupAgendaEventSearch_TooLong");
            return;
        }
        if (!await FetchAsync(() => hasDates ? calendar.FetchEventsAsync(start, end.AddDays(1), closing) : calendar.RefreshAsync(closing)))
            return;
        var words = _keyword.inputField.Text;
        var found = hasDates ? calendar.GetItemsWithConditions(words, _tagIdList, start, end) : calendar.GetItemsWithConditions(words, _tagIdList);
        _app.popupManager.OpenPopup<PopupAgendaEventGroup>().Init(found, _onEventPicked);
        ClosePopup();
    }

    private async Task<bool> FetchAsync(Func<Task<bool>> fetch)
    {
        _isSearching = true;
        _state.Hide();
        try
        {
            // The note appears only when the answer takes longer than half a second; the timer is
            // disposed however the block is left.
            using var slow = UiTimer.Once(Patience, () => _state.ShowInView("PopupAgendaEventSearch_Searching", "info"));
            var isAnswered = await fetch();
            // An answer that comes after closing has begun ends in an exception here, so the
            // caller opens no results for a popup the user has left.
            closing.ThrowIfCancellationRequested();
            if (!isAnswered)
                _state.ShowInView("Global_Error");
            return isAnswered;
        }
        finally
        {
            // Reset after failure and cancellation too; otherwise each later search would return
            // at once.
            _isSearching = false;
        }
    }
}
