/*
 * Drives the noise and light alerts and their screens through a running program, with one
 * simulated room standing in for microphone, camera and light sensor. The room is put into the
 * static device slots before the program is opened, and each test then sets what the room yields,
 * gives or withdraws permissions and looks at popups, labels and the count of openings. Time is
 * simulated: MeasureAsync moves it a quarter of a second at a time and waits for the reading that
 * follows, so an alert's timing can be checked exactly. Two tests need no window and check stored
 * settings and the kernel's sensor files.
 */
using Avalonia.Controls;
using Avalonia.Headless.XUnit;
using Avalonia.Input;
using Tovin.Ambiances;
using Tovin.Gallery;
using Tovin.Notifications;
using Kind = Tovin.Ui.AppPermissions.Kind;

namespace Tovin.Tests.Ambiances;

public class DetectionTests : ProgramTest
{
    /// <summary>
    /// Field initialisers run before any constructor body, so this holds the devices from before
    /// the room replaces them.
    /// </summary>
    private readonly (IMicrophone, ICamera, ILightSensor?) _former = (IMicrophone.current, ICamera.lightMeter, ILightSensor.current);
    private readonly Room _room = new();

    /// <summary>
    /// The light sensor starts as null, so a test about light uses the camera unless it puts the
    /// room there too.
    /// </summary>
    public DetectionTests()
    {
        (IMicrophone.current, ICamera.lightMeter, ILightSensor.current) = (_room, _room, null);
    }

    /// <summary>
    /// The program is ended first, while the room is still in place, and only then do the former
    /// devices return; the other way round, a closing program would meet devices it never opened.
    /// </summary>
    public override async ValueTask DisposeAsync()
    {
        await base.DisposeAsync();
        (IMicrophone.current, ICamera.lightMeter, ILightSensor.current) = _former;
    }

    /// <summary>
    /// Both numbers end up as levels from 1 to 10 here, each by its own conversion: 45 reads as
    /// sensitivity 4 and 55 as 6, while a threshold of 90 is 10 and one of 14 is 2. Zero becomes 1,
    /// the lowest level.
    /// </summary>
    [Theory]
    [InlineData(45, 90, 4, 10)]
    [InlineData(55, 14, 6, 2)]
    [InlineData(0, 0, 1, 1)]
    public void Stored_values_of_any_scale_read_as_levels(int sensibility, int threshold, int sensitivityLevel, int thresholdLevel)
    {
        // The values must be stored before the settings are made, because the test looks at what
        // they read from there.
        PlayerPrefs.SetInt("noise_sensibility", sensibility);
        PlayerPrefs.SetInt("noise_threshold", threshold);
        var settings = new DetectionSettings("noise");
        Assert.Equal((sensitivityLevel, thresholdLevel), (settings.sensitivity, settings.threshold));
    }

    [Fact]
    public void The_kernel_s_raw_light_becomes_lux()
    {
        var device = Directory.CreateDirectory(Path.Combine(AppPaths.data, "iio", "device0")).FullName;
        // A device directory without light files is no sensor, so the search ends with null.
        Assert.Null(LinuxLightSensor.Find(Path.GetDirectoryName(device)!));
        foreach (var (name, value) in new[] { ("raw", "390\n"), ("offset", "10\n"), ("scale", "0.25\n") })
            File.WriteAllText(Path.Combine(device, "in_illuminance_" + name), value);
        // The offset is added before scaling: (390 + 10) * 0.25 = 100 lux. Scaling first would
        // give 107.5. The line ends in the files must not disturb the parsing.
        var sensor = LinuxLightSensor.Find(Path.GetDirectoryName(device)!)!;
        Assert.Equal(100, sensor.ReadLux());
        // An empty raw file counts as no reading, not as zero lux, which would pass for darkness.
        File.WriteAllText(Path.Combine(device, "in_illuminance_raw"), "");
        Assert.Null(sensor.ReadLux());
    }

    [AvaloniaFact]
    public async Task The_microphone_is_open_only_between_a_yes_and_its_withdrawal()
    {
        await OpenAsAsync();
        await app.menuManager.OpenAsync<MenuWidgetNoiseLevel>();
        // A refusal must leave the microphone untouched, yet the screen still shows its threshold
        // of about 45.
        await PressAsync("PopupPermissions_Refuse");
        await SeeAsync("MenuWidgetNoiseLevel_MicPerm_Denied_Title");
        Assert.Equal(0, _room.openings);
        Assert.Contains("≈ 45 ", (await SeeAsync<MenuWidgetNoiseLevel>())._sensor._thresholdLabel.Text);

        await PressAsync("PopupPermissions_Allow");
        await UntilAsync(() => _room.isOpen);
        // Withdrawing the permission closes the microphone while its screen is still open; the
        // later part shows that leaving the screen closes it too.
        AppPermissions.Set(Kind.Microphone, false);
        await UntilAsync(() => !_room.isOpen);

        AppPermissions.Set(Kind.Microphone, true);
        await UntilAsync(() => _room.isOpen);
        await app.menuManager.StartOverAsync(MenuId.MenuHome);
        await UntilAsync(() => !_room.isOpen);
    }

