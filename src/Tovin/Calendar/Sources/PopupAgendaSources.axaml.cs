/*
 * Lists the calendar sources that are not internal, and lets the user add, edit, sync, archive or
 * delete them. The rows are drawn from the list that CalendarManager holds, so a handler waits for
 * its web call, changes that list, and then has ShowChange rebuild the rows. Changes to a known
 * source run through InTurnAsync under the source's id, while adding has no id to wait on yet. A
 * call may outlast the popup, which is why redrawing depends on isOpen and telling the user
 * depends on the account.
 */
using Tovin.Accounts;
using static Tovin.Calendar.CalendarSourceView;

namespace Tovin.Calendar;

/// <summary>The calendars that the user has subscribed to. Every change is made at the server first.</summary>
public partial class PopupAgendaSources : Popup, ITextLocalizer
{
    /// <summary>The status with which the server says that an address gives no calendar.</summary>
    internal const int UnreadableFeed = 400;

    private readonly AppManager _app = AppManager.instance!;
    private readonly Account _account = AppManager.instance!.account;
    private readonly CalendarManager _calendar = AppManager.instance!.calendarManager;

    public PopupAgendaSources()
    {
        InitializeComponent();
        _addButton.Click += (_, _) => OpenForm();
        GuideAnchors.Register(this, "Add", _addButton);
        // Draws what the manager already holds, so that sources loaded earlier appear without
        // waiting for the request that follows.
        ShowSources();
        Run(ReloadAsync);
    }

    public void OnLanguageChanged() => ShowSources();

    /// <summary>A feed may have begun to fail, or recovered, since the list was loaded.</summary>
    private async Task ReloadAsync()
    {
        // Only an empty list shows the loading notice; rows that are already there stay in view
        // while they are refreshed.
        if (_calendar.sources.Count == 0)
            _notice.Show("Global_Loading");
        var isLoaded = await _calendar.FetchSourcesAsync();
        // The popup may have closed during the fetch, and this stops the method before it touches
        // any control.
        closing.ThrowIfCancellationRequested();
        // A failed fetch offers a retry only when there is nothing to show. With three sources
        // still held, the notice is hidden and their rows stay.
        if (!isLoaded && _calendar.sources.Count == 0)
            _notice.ShowFailure(() => Run(ReloadAsync));
        else
            _notice.Hide();
        ShowSources();
    }

    private void ShowSources()
    {
        var feeds = _calendar.sources.FindAll(source => !source.isInternal);
        // The count includes internal sources, so zero is taken as not loaded: no adding, and no
        // empty label either. With one internal source and no feed, the button works and the label
        // shows.
        _addButton.IsEnabled = _calendar.sources.Count > 0;
        _emptyLabel.IsVisible = _addButton.IsEnabled && feeds.Count == 0;
        _viewsParent.SetRows(feeds, source =>
        {
            var view = new CalendarSourceView();
            view.Init(source);
            view.onSourceViewAction += action => OnSourceViewEvent(source, action);
            return view;
        });
    }

    private void OnSourceViewEvent(CalendarSource source, SourceViewEvent action)
    {
        // Whatever is not EDIT, SYNC or DELETE ends in archiving, so a new SourceViewEvent needs a
        // branch of its own here.
        if (action == SourceViewEvent.EDIT)
            OpenForm().InitSource(source);
        else if (action == SourceViewEvent.SYNC)
            _app.Run(() => SyncSourceAsync(source));
        else
            _app.Run(() => action == SourceViewEvent.DELETE ? DeleteSourceAsync(source) : ArchiveSourceAsync(source));
    }

    private PopupAddAgendaSource OpenForm()
    {
        var form = _app.popupManager.OpenPopup<PopupAddAgendaSource>();
        // The lambda reads sourceInEdition when the form submits, not now, so InitSource may still
        // be called after OpenForm has returned. Both handlers answer null on success and the
        // failed call otherwise.
        form.onSourceAdded = (_, name, address) =>
            form.sourceInEdition is { } source ? EditSourceAsync(form, source, name, address) : AddSourceAsync(form, name, address);
        return form;
    }

