namespace Tovin.Device;

/// <summary>Plays a video with its sound. That goes through the program's mixer, and follows the volume of the voices.</summary>
public sealed class VideoPlayer
{
    private readonly IVideo _video;
    private readonly Source _sound;
    private Stage _stage;

    /// <param name="owner">Cancelled when the video is put away.</param>
    public VideoPlayer(IVideo video, CancellationToken owner)
    {
        _video = video;
        _sound = new Source(owner) { clip = video.sound };
        AudioVolumes.Bind(_sound, AudioVolumes.Channel.Voice);
        video.onFrame += OnFrame;
        video.onEnded += OnEnded;
    }

    /// <summary>It has begun or ceased to play.</summary>
    public event Action? onChanged;

    private enum Stage
    {
        AtRest,

        /// <summary>The sound waits for the first frame, so that both begin together.</summary>
        Starting,
        UnderWay,
    }

    public bool isPlaying { get; private set; }

    /// <summary>Pauses or goes on. After the end it begins again.</summary>
    public void SetPlaying(bool playing)
    {
        if (playing && _stage == Stage.AtRest)
        {
            Restart();
            return;
        }
        Tell(playing);
        if (_stage == Stage.UnderWay)
            Apply();
    }

    public void Restart()
    {
        _sound.Stop();
        _stage = Stage.Starting;
        _video.Start();
        Tell(true);
    }

    private void OnFrame()
    {
        if (_stage != Stage.Starting)
            return;
        _stage = Stage.UnderWay;
        Apply();
    }

    private void OnEnded()
    {
        _stage = Stage.AtRest;
        _sound.Stop();
        Tell(false);
    }

    private void Apply()
    {
        _video.SetPaused(!isPlaying);
        if (isPlaying)
            _sound.Play();
        else
            _sound.Pause();
    }

    private void Tell(bool playing)
    {
        isPlaying = playing;
        onChanged?.Invoke();
    }
}
