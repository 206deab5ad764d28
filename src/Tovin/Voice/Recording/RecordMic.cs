using Tovin.Accounts;
using static System.FormattableString;

namespace Tovin.Voice;

/// <summary>Records a short message, plays it back and saves it. While it records, the program is silent and nothing else listens.</summary>
/// <param name="lifetime">At its end a capture under way is dropped.</param>
public sealed partial class RecordMic(Account account, Lifetime lifetime)
{
    public const string RECORDED_WAVES_FOLDER = "RecordedWaves";
    public const int lengthSec = 10;
    public const int sampleRate = 44100;

    /// <summary>What lies below this is silence.</summary>
    public const float Audible = 0.001f;

    private const float TargetPeak = 0.95f;

    private Lifetime? _capture;
    private CaptureBuffer? _buffer;
    private string _clipName = "";

    /// <summary>A capture has ended, whatever way: stopped, never begun, or no longer allowed.</summary>
    public event Action? onCaptureEnded;

    public Source audioSource { get; } = new(lifetime.closing) { onUnheard = NoLoudspeaker.Tell };

    public Clip? recordedClip { get; private set; }

    public string? deviceName { get; private set; }

    public bool isRecording { get; private set; }

    public static string GetFolder(Account account) => Path.Combine(AppPaths.data, RECORDED_WAVES_FOLDER, account.storageName);

    /// <summary>Ends once the microphone listens. False when it does not, or when the start was cancelled meanwhile.</summary>
    public async Task<bool> StartRecordingAsync()
    {
        if (_capture != null)
            return false;
        audioSource.Stop();
        var capture = _capture = lifetime.CreateChild();
        var buffer = _buffer = new CaptureBuffer(lengthSec * sampleRate);
        HoldAudio(capture);
        deviceName = await MicrophoneAccess.ListenAsync(capture, sampleRate, buffer.Add);
        if (capture.hasEnded)
        {
            AppLog.Warning($"[RecordMic] Microphone did not start (device='{deviceName}')");
            return false;
        }
        isRecording = true;
        AppLog.Info($"[RecordMic] StartRecording — device='{deviceName}' isRecording={isRecording}");
        return true;
    }

    /// <summary>Keeps what was captured, or cancels a start under way. False when there is no new recording: the one before stays.</summary>
    public bool StopRecording()
    {
        var isKept = isRecording && Keep(_buffer!.ToArray());
        _capture?.End();
        return isKept;
    }

    /// <summary>Plays the recording once, without its silent head and tail.</summary>
    public void Play()
    {
        if (recordedClip == null)
        {
            AppLog.Warning("No recorded clip.");
            return;
        }
        AudioVolumes.Bind(audioSource, AudioVolumes.Channel.Voice);
        var clip = TrimSilence(recordedClip, Audible);
        audioSource.clip = clip;
        audioSource.Play();
        AppLog.Info(Invariant($"[RecordMic] Play — peak={MeasurePeak(clip):0.0000} isPlaying={audioSource.isPlaying} clipLen={clip.length:0.00}s"));
    }

    /// <summary>True once the file is whole on the disk. Without a file name it takes the name, without that the recording's own.</summary>
    public async Task<bool> SaveWavAsync(string? name, string? filename)
    {
        if (recordedClip is not { } clip)
        {
            AppLog.Warning("No clip to save.");
            return false;
        }
        var sound = new[] { filename, name, _clipName }.First(given => !string.IsNullOrEmpty(given));
        var file = AppPaths.GetFile(GetFolder(account), sound + ".wav");
        try
        {
            await Task.Run(() => SafeFile.Write(file, AudioClipToWav(clip)));
            return true;
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            AppLog.Warning("[RecordMic] Not saved: " + error.Message);
            return false;
        }
    }

    /// <summary>Plays a second of 440 Hz, to tell a dead loudspeaker from a dead microphone.</summary>
    public void TestTone()
    {
        var tone = new Clip([.. Enumerable.Range(0, sampleRate).Select(i => MathF.Sin(i * MathF.Tau * 440 / sampleRate) * 0.5f)], 1, sampleRate);
        LogPeak(tone, "Tone", sampleRate);
        new Source(lifetime.closing) { clip = tone, holdsMicrophone = false }.Play();
        AppLog.Info("Played 440 Hz test tone.");
    }

    private void HoldAudio(Lifetime capture)
    {
        MicrophoneHold.HoldForPlayback();
        SoundService.instance.isPaused = true;
        capture.OnEnd(() =>
        {
            (_capture, _buffer, isRecording) = (null, null, false);
            SoundService.instance.isPaused = false;
            MicrophoneHold.ReleasePlaybackHold();
            onCaptureEnded?.Invoke();
        });
    }

    private bool Keep(float[] samples)
    {
        AppLog.Info($"[RecordMic] StopRecording — pos={samples.Length} clip={sampleRate}Hz x1");
        if (samples.Length == 0)
        {
            AppLog.Warning("[RecordMic] Nothing recorded (pos=0).");
            return false;
        }
        var captured = new Clip(samples, 1, sampleRate);
        recordedClip = Normalize(captured, TargetPeak);
        _clipName = Invariant($"Recorded_{Clock.Now:HHmmss}") + (recordedClip != captured ? "_norm" : "");
        AppLog.Info(Invariant($"[RecordMic] Recording stopped — length={recordedClip.length:0.00}s peak={MeasurePeak(recordedClip):0.0000}"));
        return true;
    }
}
