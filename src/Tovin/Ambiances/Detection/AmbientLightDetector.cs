using Avalonia;
using Avalonia.Controls;
using Tovin.Accounts;
using Tovin.Notifications;

namespace Tovin.Ambiances;

/// <summary>Measures how bright the room is: with the computer's light sensor, else with its camera. It rests while the window is minimised.</summary>
public sealed class AmbientLightDetector : Detector
{
    /// <summary>A camera that has given pictures, and then none for so many readings, may have been unplugged.</summary>
    private const int MostMissedReadings = 15;

    private readonly Shell _shell = AppManager.instance!.shell;

    public AmbientLightDetector(Account account)
        : base(account, NotificationsManager.Type.BrightLightAlert, "bright_light")
    {
        account.lifetime.Keep(Window.WindowStateProperty.Changed.AddClassHandler<Window>((_, _) => Refresh()));
    }

    /// <summary>From 0 to 1; none before the first reading.</summary>
    public float? currentBrightness { get; private set; }

    /// <summary>The brightness that fills the gauge.</summary>
    public float maxBrightness => 1 - 0.5f * (settings.sensitivity * 10 - 1) / 99;

    public override float gaugeLevel => Math.Min(1, (currentBrightness ?? 0) / maxBrightness);

    public override bool canMeasure => base.canMeasure && currentBrightness != null;

    public override bool hasPermission => ILightSensor.current != null || base.hasPermission;

    public override string noDeviceTextId => "MenuWidgetLightLevel_NoDevice";

    protected override AppPermissions.Kind device => AppPermissions.Kind.Camera;

    protected override TimeSpan sampleInterval => TimeSpan.FromSeconds(0.2);

    /// <summary>A camera that comes on by itself at every start frightens people, whatever it is for.</summary>
    protected override bool isSuspended => _shell.window.WindowState == WindowState.Minimized || (ILightSensor.current == null && !isAskedFor);

    /// <summary>The eye sees in ratios; 10,000 lux, full daylight, is the end of the scale.</summary>
    public static float LuxTo01(float lux) => lux > 0 ? Math.Min(1, MathF.Log10(lux + 1) / MathF.Log10(10001)) : 0;

    protected override async Task MeasureAsync(CancellationToken closing)
    {
        if (ILightSensor.current is { } sensor)
        {
            while (!closing.IsCancellationRequested)
                await PollAsync(() => sensor.ReadLux() is { } lux ? LuxTo01(lux) : null, closing);
            return;
        }
        var camera = ICamera.lightMeter;
        while (!closing.IsCancellationRequested)
        {
            isDeviceMissing = !await Task.Run(camera.Open);
            if (isDeviceMissing)
                return;
            try
            {
                await PollAsync(() => camera.Read() is { Pixels.Length: > 0 } frame ? MeanLuma(frame) / 255 : null, closing);
            }
            finally
            {
                await Task.Run(camera.Close);
            }
        }
    }

    private static float MeanLuma(CameraFrame frame)
    {
        var (pixels, sum) = (frame.Pixels, 0L);
        for (var i = 0; i < pixels.Length; i += 4)
            sum += (213 * pixels[i + 2] + 715 * pixels[i + 1] + 72 * pixels[i]) / 1000;
        return sum * 4f / pixels.Length;
    }

    /// <summary>Ends when the readings have dried up. For the first one it waits as long as it takes.</summary>
    /// <param name="read">Called on a worker; answers nothing while there is no new reading.</param>
    private async Task PollAsync(Func<float?> read, CancellationToken closing)
    {
        using var ticks = new PeriodicTimer(sampleInterval, Clock.provider);
        try
        {
            for (int? missed = null; missed is not > MostMissedReadings && await ticks.WaitForNextTickAsync(closing); missed++)
            {
                if (await Task.Run(read) is not { } brightness || closing.IsCancellationRequested)
                    continue;
                (currentBrightness, missed) = (brightness, 0);
                if (!isCoolingDown)
                    Count(brightness >= maxBrightness * settings.ratioThreshold);
                onChanged.Raise();
            }
        }
        finally
        {
            currentBrightness = null;
            onChanged.Raise();
        }
    }
}
