/*
 * Shows the user's contacts under two levels of tabs, with the rows of the chosen tab below.
 * Activation draws the tabs from the categories already held and starts InitAndRefresh, which
 * reads categories and list side by side. A tab click changes the selection and fetches another
 * list; SelectedKind and SelectedCategory derive what to fetch from _selectedMainTab, _selectedTab
 * and _categories. A fetched list reaches the rows through ShowList, which sets _entries and calls
 * BuildRows. A push leads to FollowChangesAsync, which reloads when a count has changed.
 */
using static Tovin.Social.ContactCategory;

namespace Tovin.Social;

/// <summary>The user's contacts on shelves by category, the requests that wait, and the emergency contacts.</summary>
public partial class MenuContacts : Menu
{
    public const string TAB_ALL = "all";
    public const string MAIN_TAB_CONTACTS = "main:contacts";
    /// <summary>
    /// This id and the next equal the category kinds, so SelectedKind can return the main tab's id
    /// as the kind to fetch. The contacts tab has no such kind and is resolved through its shelf.
    /// </summary>
    public const string MAIN_TAB_PENDING = KIND_PENDING;
    public const string MAIN_TAB_EMERGENCY = KIND_EMERGENCY;

    private readonly AppManager _app = AppManager.instance!;
    private readonly int _userId = AppManager.instance!.userManager.userId;
    private readonly Latest _initRoutine;
    private readonly Latest _refreshRoutine;
    private readonly Latest _question;
    private readonly ContactRow.Callbacks _callbacks;
    /// <summary>
    /// Starts with the defaults, so the tabs can be drawn before the first answer arrives.
    /// </summary>
    private List<ContactCategory> _categories = DefaultCategories();
    private List<ContactLists.Entry> _entries = [];
    private string _selectedMainTab = MAIN_TAB_CONTACTS;
    /// <summary>
    /// On the pending and emergency tabs this holds the same id as _selectedMainTab; on the
    /// contacts tab it is the id of a shelf.
    /// </summary>
    private string _selectedTab = TAB_ALL;
    /// <summary>
    /// Goes up with each list fetch, so InitAndRefresh can tell whether another was started while
    /// it waited.
    /// </summary>
    private int _listsAsked;

    public MenuContacts()
    {
        // Creates the named controls, so it must come before _addFriendButton is used.
        InitializeComponent();
        (_initRoutine, _refreshRoutine, _question) = (new Latest(lifetime), new Latest(lifetime), new Latest(lifetime));
        _callbacks = new ContactRow.Callbacks
        {
            OnAccept = OnAcceptClicked,
            OnDecline = OnDeclineClicked,
            OnCancel = OnCancelClicked,
            OnChat = OnChatClicked,
            OnOpenDetail = OnOpenDetailClicked,
        };
        _addFriendButton.Click += (_, _) => OnAddFriendClicked();
        var check = new Latest(lifetime);
        SocialPushes.FollowContacts(lifetime, () => check.Run(FollowChangesAsync));
        GuideAnchors.Register(this, "Add", _addFriendButton);
    }

    public override bool showsNavBar => true;

    /// <summary>None on the tabs without shelves.</summary>
    private ContactCategory? SelectedCategory =>
        _selectedMainTab == MAIN_TAB_CONTACTS ? _categories.Find(category => TabId(category) == _selectedTab) : null;

    /// <summary>
    /// A shelf that is not among the categories counts as "all".
    /// </summary>
    private string SelectedKind => _selectedMainTab == MAIN_TAB_CONTACTS ? SelectedCategory?.Kind ?? TAB_ALL : _selectedMainTab;

    /// <summary>Opens the screen on the requests, or turns to them when it is open.</summary>
    public static void OpenOnPendingTab()
    {
        var app = AppManager.instance!;
        app.Run(() => app.menuManager.OpenAsync<MenuContacts>(screen =>
        {
            // Both fields change together, as they do in OnMainTabClicked; BuildRows picks its
            // empty text by _selectedTab alone.
            screen._selectedMainTab = screen._selectedTab = MAIN_TAB_PENDING;
            if (screen == app.menuManager.currentMenu)
                screen.Activation();
        }));
    }

