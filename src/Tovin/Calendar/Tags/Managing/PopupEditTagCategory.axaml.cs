/*
 * The form for one category of tags, with a name and a description. InitNewCategory leaves _cat
 * null and EditCategory sets it, and this decides whether OK creates or updates. Each change goes
 * to the server first, then to the shared UserTags, and then out through onCategoryChanged, so
 * that the opener can adapt its views. A call that fails returns null and leaves the local data
 * alone.
 */
using Avalonia.Input;

namespace Tovin.Calendar;

/// <summary>Creates, changes or deletes a category of tags.</summary>
public partial class PopupEditTagCategory : Popup
{
    private readonly UserTags _tags = AppManager.instance!.userManager.tags;
    private readonly CalendarManager _calendar = AppManager.instance!.calendarManager;

    /// <summary>None while the category is new.</summary>
    private UserTags.Category? _cat;

    public PopupEditTagCategory()
    {
        InitializeComponent();
        _okButton.Click += (_, _) => OnOkClicked();
        _deleteButton.Click += (_, _) => OnDeleteClicked();
        // Typing in either field clears the errors, so a refused name loses its mark even when
        // only the description changes.
        _inputName.inputField.OnUserChange(_ => HideErrors());
        _inputDesc.inputField.OnUserChange(_ => HideErrors());
    }

    public event Action<CategoryEvent, UserTags.Category>? onCategoryChanged;

    public enum CategoryEvent { ADDED, UPDATED, DELETED }

    /// <summary>
    /// Compares with the category itself, or with two empty texts while it is new. A missing
    /// description equals an empty field, so opening and closing the form asks nothing.
    /// </summary>
    public override LeaveQuestion? leaveQuestion => values == new CategoryValues(_cat?.name ?? "", _cat?.description ?? "") ? null : LeaveQuestion.form;

    private CategoryValues values => new(_inputName.inputField.Text ?? "", _inputDesc.inputField.Text ?? "");

    public void InitNewCategory()
    {
        TitleId = "PopupEditTagCategory_Title_New";
        // Deleting needs a category that exists, so a new one offers no such button.
        _deleteButton.IsVisible = false;
    }

    public void EditCategory(UserTags.Category category)
    {
        _cat = category;
        _inputName.SetInputText(category.name);
        // Puts the caret behind the name, ready to go on typing; a missing name gives position 0.
        _inputName.inputField.CaretIndex = category.name?.Length ?? 0;
        _inputDesc.SetInputText(category.description);
    }

    protected override IInputElement FirstFocus() => _inputName.inputField;

    private void HideErrors()
    {
        _inputName.SetError(null);
        _errorLabel.Hide();
    }

    private void OnOkClicked()
    {
        // Taken once, so that the values checked here are the ones that the later call sends.
        var values = this.values;
        // Only a new category is checked for a name already in use. An existing one is submitted
        // before that, since an unchanged name would find the category itself.
        if (values.name == "")
            _inputName.Refuse("PopupEditTagCategory_Error_Empty");
        else if (_cat != null)
            Submit(CategoryEvent.UPDATED, () => UpdateCategoryAsync(_cat, values));
        else if (_tags.GetCategoryFromName(values.name) != null)
            _inputName.Refuse("PopupEditTagCategory_Error_Already");
        else
            Submit(CategoryEvent.ADDED, () => AddCategoryAsync(values));
    }

    private void OnDeleteClicked()
    {
        const string Id = "PopupConfirm_DeleteTagCategory_";
        var question = AppManager.instance!.popupManager.Ask(Id + "Title", Id + "Body", "PopupCalendarEvent_Delete_Valid");
        question.SetDestructive();
        // Runs only after the user has confirmed. _cat is set by then, because the delete button
        // is hidden for a new category.
        question.onValidPopup += () => Submit(CategoryEvent.DELETED, () => DeleteCategoryAsync(_cat!));
    }

    /// <summary>
    /// Listeners get the category that the call returns: the server's version after adding or
    /// updating, the former one after deleting.
    /// </summary>
    private void Submit(CategoryEvent change, Func<Task<UserTags.Category?>> call) =>
        this.Submit(_errorLabel, call, category => onCategoryChanged?.Invoke(change, category), change == CategoryEvent.DELETED);

    private async Task<UserTags.Category?> AddCategoryAsync(CategoryValues values)
    {
        var created = await new WebServiceApiTagsCategoriesCreate(values).ReadAsync();
        // The server's answer is added and not the typed values, because it carries the id that
        // later updates and deletions send.
        if (created != null)
            _tags.categoryList.Add(created);
        return created;
    }

    private async Task<UserTags.Category?> UpdateCategoryAsync(UserTags.Category category, CategoryValues values)
    {
        var changed = await new WebServiceApiTagsCategoriesUpdate(category.id, values).ReadAsync();
        if (changed != null)
            _tags.UpdateCategory(changed);
        return changed;
    }

    private async Task<UserTags.Category?> DeleteCategoryAsync(UserTags.Category category)
    {
        if (!await new WebServiceApiTagsCategoriesDelete(category.id).RunAsync())
            return null;
        // Comes after the server's consent, so a failed deletion leaves the category and its tags
        // in place.
        _tags.RemoveCategory(category);
        _calendar.NeedUpdateViews(); // the dots of its tags go
        return category;
    }
}
