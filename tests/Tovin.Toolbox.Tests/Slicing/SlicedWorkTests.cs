/*
 * Checks JSON reading that is spread over frames, and the TaskRegulator that says when a frame's
 * time is used up. The reader is an enumerator: each successful MoveNext is a pause, and the
 * result arrives through a callback. Time comes from a fake clock that moves when a test advances
 * it, so the number of pauses is exact.
 */
using System.Collections;
using Microsoft.Extensions.Time.Testing;
using Tovin.Foundation;
using Tovin.Toolbox.Slicing;

namespace Tovin.Toolbox.Tests.Slicing;

public sealed class SlicedWorkTests : IDisposable
{
    private readonly FakeTimeProvider _time = new();

    public SlicedWorkTests() => Clock.provider = _time;

    public void Dispose() => Clock.provider = TimeProvider.System;

    [Fact]
    public void ASlicedReadGivesWhatTheDirectOneGivesAlsoForDamagedTexts()
    {
        // The doubled comma and the stray colon are deliberate input too: both readers must treat
        // them alike.
        const string Sound = """{"a":[1,-2.5e3,"x\n\u00e9",{"b":null,"c":[[],{}]}],,"d":true,"e":{"f":[false,:]}}""";
        var random = new Random(1);
        // Every prefix of the text is tried, then 3000 copies in which about one character in 25
        // is replaced. The last two nest 100,000 levels deep, where a reader that calls itself per
        // level could exhaust the stack.
        var texts = Enumerable.Range(0, Sound.Length + 1).Select(length => Sound[..length])
            .Concat(Enumerable.Range(0, 3000)
                .Select(_ => string.Concat(Sound.Select(unit => random.Next(25) == 0 ? Sound[random.Next(Sound.Length)] : unit))))
            .Append(new string('[', 100_000))
            .Append(string.Concat(Enumerable.Repeat("{\"a\":", 100_000)));

        foreach (var text in texts)
        {
            Assert.Equal(Outcome(() => JSON.Deserialize(text)), Outcome(() =>
            {
                // This start value shows up in the comparison if the callback does not run.
                object? root = "not called";
                Pauses(JSON.DeserializeASync(text, JSON.AsyncMethod.Cycles, 2, value => root = value, value => value));
                return root;
            }));
        }

        static string Outcome(Func<object?> read)
        {
            try
            {
                return JSON.Serialize(read());
            }
            catch (FormatException exception)
            {
                return exception.Message;
            }
        }
    }

    [Theory]
    [InlineData("""{"a":1,"b":2,"c":3}""", 1, 4)]
    [InlineData("""{"a":1,"b":2,"c":3}""", -1, 4)]
    [InlineData("""{"a":1,"b":2,"c":3}""", 0, 0)]
    [InlineData("""{"a":1,"b":2,"c":3}""", null, 0)]
    [InlineData("""[1,2,3,{"a":1},[{"b":2,"c":3}]]""", 2, 2)]
    [InlineData("", 1, 0)]
    public void TheRootAndTheMembersAreCounted(string text, int? cycles, int pauses)
    {
        var progress = new List<float>();
        Assert.Equal(pauses, Pauses(JSON.DeserializeASync(text, JSON.AsyncMethod.Cycles, cycles, null, null, progress.Add)));
        Assert.Equal(pauses, progress.Count);
        // The filter and the sort change nothing only if the shares are in range and already
        // ascending.
        Assert.Equal(progress.Where(share => share is >= 0 and < 1).Order(), progress);
    }

    [Fact]
    public void EachFrameGetsAFreshBudgetAndContainersAreMappedFromTheInside()
    {
        var text = $"[{string.Join(',', Enumerable.Repeat("""{"a":1}""", 30))}]";
        var callers = new TaskRegulator(0.025f, autoStart: true, autoAdaptTime: false);
        // Each object costs 10 ms. A budget of 25 ms is passed after three objects, giving pauses
        // after 3, 6 and so on to 27, which is nine; nothing is left to check after the thirtieth.
        // With 45 ms it takes five objects, hence five pauses.
        foreach (var (budget, pauses) in new (object?, int)[] { (callers, 9), (45, 5), (0, 4), (null, 4) })
        {
            object? root = null;
            Assert.Equal(pauses, Pauses(JSON.DeserializeASync(text, JSON.AsyncMethod.TaskRegulator, budget, value => root = value, Slowly)));
            Assert.Equal(30, root);
        }
        Assert.Equal(0.025f, callers.yieldTime);

        object Slowly(object? value)
        {
            _time.Advance(TimeSpan.FromMilliseconds(10));
            // The list can be summed as numbers because its objects have already been mapped to 1.
            return value is List<object?> list ? list.Cast<int>().Sum() : 1;
        }
    }

    [Fact]
    public void ARegulatorCountsWholeMillisecondsWhileItRuns()
    {
        var regulator = new TaskRegulator(0.05f, autoStart: false, autoAdaptTime: false);
        Assert.Throws<InvalidOperationException>(() => regulator.ShouldYield());
        regulator.Start();
        // Fractions are dropped and the budget must be exceeded: 50.9 ms counts as 50 and does not
        // yield, 51 does. The second spent stopped is not counted.
        _time.Advance(TimeSpan.FromMilliseconds(50.9));
        regulator.Stop();
        _time.Advance(TimeSpan.FromSeconds(1));
        Assert.False(regulator.ShouldYield());
        regulator.Start();
        _time.Advance(TimeSpan.FromMilliseconds(0.1));
        Assert.True(regulator.ShouldYield());
        regulator.Destroy();
        Assert.False(regulator.ShouldYield());
        Assert.Throws<InvalidOperationException>(regulator.Restart);
    }

    [Fact]
    public void OnlyRegisteredBudgetsFollowTheFrameTime()
    {
        TaskRegulator[] regulators = [new(0.05f, true, true), new(true, true), new(0.05f, true, false), new(0.05f, true, true), new(5, true, true)];
        regulators[3].Destroy();
        TaskRegulator.UpdateTasksYieldTime(0.02f, 0.0166f, 0.01f, 0.1f);
        // The first budget moves by a quarter of 0.0166 - 0.02, from 0.05 to 0.04915. The last is
        // held at the upper limit of 0.1, the third does not adapt, and a destroyed one reads -1.
        Assert.Equal([0.04915, 0.01, 0.05, -1, 0.1], regulators.Select(regulator => Math.Round(regulator.yieldTime, 6)));
    }

    private static int Pauses(IEnumerator steps)
    {
        var pauses = 0;
        // Work after the last pause runs inside the MoveNext that returns false, so the loop also
        // finishes the reading.
        while (steps.MoveNext())
            pauses++;
        return pauses;
    }
}
