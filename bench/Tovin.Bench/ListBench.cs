using System.Diagnostics;
using Avalonia;
using Avalonia.Controls;
using Avalonia.Headless;
using Avalonia.Input;
using Avalonia.VisualTree;
using Tovin.Gallery;

namespace Tovin.Bench;

/// <summary>A list of 1,000 rows: what a frame costs the UI thread while it scrolls, and while a row is dragged.</summary>
static class ListBench
{
    /// <summary>Half a frame at 60 a second; the rest is for everything else.</summary>
    private const double Limit = 8;

    private const int Steps = 120;

    /// <summary>Each step counts with its quickest round, so that a busy computer does not spoil the figures.</summary>
    private const int Rounds = 5;

    public static async Task RunAsync()
    {
        var stage = Stage.Open();
        stage.window.SetRenderScaling(0.1); // nearly nothing to draw: in the program the drawing has a thread of its own
        var scene = Scenes.all.First(scene => scene.Name == "Lists/ReorderableList, 1000 rows");
        var (scroll, drag) = (new double[Steps], new double[Steps]);
        Array.Fill(scroll, double.MaxValue);
        Array.Fill(drag, double.MaxValue);
        for (var round = 0; round < Rounds; round++)
        {
            await stage.ShowAsync(scene);
            var list = stage.window.GetVisualDescendants().OfType<ReorderableList>().First();
            var page = list.FindAncestorOfType<ScrollViewer>()!;
            if (round == 0)
                Console.WriteLine($"  built {list.Children.Count} rows of 1000");
            Measure(scroll, _ => Scroll(stage.window, page));
            Drag(stage.window, list, page, drag);
        }
        stage.Close();
        Report("scroll", scroll);
        Report("drag", drag);
    }

    private static void Scroll(Window window, ScrollViewer page)
    {
        page.Offset += new Vector(0, 40);
        window.MouseMove(default);
    }

    /// <summary>Up and down past its neighbours, by its handle. They jump: a window without a screen would run through their whole gliding in one step.</summary>
    private static void Drag(Window window, ReorderableList list, ScrollViewer page, double[] times)
    {
        list.EnterReorderMode();
        window.UpdateLayout();
        var handle = list.GetVisualDescendants().OfType<ReorderableRowHandle>().First(handle => handle.TranslatePoint(default, page) is { Y: > 300 });
        var at = handle.TranslatePoint(new Point(24, 24), window)!.Value;
        window.MouseDown(at, MouseButton.Left);
        Measure(times, step => window.MouseMove(at += new Point(0, step % 60 < 30 ? 9 : -9)));
        window.MouseUp(at, MouseButton.Left);
        list.Commit();
    }

    private static void Measure(double[] times, Action<int> move)
    {
        for (var step = 0; step < Steps; step++)
        {
            var watch = Stopwatch.StartNew();
            move(step);
            times[step] = Math.Min(times[step], watch.Elapsed.TotalMilliseconds);
        }
    }

    private static void Report(string what, double[] times) => Console.WriteLine(
        $"  {what}: typically {times.Median():0.0} ms a frame, at most {times.Max():0.0} ms; {times.Count(time => time > Limit)} of {Steps} frames over {Limit} ms");
}
