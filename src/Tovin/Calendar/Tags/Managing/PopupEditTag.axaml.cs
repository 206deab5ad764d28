/*
 * The form for one tag, opened with either InitNewTag or EditTag, which both end in Show. Show
 * fills the fields and keeps their values in _former, against which leaving is checked. OK creates
 * or updates the tag, and deleting asks first. Local data changes only after the server has
 * agreed, and onTagChanged then lets the opener update its own views.
 */
using Avalonia.Input;
using Avalonia.Media;

namespace Tovin.Calendar;

/// <summary>Creates, changes or deletes a tag: its name, its colour and the energy that it stands for.</summary>
public partial class PopupEditTag : Popup
{
    private readonly AppManager _app = AppManager.instance!;
    private readonly UserTags _tags = AppManager.instance!.userManager.tags;
    private readonly CalendarManager _calendar = AppManager.instance!.calendarManager;

    /// <summary>None while the tag is new.</summary>
    private UserTags.Tag? _tag;
    /// <summary>
    /// No field edits the category; it is kept from Show so that it can be sent with the other
    /// values.
    /// </summary>
    private string? _categoryId;
    private TagValues? _former;

    public PopupEditTag()
    {
        InitializeComponent();
        _okButton.Click += (_, _) => OnOkClicked();
        _deleteButton.Click += (_, _) => OnDeleteClicked();
        // Typing clears both the refusal of the name and the error of the last submission.
        _label.inputField.OnUserChange(_ =>
        {
            _label.SetError(null);
            _errorLabel.Hide();
        });
    }

    public event Action<TagEvent, UserTags.Tag>? onTagChanged;

    public enum TagEvent { ADDED, UPDATED, DELETED }

    /// <summary>
    /// Before Show has run there is nothing to compare with, so the form closes without a question.
    /// </summary>
    public override LeaveQuestion? leaveQuestion => _former == null || _former == values ? null : LeaveQuestion.form;

    private TagValues values => new(_categoryId, _label.inputField.Text ?? "", _fieldColor.color, _energy.value);

    public void InitNewTag(string categoryId)
    {
        TitleId = "PopupEditTag_Title_New";
        _deleteButton.IsVisible = false;
        Show(new TagValues(categoryId, "", Colors.White, 0));
    }

    public void EditTag(UserTags.Tag tag)
    {
        _tag = tag;
        Show(new TagValues(tag.categoryId, tag.label ?? "", tag.color, tag.energy));
    }

    protected override IInputElement FirstFocus() => _label.inputField;

    /// <summary>The tag's energy stays within reach, even if the user's maximum has been lowered since.</summary>
    private void Show(TagValues tag)
    {
        // With a maximum of 5 and a tag of -8, max is 8 and the range runs from -8 to 8; a range
        // of -5 to 5 would leave out the tag's own value.
        var max = Math.Max(_app.userManager.energySettings.maxPerEvent, Math.Abs(tag.energy));
        _categoryId = tag.categoryId;
        _label.SetInputText(tag.label);
        _label.inputField.CaretIndex = tag.label.Length;
        _fieldColor.SetColor(tag.color);
        _energy.SetRange(-max, max);
        _energy.SetValue(tag.energy);
        // Must come last. It reads the values back from the fields, so that an adjustment made by
        // a control does not count as a change by the user.
        _former = values;
    }

    private void OnOkClicked()
    {
        // Taken once, so that what is sent is what was checked, even if the fields change
        // meanwhile.
        var values = this.values;
        // The order matters: an existing tag is submitted before the search for duplicates, which
        // would find the tag itself if its name had not changed.
        if (values.label == "")
            _label.Refuse("PopupEditTag_Error_Empty");
        else if (_tag != null)
            Submit(TagEvent.UPDATED, () => UpdateTagAsync(_tag, values));
        else if (_tags.GetTagFromNameInCategory(values.label, _categoryId) != null)
            _label.Refuse("PopupEditTag_Error_Already");
        else
            Submit(TagEvent.ADDED, () => CreateTagAsync(values));
    }

    private void OnDeleteClicked()
    {
        var question = _app.popupManager.Ask("PopupConfirm_DeleteTag_Title", "PopupConfirm_DeleteTag_Body", "PopupCalendarEvent_Delete_Valid");
        question.SetDestructive();
        // The tag cannot be null here, because InitNewTag hides the delete button.
        question.onValidPopup += () => Submit(TagEvent.DELETED, () => DeleteTagAsync(_tag!));
    }

    /// <summary>
    /// The calls passed in return null when the server did not make the change, and otherwise the
    /// tag that listeners are to receive.
    /// </summary>
    private void Submit(TagEvent change, Func<Task<UserTags.Tag?>> call) =>
        this.Submit(_errorLabel, call, tag => onTagChanged?.Invoke(change, tag), change == TagEvent.DELETED);

    private async Task<UserTags.Tag?> CreateTagAsync(TagValues values)
    {
        var created = await new WebServiceApiTagsCreate(values).ReadAsync();
        if (created != null)
            _tags.tagList.Add(created);
        return created;
    }

    private async Task<UserTags.Tag?> UpdateTagAsync(UserTags.Tag tag, TagValues values)
    {
        if (await new WebServiceApiTagsUpdate(tag.id, values).ReadAsync() is not { } changed)
            return null;
        // Stores the server's answer and not the typed values.
        _tags.UpdateTag(changed);
        _calendar.NeedUpdateViews(); // its dots may have another colour
        return changed;
    }

    /// <summary>The events known here lose the tag and its energy, as they do at the server.</summary>
    private async Task<UserTags.Tag?> DeleteTagAsync(UserTags.Tag tag)
    {
        if (!await new WebServiceApiTagsDelete(tag.id).RunAsync())
            return null;
        // The events need the energy of the deleted tag to correct their own. The views are asked
        // to update last, when both events and tags have changed.
        foreach (var item in _calendar.allItems)
            item.RemoveTagAndAdjustEnergy(tag.id, tag.energy);
        _tags.RemoveTag(tag);
        _calendar.NeedUpdateViews();
        return tag;
    }
}
