/*
 * Shows one category as a heading with a chip for each of its tags, followed by a button to add
 * another. Init must come first, since the handlers rely on _cat. The editors save the changes,
 * and their events then bring the heading and chips up to date. When the category is deleted, the
 * view only raises onDeleted, and its owner removes it.
 */
using Avalonia.Controls;

namespace Tovin.Calendar;

/// <summary>A category with its tags as chips, under a heading that folds them away.</summary>
public partial class TagCategoryView : UserControl
{
    private readonly AppManager _app = AppManager.instance!;
    private UserTags.Category _cat = null!;

    public TagCategoryView()
    {
        InitializeComponent();
        _addTagButton.Click += (_, _) => OnAddTagClicked();
        _editCatButton.Click += (_, _) => OnEditClicked();
    }

    /// <summary>The user has deleted the category.</summary>
    public event Action? onDeleted;

    public string id => _cat.id;

    public void Init(UserTags.Category category)
    {
        UpdateCategory(category);
        // Compares with id, which reads _cat, so UpdateCategory has to run before this.
        foreach (var tag in _app.userManager.tags.tagList.Where(tag => tag.categoryId == id))
            AddView(tag);
    }

    private void UpdateCategory(UserTags.Category category)
    {
        _cat = category;
        _rectractableCat.Header = string.IsNullOrEmpty(category.description) ? category.name : $"{category.name} - {category.description}";
        // Each category has the same two buttons, so their accessible labels add its name and are
        // set again when it changes.
        AccessibleElement.Ensure(_editCatButton).runtimeLabel = $"{L.Get("PopupEditTagCategory_Title_Edit")}, {category.name}";
        AccessibleElement.Ensure(_addTagButton).runtimeLabel = $"{L.Get("TagCategoryView_AddTag")}, {category.name}";
    }

    private void AddView(UserTags.Tag tag)
    {
        var chip = new TagEditButton(tag);
        chip.onDeleted += () => _viewsRT.Children.Remove(chip);
        // Taking the add button's place keeps that button last: with two chips it stands at index
        // 2, the new chip goes there and the button moves to 3.
        _viewsRT.Children.Insert(_viewsRT.Children.IndexOf(_addTagButton), chip);
    }

    private void OnAddTagClicked()
    {
        var editor = _app.popupManager.OpenPopup<PopupEditTag>();
        editor.InitNewTag(id);
        // An editor opened for a new tag only adds, so the kind of change needs no check.
        editor.onTagChanged += (_, tag) => AddView(tag);
    }

    private void OnEditClicked()
    {
        var editor = _app.popupManager.OpenPopup<PopupEditTagCategory>();
        editor.EditCategory(_cat);
        editor.onCategoryChanged += (change, category) =>
        {
            if (change == PopupEditTagCategory.CategoryEvent.DELETED)
                onDeleted?.Invoke();
            else
                UpdateCategory(category);
        };
    }
}
