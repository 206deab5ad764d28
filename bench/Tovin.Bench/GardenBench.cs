using System.Diagnostics;
using Avalonia.Controls;
using Avalonia.Headless;
using Avalonia.Threading;
using Tovin.Gallery;
using Tovin.Wellbeing;

namespace Tovin.Bench;

/// <summary>
/// What the fullest garden costs at the usual size, drawn without a graphics card. The UI thread may take 2 ms a frame, a whole
/// frame 16.7 ms; a garden that nobody sees may take no frame at all.
/// </summary>
static class GardenBench
{
    private const int Frames = 600;

    public static async Task RunAsync()
    {
        var stage = Stage.Open();
        await stage.SignInAsync();
        MeasureTile(stage);
        var ui = Times.OfFrames(Frames);
        var garden = await GardenScenes.OpenAsync(stage, GardenScenes.Fullest);
        garden.activeStage.root.Find<GardenCat>().First().SetDebugLoop(4); // walking, it has the most parts
        MeasureFrames(ui);

        var world = garden.activeStage.root.world;
        await CountFramesAsync(stage, world, "shown", () => { });
        await CountFramesAsync(stage, world, "minimised", () => stage.window.WindowState = WindowState.Minimized);
        stage.window.WindowState = WindowState.Normal;
        await CountFramesAsync(stage, world, "under a popup", () => stage.app.popupManager.Tell("", ""));
        stage.app.popupManager.topPopup!.ClosePopup();
        await CountFramesAsync(stage, world, "under its settings", () => stage.app.menuManager.Open<MenuGardenSettings>());
        await CountFramesAsync(stage, world, "closed", () => stage.app.menuManager.Open(MenuId.MenuHome));
        stage.Close();
    }

    /// <summary>What the tile adds to each opening of the home screen.</summary>
    private static void MeasureTile(Stage stage)
    {
        stage.app.lastGarden.look = GardenScenes.Fullest;
        var times = new List<double>();
        for (var round = 0; round < 15; round++)
        {
            var watch = Stopwatch.StartNew();
            var tile = new GardenTile { Width = 390, Height = 132 };
            stage.window.root.guides.Children.Add(tile);
            Dispatcher.UIThread.RunJobs();
            times.Add(watch.Elapsed.TotalMilliseconds);
            AvaloniaHeadlessPlatform.ForceRenderTimerTick();
            stage.window.root.guides.Children.Remove(tile);
            Dispatcher.UIThread.RunJobs();
            AvaloniaHeadlessPlatform.ForceRenderTimerTick();
        }
        Console.WriteLine($"  its tile is made in {times.Median():0} ms, the first time in {times[0]:0} ms");
    }

    /// <summary>Without a screen the pixels are filled on this thread too, in the tick of the render timer.</summary>
    private static void MeasureFrames(List<double> ui)
    {
        var filling = new List<double>();
        while (ui.Count < Frames)
        {
            Dispatcher.UIThread.RunJobs();
            var watch = Stopwatch.StartNew();
            AvaloniaHeadlessPlatform.ForceRenderTimerTick();
            filling.Add(watch.Elapsed.TotalMilliseconds);
        }
        Console.WriteLine($"  UI thread: {ui.Median():0.00} ms a frame");
        Console.WriteLine($"  filling the pixels: {filling.Median():0.0} ms a frame");
        Console.WriteLine($"  both together are enough for {1000 / (ui.Median() + filling.Median()):0} frames a second");
    }

    private static async Task CountFramesAsync(Stage stage, SceneWorld world, string what, Action act)
    {
        act();
        await stage.SettleAsync();
        var moved = 0;
        for (var frame = 0; frame < Frames; frame++)
        {
            var before = world.now;
            AvaloniaHeadlessPlatform.ForceRenderTimerTick();
            Dispatcher.UIThread.RunJobs();
            moved += world.now > before ? 1 : 0;
        }
        Console.WriteLine($"  {what}: moves in {moved} of {Frames} frames");
    }
}
