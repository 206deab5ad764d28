/*
 * Checks the routines and the waits that build on them. Global routines are started through
 * RoutineTools, which keeps a list and a log of them, while others are stepped by hand or run on a
 * host. scene.Step moves time on for all that wait in the scene, so frame counts and time-outs
 * follow from the seconds passed to it. Yield supplies the routines: it hands out the given values
 * one by one and ends at once if there are none.
 */
using System.Collections;
using Tovin.Scenes.Animation;
using Tovin.Scenes.Model;
using Tovin.Scenes.Routines;

namespace Tovin.Scenes.Tests.Routines;

public class RoutineTests : SceneTest
{
    [Fact]
    public void AGlobalRoutineLeavesTheListHoweverItEnds()
    {
        var timeOuts = new List<string?>();
        Routine?[] started =
        [
            RoutineTools.StartGlobalRoutine(Yield(), routineKey: "at once"),
            RoutineTools.StartGlobalRoutine(Yield(1), routineKey: "short", timeOut: 2, actionOnTimeOut: data => timeOuts.Add(data.routineKey)),
            RoutineTools.StartGlobalRoutine(Yield(new WaitForSeconds(99)), routineKey: "late", timeOut: 2),
            RoutineTools.StartGlobalRoutine(Yield(new WaitForSeconds(99)), routineKey: "pair", timeOut: 2,
                actionOnTimeOut: data => timeOuts.Add(data.routineKey)),
            RoutineTools.StartGlobalRoutine(Yield(new WaitForSeconds(99)), routineKey: "pair"),
        ];
        // Global routines must outlive the scene's content; the assertions below still find the
        // pair.
        scene.Unload();
        for (var i = 0; i < 4; i++)
            scene.Step(1);
        // "short" ended before its limit, so its action is not called. The action of "pair" is
        // called once, though four seconds go by.
        Assert.Equal(["pair"], timeOuts);
        // A time-out with an action leaves the routine running, whereas "late", which has none, is
        // stopped.
        Assert.Equal(started[3..], RoutineTools.FindGlobalRoutines("pair"));

        RoutineTools.StopGlobalRoutine("pair");
        Assert.All(started, routine => Assert.True(routine!.isDone));
        Assert.Empty(RoutineTools.routines!);
        // The log is shared by the whole process, hence only the last ten lines. "at once" is
        // already gone before "short" is added.
        Assert.Equal("+ at once,- at once,+ short,+ late,+ pair,+ pair,- short,- late,- pair,- pair",
            string.Join(',', RoutineTools.logs.TakeLast(10).Select(line => line.Split("] ")[1])));

        for (var i = 0; i < 20; i++)
            RoutineTools.StartGlobalRoutine(Yield());
        // These twenty starts and ends make forty lines, of which the log keeps the latest twenty.
        Assert.Equal(20, RoutineTools.logs.Count);
        Assert.Empty(errors);
    }

    [Fact]
    public void RoutinesCanBeSteppedByHandAndCanAnswer()
    {
        var (inner, host) = (Yield("a", "b"), new SceneObject().AddComponent<Host>());
        var outer = Yield(inner, "c");
        var seen = new List<object?>();
        while (RoutineTools.ContinueRoutine(outer))
            seen.Add(outer.Current == inner ? inner.Current : outer.Current);
        // The null is the step in which outer yields inner, which has not begun yet. When inner
        // ends, the same call goes on to "c", so no step is lost.
        Assert.Equal([null, "a", "b", "c"], seen);

        var asked = new RoutineWithData(host, Yield(1, 42));
        Assert.Throws<InvalidOperationException>(() => RoutineRunner.StartRoutine(Yield()));
        RunToEnd(Yield(asked.routine));
        // The result is the last value that the routine yielded, so the 1 before it is dropped.
        Assert.Equal(42, asked.result);
    }

    [Fact]
    public void ChangesGiveOneCallAndAFailedCallIsMadeAgain()
    {
        var calls = "";
        DirtyRunner? second = null;
        // Raises on the first call only: the text is "a" then and "aa" on the next.
        var first = new DirtyRunner(() => Assert.NotEqual("a", calls += "a"), autoRegister: true);
        second = new DirtyRunner(() =>
        {
            calls += "b";
            second!.SetDirty();
            first.Unregister();
        }, autoRegister: true);
        // The runner is registered already; doing it again must not double its calls.
        first.Register();
        Array.ForEach([first, first, second], runner => runner.SetDirty());
        for (var i = 0; i < 4; i++)
            scene.Step(1);
        // The failed call is made again, and the runner behind it has to wait until it succeeds.
        // SetDirty from within a runner's own call does not lead to another one.
        Assert.Equal("aab", calls);
        Assert.Single(errors);
        Assert.Single(scene.FindComponents<DirtyRunnerManager>());
    }

    [Fact]
    public void AnAnimationIsWaitedForOnTheLayersAskedAndItsParametersAreCalledByName()
    {
        var animator = new SceneObject().AddComponent(new Animator { layerCount = 2 });
        animator.Play("walk", 0.19f, layer: 0);
        animator.Play("wave", 0.03f, layer: 1, transitionSeconds: 0.07f);
        // The transition of 0.07 seconds outlasts the state of 0.03: three frames make 0.06, the
        // fourth 0.08.
        Assert.Equal(4, RunToEnd(Yield(new WaitForAnimationEnd(animator, 1))));
        // Waits for all layers: ten frames in all make 0.2 seconds, the first to pass 0.19, and
        // four are already over.
        Assert.Equal(6, RunToEnd(Yield(new WaitForAnimationEnd(animator))));

        var callers = animator.sceneObject.AddComponent(new AnimatorCallers
        {
            floats = [new("go", 2, "speed"), new("go", 3, "lean"), new("stop", 0, "speed")],
            switches = [new("flip", "open")],
        });
        callers.CallFloat("go");
        callers.CallSwitch("flip");
        callers.CallSwitch("go");
        // One name may set several parameters, as "go" does; "stop" was not called and "go" is no
        // switch, so neither changes a value.
        Assert.Equal((2, 3, true), (animator.GetFloat(Id("speed")), animator.GetFloat(Id("lean")), animator.GetBool(Id("open"))));

        static int Id(string name) => Animator.GetParameterId(name);
    }

    private static IEnumerator Yield(params object?[] values)
    {
        foreach (var value in values)
            yield return value;
    }
}