    public override void Activation()
    {
        base.Activation();
        InitAndRefresh();
        BuildMainTabs();
        BuildTabs();
    }

    /// <summary>Reads the categories with their counts again, and the list beside them. Its rows wait for the categories, which they name.</summary>
    public void InitAndRefresh() => _initRoutine.Run(async cancellation =>
    {
        // The tuple is evaluated from left to right: FetchListAsync raises _listsAsked before it
        // is noted. On the first run asked is 1; noted before the fetch it would be 0, never
        // match, and the list would be read twice.
        var (tab, list, asked) = (_selectedTab, FetchListAsync(cancellation), _listsAsked);
        var categories = await _app.LoadQuietlyAsync(() => new WebServiceApiContactCategoriesList().ReadAsync(cancellation));
        // When nothing came, the three defaults stand in. A selected shelf such as "cat:7" is then
        // gone, and BuildTabs moves the selection to "all".
        _categories = categories is { Count: > 0 } ? categories : DefaultCategories();
        BuildMainTabs();
        BuildTabs();
        // The early list is used only if BuildTabs has kept the tab and no other fetch has begun.
        // With asked at 4 and _listsAsked at 5, the list of the present tab is fetched anew.
        ShowList(tab == _selectedTab && asked == _listsAsked ? list.WaitAsync : FetchListAsync); // never over a list that was asked for later
    });

    /// <summary>Reads the list of the chosen tab again.</summary>
    public void Refresh() => ShowList(FetchListAsync);

    private static List<ContactCategory> DefaultCategories() =>
        [.. new[] { TAB_ALL, KIND_PENDING, KIND_EMERGENCY }.Select(kind => new ContactCategory(new() { ["kind"] = kind }))];

    /// <summary>
    /// The prefix keeps the shelves apart from the kinds: the category with id 7 becomes "cat:7",
    /// while one that is not assignable goes by its kind.
    /// </summary>
    private static string TabId(ContactCategory category) => category.IsAssignable ? $"cat:{category.Id}" : category.Kind ?? "";

    private static bool IsShelfTab(ContactCategory category) => category.Kind is not (KIND_PENDING or KIND_EMERGENCY);

    /// <summary>The keyboard stays in the strip when its tab goes.</summary>
    private static void Fill(ScrollBase strip, IEnumerable<ScrollTabElem> tabs, string selected, Action<ScrollTabElem> onClick)
    {
        // Must be read before InitElems, which may take the focused tab away.
        var hadFocus = strip.IsKeyboardFocusWithin;
        strip.InitElems(tabs, onClick);
        strip.SetElemSelected(selected);
        if (hadFocus && !strip.IsKeyboardFocusWithin)
            strip.GetElem(selected)?.Focus();
    }

    private Task<(List<ContactLists.Entry> entries, bool failed)> FetchListAsync(CancellationToken cancellation)
    {
        _listsAsked++;
        return new ContactLists(_userId, cancellation).FetchAsync(SelectedKind, SelectedCategory);
    }

    private void ShowList(Func<CancellationToken, Task<(List<ContactLists.Entry> entries, bool failed)>> fetch) => _refreshRoutine.Run(async cancellation =>
    {
        (_entries, var failed) = await _app.LoadQuietlyAsync(() => fetch(cancellation));
        BuildRows(failed);
    });

    /// <summary>Somebody has asked, accepted or left. Tabs and rows stay as they are unless a count has changed.</summary>
    private async Task FollowChangesAsync(CancellationToken cancellation)
    {
        var categories = await new WebServiceApiContactCategoriesList().ReadAsync(cancellation);
        // Counts are compared in order, so 3, 1, 0 against 3, 1, 0 changes nothing, even if a name
        // differs. A missing or empty answer leaves the screen alone too.
        if (categories is not [_, ..] || categories.Select(category => category.Count).SequenceEqual(_categories.Select(category => category.Count)))
            return;
        _categories = categories;
        BuildMainTabs();
        Refresh();
    }

