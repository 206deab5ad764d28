/*
 * Serves three cases with one form: a new category, an existing one, and a badge kept on this
 * computer. The opener calls InitNewCategory, EditCategory or EditLocalBadge once, which fills the
 * fields and records their state in _former. OK then either calls _localSave or sends a request to
 * the server, and both ways end in Finish, which raises onChanged and closes the popup.
 */
using Avalonia.Input;

namespace Tovin.Social;

/// <summary>Makes or edits a category. Of those that everybody has, only colour and badge can be changed.</summary>
public partial class PopupEditContactCategory : Popup
{
    private SocialCategoryDomain _domain = SocialCategoryDomain.Contacts;
    /// <summary>
    /// Null while a new category is being made, which is how OK chooses between create and update.
    /// </summary>
    private ISocialCategory? _cat;
    private Action<string, bool>? _localSave;
    private CategoryChange? _former;

    public PopupEditContactCategory()
    {
        InitializeComponent();
        _okButton.Click += (_, _) => OnOkClicked();
        _deleteButton.Click += (_, _) => ConfirmDelete(_cat!, () => Send(_domain.DeleteRequest(_cat!.Id)));
        _inputName.inputField.OnUserChange(_ => OnNameChanged());
        _fieldColor.onColorChanged += (_, _) => _badgeToggle.SetToggleOn(true, true); // a colour shows nowhere but on the badge
    }

    /// <summary>The category has been saved or deleted.</summary>
    public event Action? onChanged;

    /// <summary>
    /// CategoryChange is a record, so this compares name, colour and badge by value: a change that
    /// is undone asks nothing.
    /// </summary>
    public override LeaveQuestion? leaveQuestion => ReadForm() == _former ? null : LeaveQuestion.form;

    /// <summary>
    /// Static, so that the list can ask the same question without opening the editor. The deletion
    /// itself is left to the caller's action.
    /// </summary>
    public static void ConfirmDelete(ISocialCategory category, Action delete)
    {
        var body = string.Format(L.Get("MenuContactCategories_DeleteBody"), category.DisplayName);
        AppManager.instance!.popupManager.Confirm(L.Get("MenuContactCategories_DeleteTitle"), body, L.Get("MenuContactCategories_Delete"), delete)
            .SetDestructive();
    }

    public void InitNewCategory(SocialCategoryDomain domain)
    {
        _domain = domain;
        SetAppearance(null, true);
    }

    public void EditCategory(SocialCategoryDomain domain, ISocialCategory category)
    {
        (_domain, _cat, TitleId) = (domain, category, "PopupEditContactCategory_Title_Edit");
        _inputName.SetInputText(category.DisplayName);
        _inputName.inputField.CaretIndex = category.DisplayName?.Length ?? 0;
        _inputName.inputField.SelectAll();
        _inputName.Locked = category.IsSystem;
        _deleteButton.IsVisible = !category.IsSystem;
        SetAppearance(category.Color, category.ShowBadge);
        TakeFocus();
    }

    /// <summary>Edits a badge that is kept on this computer.</summary>
    public void EditLocalBadge(ISocialCategory category, Action<string, bool> save)
    {
        // Has to come first, because EditCategory sets a title of its own that the next line
        // replaces. The domain goes unused, as OK takes the local way before any request is made.
        EditCategory(SocialCategoryDomain.Contacts, category);
        (_localSave, TitleId) = (save, "PopupEditContactCategory_Title_Badge");
    }

    /// <summary>
    /// Reads Locked, so EditCategory sets the lock before it takes the focus.
    /// </summary>
    protected override IInputElement FirstFocus() => _inputName.Locked ? _okButton : _inputName.inputField;

    private void SetAppearance(string? hex, bool showBadge)
    {
        _fieldColor.SetColor(UtilsColor.FromHTML(hex, CategoryRow.DEFAULT_COLOR));
        _badgeToggle.SetToggleOn(showBadge, false);
        // Must follow every other change to the fields, the name included, or an untouched form
        // would count as edited. A missing colour is recorded as the default that is shown in its
        // place.
        _former = ReadForm();
    }

    /// <summary>
    /// The name has three states: null for a system category, which leaves it unchanged, "" for a
    /// blank field, which OK refuses, and otherwise the trimmed text.
    /// </summary>
    private CategoryChange ReadForm() => new(
        _cat is { IsSystem: true } ? null : _inputName.inputField.Text?.Trim() ?? "",
        UtilsColor.ToHTML(_fieldColor.color),
        _badgeToggle.IsChecked == true);

    private void OnNameChanged()
    {
        _inputName.SetError(null);
        _errorLabel.Hide();
    }

    private void OnOkClicked()
    {
        var change = ReadForm();
        if (_localSave != null)
        {
            _localSave(change.color, change.showBadge);
            Finish();
        }
        else if (change.name == "")
            _inputName.Refuse("PopupEditContactCategory_Error_Empty");
        else
            Send(_cat == null ? _domain.CreateRequest(change) : _domain.UpdateRequest(_cat.Id, change));
    }

    private void Send(WebServiceBase request) => Run(async () =>
    {
        _errorLabel.Hide();
        var sign = new FailureSign(lifetime, _errorLabel)
        {
            form = this,
            title = L.Get(TitleId!),
            field = _inputName,
            refusals = [(409, "PopupEditContactCategory_Error_Already")],
        };
        // After a failure the popup stays open with what was typed.
        if (await AppManager.instance!.SaveAsync(request, sign))
            Finish();
    });

    private void Finish()
    {
        onChanged?.Invoke();
        ClosePopup();
    }
}
