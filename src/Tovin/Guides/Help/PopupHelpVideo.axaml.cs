/*
 * Downloads the video of an article into memory, opens it and plays it, with the article's steps
 * and tip as text. Init shows the texts and starts PrepareAsync; OnPrepared builds the player, and
 * the first frame ends the loading state and enables the controls. Paused sounds, the microphone
 * hold and the player are all tied to _playback, a child of the popup's lifetime, so closing and
 * failing undo them the same way. Playback errors go through OnVideoError to ShowError, which ends
 * _playback and offers the browser instead.
 */
using Avalonia;
using Avalonia.Controls;
using Avalonia.Input;
using Avalonia.VisualTree;
using FluentIcons.Common;

namespace Tovin.Guides;

/// <summary>An article with its video. Meanwhile the looping sounds rest, and nothing listens to the room.</summary>
public partial class PopupHelpVideo : Popup
{
    private const int PREPARE_TIMEOUT_SECONDS = 25;
    private const double MAX_VIEWPORT_SHARE = 0.68;
    private const long LargestFile = 100_000_000;
    private const double SideMargins = 48;

    /// <summary>Ends with the popup, or as soon as the video has failed.</summary>
    private readonly Lifetime _playback;
    private readonly Latest _prepareWatch;
    /// <summary>
    /// Stands in for the real size until the video is open, so that Fit can reserve the frame.
    /// </summary>
    private PixelSize _videoSize = IVideo.UsualSize;
    private string _browserPath = "";
    private string _address = "";
    private VideoPlayer? _player;
    /// <summary>
    /// Set only when minimising stopped a playing video, so one the user has paused stays paused.
    /// </summary>
    private bool _pausedByApp;

    public PopupHelpVideo()
    {
        InitializeComponent();
        _playback = lifetime.CreateChild();
        _prepareWatch = new(_playback);
        _playPauseButton.Click += (_, _) => _player?.SetPlaying(!_player.isPlaying);
        _restartButton.Click += (_, _) => _player?.Restart();
        _openBrowserButton.Click += (_, _) => HelpTopic.OpenInBrowser(_browserPath);
        RefreshPlayPauseIcon();
    }

    public void Init(HelpTopic topic)
    {
        SetTitle(topic.title);
        ShowTexts(topic);
        _browserPath = topic.pageUrl != "" ? topic.pageUrl : topic.videoUrl;
        _address = HelpTopicService.AbsoluteUrl(topic.videoUrl);
        if (!topic.hasVideo)
        {
            ShowError();
            return;
        }
        PauseAmbiances();
        _playback.Run(PrepareAsync);
    }

    protected override void Fit()
    {
        base.Fit();
        // Math.Clamp throws when its upper bound is below zero, which a narrower panel would
        // cause.
        if (panel is not { Width: > SideMargins })
            return;
        var viewport = panel.MaxHeight - (_videoFrame.FindAncestorOfType<ScrollViewer>()?.Bounds.Top ?? 0);
        // With 600 of viewport, a panel 448 wide and a 16:9 video, the share gives 408 but the
        // width allows 400 / (16/9) = 225, so the height is 225.
        _videoFrame.Height = Math.Clamp(MAX_VIEWPORT_SHARE * viewport, 0, (panel.Width - SideMargins) / _videoSize.AspectRatio);
    }

    private void ShowTexts(HelpTopic topic)
    {
        _steps.Child = HelpMarkdown.ToRichText(topic.stepsMd);
        _steps.IsVisible = !string.IsNullOrWhiteSpace(topic.stepsMd);
        _tip.Content = HelpMarkdown.ToRichText(topic.tipMd, lead: L.Get("PopupHelpVideo_TipLead").Replace("{0}", L.Get("PopupHelpVideo_TipPrefix")));
        _tip.IsVisible = !string.IsNullOrWhiteSpace(topic.tipMd);
    }

    private void PauseAmbiances()
    {
        foreach (var sound in SoundService.instance.playing.Where(sound => sound.loop).ToList())
        {
            sound.Pause();
            _playback.OnEnd(sound.Play);
        }
    }

