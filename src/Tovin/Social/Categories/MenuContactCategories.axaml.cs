using Avalonia.VisualTree;

namespace Tovin.Social;

/// <summary>The categories of contacts and of groups, to be made, edited, ordered and deleted.</summary>
public partial class MenuContactCategories : Menu
{
    public const string TAB_CONTACTS = "contacts";
    public const string TAB_GROUPS = "groups";

    private readonly AppManager _app = AppManager.instance!;
    private readonly Latest _refreshRoutine;
    private readonly CategoryRow.Callbacks _callbacks;

    /// <summary>The newest order of each list, while an older one is on its way.</summary>
    private readonly Dictionary<SocialCategoryDomain, WebServiceBase> _waitingOrders = [];
    private Task _ordering = Task.CompletedTask;
    private SocialCategoryDomain _domain = SocialCategoryDomain.Contacts;
    private List<ISocialCategory> _categories = [];

    public MenuContactCategories()
    {
        InitializeComponent();
        _refreshRoutine = new Latest(lifetime);
        _callbacks = new CategoryRow.Callbacks(category => Move(category, -1), category => Move(category, 1), OnRenameCategory, OnDeleteCategory);
        _createButton.Click += (_, _) => OpenEditor().InitNewCategory(_domain);
        _tabScrollBase.InitElems(
            [new(TAB_CONTACTS, SocialCategoryDomain.Contacts.TabLocKey), new(TAB_GROUPS, SocialCategoryDomain.Groups.TabLocKey)], OnTabClicked);
        _tabScrollBase.SetElemSelected(TAB_CONTACTS);
    }

    public override bool showsNavBar => true;

    public override void OnMenuStartOpening() => Refresh();

    public void Refresh() => _refreshRoutine.Run(RefreshAsync);

    private async Task RefreshAsync(CancellationToken cancellation)
    {
        var categories = await _app.LoadQuietlyAsync(async () =>
        {
            await _ordering.WaitAsync(cancellation); // else the list would come in its former order
            return await _domain.ListAsync(cancellation);
        });
        if (categories != null)
            BuildRows(_domain == SocialCategoryDomain.Contacts ? [.. categories, AdminBadgeCategory.Instance] : [.. categories]);
        else if (_categories.Count == 0)
            _notice.ShowFailure(Refresh);
        else
            _app.TellSocialError();
    }

    private void OnTabClicked(ScrollTabElem tab)
    {
        var domain = tab.id == TAB_GROUPS ? SocialCategoryDomain.Groups : SocialCategoryDomain.Contacts;
        if (domain == _domain)
            return;
        _domain = domain;
        BuildRows([]); // the buttons of the former rows would act on the other list
        Refresh();
    }

    private void BuildRows(List<ISocialCategory> categories)
    {
        _categories = categories;
        _notice.Hide();
        _categoryContainer.SetRows(categories, MakeRow);
        _offLegend.IsVisible = categories.Exists(CategoryRow.ShowsOffIcon);
    }

    private CategoryRow MakeRow(ISocialCategory category)
    {
        var row = new CategoryRow();
        row.SetData(category, _callbacks);
        var place = _categories.IndexOf(category);
        row.SetMovable(CanMoveTo(place - 1), CanMoveTo(place + 1));
        return row;
    }

    /// <summary>The first place is that of "all", and the last one that of the badge of administrators.</summary>
    private bool CanMoveTo(int place) => place >= 1 && place < _categories.Count && _categories[place].Id > 0;

    /// <summary>The list may have come anew while the arrow was held down.</summary>
    private void Move(ISocialCategory pressed, int step)
    {
        var place = _categories.FindIndex(entry => entry.Id == pressed.Id);
        if (place < 0 || !CanMoveTo(place + step))
            return;
        var category = _categories[place];
        (_categories[place], _categories[place + step]) = (_categories[place + step], category);
        BuildRows(_categories);
        UpdateLayout();
        _categoryContainer.GetVisualDescendants().OfType<CategoryRow>().FirstOrDefault(row => row.Data == category)?.FocusArrow(step);
        _waitingOrders[_domain] = _domain.OrderRequest(_categories.Select(entry => entry.Id).Where(id => id > 0));
        if (_ordering.IsCompleted)
            Run(() => _ordering = PostOrderAsync());
    }

    /// <summary>One request at a time, so that the newest order is the last to arrive.</summary>
    private async Task PostOrderAsync()
    {
        while (_waitingOrders.Keys.FirstOrDefault() is { } domain && _waitingOrders.Remove(domain, out var request))
        {
            await _app.SaveInBackgroundAsync(SendAsync());

            async Task<bool> SendAsync() => await request.RunAsync() || _waitingOrders.ContainsKey(domain); // then the next one decides
        }
    }

    private void OnRenameCategory(ISocialCategory category)
    {
        if (category is AdminBadgeCategory)
            OpenEditor().EditLocalBadge(category, AdminBadgeCategory.Save);
        else
            OpenEditor().EditCategory(_domain, category);
    }

    private PopupEditContactCategory OpenEditor()
    {
        var editor = _app.popupManager.OpenPopup<PopupEditContactCategory>();
        editor.onChanged += Refresh;
        return editor;
    }

    private void OnDeleteCategory(ISocialCategory category) => PopupEditContactCategory.ConfirmDelete(category, () => Run(async () =>
    {
        await _app.SaveAsync(_domain.DeleteRequest(category.Id));
        Refresh();
    }));
}