    /// <summary>
    /// The same level of 0.1 alerts when it comes from the room, but not while the program plays a
    /// sound itself; 0.005 is too quiet to count at all.
    /// </summary>
    [AvaloniaTheory]
    [InlineData(0.1f, false, true)]
    [InlineData(0.005f, false, false)]
    [InlineData(0.1f, true, false)]
    public async Task Only_a_loud_room_raises_the_alert_and_only_after_the_set_time(float level, bool isOwnSound, bool alerts)
    {
        // The room hands over its samples at the moment of opening, so the level has to be set
        // before that.
        _room.level = level;
        await OpenAsAsync();
        (app.noiseDetector.settings.period, app.noiseDetector.settings.duration) = (1, 6); // every moment of the period must count
        AppPermissions.Set(Kind.Microphone, true);
        await app.menuManager.OpenAsync<MenuWidgetNoiseLevel>();
        await UntilAsync(() => _room.isOpen);
        // The sound loops because it has to last through the whole measurement.
        var own = new Source(app.lifetime.closing) { clip = TimerSoundBank.endSounds.chosenClip, loop = true };
        if (isOwnSound)
            own.Play();

        // The period is one minute and a duration of 6 means 60 seconds, so at 58 seconds nothing
        // may show. The microphone is open by then only if the program itself is silent.
        await MeasureAsync(app.noiseDetector, 58);
        Assert.Equal((null, !isOwnSound), (app.popupManager.topPopup, _room.isOpen));
        // 58 + 4 = 62 seconds, just past the 60 that are required.
        await MeasureAsync(app.noiseDetector, 4);
        Assert.Equal(alerts, Sees("Notification_NoiseAlert_Title"));
    }

    /// <summary>
    /// With a sensor the camera's picture has no say: 45 lux alerts although the picture is black,
    /// and 38 lux does not although it is white. Without one the limit lies between the greys 102
    /// and 105.
    /// </summary>
    [AvaloniaTheory]
    [InlineData(45f, 0, true)]
    [InlineData(38f, 255, false)]
    [InlineData(null, 105, true)]
    [InlineData(null, 102, false)]
    public async Task The_light_alert_works_without_its_screen_by_sensor_or_by_a_camera_that_waits_to_be_asked(float? lux, byte grey, bool alerts)
    {
        (_room.lux, _room.grey, ILightSensor.current) = (lux ?? 0, grey, lux == null ? null : _room);
        await OpenAsAsync();
        // A duration of 1 means ten seconds, which the eleven measured below exceed.
        app.brightLightDetector.settings.duration = 1;
        await app.notificationsManager.preferences.SetEnabledAsync(NotificationsManager.Type.BrightLightAlert, true);
        await stage.SettleAsync();
        // Switching the alert on must not open the camera by itself.
        Assert.Equal(0, _room.openings);
        AppPermissions.Set(Kind.Camera, true);
        await OpenAsAsync(); // the choice outlasts the program
        // Even with the permission given and the window activated, the camera stays closed after a
        // restart. It opens once the light screen has been visited, and then stays open after that
        // screen is left, because the alert is on.
        app.shell.onWindowActivated.Raise();
        await stage.SettleAsync();
        Assert.Equal(0, _room.openings);
        if (lux == null)
        {
            await app.menuManager.OpenAsync<MenuWidgetLightLevel>();
            await app.menuManager.StartOverAsync(MenuId.MenuHome);
            await UntilAsync(() => _room.isOpen);
        }
        await stage.SettleAsync();

        await MeasureAsync(app.brightLightDetector, 11);
        // The counted time is zero in both outcomes: an alert starts the count afresh, and light
        // below the limit adds nothing to it.
        Assert.Equal((alerts, 0), (app.popupManager.topPopup is PopupInfo, app.brightLightDetector.cumulativeSec));
        // With the screen left, the alert alone keeps the camera open, so switching it off has to
        // close it.
        await app.notificationsManager.preferences.SetEnabledAsync(NotificationsManager.Type.BrightLightAlert, false);
        await UntilAsync(() => !_room.isOpen);
    }

