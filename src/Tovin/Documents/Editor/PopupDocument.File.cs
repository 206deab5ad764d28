using Avalonia.Media.Imaging;
using FluentIcons.Common;

namespace Tovin.Documents;

// The picture or the file of a document.
public partial class PopupDocument
{
    private Bitmap? _currentTex;
    private string? _currentPath;

    /// <summary>The edited document, as long as its own file is neither replaced nor removed.</summary>
    private UserDocument? _keptFileDoc;
    private bool _isChoosing;

    private bool hasFile => _currentTex != null || _currentPath != null || _keptFileDoc != null;

    /// <summary>A double press opens one dialog.</summary>
    private void Choose(Func<Task> choice) => Run(async () =>
    {
        if (_isChoosing)
            return;
        _isChoosing = true;
        try
        {
            await choice();
        }
        finally
        {
            _isChoosing = false;
        }
    });

    internal async Task TakePictureAsync(Func<Task<Photo>> take)
    {
        var photo = await take().WaitAsync(closing);
        if (photo.errorId != null)
            _contentNotice.ShowInView(photo.errorId);
        if (photo.picture is { } picture)
            SetFile(picture, null); // whole: the edges of a timetable or a card matter as much as its middle
    }

    private async Task PickFileAsync()
    {
        if (await AppFilePicker.PickFileAsync(DocumentFile.Mimes).WaitAsync(closing) is not { Length: > 0 } path)
            return;
        var (file, errorId) = await DocumentFile.ReadAsync(path).WaitAsync(closing);
        if (file == null)
        {
            _contentNotice.ShowInView(errorId!);
            return;
        }
        SetFile(null, path);
        SuggestName(Path.GetFileNameWithoutExtension(file.name));
    }

    private void SetFile(Bitmap? picture, string? path)
    {
        (_currentTex, _currentPath, _keptFileDoc) = (picture, path, null);
        if (_deleteButton.IsFocused)
            _importFileButton.Focus();
        OnEdited();
        ApplyPickedFileUi();
        var spokenId = path != null ? "PopupDocument_FileChosen" : picture != null ? "PopupDocument_PictureChosen" : "PopupDocument_FileRemoved";
        AccessibilityManager.Announce(string.Format(L.Get(spokenId), Path.GetFileName(path)), nameof(PopupDocument));
    }

    private async Task ShowStoredFileAsync(UserDocument doc)
    {
        _keptFileDoc = doc;
        ApplyPickedFileUi();
        var picture = doc.tex ?? await _app.spriteManager.LoadTexture(doc.filePictureUrl, doc.updatedAt).WaitAsync(closing);
        if (_keptFileDoc == null)
            return;
        _currentTex = picture;
        ApplyPickedFileUi();
    }

    private void ApplyPickedFileUi()
    {
        _pickedFileLabel.Text = Path.GetFileName(_currentPath) ?? Uri.UnescapeDataString(Path.GetFileName(_keptFileDoc?.url) ?? _keptFileDoc?.name ?? "");
        _pickedFileLabel.IsVisible = hasFile && _currentTex == null;
        _picture.Source = _currentTex;
        _picture.IsVisible = _currentTex != null;
        _picturePlaceHolder.IsVisible = _currentTex == null;
        _picturePlaceHolder.Symbol = hasFile ? Symbol.Document : Symbol.ImageAdd;
        _deleteButton.IsVisible = hasFile;
    }

    /// <summary>Neither when the document keeps the file it has. A picked file may have changed or gone since, so it is checked again.</summary>
    private async Task<(DocumentFile? file, string? errorId)> GetFileToSendAsync(string name)
    {
        if (_currentPath != null)
            return await DocumentFile.ReadAsync(_currentPath);
        return (_keptFileDoc == null && _currentTex != null ? await DocumentFile.EncodeAsync(_currentTex, name) : null, null);
    }
}
