using System.Collections;
using Tovin.Scenes.Model;

namespace Tovin.Scenes.Routines;

/// <summary>A routine with an answer: wait for <see cref="routine"/>, then read <see cref="result"/>.</summary>
public sealed class RoutineWithData
{
    public RoutineWithData(Behaviour owner, IEnumerator target) => routine = owner.StartRoutine(Run(target));

    public Routine? routine { get; }

    /// <summary>What the steps yielded last.</summary>
    public object? result { get; private set; }

    private IEnumerator Run(IEnumerator target)
    {
        using var cleanUp = target as IDisposable;
        while (target.MoveNext())
            yield return result = target.Current;
    }
}
