/*
 * Searches for a person in up to two steps: the contacts already loaded, then the directory on the
 * server. A Set...Context call must come before Activation, which takes the title, the placeholder
 * and the need for contacts from it. LoadContacts fills _contacts, ShowContacts filters them as
 * the user types, and TriggerSearch goes on to SearchAsync only when no contact fits. Both steps
 * show their result through ShowHits or ShowFailure, and a row's button leads to OnAddClicked.
 */
using Avalonia.Input;
using static Tovin.Social.UserSearchResult;

namespace Tovin.Social;

/// <summary>
/// Finds somebody to ask for a friendship. With a context it picks a person for a category, a group or the user's alerts:
/// then the user's contacts are offered first, and the directory only when none of them fits.
/// </summary>
public partial class MenuRelationshipRequest : Menu
{
    private const int MostHits = 20;

    private readonly AppManager _app = AppManager.instance!;
    private readonly int _userId = AppManager.instance!.userManager.userId;
    private readonly Latest _searchRoutine;
    private readonly Latest _contactsRoutine;

    private Purpose _purpose;
    private Action? _onAdded;
    private int _categoryId;
    private string? _categoryName;
    private int _groupId;
    private bool _contactsOnly;
    /// <summary>
    /// Empty outside a group, so the filter in SearchAsync then drops nobody on its account.
    /// </summary>
    private HashSet<int> _groupMemberIds = [];

    private List<ContactEntry> _contacts = [];

    /// <summary>With those who are not offered because they are there already; none when they could not be fetched.</summary>
    private int? _contactsSeen;
    /// <summary>
    /// While true, typing and searching do nothing, since _contacts does not hold the new answer
    /// yet.
    /// </summary>
    private bool _isLoadingContacts;

    public MenuRelationshipRequest()
    {
        InitializeComponent();
        (_searchRoutine, _contactsRoutine) = (new Latest(lifetime), new Latest(lifetime));
        _statusLine.Classes.Remove("inset");
        _searchButton.Click += (_, _) => TriggerSearch();
        _searchInput.OnUserChange(_ => OnSearchChanged());
        _searchInput.KeyDown += (_, e) =>
        {
            if (e.Key == Key.Enter)
                TriggerSearch();
        };
        GuideAnchors.Register(this, "SearchInput", _searchInput);
        GuideAnchors.Register(this, "SearchButton", _searchButton);
        GuideAnchors.RegisterList(this, "Results", _rowsParent);
        GuideAnchors.RegisterAs(_emptyLabel, nameof(MenuRelationshipRequest), "Results", _emptyLabel); // when nobody is found
    }

    private enum Purpose
    {
        /// <summary>
        /// The first value is the default of _purpose, so a screen without a context asks for
        /// friendships.
        /// </summary>
        Friend,
        Referent,
        GroupMember,
        Category,
    }

    public override bool showsNavBar => true;

    private bool UsesContacts => _purpose != Purpose.Friend;

    private string Query => _searchInput.Text?.Trim() ?? "";

    /// <param name="contactsOnly">The directory is not searched.</param>
    public void SetGroupContext(int groupId, Action? onAdded, bool contactsOnly, IEnumerable<int>? memberIds) =>
        (_purpose, _groupId, _onAdded, _contactsOnly, _groupMemberIds) = (Purpose.GroupMember, groupId, onAdded, contactsOnly, [.. memberIds ?? []]);

    /// <summary>
    /// The callback runs once the contact is filed, just before the screen closes.
    /// </summary>
    public void SetCategoryContext(int categoryId, string? categoryName, Action? onFiled) =>
        (_purpose, _categoryId, _categoryName, _onAdded) = (Purpose.Category, categoryId, categoryName, onFiled);

    public void SetReferentContext(Action? onAdded) => (_purpose, _onAdded) = (Purpose.Referent, onAdded);

    public override void Activation()
    {
        base.Activation();
        _top.SetTitle(_purpose switch
        {
            Purpose.Category => string.Format(L.Get("MenuContacts_AddToCategory_Title"), _categoryName),
            Purpose.GroupMember => L.Get("MenuGroupDetail_AddMember"),
            Purpose.Referent => L.Get("MenuReferents_Add_Title"),
            _ => L.Get("MenuAddFriend_Title"),
        });
        var placeholder = !UsesContacts ? "MenuAddFriend_SearchPlaceholder"
            : _contactsOnly ? "MenuAddFriend_SearchContactsPlaceholder" : "MenuAddFriend_SearchContactsOrDirectoryPlaceholder";
        TextLocalisation.SetPlaceholderId(_searchInput, placeholder);
        TextLocalisation.SetNameId(_searchInput, placeholder);
        // A success leaves this true; without the reset, a screen shown again would ignore every
        // click.
        _adding = false;
        _searchRoutine.Stop();
        _searchInput.SetValue("");
        _statusLine.Hide();
        // No reason is given, because nothing has been searched yet.
        ShowHits([], null);
        if (UsesContacts)
            LoadContacts();
    }

    public override void OnMenuReady()
    {
        // Leaves the keyboard to a popup that lies on top.
        if (_app.popupManager.topPopup == null)
            _searchInput.Focus();
    }