    /// <summary>
    /// Runs the same path for both devices: switch on, refuse, switch on again, allow, find no
    /// device, withdraw.
    /// </summary>
    [AvaloniaTheory]
    [InlineData(Kind.Microphone, "NoiseAlert", "MenuWidgetNoiseLevel_NoDevice")]
    [InlineData(Kind.Camera, "BrightLightAlert", "MenuWidgetLightLevel_NoDevice")]
    public async Task An_alert_that_is_switched_on_asks_for_its_device_goes_off_at_a_no_and_says_when_there_is_none(Kind device, string alert, string sentence)
    {
        _room.hasDevices = false;
        await OpenAsAsync();
        // An earlier no is on record, and switching the alert on must ask again all the same.
        AppPermissions.Set(device, false);
        app.popupManager.OpenPopup<PopupNotificationSettings>();
        await PressAsync("NotificationType_" + alert);
        await SeeAsync($"PopupPermissions_{device}_Ask_Title");
        await PressAsync("PopupPermissions_Refuse");
        await SeeAsync<PopupNotificationSettings>();
        // The refusal has to turn the switch back off, or it would promise an alert that cannot
        // measure.
        await FindAsync<SkinnedToggleIcon>("NotificationType_" + alert, toggle => toggle.IsChecked == false);
        await PressAsync("NotificationType_" + alert);
        await SeeAsync($"PopupPermissions_{device}_Ask_Title");
        Assert.Equal(0, _room.openings);
        await PressAsync("PopupPermissions_Allow");
        await SeeAsync(sentence);
        PressKey(PhysicalKey.Escape);
        // The alert is still on here, so losing the permission shows as a sentence in the
        // settings.
        AppPermissions.Set(device, false);
        await SeeAsync($"PopupNotificationSettings_{alert}_NotAllowed");
    }

    [AvaloniaFact]
    public async Task A_computer_without_the_devices_says_so()
    {
        _room.hasDevices = false;
        await OpenAsAsync();
        await app.menuManager.OpenAsync<MenuWidgetLightLevel>();
        await PressAsync("PopupPermissions_Allow");
        await SeeAsync("MenuWidgetLightLevel_NoDevice");
        AppPermissions.Set(Kind.Microphone, true);
        await app.menuManager.OpenAsync<MenuWidgetNoiseLevel>();
        await SeeAsync("MenuWidgetNoiseLevel_NoDevice");
    }

    [AvaloniaFact]
    public async Task An_unplugged_camera_empties_the_gauge_and_is_missed()
    {
        _room.grey = 60;
        await OpenAsAsync();
        AppPermissions.Set(Kind.Camera, true);
        await app.menuManager.OpenAsync<MenuWidgetLightLevel>();
        var gauge = (await SeeAsync<MenuWidgetLightLevel>())._sensor._gauge;
        // The gauge must have risen first, otherwise the zero at the end would prove nothing.
        await FindAsync<Control>("MenuWidgetLightLevel_Gauge", _ => gauge.level > 0);
        // From now on the room returns no picture, as a camera would that is pulled out while in
        // use.
        _room.hasDevices = false;
        await SeeAsync("MenuWidgetLightLevel_NoDevice");
        Assert.Equal((0, false), (gauge.level, _room.isOpen));
    }

    [AvaloniaFact]
    public async Task A_lost_microphone_is_closed_and_opened_anew_and_no_quiet_is_claimed_meanwhile()
    {
        _room.level = 0.1f;
        await OpenAsAsync();
        AppPermissions.Set(Kind.Microphone, true);
        await app.menuManager.OpenAsync<MenuWidgetNoiseLevel>();
        await UntilAsync(() => _room.isOpen);
        _room.hasDevices = false;
        // The loss is noticed only as time passes, so each look moves the clock by a tenth of a
        // second.
        await UntilAsync(() =>
        {
            Pass(TimeSpan.FromSeconds(0.1));
            return !_room.isOpen;
        });
        await SeeAsync("MenuWidgetNoiseLevel_NoDevice");
        // Without a microphone there is nothing to measure, and that must not count as quiet.
        Assert.False(app.noiseDetector.canMeasure);

        _room.hasDevices = true;
        // Waits for a new opening and for a level above zero, which shows that the detector hears
        // the new recording.
        await UntilAsync(() =>
        {
            Pass(TimeSpan.FromSeconds(0.1));
            return _room.isOpen && app.noiseDetector.canMeasure && app.noiseDetector.gaugeLevel > 0;
        });
    }

