/*
 * Holds the form's state and connects its controls to the code for files, links and saving. A new
 * popup starts as an empty file document; SetContext, HideCampusSelector and EditDocument adapt it
 * before the user goes on. _selectedType decides which group is visible, what is checked and which
 * call is made, while _editDoc decides between adding and updating. User edits pass through
 * OnEdited, which clears old errors and makes the popup ask before it is left.
 */
using Avalonia.Input;
using Tovin.Accounts;
using static Tovin.Documents.UserDocument;

namespace Tovin.Documents;

/// <summary>Creates or changes a document: a file, a link or a text. It stays open until the server has it.</summary>
public partial class PopupDocument : Popup
{
    public const int TEXT_MAX_CHARS = 3000;

    private readonly AppManager _app = AppManager.instance!;
    /// <summary>
    /// In the order of the dropdown, but one place lower, since the dropdown begins with the entry
    /// for no campus. Empty when no campus is to be offered or sent.
    /// </summary>
    private List<UserCampus> _campusOptions;
    /// <summary>
    /// Null while a new document is made.
    /// </summary>
    private UserDocument? _editDoc;
    private DocType _selectedType;
    private string? _contextToSend;
    /// <summary>
    /// Set by the first edit and not cleared again, even if the edit is undone.
    /// </summary>
    private bool _isTouched;

    public PopupDocument()
    {
        InitializeComponent();
        Layout.SetColumns(_kinds, TilePanel.ColumnsProperty, 3);
        GuideAnchors.Register(this, "TypeText", _typeTextButton);
        GuideAnchors.Register(this, "Name", _nameInput);
        GuideAnchors.Register(this, "Text", _textContentInput);
        GuideAnchors.Register(this, "Ok", _okButton);
        // Made here because a field initializer cannot read the instance's lifetime.
        _urlPreviewRoutine = new Latest(lifetime);
        // Run by the app and not by the popup, as a sending may outlast it; ShowFailure has a case
        // for a closed popup.
        _okButton.Click += (_, _) => _app.Run(SubmitAsync);
        _importPhotoButton.Click += (_, _) => Choose(() => TakePictureAsync(PhotoPicker.TakePhotoAsync));
        _importGalleryButton.Click += (_, _) => Choose(() => TakePictureAsync(PhotoPicker.GetPhotoFromGalleryAsync));
        _importFileButton.Click += (_, _) => Choose(PickFileAsync);
        _deleteButton.Click += (_, _) => SetFile(null, null);
        foreach (var (button, kind) in kindButtons)
            OfferKind(button, kind);
        // Covers all four fields; the link and the text get a second handler below for their own
        // work.
        foreach (var input in inputs)
            input.inputField.OnUserChange(_ => OnEdited());
        _urlInput.inputField.OnUserChange(OnUrlChanged);
        _textContentInput.inputField.MaxLength = TEXT_MAX_CHARS;
        _textContentInput.inputField.OnUserChange(_ => ShowCounter());

        _campusOptions = _app.userManager.establishment?.campusesSelected ?? [];
        _campusDropdown.IsVisible = _campusOptions.Count > 0;
        _campusDropdown.options = [L.Get("PopupProfil_Field_CampusNone"), .. _campusOptions.Select(campus => campus.name ?? "")];
        _campusDropdown.SetValueWithoutNotify(0);
        SelectType(DocType.File);
        ApplyPickedFileUi();
        ShowCounter();
    }

    /// <summary>The server has the document; the popup closes next.</summary>
    public event Action? onDocSubmittedAction;

    public override LeaveQuestion? leaveQuestion => _isTouched ? LeaveQuestion.form : null;

    private (SkinnedToggleRadioIcon button, DocType kind)[] kindButtons =>
        [(_typeFileButton, DocType.File), (_typeUrlButton, DocType.Url), (_typeTextButton, DocType.Text)];

    private SkinnedInputFieldLabel[] inputs => [_nameInput, _descInput, _urlInput, _textContentInput];

    public void SetContext(string? context) => _contextToSend = context;

    /// <summary>No campus is offered or sent: a document keeps the one it has.</summary>
    public void HideCampusSelector() => (_campusDropdown.IsVisible, _campusOptions) = (false, []);

    public void EditDocument(UserDocument doc)
    {
        (TitleId, _editDoc) = ("PopupDocument_Title_Edit", doc);
        _nameInput.SetInputText(doc.name);
        _descInput.SetInputText(doc.description);
        // FindIndex gives -1 for a campus that is not offered, and -1 + 1 selects entry 0, no
        // campus. The first campus gives 0 + 1 = 1.
        _campusDropdown.SetValueWithoutNotify(_campusOptions.FindIndex(campus => campus.id == doc.campusId) + 1);
        SelectType(doc.type);
        if (doc.IsFile)
            Run(() => ShowStoredFileAsync(doc));
        else if (doc.IsUrl)
            ShowStoredLink(doc);
        else
            _textContentInput.SetInputText(doc.textContent);
        // The counter follows only the user's typing, so it is brought up to date here for text
        // filled in by code.
        ShowCounter();
    }

    protected override IInputElement FirstFocus() => _typeFileButton;

    private static string TextOf(SkinnedInputFieldLabel input) => input.inputField.Text ?? "";

    private void OfferKind(SkinnedToggleRadioIcon button, DocType kind) => button.OnUserChange(isOn =>
    {
        // A button that is being switched off is ignored, or it would select its own kind again.
        if (isOn)
            SelectType(kind);
    });

    /// <summary>
    /// Only hides the other groups. What was entered there is kept for switching back, but is
    /// neither checked nor sent.
    /// </summary>
    private void SelectType(DocType kind)
    {
        _selectedType = kind;
        (_fileGroup.IsVisible, _urlGroup.IsVisible, _textGroup.IsVisible) = (kind == DocType.File, kind == DocType.Url, kind == DocType.Text);
        // Sets all the buttons, because the kind may come from code, as in EditDocument, and not
        // from a press.
        foreach (var choice in kindButtons)
            choice.button.SetValue(choice.kind == kind);
        HideErrors();
    }

    private void OnEdited()
    {
        _isTouched = true;
        HideErrors();
    }

    private void HideErrors()
    {
        _errorLabel.Hide();
        _contentNotice.Hide();
        foreach (var input in inputs)
            input.SetError(null);
    }

    /// <summary>
    /// Length counts UTF-16 units, so an emoji such as a smiling face can count as two.
    /// </summary>
    private void ShowCounter() => _textCounterLabel.Text = $"{TextOf(_textContentInput).Length} / {TEXT_MAX_CHARS}";

    /// <summary>A name that was typed is never replaced.</summary>
    private void SuggestName(string? name)
    {
        // A blank name counts as none. Once a suggestion is filled in it counts as a name, so a
        // later one does not replace it.
        if (string.IsNullOrWhiteSpace(TextOf(_nameInput)) && !string.IsNullOrEmpty(name))
            _nameInput.SetInputText(name);
    }
}