    private void BuildMainTabs()
    {
        var pending = L.Get("MenuContacts_Tab_Pending");
        // Without such a category the count is null, which is not above 0, so the tab shows its
        // plain label, as it does for 0. A count of 3 adds "(3)".
        var count = _categories.Find(category => category.Kind == KIND_PENDING)?.Count;
        ScrollTabElem[] tabs =
        [
            new(MAIN_TAB_CONTACTS, "MenuCategories_Tab_Contacts"),
            new(MAIN_TAB_PENDING, count > 0 ? $"{pending} ({count})" : pending),
            new(MAIN_TAB_EMERGENCY, "MenuContacts_Tab_Urgences"),
        ];
        Fill(_mainTabScrollBase, tabs, _selectedMainTab, OnMainTabClicked);
    }

    private void BuildTabs()
    {
        _shelves.IsVisible = _selectedMainTab == MAIN_TAB_CONTACTS;
        if (_shelves.IsVisible)
        {
            var shelves = _categories.Where(IsShelfTab).Select(category => new ScrollTabElem(TabId(category), category.DisplayName ?? "")).ToList();
            // The selected shelf may have gone since the last read; the first one takes its place.
            // Without any shelf the selection stays.
            if (shelves.Count > 0 && !shelves.Exists(shelf => shelf.id == _selectedTab))
                _selectedTab = shelves[0].id;
            Fill(_tabScrollBase, shelves, _selectedTab, OnTabClicked);
        }
        // Comes last, because the button's text depends on the shelf that may just have been
        // replaced.
        UpdateAddButtonForTab();
    }

    private void UpdateAddButtonForTab()
    {
        // Requests are only answered here, so their tab has no add button. An assignable shelf
        // puts its own name on the button.
        _addFriendButton.IsVisible = SelectedKind != KIND_PENDING;
        _addFriendButton.Content = SelectedCategory is { IsAssignable: true } shelf
            ? string.Format(L.Get("MenuContacts_AddToCategory_Title"), shelf.DisplayName)
            : L.Get(SelectedKind == KIND_EMERGENCY ? "MenuContacts_AddEmergency_Title" : "MenuAddFriend_Title");
    }

    private void OnMainTabClicked(ScrollTabElem tab)
    {
        if (tab.id == _selectedMainTab)
            return;
        (_selectedMainTab, _selectedTab) = (tab.id, tab.id == MAIN_TAB_CONTACTS ? TAB_ALL : tab.id);
        // Goes before Refresh, since BuildTabs may still move _selectedTab, from which the fetch
        // is derived.
        BuildTabs();
        Refresh();
    }

    private void OnTabClicked(ScrollTabElem tab)
    {
        if (tab.id == _selectedTab)
            return;
        _selectedTab = tab.id;
        UpdateAddButtonForTab();
        Refresh();
    }

    private void BuildRows(bool failed = false)
    {
        _rowsParent.SetRows(_entries, MakeRow);
        // The invitation is for a user without contacts, so an empty shelf or a failed fetch does
        // not show it.
        _nobodyYet.IsVisible = _entries.Count == 0 && !failed && _selectedTab == TAB_ALL;
        if (_entries.Count > 0 || _nobodyYet.IsVisible)
            _emptyLabel.Hide();
        else if (failed)
            _emptyLabel.ShowFailure(InitAndRefresh);
        else
            _emptyLabel.Show(_selectedTab == MAIN_TAB_PENDING ? "MenuContacts_Empty_Pending" : "MenuContacts_Empty_Generic");
    }

    private ContactRow MakeRow(ContactLists.Entry entry)
    {
        var row = new ContactRow();
        if (entry.link is { } link)
            row.SetData(link, _userId, _callbacks, entry.status);
        else
            row.SetExternal(entry.name, entry.status, entry.getsAlerts);
        return row;
    }

    private void RemoveRow(Relationship link)
    {
        // Entries without a link have a null id here and stay. If the link is not in the present
        // list, the rows are not rebuilt.
        if (_entries.RemoveAll(entry => entry.link?.Id == link.Id) > 0)
            BuildRows();
    }
}
