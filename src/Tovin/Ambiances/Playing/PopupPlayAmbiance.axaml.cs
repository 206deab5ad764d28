/*
 * Shows the picture and plays the sound of an ambiance. Init starts both loads side by side, and
 * InitFromAsset first wraps a single asset in an ambiance of its own. Whichever load ends last
 * brings the two into step. From then on the audio player leads: its play state and seek events
 * pause, resume and move the animation. A load that could not fetch its file is put into _toRetry
 * and started again by the retry button.
 */
using Avalonia.Automation;
using Avalonia.Controls;
using Tovin.Accounts;

namespace Tovin.Ambiances;

/// <summary>Plays an ambiance in a loop, or one file of the library once, which the user may then delete.</summary>
public partial class PopupPlayAmbiance : Popup
{
    private readonly Account _account = AppManager.instance!.account;
    private readonly PopupManager _popups = AppManager.instance!.popupManager;
    private readonly GifPlayer _gifPlayer;

    /// <summary>The loads whose file could not be fetched.</summary>
    private readonly List<Func<Task>> _toRetry = [];
    /// <summary>
    /// Set by InitFromAsset alone. Null stands for a composed ambiance, which loops and offers no
    /// deletion.
    /// </summary>
    private AmbianceAsset? _singleAsset;
    /// <summary>
    /// True while the server is being asked to delete, so that another click does not ask the
    /// question again.
    /// </summary>
    private bool _deleting;

    public PopupPlayAmbiance()
    {
        InitializeComponent();
        _gifPlayer = new GifPlayer(_picture, lifetime);
        _audioPlayer.onPlayStateChanged += OnAudioPlayStateChanged;
        _audioPlayer.onSeek += KeepPictureInStep;
        _audioPlayer.audioSource.onUnheard = () => _unheard.Show("TTS_NoLoudspeaker");
        _retryButton.Click += (_, _) => OnRetryClicked();
        _deleteButton.Click += (_, _) => OnDeleteClicked();
    }

    public void InitFromAsset(AmbianceAsset asset)
    {
        // Must be set before Init, which decides by it whether the delete button shows. Play reads
        // it later to choose between looping and playing once.
        _singleAsset = asset;
        Init(new Ambiance("preview_" + asset.id, asset.title, asset.IsImage ? asset : null, asset.IsSound ? asset : null));
    }

    public void Init(Ambiance ambiance)
    {
        SetTitle(ambiance.title);
        AutomationProperties.SetName(_picture, ambiance.title);
        _deleteButton.IsVisible = _singleAsset != null && !BuiltinAmbiances.IsBuiltinAssetId(_singleAsset.id);
        (_imageRoot.IsVisible, _soundRoot.IsVisible) = (ambiance.HasImage, ambiance.HasSound);
        if (ambiance.image is { } image)
            Run(() => LoadImageAsync(image));
        if (ambiance.sound is not { } sound)
            return;
        // The sound part may have become visible just now, so the layout is brought up to date
        // before the player is given the focus.
        UpdateLayout();
        _audioPlayer.Focus(); // the space bar silences it at once
        Run(() => LoadAudioAsync(sound));
    }

    /// <summary>Picture and controls are seen at once.</summary>
    protected override void OnSizeChanged(SizeChangedEventArgs e)
    {
        base.OnSizeChanged(e);
        // Leaves 320 for the rest of the popup, but the picture may take at least 160: a height of
        // 800 allows 480, a height of 400 still allows 160.
        _picture.MaxHeight = Math.Max(160, e.NewSize.Height - 320);
    }

    /// <summary>The picture goes now; the panel must not jump while it fades.</summary>
    protected override void OnClosed() => _imageRoot.Height = _imageRoot.Bounds.Height;

    /// <summary>
    /// There are two kinds of failure. Without a path the file was not fetched, and a retry is
    /// offered. With a path that cannot be shown the file itself is bad, and there is just a
    /// message.
    /// </summary>
    private async Task LoadImageAsync(AmbianceAsset asset)
    {
        (_imageSpinner.IsVisible, _placeholder.IsVisible) = (true, false);
        var path = await AmbianceAssetCache.EnsureLocalAsync(asset, closing);
        var isShown = path != null && await (asset.kind == AmbianceAsset.Kind.ImageAnimated ? ShowAnimationAsync(path) : ShowStillAsync(path));
        (_imageSpinner.IsVisible, _placeholder.IsVisible, _standIn.IsVisible) = (false, !isShown, !isShown);
        if (path == null)
            OfferRetry(() => LoadImageAsync(asset));
        else if (!isShown)
            _problem.Show("PopupPlayAmbiance_BadImage");
    }

    private async Task<bool> ShowAnimationAsync(string path)
    {
        if (!await _gifPlayer.LoadAndPlayAsync(path))
            return false;
        // The sound may have started while the picture was loading: if it is at 7 seconds, the
        // animation goes there too.
        KeepPictureInStep();
        // A sound that is loaded but stopped holds the picture as well, unless the notice about a
        // missing loudspeaker is up: then the picture moves on its own.
        if (_audioPlayer.audioSource is { clip: not null, isPlaying: false } && !_unheard.IsVisible)
            _gifPlayer.Pause();
        return true;
    }

