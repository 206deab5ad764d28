/*
 * Collects a title and one tile of each kind, then has the server make an ambiance of them. Init
 * must fill the tiles after construction; clicks set the selected fields, which canSave reads
 * together with the title. A save runs from OnSaveClicked to SubmitAsync, which keeps the busy
 * state and the messages, and on to CreateAsync, which turns both assets into server ids before it
 * creates anything.
 */
using System.Globalization;
using Avalonia.Input;
using Tovin.Accounts;

namespace Tovin.Ambiances;

/// <summary>Makes an ambiance of a title, a picture and a sound. The server knows only its own files, so built-in ones are uploaded first.</summary>
public partial class PopupComposeAmbiance : Popup
{
    /// <summary>
    /// The account at the time the popup was made. UserManager puts another in its place at
    /// sign-out, so work that is still running checks hasEnded on this one.
    /// </summary>
    private readonly Account _account = AppManager.instance!.account;
    private readonly AmbianceAssets _assets = AppManager.instance!.userManager.ambianceAssets;
    private AmbianceAsset? _selectedImage;
    private AmbianceAsset? _selectedSound;
    private bool _submitting;

    public PopupComposeAmbiance()
    {
        InitializeComponent();
        _titleInput.inputField.TextChanged += (_, _) => RefreshSaveEnabled();
        _imageTilesParent.onClicked += OnTileClicked;
        _soundTilesParent.onClicked += OnTileClicked;
        _saveButton.Click += (_, _) => OnSaveClicked();
    }

    public event Action? onAmbianceComposed;

    /// <summary>What is being sent goes on without the popup.</summary>
    public override LeaveQuestion? leaveQuestion =>
        _submitting || (string.IsNullOrEmpty(_titleInput.inputField.Text) && _selectedImage == null && _selectedSound == null) ? null : LeaveQuestion.form;

    private bool canSave => !_submitting && !string.IsNullOrWhiteSpace(_titleInput.inputField.Text) && _selectedImage != null && _selectedSound != null;

    public void Init(AmbianceCatalog catalog)
    {
        BuiltinAmbiances.BuildLibrary(catalog, _account, out var sounds, out var images);
        (_emptyImagesLabel.IsVisible, _emptySoundsLabel.IsVisible) = (images.Count == 0, sounds.Count == 0);
        _imageTilesParent.Show(images, lifetime);
        _soundTilesParent.Show(sounds, lifetime);
    }

    protected override IInputElement FirstFocus() => _titleInput.inputField;

    private void RefreshSaveEnabled() => _saveButton.IsEnabled = canSave;

    private void OnTileClicked(AmbianceAssetTile tile)
    {
        if (tile.asset.IsImage)
            _selectedImage = tile.asset;
        else
            _selectedSound = tile.asset;
        // Only tiles of the clicked kind are redrawn, so choosing a sound leaves the chosen
        // picture marked.
        foreach (var other in (tile.asset.IsImage ? _imageTilesParent : _soundTilesParent).tiles)
            other.SetSelected(other == tile);
        RefreshSaveEnabled();
    }

    private void OnSaveClicked()
    {
        // This check also makes the null-forgiving marks below valid: canSave needs a title and
        // both assets.
        if (canSave)
            Run(() => SubmitAsync(_titleInput.inputField.Text!, _selectedImage!, _selectedSound!));
    }

    /// <summary>
    /// Title and assets come as arguments, so a tile clicked during the save does not change what
    /// is sent.
    /// </summary>
    private async Task SubmitAsync(string title, AmbianceAsset image, AmbianceAsset sound)
    {
        // Set before the first await, so that canSave refuses a second click while this save runs.
        _submitting = true;
        if (_saveButton.IsFocused)
            _titleInput.inputField.Focus(); // the button is about to be switched off
        RefreshSaveEnabled();
        _errorLabel.ShowInView("PopupComposeAmbiance_Saving", "info");
        var sign = new FailureSign(lifetime, _errorLabel) { form = this, title = title, textId = "PopupComposeAmbiance_Error" };
        var isCreated = await AppManager.instance!.SaveAsync(() => CreateAsync(title, image, sound), sign);
        _submitting = false;
        RefreshSaveEnabled();
        if (isCreated)
            this.Finish(onAmbianceComposed).Invoke();
    }

    private async Task<bool> CreateAsync(string title, AmbianceAsset image, AmbianceAsset sound)
    {
        // One after the other, and the sound is resolved even when the picture has failed. A
        // finished upload is remembered, so another try need not repeat it.
        var (imageId, soundId) = (await ResolveServerIdAsync(image), await ResolveServerIdAsync(sound));
        if (imageId <= 0 || soundId <= 0 || _account.hasEnded)
            return false;
        var call = new WebServiceApiAmbianceCreate(title, imageId, soundId);
        if (!await call.RunAsync())
            AppLog.Warning($"[PopupComposeAmbiance] Create failed: {call.statusCode} {call.error}");
        return !call.hasFailed;
    }

    /// <returns>-1 when the asset cannot be had at the server.</returns>
    private async Task<long> ResolveServerIdAsync(AmbianceAsset asset)
    {
        // A built-in asset is uploaded only when this account has no remembered server id for it;
        // the user's own assets already carry theirs.
        var id = BuiltinAmbiances.IsBuiltinAssetId(asset.id)
            ? BuiltinAmbiances.GetUploadedServerId(asset.id, _account) ?? await UploadBuiltinAsync(asset)
            : asset.id;
        // A failed upload gives null, which does not parse and becomes -1; "42" becomes 42.
        return long.TryParse(id, CultureInfo.InvariantCulture, out var number) ? number : -1;
    }

    private async Task<string?> UploadBuiltinAsync(AmbianceAsset asset)
    {
        // The packaged file is read on a worker to keep the window responsive; the account may end
        // meanwhile, hence the check before sending.
        var content = await Task.Run(() => FileContent.Of(() => PackagedFiles.Open(asset.packagedFile!)));
        if (_account.hasEnded)
            return null;
        var file = new AssetFile(content, Path.GetFileName(AmbianceAssetCache.LocalPath(asset)), asset.mime!);
        var call = new WebServiceApiAmbianceAssetCreate(file, asset.kind, asset.title);
        if (await call.ReadAsync() is not { } created)
        {
            AppLog.Warning($"[PopupComposeAmbiance] Builtin upload failed: {call.statusCode} {call.error}");
            return null;
        }
        BuiltinAmbiances.SetUploadedServerId(asset.id, created.id, _account);
        _assets.UpdateOrAddAsset(created);
        return created.id;
    }
}
