/*
 * Follows the countdown timer from its dial and stored durations to its sounds, its desktop notice
 * and its return after a restart. Most tests open the program, start app.countdown directly or
 * through the timer screen, and move the simulated clock with Pass. They then compare the
 * countdown's state with what is heard on the timer's channel and how many notices the desktop
 * received. Opening the program a second time within a test acts as a restart with the same stored
 * data.
 */
using Avalonia;
using Avalonia.Controls;
using Avalonia.Headless;
using Avalonia.Headless.XUnit;
using Avalonia.Input;
using Tovin.Ambiances;
using Tovin.Gallery;
using static Tovin.Ambiances.Countdown;

namespace Tovin.Tests.Ambiances;

public class TimerTests : ProgramTest
{
    /// <summary>
    /// Searches for the title in the current language, so other notices are not counted.
    /// </summary>
    private int noticeCount => stage.desktop.notices.Count(notice => notice.ToString()!.Contains(L.Get("Notification_TimerFinished_Title")));

    /// <summary>
    /// Null means silence on the timer's channel; sounds of other channels are left out.
    /// </summary>
    private static ISound? heard => SoundService.instance.playing.FirstOrDefault(source => source.channel == AudioVolumes.Channel.Timer)?.clip;

    /// <summary>
    /// Y grows downwards, so (0, -1) is the top of the dial. Three o'clock is a quarter of an hour
    /// clockwise and 3600 - 900 = 2700 the other way. A hair before the top rounds to the full
    /// hour, not to zero.
    /// </summary>
    [Theory]
    [InlineData(0, -1, true, 0)]
    [InlineData(0, -1, false, 3600)]
    [InlineData(1, 0, true, 900)]
    [InlineData(1, 0, false, 2700)]
    [InlineData(-0.001, -1, true, 3600)]
    public void A_direction_on_the_dial_is_a_time(double x, double y, bool clockwise, float seconds) =>
        Assert.Equal(seconds, VisualTimer.SecondsAt(new Vector(x, y), clockwise));

    /// <summary>
    /// Entries that are no positive whole number are dropped, and 1500.0 equals the 1500 just
    /// pushed, so it appears once. With five stored, the oldest falls out; broken JSON counts as an
    /// empty list.
    /// </summary>
    [Theory]
    [InlineData("""{"durations":[299.5,-5,"x",60,1500.0]}""", new[] { 1500, 60 })]
    [InlineData("""{"durations":[1,2,3,4,5]}""", new[] { 1500, 1, 2, 3, 4 })]
    [InlineData("""{"durations":[1,""", new[] { 1500 })]
    public void The_last_five_durations_are_kept_once_each(string stored, int[] expected)
    {
        PlayerPrefs.SetString("timer_last_durs", stored);
        TimerPreferences.PushDuration(1500);
        Assert.Equal(expected, TimerPreferences.lastDurations);
    }

    [AvaloniaFact]
    public async Task It_is_set_by_pointer_and_keys_and_a_stop_brings_the_duration_back()
    {
        await OpenAsAsync();
        var screen = await TimerScenes.OpenAsync(stage);
        var dial = screen._visualTimer;
        // The dial needs its place in the window before a point on it can be translated.
        AvaloniaHeadlessPlatform.ForceRenderTimerTick();
        var threeOClock = dial.TranslatePoint(new Rect(dial.Bounds.Size).Center + new Point(100, 0), window)!.Value;
        window.MouseDown(threeOClock, MouseButton.Left);
        window.MouseUp(threeOClock, MouseButton.Left);
        // The click sets a quarter of an hour, 900 seconds, and the key adds a minute: 960.
        PressKey(PhysicalKey.ArrowUp);
        Assert.Equal(960, screen._timeInput.timeInSecond);

        // The second press, as in a double click, must neither pause the countdown nor start it
        // again.
        await PressAsync("MenuWidgetTimeTimer_Start", times: 2);
        Assert.Equal(State.Running, app.countdown.state);
        Pass(TimeSpan.FromSeconds(20));
        Assert.Equal("00:15:40", screen._timerLabel.text);
        await PressAsync("MenuWidgetTimeTimer_Pause");
        var paused = screen._timerLabel.text;
        // While paused, neither the dial nor an hour of waiting may change the time.
        dial.Nudge(60);
        Pass(TimeSpan.FromHours(1));
        Assert.Equal((paused, 0), (screen._timerLabel.text, noticeCount));

        await PressAsync("MenuWidgetTimeTimer_Stop");
        Assert.Equal("00:16:00", screen._timerLabel.text);
        // Moves the dial away from 16 minutes, so that pressing the button for the recent duration
        // of 960 seconds has something to bring back.
        dial.Nudge(60);
        await PressAsync(AccessibilityLabels.SpokenDuration(960));
        Assert.Equal("00:16:00", screen._timerLabel.text);
    }

