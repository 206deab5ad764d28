using System.Diagnostics;
using Avalonia.Threading;

namespace Tovin.Bench;

/// <summary>What is told of many measured times.</summary>
static class Times
{
    /// <summary>The one in the middle: what else the computer did meanwhile hardly moves it.</summary>
    public static double Median(this IReadOnlyCollection<double> times) => times.Order().ElementAt(times.Count / 2);

    /// <summary>Fills with the UI thread's time of the next frames: of all that is started after this, until the frame has been handed over.</summary>
    public static List<double> OfFrames(int count)
    {
        var times = new List<double>();
        FrameClock.Start(_ =>
        {
            var watch = Stopwatch.StartNew();
            Dispatcher.UIThread.Post(() => times.Add(watch.Elapsed.TotalMilliseconds), DispatcherPriority.Send);
            return times.Count < count;
        });
        return times;
    }
}