    private async Task<bool> ShowStillAsync(string path)
    {
        if (await AmbianceMedia.ReadStillAsync(path, AmbianceAsset.Kind.ImageStatic, AssetFile.MAX_IMAGE_DIMENSION, closing) is not { } picture)
            return false;
        _picture.Source = picture;
        // The bitmap is kept for the popup's lifetime, and the control lets go of it when that
        // ends.
        lifetime.Keep(picture);
        lifetime.OnEnd(() => _picture.Source = null);
        return true;
    }

    private async Task LoadAudioAsync(AmbianceAsset asset)
    {
        // After a failed attempt the sound part is hidden, so a retry has to show it again.
        _soundRoot.IsVisible = _soundSpinner.IsVisible = true;
        var path = await AmbianceAssetCache.EnsureLocalAsync(asset, closing);
        var file = path == null ? null : await AmbianceMedia.OpenSoundAsync(path, closing);
        _soundSpinner.IsVisible = false;
        if (file != null)
        {
            Play(file);
            return;
        }
        _soundRoot.IsVisible = false;
        if (path == null)
            OfferRetry(() => LoadAudioAsync(asset));
        else
            _problem.Show("PopupPlayAmbiance_BadSound");
        // The player that Init gave the focus has just been hidden, so the popup takes it back,
        // unless another popup lies on top.
        if (_popups.topPopup == this)
            TakeFocus();
    }

    private void Play(SoundFile file)
    {
        var source = _audioPlayer.audioSource;
        AudioVolumes.Bind(source, AudioVolumes.Channel.Ambiance);
        (source.clip, source.loop) = (file, _singleAsset == null);
        _waveformSlider.IsEnabled = true;
        _waveformSlider.Bind(_audioPlayer, 0);
        _audioPlayer.Play();
        // The animation may have been running since before the sound was ready.
        KeepPictureInStep();
    }

    /// <summary>A picture to breathe with must swell when its sound does.</summary>
    private void KeepPictureInStep() => _gifPlayer.GoTo(TimeSpan.FromSeconds(_audioPlayer.audioSource.time));

    private void OnAudioPlayStateChanged(bool isPlaying)
    {
        if (!isPlaying)
        {
            _gifPlayer.Pause();
            return;
        }
        _gifPlayer.Resume();
        if (_unheard.IsVisible)
            KeepPictureInStep(); // the picture has moved on without the sound
        // Hidden last, because the test above still has to see whether the notice was up.
        _unheard.Hide();
    }

    /// <summary>
    /// Picture and sound can both fail, so the list may hold two loads, which share one message and
    /// one button.
    /// </summary>
    private void OfferRetry(Func<Task> load)
    {
        _toRetry.Add(load);
        _problem.Show("PopupPlayAmbiance_NotFetched");
        _retryButton.IsVisible = true;
    }

    private void OnRetryClicked()
    {
        // Copied and cleared before the loads run, since a load that fails again adds itself to
        // _toRetry through OfferRetry.
        var loads = _toRetry.ToList();
        _toRetry.Clear();
        _problem.Hide();
        _retryButton.IsVisible = false;
        loads.ForEach(Run);
        // The retry button, which was just clicked, is hidden now and cannot keep the focus.
        TakeFocus();
    }

    private void OnDeleteClicked()
    {
        if (_deleting)
            return;
        var question = _popups.Ask("PopupConfirm_DeleteAsset_Title", "PopupConfirm_DeleteAsset_Body", "AmbianceView_Delete");
        question.SetDestructive();
        // _singleAsset is not null here, because Init shows the delete button for a single asset
        // alone.
        question.onValidPopup += () => Run(() => DeleteAssetAsync(_singleAsset!));
    }

    /// <summary>
    /// The record goes from the list only after the server has agreed. If the call fails, the popup
    /// stays open and _deleting is false again, so the user can repeat the attempt. Status 409 has
    /// a message of its own, for an asset that is in use.
    /// </summary>
    private async Task DeleteAssetAsync(AmbianceAsset asset)
    {
        var call = new WebServiceApiAmbianceAssetDelete(asset.id);
        var sign = new FailureSign
        {
            title = asset.title,
            textId = "MenuWidgetMyAmbiances_DeleteAsset_Error",
            refusals = [(409, "MenuWidgetMyAmbiances_DeleteAsset_InUse")],
        };
        _deleting = true;
        var isDeleted = await AppManager.instance!.SaveInBackgroundAsync(call.RunAsync(), sign, call);
        _deleting = false;
        if (!isDeleted)
            return;
        var assets = _account.Get<AmbianceAssets>();
        ClosePopup();
        // Removing a listed record also advances the collection's moment, so a list that was
        // requested earlier and arrives late cannot bring it back.
        assets.RemoveAsset(asset);
        AmbianceAssetCache.CleanupStaleVersions(asset.id, null);
        // The popup is closed by now, so the fetch is bound to the account's lifetime instead of
        // the popup's.
        await assets.FetchAmbianceAssetsAsync(_account.lifetime.closing);
    }
}
