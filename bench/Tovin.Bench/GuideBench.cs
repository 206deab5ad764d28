using Avalonia.Headless;
using Avalonia.Media;
using Avalonia.Threading;
using Tovin.Gallery;
using Tovin.Guides;

namespace Tovin.Bench;

/// <summary>What the overlay of a guide takes of the UI thread: 2 ms a frame at most, and no frame at all once it has gone.</summary>
static class GuideBench
{
    private const int Frames = 200;

    public static async Task RunAsync()
    {
        var stage = Stage.Open();
        await stage.SignInAsync();
        await stage.app.menuManager.StartOverAsync(MenuId.MenuAgenda);
        Console.WriteLine($"  before the first guide: {stage.window.root.guides.Children.Count} controls in its layer");
        await stage.ShowAsync(GuideScenes.Guide("", MenuId.MenuAgenda, "agenda"));
        var overlay = stage.app.guideRunner.overlay;
        GuideAnchors.TryFind("MenuAgenda/Add", out var targets);
        var shift = new TranslateTransform();
        targets[0].RenderTransform = shift;

        Measure(overlay, "mascot and hand", () => { });
        Measure(overlay, "also typing, and following a target that moves", () =>
        {
            shift.Y = (shift.Y - 1) % 40;
            if (overlay.bubble._body is { isTyping: false } words)
                words.Begin(new string([.. words.Text!.Reverse()]));
        });
        Tween.isInstant = false;
        overlay.Hide();
        while (overlay.IsVisible)
            DrawFrame();
        Console.WriteLine($"  after it: {(overlay.hasFrames ? "STILL ASKS" : "does not ask")} for frames");
        stage.Close();
    }

    /// <summary>The look that a running guide takes at its targets twenty times a second is counted in every frame.</summary>
    private static void Measure(GuideOverlay overlay, string what, Action change)
    {
        var times = Times.OfFrames(Frames);
        Tween.isInstant = false;
        FrameClock.Start(_ =>
        {
            change();
            overlay.Follow();
            return times.Count < Frames;
        });
        while (times.Count < Frames)
            DrawFrame();
        Console.WriteLine($"  {what}: {times.Median():0.00} ms a frame");
        Tween.isInstant = true;
        while (overlay.hasFrames)
            DrawFrame();
    }

    private static void DrawFrame()
    {
        AvaloniaHeadlessPlatform.ForceRenderTimerTick();
        Dispatcher.UIThread.RunJobs();
    }
}