    /// <summary>The file comes by the way of every other one, so the video library never gets an address to follow.</summary>
    private async Task PrepareAsync()
    {
        WatchPreparation();
        try
        {
            using var file = new MemoryStream();
            var download = new WebServiceDownload(_address, LargestFile, mayBeOutside: true);
            // Each progress report starts the countdown anew. Cancellation is not caught below, so
            // closing the popup is not shown as an error.
            if (await download.CopyToAsync(file, new Progress<(long, long?)>(_ => WatchPreparation()), _playback.closing))
                OnPrepared(await IVideo.open(file.ToArray(), _playback.closing));
            else
                OnVideoError(download.error ?? $"status {download.statusCode}");
        }
        catch (Exception error) when (error is FormatException or IOException or UnauthorizedAccessException)
        {
            OnVideoError(error.Message);
        }
    }

    /// <summary>The time counts from the last sign of life: a slow line is no failure.</summary>
    private void WatchPreparation()
    {
        // Reports can still arrive late; once there is a player they no longer restart the
        // countdown, which then runs on until the first frame.
        if (!_playback.hasEnded && _player == null)
            _prepareWatch.After(TimeSpan.FromSeconds(PREPARE_TIMEOUT_SECONDS), () => OnVideoError("Prepare timed out"));
    }

    private void OnPrepared(IVideo video)
    {
        // Handed over before the check, so that a video opened too late has an owner as well.
        _playback.Keep(video);
        if (_playback.hasEnded)
            return;
        _playback.OnEnd(() => (_player, _videoImage.Source) = (null, null));
        (_videoSize, _videoImage.Source) = (video.picture.PixelSize, video.picture);
        Fit();
        MicrophoneHold.HoldForPlayback();
        _playback.OnEnd(MicrophoneHold.ReleasePlaybackHold);
        video.onFrame += OnFrame;
        video.onFailed += OnVideoError;
        _player = new VideoPlayer(video, _playback.closing);
        _player.onChanged += RefreshPlayPauseIcon;
        Shell.current!.onMinimizedChanged.Listen(_playback, OnMinimizedChanged);
        _player.Restart();
    }

    private void OnFrame()
    {
        _videoImage.InvalidateVisual();
        if (!_loading.IsVisible)
            return;
        _prepareWatch.Stop();
        (_loading.IsVisible, _controls.IsEnabled) = (false, true);
        OfferKeyboard(_playPauseButton);
        // A window minimised while the video was loading has already raised its change, so the
        // pause is made here.
        if (Shell.current!.isMinimized)
            OnMinimizedChanged();
    }

    private void OnMinimizedChanged()
    {
        if (Shell.current!.isMinimized)
        {
            // Keeps an earlier true: on a second call while minimised the video is already paused.
            _pausedByApp |= _player!.isPlaying;
            _player.SetPlaying(false);
            return;
        }
        PauseAmbiances(); // they come back with the window
        if (_pausedByApp)
            _player!.SetPlaying(true);
        _pausedByApp = false;
    }

    private void RefreshPlayPauseIcon()
    {
        var isPlaying = _player is { isPlaying: true };
        Look.SetIcon(_playPauseButton, isPlaying ? Symbol.Pause : Symbol.Play);
        TextLocalisation.SetTipId(_playPauseButton, isPlaying ? "PopupHelpVideo_Pause" : "PopupHelpVideo_Play");
    }

    private void OnVideoError(string reason)
    {
        if (_playback.hasEnded)
            return;
        AppLog.Warning($"[PopupHelpVideo] Video error: {reason} url={_address}");
        ShowError();
    }

    private void ShowError()
    {
        // Ends first: this cancels the download, lets go of the player and the microphone hold and
        // resumes the sounds. Later errors then stop at the hasEnded check.
        _playback.End();
        _videoFrame.IsVisible = _controls.IsVisible = false;
        _errorLabel.Show("PopupHelpVideo_Error", "info");
        _openBrowserButton.IsVisible = _browserPath != "";
        OfferKeyboard(_openBrowserButton);
    }

    private void OfferKeyboard(Button button)
    {
        UpdateLayout();
        // Only the top popup may take the focus, and it falls back to TakeFocus when the button
        // refuses.
        if (Shell.current?.popups.topPopup == this && !button.Focus(NavigationMethod.Unspecified))
            TakeFocus();
    }
}