    private async Task<WebServiceBase?> AddSourceAsync(PopupAddAgendaSource form, string name, string address)
    {
        var add = new WebServiceApiCalendarAddSourceIcs(name, address);
        if (await add.ReadAsync() is not { } source)
            return add;
        // The source is listed before its settings are saved, because the server has it from here
        // on whatever happens to the second call.
        _calendar.AddSource(source);
        var body = L.Get("PopupAddCalendarSource_Body");
        // Colour and enabled state need a second call, since the first carries only name and
        // address and its answer brings the id. If this one fails, the source keeps the settings
        // that the server gave it and the message says so.
        if (await new WebServiceApiCalendarUpdateSource(source.id!, form.pendingEnabled, form.pendingColorHex).RunAsync())
            _calendar.UpdateSource(source, known => (known.colorHex, known.enabled) = (form.pendingColorHex, form.pendingEnabled));
        else
            body += "\n\n" + L.Get("PopupAddCalendarSource_SettingsNotSaved");
        ShowChange();
        form.onClosed += () => Tell("PopupAddCalendarSource_Title", body);
        return null;
    }

    private Task<WebServiceBase?> EditSourceAsync(PopupAddAgendaSource form, CalendarSource source, string name, string address) => InTurnAsync<WebServiceBase?>(source, async () =>
    {
        // Null for an unchanged address, which the call then leaves out of its body: renaming a
        // calendar does not send its address. The comparison is made within the turn, so it sees
        // the address left by an earlier change.
        var changedAddress = address != source.url ? address : null;
        var update = new WebServiceApiCalendarUpdateSource(source.id!, form.pendingEnabled, form.pendingColorHex, name, changedAddress);
        if (!await update.RunAsync())
            return update;
        _calendar.UpdateSource(source, known =>
        {
            (known.displayName, known.colorHex, known.enabled) = (name, form.pendingColorHex, form.pendingEnabled);
            if (changedAddress != null)
                known.SetUrl(changedAddress);
            // A calendar that is saved disabled and with its old address keeps its failure state.
            if (known.enabled || changedAddress != null)
                known.ClearFailureState();
        });
        ShowChange();
        form.onClosed += () => Tell("PopupUpdateCalendarSource_Title", L.Get("PopupUpdateCalendarSource_Body"));
        return null;
    });

    private async Task SyncSourceAsync(CalendarSource source)
    {
        // Status 400 gets a text of its own; other failures keep the general one from SignOf.
        var sign = SignOf("PopupSyncCalendarSource_Failed") with { refusals = [(UnreadableFeed, "PopupAddAgendaSource_Unreadable")] };
        if (await SaveAsync(source, new WebServiceApiCalendarSyncSource(source.id!), sign))
        {
            Tell("PopupSyncCalendarSource_Title", L.Get("PopupSyncCalendarSource_Body"));
            _calendar.RefreshSoon();
        }
        if (isOpen)
            Run(ReloadAsync); // either way the server has learnt how the feed is
    }

    private async Task DeleteSourceAsync(CalendarSource source)
    {
        if (!await SaveAsync(source, new WebServiceApiCalendarDeleteSource(source.id!), SignOf("PopupAgendaSources_NotDeleted")))
            return;
        _calendar.RemoveSource(source);
        ShowChange();
        // Rebuilding the rows takes away the button that was pressed, and the focus with it. It
        // moves to the add button unless it is still inside this popup or another popup lies on
        // top.
        if (isOpen && !IsKeyboardFocusWithin && _app.popupManager.topPopup == this)
            _addButton.Focus();
    }

    private async Task ArchiveSourceAsync(CalendarSource source)
    {
        if (!await SaveAsync(source, new WebServiceApiCalendarArchiveSource(source.id!), SignOf("PopupAgendaSources_NotArchived")))
            return;
        // Repeats locally what the server has done. The source stays in the list, so its row
        // remains.
        _calendar.UpdateSource(source, known => (known.enabled, known.disabledReason) = (false, CalendarSource.REASON_USER_ARCHIVED));
        ShowChange();
    }

    private static FailureSign SignOf(string titleId) => new() { title = L.Get(titleId), textId = "Global_Error" };

    /// <summary>
    /// False means that the change was not saved, and the callers then leave the local list as it
    /// was.
    /// </summary>
    private Task<bool> SaveAsync(CalendarSource source, WebServiceBase call, FailureSign sign) =>
        _app.SaveAsync(() => InTurnAsync(source, () => call.RunAsync()), sign, call);

    /// <summary>A new address is fetched before the server answers: what the user does with the calendar meanwhile comes after it.</summary>
    private Task<T> InTurnAsync<T>(CalendarSource source, Func<Task<T>> change) => _account.turns.ChangeAsync((nameof(CalendarSource), source.id), change);

    private void ShowChange()
    {
        if (isOpen)
            ShowSources();
    }

    private void Tell(string titleId, string body)
    {
        // The account is the one from when the popup was made, so a call that ends after that
        // account has ended tells nothing.
        if (!_account.hasEnded)
            _app.popupManager.Tell(L.Get(titleId), body);
    }
}
