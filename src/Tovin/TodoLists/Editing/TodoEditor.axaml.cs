using Avalonia.Input;

namespace Tovin.TodoLists;

/// <summary>What an editor has done to its record.</summary>
public enum TodoChange
{
    ADDED,
    UPDATED,
    DELETED,
}

/// <summary>
/// The form of a task, a list or a template. It closes when the server has taken the change; else it stays with all
/// that was typed and says why.
/// </summary>
public abstract partial class TodoEditor : Popup
{
    // What the server takes.
    private const int MaxNameLength = 500;
    private const int MaxDetailsLength = 20_000;

    private readonly string _kind;
    private (TodoValues values, string? eventId) _former = (new(null, null, false), null);

    /// <param name="kind">Stands in the ids of the editor's texts.</param>
    protected TodoEditor(string kind)
    {
        _kind = kind;
        InitializeComponent();
        TitleId = TextId("Title_New");
        TextLocalisation.SetId(_inputName, TextId("Name"));
        TextLocalisation.SetPlaceholderId(_inputName.inputField, TextId("Name_PlaceHolder"));
        TextLocalisation.SetId(_inputDesc, TextId("Description"));
        TextLocalisation.SetId(_importantToggle, TextId("Important_Label"));
        TextLocalisation.SetId(_deleteButton, TextId("Button_Delete"));
        _inputName.inputField.OnUserChange(_ => HideErrors());
        _inputDesc.inputField.OnUserChange(_ => HideErrors());
        _okButton.Click += (_, _) => OnOkClicked();
        _okButton.PressOnEnter(_inputName, _inputDesc);
        _deleteButton.Click += (_, _) => OnDeleteClicked();
        GuideAnchors.Register(this, "Name", _inputName);
        GuideAnchors.Register(this, "Ok", _okButton);
    }

    public override LeaveQuestion? leaveQuestion =>
        Plain(values) == Plain(_former.values) && eventId == _former.eventId ? null : LeaveQuestion.form;

    protected UserTodoLists lists { get; } = AppManager.instance!.userManager.todoLists;

    protected UserTodoTemplates templates { get; } = AppManager.instance!.userManager.todoTemplates;

    protected PopupManager popups { get; } = AppManager.instance!.popupManager;

    protected TodoValues values => new(_inputName.inputField.Text, _inputDesc.inputField.Text, _importantToggle.IsChecked == true);

    /// <summary>The event chosen in the form.</summary>
    protected string? eventId => _eventField.eventId;

    protected virtual string failureId => TodoMessages.NetworkError;

    /// <summary>Turns the empty form into that of an existing record.</summary>
    protected void Fill(TodoRecord record)
    {
        TitleId = TextId("Title");
        _inputName.SetInputText(record.title);
        _inputName.inputField.CaretIndex = record.title?.Length ?? 0;
        _inputDesc.SetInputText(record.details);
        _importantToggle.SetValue(record.isImportant);
        _editActions.IsVisible = true;
        _former.values = values;
    }

    protected void SetEvent(string? id, bool showEventField)
    {
        _former.eventId = _eventField.eventId = id is "" ? null : id;
        _eventField.IsVisible = showEventField;
    }

    /// <summary>Fetches the records that a name is compared with, when they have not come yet.</summary>
    protected abstract Task<bool> EnsureLoadedAsync();

    /// <summary>The id of the text that says why this name cannot be given.</summary>
    protected virtual string? FindNameError(string name) => null;

    /// <summary>Sends the form. Answers with what tells the opener, none when it has failed.</summary>
    protected abstract Task<Action?> SaveAsync();

    /// <inheritdoc cref="SaveAsync"/>
    protected abstract Task<Action?> DeleteAsync();

    protected void Submit(Func<Task<Action?>> request) => this.Submit(_errorLabel, failureId, request);

    protected Action Finish<T>(Action<TodoChange, T>? listeners, TodoChange kind, T record) =>
        this.Finish(() => listeners?.Invoke(kind, record), kind == TodoChange.DELETED);

    protected override IInputElement FirstFocus() => _inputName.inputField;

    private static TodoValues Plain(TodoValues typed) => typed with { title = typed.title ?? "", details = typed.details ?? "" };

    private string TextId(string name) => $"PopupEdit{_kind}_{name}";

    private void HideErrors()
    {
        _errorLabel.Hide();
        _inputName.SetError(null);
        _inputDesc.SetError(null);
    }

    private void OnOkClicked()
    {
        if (values.title is not { Length: > 0 } name)
            _inputName.Refuse(TextId("Error_Empty"));
        else if (name.Length > MaxNameLength)
            _inputName.Refuse("TodoLists_Error_TooLong");
        else if (values.details?.Length > MaxDetailsLength)
            _inputDesc.Refuse("TodoLists_Error_TooLong");
        else
            Submit(() => CheckAndSaveAsync(name));
    }

    private async Task<Action?> CheckAndSaveAsync(string name)
    {
        if (!await EnsureLoadedAsync())
            return null;
        return FindNameError(name) is { } errorId ? () => _inputName.Refuse(errorId) : await SaveAsync();
    }

    private void OnDeleteClicked()
    {
        var question = popups.Ask($"PopupConfirm_Delete{_kind}_Title", $"PopupConfirm_Delete{_kind}_Body", "TodoLists_Delete");
        question.SetDestructive();
        question.onValidPopup += () => question.onClosed += () => Submit(DeleteAsync); // by then the keyboard is back in the form
    }
}
