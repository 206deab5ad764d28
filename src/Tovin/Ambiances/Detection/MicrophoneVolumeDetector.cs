using Tovin.Accounts;
using Tovin.Notifications;

namespace Tovin.Ambiances;

/// <summary>Measures how loud the room is. While the program plays or records, the microphone is closed and the room counts as silent.</summary>
public sealed class MicrophoneVolumeDetector(Account account) : Detector(account, NotificationsManager.Type.NoiseAlert, "noise")
{
    private const int Rate = 44100;
    private const int SampleWindow = 128;
    private const double DB_FLOOR = -80;
    private const double DB_SPL_OFFSET = 90;

    /// <summary>So long the loudspeaker and the room still hold a sound that has ended.</summary>
    private static readonly TimeSpan Echo = TimeSpan.FromSeconds(0.3);

    private MicrophoneCapture? _capture;
    private long _lastLook;
    private volatile float _heard;

    /// <summary>The smoothed mean of the samples, from 0 to 1.</summary>
    public float currentVolume { get; private set; }

    /// <summary>The volume that fills the gauge: each step of the sensitivity lowers it by 8 dB.</summary>
    public float maxVolume => MathF.Pow(10, -4f * (settings.sensitivity * 10 - 1) / 99);

    public double currentLevelDbApprox => ToApproxSpl(currentVolume);

    public double thresholdLevelDbApprox => ToApproxSpl(maxVolume * settings.ratioThreshold);

    public override float gaugeLevel => Math.Min(1, currentVolume / maxVolume);

    public override string noDeviceTextId => "MenuWidgetNoiseLevel_NoDevice";

    protected override AppPermissions.Kind device => AppPermissions.Kind.Microphone;

    protected override TimeSpan sampleInterval => TimeSpan.FromSeconds(0.1);

    protected override async Task MeasureAsync(CancellationToken closing)
    {
        try
        {
            using var ticks = new PeriodicTimer(sampleInterval, Clock.provider);
            while (await FollowHoldAsync(closing) && await ticks.WaitForNextTickAsync(closing))
                Tick();
        }
        finally
        {
            currentVolume = 0;
            await CloseAsync();
        }
    }

    /// <summary>No microphone is calibrated: this is an estimate of the sound pressure.</summary>
    private static double ToApproxSpl(float amplitude) => Math.Max(DB_FLOOR, 20 * Math.Log10(amplitude)) + DB_SPL_OFFSET;

    /// <summary>False when the microphone is wanted and there is none.</summary>
    private async Task<bool> FollowHoldAsync(CancellationToken closing)
    {
        var isLost = await IsLostAsync();
        if (isLost || MicrophoneHold.isHeld)
            await CloseAsync(); // open, a lost one would keep the loudspeaker from coming back, too
        for (var looks = isLost ? SoundService.RestartLooks : 0; !MicrophoneHold.isHeld && !await TryOpenAsync(); looks--)
        {
            if (looks == 0)
                return false;
            onChanged.Raise();
            await Task.Delay(SoundService.LookTime, Clock.provider, closing);
        }
        return true;
    }

    private async Task<bool> IsLostAsync()
    {
        if (_capture is not { } capture || Clock.provider.GetElapsedTime(_lastLook) < SoundService.LookTime)
            return false;
        _lastLook = Clock.provider.GetTimestamp();
        return await Task.Run(capture.IsLost);
    }

    private async Task<bool> TryOpenAsync()
    {
        try
        {
            _capture ??= await Task.Run(() => IMicrophone.current.OpenSparingly(Rate, OnHeard));
        }
        catch (Exception error) when (error is InvalidOperationException or DllNotFoundException)
        {
            AppLog.Warning("[NoisePerm] No microphone: " + error.Message);
        }
        isDeviceMissing = _capture == null;
        return !isDeviceMissing;
    }

    private async Task CloseAsync()
    {
        if (_capture is not { } capture)
            return;
        _capture = null;
        await Task.Run(capture.Close);
        _heard = 0;
    }

    /// <summary>On the microphone's thread. One number is all that is kept of what it hears.</summary>
    private void OnHeard(ReadOnlySpan<float> samples)
    {
        var last = samples[Math.Max(0, samples.Length - SampleWindow)..];
        var sum = 0f;
        foreach (var sample in last)
            sum += Math.Abs(sample);
        _heard = sum > 0 ? Math.Min(1, sum / last.Length) : 0;
    }

    private void Tick()
    {
        var level = MicrophoneHold.isHeld || SoundService.instance.WasHeardWithin(Echo) ? 0 : _heard;
        currentVolume = (level + 9 * currentVolume) / 10;
        Count(currentVolume > maxVolume * settings.ratioThreshold);
        onChanged.Raise();
    }
}
