/*
 * Turns the typed link into an address and finds a preview for it. A change of the text stops the
 * former lookup, and after a pause the possible addresses are tried in turn until one has a
 * preview. _currentExternalUrl and _preview are the result, and saving sends both for a link.
 */
namespace Tovin.Documents;

// The link of a document and its preview, which the server makes once the typing pauses.
public partial class PopupDocument
{
    public const double URL_PREVIEW_DEBOUNCE_SEC = 0.6;

    private readonly Latest _urlPreviewRoutine;
    private string? _currentExternalUrl;
    private LinkPreview _preview = LinkPreview.None;

    private void ShowStoredLink(UserDocument doc)
    {
        _urlInput.SetInputText(doc.externalUrl);
        OnUrlChanged(doc.externalUrl);
        // Comes after OnUrlChanged, which clears _preview. The stored preview is thus seen, and
        // can be saved, until the new lookup ends.
        ShowPreview(new(doc.previewTitle, doc.previewDescription, DocumentAddress.ResolveOgImageUrl(doc.previewImageUrl, doc.externalUrl)));
    }

    private void OnUrlChanged(string? text)
    {
        _urlPreviewRoutine.Stop();
        _preview = LinkPreview.None; // that of the former link is still seen, but must not be saved with this one
        _currentExternalUrl = DocumentAddress.NormalizeUrlInput(text);
        if (_currentExternalUrl is not { } first || !DocumentAddress.IsWebPage(text!))
        {
            ShowPreview(LinkPreview.None);
            return;
        }
        string[] addresses = DocumentAddress.HasWebScheme(text!.TrimStart()) ? [first] : [first, "http://" + first["https://".Length..]];
        _urlPreviewRoutine.After(
            TimeSpan.FromSeconds(URL_PREVIEW_DEBOUNCE_SEC), () => _urlPreviewRoutine.Run(replaced => FetchUrlPreviewAsync(addresses, replaced)));
    }

    /// <summary>The first address that has a preview is the one that is saved.</summary>
    private async Task FetchUrlPreviewAsync(string[] addresses, CancellationToken replaced)
    {
        foreach (var address in addresses)
        {
            if (await new WebServiceApiDocumentGetUrlPreview(address).ReadAsync(replaced) is not { isEmpty: false } preview)
                continue;
            _currentExternalUrl = address;
            SuggestName(preview.title);
            ShowPreview(preview);
            return;
        }
        ShowPreview(LinkPreview.None);
        // By now the user may have switched to another kind, or the field may show an error of its
        // own; the notice would then be out of place.
        if (_urlGroup.IsVisible && _urlInput.ErrorText == null)
            _contentNotice.Show("PopupDocument_UrlPreviewFailed", "info");
    }

    private void ShowPreview(LinkPreview preview)
    {
        _preview = preview;
        (_previewTitleLabel.Text, _previewTitleLabel.IsVisible) = (preview.title, !string.IsNullOrEmpty(preview.title));
        (_previewDescriptionLabel.Text, _previewDescriptionLabel.IsVisible) = (preview.description, !string.IsNullOrEmpty(preview.description));
        _previewCard.IsVisible = _previewTitleLabel.IsVisible || _previewDescriptionLabel.IsVisible;
        // Hides the former picture until the new one has loaded.
        _previewImage.IsVisible = false;
        if (DocumentAddress.IsDecodableImageUrl(preview.imageUrl) && DocumentAddress.HasWebScheme(preview.imageUrl!))
            Run(() => ShowPreviewPictureAsync(preview));
    }

    private async Task ShowPreviewPictureAsync(LinkPreview preview)
    {
        var loading = _app.spriteManager.LoadTexture(preview.imageUrl, Clock.UtcNow, DocumentFace.PreviewWidth, mayBeOutside: true);
        // A picture that arrives after the preview has changed is dropped, or it would appear
        // beside another link's title.
        if (await loading.WaitAsync(closing) is not { } picture || _preview != preview)
            return;
        _previewImage.Source = picture;
        // The card is turned on here too, since a preview may have a picture but neither title nor
        // description.
        _previewCard.IsVisible = _previewImage.IsVisible = true;
    }
}
