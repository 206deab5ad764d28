/*
 * Lists the user's groups under one selected filter and reloads them on each activation and on
 * each change of filter. A tap on a row opens the group's chat, or the group's detail sheet when
 * no chat is known. The filter is kept in _selectedFilter, so it is still selected when the screen
 * is activated again.
 */
namespace Tovin.Social;

/// <summary>The user's groups by type, each the way into its chat.</summary>
public partial class MenuGroups : Menu
{
    private const string FILTER_ALL = "all";

    /// <summary>
    /// Apart from the first, the ids are the group types themselves, as RefreshAsync passes them on
    /// as the type to list.
    /// </summary>
    private static readonly ScrollTabElem[] Filters =
    [
        new(FILTER_ALL, "MenuGroups_Filter_All"),
        new(Group.TYPE_CLASS, "MenuGroups_Filter_Promo"),
        new(Group.TYPE_THEMATIC, "MenuGroups_Filter_Thematiques"),
        new(Group.TYPE_FRIENDS, "MenuGroups_Filter_Amis"),
    ];

    private readonly AppManager _app = AppManager.instance!;
    private readonly Latest _refresh;
    private string _selectedFilter = FILTER_ALL;

    public MenuGroups()
    {
        InitializeComponent();
        _refresh = new Latest(lifetime);
        _filterScrollBase.InitElems(Filters, OnFilterClicked);
        _createButton.Click += (_, _) => _app.menuManager.Open<MenuGroupCreate>(screen => screen.SetCreateMode());
    }

    public override bool showsNavBar => true;

    public override void Activation()
    {
        base.Activation();
        _filterScrollBase.SetElemSelected(_selectedFilter);
        Refresh();
    }

    private void OnFilterClicked(ScrollTabElem entry)
    {
        // A tap on the selected tab causes no reload.
        if (entry.id == _selectedFilter)
            return;
        _selectedFilter = entry.id;
        Refresh();
    }

    private void Refresh() => _refresh.Run(RefreshAsync);

    private async Task RefreshAsync(CancellationToken cancellation)
    {
        // Null stands for no restriction by type, since "all" is not a group type.
        var type = _selectedFilter == FILTER_ALL ? null : _selectedFilter;
        var groups = await _app.LoadQuietlyAsync(() => PagedFetch.AllAsync((limit, offset) => new WebServiceApiGroupsList(type, limit, offset), cancellation));
        // After a failure the rows are emptied, so groups of the former filter do not stay under
        // the new tab.
        _rows.SetRows(groups ?? [], MakeRow);
        if (groups == null)
            _emptyLabel.ShowFailure(Refresh);
        else
            _emptyLabel.Show(groups.Count == 0 ? "MenuGroups_Empty" : null);
    }

    private GroupRow MakeRow(Group group)
    {
        var row = new GroupRow();
        row.SetData(group, chosen => Run(() => OpenGroupChatAsync(chosen)));
        return row;
    }

    private async Task OpenGroupChatAsync(Group group)
    {
        // A listed group may come without its chat id, so the group is then read singly before
        // giving up on a chat.
        var known = group.ConversationId > 0 ? group : await _app.LoadQuietlyAsync(() => new WebServiceApiGroupGet(group.Id).ReadAsync(closing));
        if (_app.menuManager.currentMenu != this)
            return; // the user has gone elsewhere meanwhile
        // Null, 0 and negative ids all fail this pattern and lead to the detail sheet, as does a
        // failed read.
        if (known?.ConversationId is > 0 and int conversationId)
            _app.menuManager.Open<MenuConversationDetail>(chat => chat.SetConversationId(conversationId));
        else
            _app.menuManager.Open<MenuGroupDetail>(sheet => sheet.SetGroupId(group.Id));
    }
}
