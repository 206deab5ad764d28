using System.Collections;
using Tovin.Scenes.Model;
using Tovin.Toolbox.Slicing;
using static Tovin.Scenes.Serialisation.Serializer;

namespace Tovin.Scenes.Serialisation;

/// <summary>A place where a walk through a tree can pause: on reaching a node, or after the work on its components.</summary>
internal enum Step { Node, Components }

/// <summary>Decides, in one place for a whole tree, after which steps the frame is given back.</summary>
internal sealed class Pace(AsyncMethod method, int cycles, TaskRegulator? regulator)
{
    public static readonly Pace AtOnce = new(AsyncMethod.Cycles, 0, null);

    public static void RunAtOnce(IEnumerable<Step> steps) => AtOnce.Spread(steps, 0).MoveNext();

    public static TaskRegulator? StartRegulator(AsyncMethod method, int milliseconds) =>
        method == AsyncMethod.TaskRegulator ? new TaskRegulator(milliseconds / 1000f, autoStart: true, autoAdaptTime: false) : null;

    /// <param name="counter">The nodes done before. With any, an outer routine steps this one, and is handed the count at each node.</param>
    /// <param name="report">Given the count when the budget is spent; its routine is waited for.</param>
    public IEnumerator Spread(IEnumerable<Step> steps, int counter, Func<int, IEnumerator?>? report = null)
    {
        var isOrigin = counter == 0;
        foreach (var step in steps)
        {
            if (step == Step.Node)
                counter++;

            if (!isOrigin)
            {
                if (step == Step.Node && this != AtOnce)
                    yield return counter;
            }
            else if (method == AsyncMethod.Cycles)
            {
                if (step == Step.Node && cycles != 0 && counter % cycles == 0)
                    yield return null;
            }
            else if (regulator is not null && regulator.ShouldYield())
            {
                // The budget is for one frame: a report that waits for nothing does not end it.
                var frame = Scene.current.frameCount;
                if (report?.Invoke(counter) is { } reporting)
                    yield return reporting;
                if (Scene.current.frameCount == frame)
                    yield return null;
                regulator.Restart();
            }
        }
    }
}
