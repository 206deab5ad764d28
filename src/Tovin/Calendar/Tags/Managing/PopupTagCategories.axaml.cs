/*
 * Shows a TagCategoryView for each category once the tags have loaded. The editors change the
 * shared UserTags themselves, so this popup only adds and removes views. On closing it raises
 * onValidEvent, at which the tag chooser that opened it rebuilds its rows.
 */
namespace Tovin.Calendar;

/// <summary>All the user's tags in their categories, to add, change and delete them.</summary>
public partial class PopupTagCategories : Popup
{
    public PopupTagCategories()
    {
        InitializeComponent();
        _validButton.Click += (_, _) => ClosePopup();
        _addCatButton.Click += (_, _) => OnAddCategoryClicked();
        _loading.WhenTagsLoaded(lifetime, Init);
    }

    /// <summary>Raised once, whichever way the list is closed.</summary>
    public event Action? onValidEvent;

    protected override void OnClosed() => onValidEvent?.Invoke();

    private void Init()
    {
        _addCatButton.IsVisible = true;
        AppManager.instance!.userManager.tags.categoryList.ForEach(AddView);
        RefreshEmptyState();
    }

    private void OnAddCategoryClicked()
    {
        var editor = AppManager.instance!.popupManager.OpenPopup<PopupEditTagCategory>();
        editor.InitNewCategory();
        // The kind of change can be ignored: an editor opened for a new category only ever adds.
        editor.onCategoryChanged += (_, category) =>
        {
            AddView(category);
            RefreshEmptyState();
        };
    }

    private void AddView(UserTags.Category category)
    {
        var view = new TagCategoryView();
        view.Init(category);
        view.onDeleted += () =>
        {
            _viewsRoot.Children.Remove(view);
            RefreshEmptyState();
        };
        _viewsRoot.Children.Add(view);
    }

    /// <summary>
    /// Counts the views and not the categories, so it must be called after each view is added or
    /// removed.
    /// </summary>
    private void RefreshEmptyState() => _emptyLabel.IsVisible = _viewsRoot.Children.Count == 0;
}