    /// <summary>
    /// A blind device exists but gives null, first as a sensor and then as a camera. The screen has
    /// to say that nothing was measured instead of showing a dark room.
    /// </summary>
    [AvaloniaTheory]
    [InlineData(true)]
    [InlineData(false)]
    public async Task What_has_not_been_read_yet_is_not_darkness(bool hasSensor)
    {
        (_room.lux, _room.isBlind, ILightSensor.current) = (50, true, hasSensor ? _room : null);
        await OpenAsAsync();
        AppPermissions.Set(Kind.Camera, true);
        await app.menuManager.OpenAsync<MenuWidgetLightLevel>();
        Pass(TimeSpan.FromSeconds(5));
        await SeeAsync("MenuWidgetSensor_NotMeasured");
        _room.isBlind = false;
        await UntilAsync(() =>
        {
            Pass(TimeSpan.FromSeconds(0.2));
            return app.brightLightDetector.canMeasure;
        });
    }

    [AvaloniaFact]
    public async Task A_shorter_period_takes_the_duration_with_it()
    {
        await OpenAsAsync();
        app.menuManager.Open(MenuId.MenuLightSettings);
        var screen = await SeeAsync<MenuDetectionSettings>();
        // Durations count in tens of seconds: 60 fills the ten minutes, a period of 3 cuts it to
        // 180 seconds, and going back up to 5 does not restore it. The noise detector keeps its
        // own 60 seconds.
        screen._periodSlider.Value = 10;
        screen._durationSlider.Value = 60;
        screen._periodSlider.Value = 3;
        screen._periodSlider.Value = 5;
        Assert.Equal((180, 60), (app.brightLightDetector.durationSec, app.noiseDetector.durationSec));
        await PressAsync("MenuDetectionSettings_Reset");
        // A reset is stored at once, as a period of 2 and a duration of 6.
        Assert.Equal((2, 6), (PlayerPrefs.GetInt("bright_light_period"), PlayerPrefs.GetInt("bright_light_duration")));
    }

    /// <summary>Lets the time pass in steps longer than a reading's, as on a busy computer, each with its reading.</summary>
    private async Task MeasureAsync(Detector detector, int seconds)
    {
        // Four steps of 0.25 seconds make one second, so 58 seconds are 232 readings.
        for (var step = 0; step < seconds * 4; step++)
        {
            // The listener is in place before the clock moves, or a quick reading would be missed
            // and the wait would time out. The asynchronous continuation keeps the test from
            // running on inside the detector's own notification.
            var (read, listening) = (new TaskCompletionSource(TaskCreationOptions.RunContinuationsAsynchronously), new Lifetime());
            detector.onChanged.Listen(listening, () => read.TrySetResult());
            time.Advance(TimeSpan.FromSeconds(0.25));
            await read.Task.WaitAsync(Stage.Patience);
            listening.End();
        }
    }

    /// <summary>A room of steady sound and light, with the devices that measure them.</summary>
    private sealed class Room : IMicrophone, ICamera, ILightSensor
    {
        /// <summary>
        /// Microphone and camera share these two counters, so a test that needs to tell them apart
        /// uses just one of them.
        /// </summary>
        private int _openings;
        private int _closings;

        public float level { get; set; }

        public float lux { get; set; }

        public byte grey { get; set; }

        public bool hasDevices { get; set; } = true;

        /// <summary>The devices are there, but tell nothing.</summary>
        public bool isBlind { get; set; }

        public int openings => _openings;

        /// <summary>
        /// Compares the counts instead of keeping a flag, so a device that is closed and opened
        /// again reads as open.
        /// </summary>
        public bool isOpen => _openings > _closings;

        /// <summary>
        /// The two samples are all that a recording ever delivers: a change of level after the
        /// opening is not heard. Without devices it throws, and a recording in progress reports
        /// itself lost as soon as hasDevices turns false.
        /// </summary>
        public MicrophoneCapture Open(int rate, SoundHeard heard)
        {
            heard([level, -level]);
            return Open() ? new MicrophoneCapture("Room", Close) { IsLost = () => !hasDevices } : throw new InvalidOperationException("No such device");
        }

        public bool Open()
        {
            // A failed attempt is not counted, so the number of openings stays at zero while there
            // are no devices.
            if (hasDevices)
                Interlocked.Increment(ref _openings);
            return hasDevices;
        }

        /// <summary>
        /// One grey pixel stands for the whole picture; null means that there is nothing to read,
        /// either because the device is gone or because it is blind.
        /// </summary>
        public CameraFrame? Read() => hasDevices && !isBlind ? new(1, 1, [grey, grey, grey, 255]) : null;

        public float? ReadLux() => isBlind ? null : lux;

        public void Close() => Interlocked.Increment(ref _closings);
    }
}
