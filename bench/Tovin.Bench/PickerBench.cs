using System.Diagnostics;
using Avalonia;
using Avalonia.Controls;
using Avalonia.Headless;
using Avalonia.Input;
using Avalonia.Interactivity;
using Avalonia.Threading;
using Tovin.Gallery;

namespace Tovin.Bench;

/// <summary>
/// Whether the pickers keep up with the pointer: what the UI thread has to do from an input, or the beginning of a frame,
/// until the picture can be drawn. Half a frame of 60 a second, 8 ms, is the most that may be.
/// </summary>
static class PickerBench
{
    private const int Frames = 100;
    private const int Rounds = 5;

    private static double _time;

    public static async Task RunAsync()
    {
        var stage = Stage.Open();
        await stage.SignInAsync();
        Tween.isInstant = false;
        stage.window.AddHandler(InputElement.PointerMovedEvent, (_, _) => Begin(), RoutingStrategies.Tunnel);
        stage.window.AddHandler(InputElement.KeyDownEvent, (_, _) => Begin(), RoutingStrategies.Tunnel);

        var time = await ShowAsync<PopupRollingTimer>(stage, "Pickers/PopupRollingTimer all wheels");
        Drag(stage, time._minutes, "time wheel, dragged", new Vector(0, 0.4));
        Spin(time._minutes);

        var color = await ShowAsync<PopupColorPicker>(stage, "Pickers/PopupColorPicker known");
        Drag(stage, color._colorSampler, "colour area, dragged", new Vector(0.45, 0.45));
        Drag(stage, color._colorSaturation, "colour slider, dragged", new Vector(0.45, 0));

        await ShowAsync<PopupCalendar>(stage, "Pickers/PopupCalendar");
        Measure("calendar, another month", frame => stage.window.KeyPress(frame < Frames / 2 ? Key.PageDown : Key.PageUp, RawInputModifiers.None, PhysicalKey.None, null));
        stage.Close();
    }

    private static async Task<T> ShowAsync<T>(Stage stage, string scene) where T : Popup
    {
        await stage.ShowAsync(Scenes.all.First(one => one.Name == scene));
        return (T)stage.app.popupManager.topPopup!;
    }

    /// <summary>Goes round on a control, as far from its centre as the given parts of its size.</summary>
    private static void Drag(Stage stage, Control control, string what, Vector reach)
    {
        var size = control.Bounds.Size;
        var center = control.TranslatePoint(new Rect(size).Center, stage.window)!.Value;
        stage.window.MouseDown(center, MouseButton.Left);
        Measure(what, frame => stage.window.MouseMove(center + new Vector(
            Math.Sin(frame / 10.0) * reach.X * size.Width,
            Math.Sin(frame / 7.0) * reach.Y * size.Height)));
        stage.window.MouseUp(center, MouseButton.Left);
    }

    private static void Spin(RollingWheel wheel)
    {
        var isMeasuring = true;
        FrameClock.Start(_ =>
        {
            Begin();
            return isMeasuring;
        });
        Measure("time wheel, spinning", frame =>
        {
            if (frame == 0)
                wheel.Value = wheel.Value > 30 ? 0 : 59;
            Dispatcher.UIThread.RunJobs();
            AvaloniaHeadlessPlatform.ForceRenderTimerTick();
        });
        isMeasuring = false;
    }

    /// <summary>The end is noted by a job that only gets its turn when input, layout and frame are done.</summary>
    private static void Begin()
    {
        var watch = Stopwatch.StartNew();
        Dispatcher.UIThread.Post(() => _time = watch.Elapsed.TotalMilliseconds, DispatcherPriority.Background);
    }

    /// <summary>Of several rounds each frame's shortest time counts: the rest is what else the computer does meanwhile.</summary>
    private static void Measure(string what, Action<int> act)
    {
        var times = Enumerable.Repeat(double.MaxValue, Frames).ToArray();
        for (var round = 0; round < Rounds; round++)
        {
            for (var frame = 0; frame < Frames; frame++)
            {
                act(frame);
                times[frame] = Math.Min(times[frame], _time);
            }
        }
        Console.WriteLine($"  {what}: {times.Median():0.0} ms a frame, at most {times.Max():0.0} ms");
    }
}
