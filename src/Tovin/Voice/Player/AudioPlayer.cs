using Avalonia.Controls;
using FluentIcons.Common;

namespace Tovin.Voice;

/// <summary>The round button that plays and pauses one clip. Its owner gives the source a clip and a channel. Silent once it leaves the window.</summary>
public class AudioPlayer : Button
{
    private const double Diameter = 52;

    /// <summary>The seek bar moves about a point at a time. A frame for less would keep a processor busy while a long sound plays.</summary>
    private const int SeekBarSteps = 300;
    private const double SlowestStep = 0.5;

    private Lifetime? _shown;
    private Slider? _seekBar;
    private bool _dragging;
    private ITimer? _nextStep;

    public AudioPlayer()
    {
        Classes.AddRange(["icon", "tinted"]);
        (Width, Height, CornerRadius) = (Diameter, Diameter, new(Diameter / 2));
        Look.SetIconVariant(this, IconVariant.Filled);
        InterfaceSounds.Silence(this);
        Click += (_, _) => TogglePlayPause();
        audioSource.onEnded += Show;
        this.WhileAttached(lifetime => (_shown = lifetime).OnEnd(Stop));
        ShowButton();
    }

    /// <summary>Playing, or paused or stopped. A clip that comes to its end by itself raises nothing.</summary>
    public event Action<bool>? onPlayStateChanged;

    /// <summary>The user has moved to another place in the clip.</summary>
    public event Action? onSeek;

    public Source audioSource { get; } = new();

    /// <summary>What it plays, for a screen reader.</summary>
    public string? title
    {
        get;
        set
        {
            field = value;
            ShowButton();
        }
    }

    protected override Type StyleKeyOverride => typeof(Button);

    public void Play()
    {
        if (_shown is { hasEnded: true })
            return; // a clip that was still loading when its view closed
        audioSource.Play();
        Tell();
    }

    public void Stop()
    {
        audioSource.Stop();
        Tell();
    }

    public void TogglePlayPause()
    {
        if (!audioSource.isPlaying)
        {
            Play();
            return;
        }
        audioSource.Pause();
        Tell();
    }

    /// <summary>A slider from 0 to 1 that shows the place in the clip and moves it.</summary>
    public void SetSeekBar(Slider seekBar)
    {
        if (_seekBar != seekBar)
            seekBar.OnUserChange(_ => OnSeekBarChanged(seekBar));
        _seekBar = seekBar;
        Show();
    }

    public void BeginDragSeek() => _dragging = true;

    public void EndDragSeek()
    {
        if (!_dragging)
            return;
        _dragging = false;
        ApplySeek();
    }

    /// <summary>The very end of the bar is the beginning.</summary>
    public void ApplySeek()
    {
        if (_seekBar == null || audioSource.clip is not { } clip)
            return;
        if (clip.length > 0) // else nobody knows which place is meant
            audioSource.time = _seekBar.Value % 1 * clip.length;
        Show();
        onSeek?.Invoke();
    }

    private void OnSeekBarChanged(Slider changed)
    {
        if (changed == _seekBar && !_dragging)
            ApplySeek();
    }

    private void Tell()
    {
        Show();
        WaitForNextStep();
        onPlayStateChanged?.Invoke(audioSource.isPlaying);
    }

    private void WaitForNextStep()
    {
        _nextStep?.Dispose();
        if (audioSource is not { isPlaying: true, clip: { } clip })
            return;
        var step = clip.length > 0 ? clip.length / SeekBarSteps : SlowestStep; // a file tells its length when it has begun to sound
        _nextStep = UiTimer.Once(TimeSpan.FromSeconds(Math.Clamp(step, 1 / 60.0, SlowestStep)), () =>
        {
            if (Shell.current is not { isMinimized: true } || !audioSource.isPlaying)
                Show();
            WaitForNextStep();
        });
    }

    private void Show()
    {
        if (audioSource.isPlaying != (Look.GetIcon(this) == Symbol.Pause))
            ShowButton();
        if (!_dragging)
            _seekBar?.SetValue(audioSource.clip is { length: > 0 } clip ? audioSource.time / clip.length : 0);
    }

    private void ShowButton()
    {
        Look.SetIcon(this, audioSource.isPlaying ? Symbol.Pause : Symbol.Play);
        var spoken = AccessibleElement.Ensure(this);
        spoken.labelKey = audioSource.isPlaying ? "AudioPlayer_Pause" : "AudioPlayer_Play";
        spoken.valueGetter = () => title;
    }
}