    [AvaloniaTheory]
    [InlineData("open")]
    [InlineData("minimised")]
    [InlineData("left")]
    [InlineData("restarted")]
    public async Task Checkpoints_end_and_notice_come_once_and_on_time(string where)
    {
        await OpenAsAsync();
        await TimerScenes.OpenAsync(stage);
        app.countdown.Start(60);
        if (where == "minimised")
            window.WindowState = WindowState.Minimized;
        if (where == "restarted")
            await OpenAsAsync();
        if (where is "left" or "restarted")
            await app.menuManager.StartOverAsync(MenuId.MenuHome);

        var sounds = new List<string>();
        // Each half second notes the remaining time if a sound plays and then silences it, so one
        // sound is noted once. The notice may not come while the countdown runs.
        while (app.countdown.state == State.Running)
        {
            Assert.Equal(0, noticeCount);
            Pass(TimeSpan.FromSeconds(0.5));
            if (heard != null)
                sounds.Add($"{Math.Ceiling(app.countdown.remaining)}{(heard == TimerSoundBank.endSounds.chosenClip ? " end" : "")}");
            Hush();
        }
        Assert.Equal(["10", "5", "4", "3", "2", "1", "0 end"], sounds);
        await UntilAsync(() => noticeCount == 1);
        // The popup is for someone who is not on the timer screen; there, the screen itself shows
        // the end.
        Assert.Equal(where is "left" or "restarted", app.popupManager.topPopup is PopupInfo);

        window.WindowState = WindowState.Normal;
        await stage.ClearAsync();
        await app.menuManager.OpenAsync<MenuWidgetTimeTimer>();
        await SeeAsync("MenuWidgetTimeTimer_Finished");
        // Coming back to the screen must neither repeat the sound nor send a second notice.
        Pass(TimeSpan.FromMinutes(2));
        Assert.Equal((null, 1), (heard, noticeCount));
    }

    [AvaloniaFact]
    public async Task After_a_sleep_what_was_missed_stays_silent_but_the_end()
    {
        await OpenAsAsync();
        app.countdown.Start(3600);
        // Leaves 3600 - 3300 - 2 = 298 seconds. Whatever fell due during the sleep is not made up
        // for; only the end, passed in the second sleep, is still sounded.
        Sleep(TimeSpan.FromMinutes(55));
        Assert.Null(heard);
        Sleep(TimeSpan.FromMinutes(20));
        Assert.Same(TimerSoundBank.endSounds.chosenClip, heard);
        await UntilAsync(() => noticeCount == 1);

        void Sleep(TimeSpan span)
        {
            time.AdjustTime(time.GetUtcNow() + span); // moves the clock and none of its timers
            Pass(TimeSpan.FromSeconds(2));
        }
    }

    [AvaloniaFact]
    public async Task A_restart_keeps_the_countdown_and_the_means_to_take_its_notice_back()
    {
        await OpenAsAsync();
        app.countdown.Start(300);
        Pass(TimeSpan.FromSeconds(100));
        await OpenAsAsync();
        app.countdown.TogglePause();
        await OpenAsAsync();
        Pass(TimeSpan.FromMinutes(5));
        await stage.SettleAsync();
        // 300 - 100 = 200 seconds remain through two restarts and five minutes of pause.
        Assert.Equal((State.Paused, 200, 0), (app.countdown.state, app.countdown.remaining, noticeCount));

        app.countdown.TogglePause();
        End();
        // The countdown runs out while no program is open.
        time.Advance(TimeSpan.FromMinutes(5));
        await OpenAsAsync();
        // The end that was missed stays silent until the timer screen is opened.
        Assert.Null(heard);
        await app.menuManager.OpenAsync<MenuWidgetTimeTimer>();
        Assert.Same(TimerSoundBank.endSounds.chosenClip, heard);
        await PressAsync("Global_Ok");
        Assert.Equal("00:05:00", (await SeeAsync<MenuWidgetTimeTimer>())._timerLabel.text);
    }

    [AvaloniaFact]
    public async Task Sounds_that_were_switched_off_stay_off_until_one_is_chosen()
    {
        // This stored value silences both the checkpoints and the end.
        PlayerPrefs.SetString("timer_sound", "0");
        PlayerPrefs.Save();
        await OpenAsAsync();
        app.countdown.Start(1);
        Pass(TimeSpan.FromSeconds(1));
        Assert.Equal((State.Finished, null), (app.countdown.state, heard));

        await stage.ClearAsync();
        await app.menuManager.OpenAsync<MenuTimeTimerSettings>();
        // The labels count from 1 and the index from 0, so option 4 is 3. Choosing it plays it,
        // and the checkpoints stay off at -1.
        await PressAsync(string.Format(L.Get("MenuTimeTimerSettings_SoundOption"), 4));
        Assert.Equal((3, -1), (TimerSoundBank.endSounds.chosen, TimerSoundBank.checkpointSounds.chosen));
        Assert.Same(TimerSoundBank.endSounds.chosenClip, heard);
    }

    /// <summary>
    /// Walks over a copy, since stopping a source may take it out of the list.
    /// </summary>
    private static void Hush() => SoundService.instance.playing.ToList().ForEach(source => source.Stop());
}