    private void LoadContacts() => _contactsRoutine.Run(async cancellation =>
    {
        _isLoadingContacts = true;
        var links = await _app.LoadQuietlyAsync(() => WebServiceApiRelationshipsList.AllAsync(Relationship.STATUS_ACCEPTED, cancellation));
        // Two people can share several links, such as a friendship and a support link, but get one
        // row. OtherUserId gives 0 when it finds nobody, and such links are dropped. A failed read
        // leaves people null, which makes _contactsSeen null as well.
        var people = links?.GroupBy(link => link.OtherUserId(_userId)).Where(person => person.Key > 0 && person.Key != _userId).ToList();
        // One handled link is enough to leave the person out: with links 11 and 12, of which only
        // 12 is in the category, neither is offered. Otherwise the first link stands for the
        // person and is the one that gets filed.
        _contacts = [.. (people ?? []).Where(person => !person.Any(AlreadyHandled)).Select(person => ToEntry(person.First()))];
        (_contactsSeen, _isLoadingContacts) = (people?.Count, false);
        ShowContacts();
    });

    /// <summary>
    /// The last case serves the search for an emergency contact. Only accepted links the user asked
    /// for count there, so somebody whom the user helps is still offered.
    /// </summary>
    private bool AlreadyHandled(Relationship link) => _purpose switch
    {
        Purpose.Category => link.CategoryIds.Contains(_categoryId),
        Purpose.GroupMember => _groupMemberIds.Contains(link.OtherUserId(_userId)),
        _ => link.IsEmergencyContact(_userId),
    };

    /// <summary>
    /// Gives a contact the form of a directory hit, so both share the same rows. A person without a
    /// name appears as a number such as #42.
    /// </summary>
    private ContactEntry ToEntry(Relationship link) =>
        new(new UserSearchResult(new() { ["id"] = link.OtherUserId(_userId), ["pseudo"] = link.OtherUserName(_userId) }), link.Id, link.CategoryIds);

    private void OnSearchChanged()
    {
        // Typing filters the loaded contacts only; the directory waits for the button or Enter.
        if (UsesContacts && !_isLoadingContacts)
            ShowContacts();
    }

    private void TriggerSearch()
    {
        // ShowContacts also redraws the list, so it has to run before _contactsOnly is tested. The
        // directory is asked only if no contact matches, which includes contacts that could not be
        // loaded.
        if (UsesContacts && (_isLoadingContacts || ShowContacts() || _contactsOnly))
            return;
        if (Query is { Length: > 0 } query)
            _searchRoutine.Run(cancellation => SearchAsync(query, cancellation));
    }

    /// <summary>Shows the contacts whose name holds what is typed, and answers whether there are any.</summary>
    private bool ShowContacts()
    {
        // Keeps a directory search still under way from replacing the contacts.
        _searchRoutine.Stop();
        var hits = _contacts.Select(contact => contact.Hit).Where(hit => Matches(hit, Query)).ToList();
        // Tells apart no contacts at all, contacts who are all there already, and names that do
        // not match. With 3 seen, none left to offer and the directory allowed, the id is
        // MenuAddFriend_NoContactToAdd_Directory.
        var whyNone = _contactsSeen == 0 ? _contactsOnly ? "MenuContacts_Empty_Amis" : "MenuAddFriend_NoContacts_Directory"
            : (_contacts.Count == 0 ? "MenuAddFriend_NoContactToAdd" : "MenuAddFriend_NoContactMatch") + (_contactsOnly ? "" : "_Directory");
        if (_contactsSeen == null)
            ShowFailure(LoadContacts);
        else
            ShowHits(hits, whyNone);
        return hits.Count > 0;
    }

    /// <summary>
    /// An empty query matches every contact with a name. Case is ignored but accents are not: "e"
    /// does not find "é".
    /// </summary>
    private static bool Matches(UserSearchResult hit, string query) => hit.DisplayName?.Contains(query, StringComparison.OrdinalIgnoreCase) == true;

    private async Task SearchAsync(string query, CancellationToken cancellation)
    {
        if (await _app.LoadQuietlyAsync(() => new WebServiceApiUsersSearch(query, MostHits).ReadAsync(cancellation)) is { } found)
            ShowHits(found.items.FindAll(hit => hit.Id != _userId && !_groupMemberIds.Contains(hit.Id)), "MenuContacts_Empty_Generic");
        else
            ShowFailure(TriggerSearch);
    }

    private void ShowHits(List<UserSearchResult> hits, string? whyNone)
    {
        _rowsParent.SetRows(hits, MakeRow);
        _emptyLabel.Show(hits.Count == 0 ? whyNone : null);
    }

    private void ShowFailure(Action tryAgain)
    {
        // Clears earlier hits, so they do not stand beside the failure.
        _rowsParent.SetRows<UserSearchResult>([], MakeRow);
        _emptyLabel.ShowFailure(tryAgain);
    }

    private UserSearchRow MakeRow(UserSearchResult hit)
    {
        var row = new UserSearchRow();
        row.SetData(hit, OnAddClicked);
        row.SetLinkedState(DirectoryLinkLabel(hit));
        return row;
    }

    /// <summary>
    /// A block is marked for every purpose. An accepted or pending link matters only when asking
    /// for a friendship; a friend found for a group gets no label.
    /// </summary>
    private string? DirectoryLinkLabel(UserSearchResult hit) => hit.RelationshipStatus switch
    {
        LINK_BLOCKED => "MenuAddFriend_Row_Blocked",
        LINK_ACCEPTED when !UsesContacts => "MenuAddFriend_Row_AlreadyLinked",
        LINK_PENDING_OUT or LINK_PENDING_IN when !UsesContacts => "MenuAddFriend_Row_Pending",
        _ => null,
    };

    /// <summary>
    /// Hit is what the row hands back on a click, and OnAddClicked finds the entry by it. The other
    /// two values are what filing needs.
    /// </summary>
    private sealed record ContactEntry(UserSearchResult Hit, int RelationshipId, IReadOnlyList<int> CategoryIds);
}
