/*
 * Puts the timer tool into its states by driving the app's countdown, the dial or the window.
 * Timer stores a set of durations, calls OpenAsync and then applies the state, which needs the
 * tool already on screen. Changes to window size and text scale are undone by Stage.ClearAsync
 * before the next scene.
 */
using Tovin.Ambiances;
using static Tovin.Ui.MenuHomeViewAssets;

namespace Tovin.Gallery;

/// <summary>The timer in its states, and its settings.</summary>
public static class TimerScenes
{
    public static readonly Scene[] All =
    [
        Timer("idle", stage => stage.app.menuManager.GetInCurrent<MenuWidgetTimeTimer>()!._visualTimer.Nudge(-35 * 60)),
        Timer("paused", stage =>
        {
            // 1491 seconds is 24:51, a little under the 25 minutes of a 1500-second timer.
            stage.app.countdown.Start(1491);
            stage.app.countdown.TogglePause();
        }),
        Timer("wide", stage => (stage.window.Width, stage.window.Height) = (1280, 800)),
        Timer("small", stage => (stage.window.Width, stage.window.Height, UITextStyleManager.scale) = (360, 640, 2)),
        new("Timer/MenuWidgetTimeTimer finished", async stage =>
        {
            await OpenAsync(stage);
            // A thousandth of a second runs out almost at once, so the timer reaches its end by
            // itself.
            stage.app.countdown.Start(0.001f);
        }),
        Scene.Screen("Timer/MenuTimeTimerSettings", MenuId.MenuTimeTimerSettings),
    ];

    public static async Task<MenuWidgetTimeTimer> OpenAsync(Stage stage)
    {
        // The countdown belongs to the app and not to the screen, so one started by an earlier
        // scene could still be running.
        stage.app.countdown.Stop();
        await stage.app.menuManager.StartOverAsync(MenuId.MenuHome);
        Open(EViewType.TimeTimer);
        await stage.SettleAsync();
        return stage.app.menuManager.GetInCurrent<MenuWidgetTimeTimer>()!;
    }

    private static Scene Timer(string name, Action<Stage> act) => new("Timer/MenuWidgetTimeTimer " + name, async stage =>
    {
        // Pushed before the tool opens, so that it finds these durations stored; 1500 goes in
        // last.
        foreach (var seconds in new[] { 3600, 90, 300, 600, 1500 })
            TimerPreferences.PushDuration(seconds);
        await OpenAsync(stage);
        act(stage);
    });
}
