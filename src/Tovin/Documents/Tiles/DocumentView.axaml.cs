/*
 * Shows one document as a tile and carries out what its buttons ask for. InitDoc has to come
 * first, since the document and its face are unset until then; while the tile is attached, each
 * change of the record runs ShowAsync again. That method works out a new DocumentFace, which the
 * texts, the picture and OpenAsync all go by. Editing and deleting run through the app and the
 * user's lists, not through the tile itself.
 */
using Avalonia.Automation;
using Avalonia.Controls;
using Avalonia.Media.Imaging;
using FluentIcons.Common;

namespace Tovin.Documents;

/// <summary>The tile of a document: opens it, and offers to change and delete it, or to hide it.</summary>
public partial class DocumentView : UserControl, ITextLocalizer
{
    /// <summary>More of a text never fits on its line.</summary>
    private const int LongestLine = 200;

    private readonly AppManager _app = AppManager.instance!;
    private DocumentFace _face = null!;
    /// <summary>
    /// Set only by EnableLocalHide; it decides both what the second button does and how it is
    /// named.
    /// </summary>
    private Action? _onLocalHide;

    public DocumentView()
    {
        InitializeComponent();
        _button.Click += (_, _) => _app.Run(OpenAsync);
        _editButton.Click += (_, _) => OnEditClicked();
        // The choice is made at the press, so a hide action that is set after construction still
        // counts.
        _deleteButton.Click += (_, _) => (_onLocalHide ?? AskToDelete)();
    }

    public DocumentRecord doc { get; private set; } = null!;

    public DocumentView InitDoc(DocumentRecord shown)
    {
        (doc, _face) = (shown, DocumentFace.Of(shown));
        // What the establishment itself publishes gets neither button. A user's document that the
        // server lists among the establishment's keeps both.
        _editButton.IsVisible = _deleteButton.IsVisible = shown is not EstablishmentDocument { IsOwnedByEstablishment: true };
        this.WhileAttached(lifetime =>
        {
            var showing = new Latest(lifetime);
            doc.onDataUpdatedAction.Listen(lifetime, () => showing.Run(ShowAsync));
            L.AddTextLocalizerListener(this, lifetime);
            showing.Run(ShowAsync);
        });
        return this;
    }

    /// <summary>For what is not the user's to change: the second button only hides it on this computer.</summary>
    public DocumentView EnableLocalHide(string hideId, Action<string> onHide)
    {
        // Call this after InitDoc, which sets the visibility of both buttons and would undo the
        // choice made here.
        _onLocalHide = () => onHide(hideId);
        (_editButton.IsVisible, _deleteButton.IsVisible) = (false, true);
        Look.SetIcon(_deleteButton, Symbol.EyeOff);
        return this;
    }

    public void OnLanguageChanged()
    {
        NameButton(_editButton, "DocumentView_Edit");
        NameButton(_deleteButton, _onLocalHide != null ? "DocumentView_Hide" : "DocumentView_Delete");
    }

    private void NameButton(Button button, string textId)
    {
        var name = string.Format(L.Get(textId), _face.title);
        AutomationProperties.SetName(button, name);
        ToolTip.SetTip(button, name);
    }

    private async Task ShowAsync(CancellationToken replaced)
    {
        // UpdateData swaps the values inside the same record, so the face made in InitDoc may be
        // out of date.
        _face = DocumentFace.Of(doc);
        var line = _face.line ?? "";
        _title.Text = _face.title;
        // Cut before the line ends are replaced, so that of a text of 5,000 characters only the
        // first 200 are gone through.
        _description.Text = line[..Math.Min(line.Length, LongestLine)].ReplaceLineEndings(" ");
        _formatIcon.Symbol = _face.icon;
        AutomationProperties.SetName(_button, _face.title);
        AutomationProperties.SetHelpText(_button, _description.Text);
        // The names of the buttons contain the title, which may have changed with the data.
        OnLanguageChanged();
        // The token ends only the waiting; the loading itself is not given it.
        var picture = await LoadPictureAsync().WaitAsync(replaced);
        // WaitAsync hands over a finished load even when the token is already cancelled. Without
        // this check an outdated picture could replace a newer one.
        replaced.ThrowIfCancellationRequested();
        (_picture.Source, _formatIcon.IsVisible) = (picture, picture == null);
    }

    /// <summary>
    /// A picture that the record carries goes before any address. The width limit of 600 applies to
    /// previews of web pages only.
    /// </summary>
    private Task<Bitmap?> LoadPictureAsync() => doc.tex != null
        ? Task.FromResult<Bitmap?>(doc.tex)
        : _app.spriteManager.LoadTexture(_face.pictureUrl, doc.updatedAt, _face.isPreview ? DocumentFace.PreviewWidth : 0, _face.isPreview);

    private async Task OpenAsync()
    {
        if (_face.opensOutside)
        {
            await OutsideLink.OpenAsync(_face.link);
            return;
        }
        // The popup opens with its texts before the picture is awaited, so a slow load does not
        // hold it back.
        var popup = _app.popupManager.OpenPopup<PopupImage>();
        popup.SetTitle(_face.title);
        popup.SetBody(_face.body);
        popup.SetUrl(_face.link);
        var picture = await LoadPictureAsync();
        popup.SetTexture(picture);
        if (picture == null && _face is { pictureUrl: not null, body: null })
            popup.SetBody(L.Get("DocumentView_NoPicture"));
    }

    private void OnEditClicked()
    {
        var (app, user) = (_app, _app.userManager);
        // The editor takes only a UserDocument. For a document of the establishment's list the
        // user's own one with the same id is looked up, and without one the press does nothing.
        if ((doc as UserDocument ?? user.docs.GetDocumentFromId(doc.id)) is not { } own)
            return;
        var editor = app.popupManager.OpenPopup<PopupDocument>();
        if (doc is UserDocument)
        {
            editor.HideCampusSelector();
        }
        else
        {
            editor.SetContext(UserDocument.CONTEXT_CAMPUS_INFO);
            // The edited record is another object than the one this tile shows, so the
            // establishment's list is fetched again after the change.
            editor.onDocSubmittedAction += () => app.Run(() => user.FetchEstablishmentDocumentsAsync());
        }
        editor.EditDocument(own);
    }

    private void AskToDelete() => _app.popupManager.Confirm(
        L.Get("PopupConfirm_DeleteDocument_Title"),
        string.Format(L.Get("PopupConfirm_DeleteDocument_Body"), _face.title),
        L.Get("PopupConfirm_DeleteDocument_Valid"),
        () => _app.Run(DeleteDocumentAsync)).SetDestructive();

    /// <summary>Runs on the program: the tile may be gone before the answer.</summary>
    private async Task DeleteDocumentAsync()
    {
        // The lists change only once the server has agreed; after a failure the document stays
        // where it is.
        if (!await _app.SaveAsync(new WebServiceApiDocumentRemove(doc.id!), new() { textId = "Global_Error" }))
            return;
        Form.TellDone(isDeleted: true);
        if (doc is UserDocument own)
            _app.userManager.docs.RemoveDocument(own);
        else
            _app.userManager.establishmentDocs.RemoveDocument((EstablishmentDocument)doc);
    }
}
