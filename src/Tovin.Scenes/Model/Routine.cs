using System.Collections;
using Tovin.Foundation;

namespace Tovin.Scenes.Model;

/// <summary>Yielded by a routine to wait for that many seconds of the scene's scaled time.</summary>
public sealed record WaitForSeconds(float seconds);

/// <summary>Yielded by a routine to wait for something; asked once a frame.</summary>
public abstract class WaitCondition
{
    public abstract bool keepWaiting { get; }
}

/// <summary>
/// The handle of steps that the frame loop runs. Yielded steps run to their end first; a yielded handle, <see cref="WaitForSeconds"/>
/// or <see cref="WaitCondition"/> is waited for; anything else waits one frame.
/// </summary>
public sealed class Routine
{
    private readonly Stack<IEnumerator> _nested = [];
    private readonly Scene _scene;
    private Behaviour? _owner;
    private object? _awaited;
    private double _waitingSince;
    private bool _isStepping;

    internal Routine(Behaviour owner, IEnumerator steps)
    {
        (_owner, _scene) = (owner, owner.scene);
        _nested.Push(steps);
    }

    /// <summary>Whether it has ended, failed or been stopped.</summary>
    public bool isDone { get; private set; }

    /// <summary>The failure that ended it, which is logged too.</summary>
    public Exception? error { get; private set; }

    internal void ResumeIfDue() => Run(onlyIfDue: true);

    internal void Resume() => Run(onlyIfDue: false);

    internal void Stop()
    {
        isDone = true;

        // Steps that stop themselves are still running: they are cleaned up when they return.
        if (_isStepping || _owner is not { } owner)
            return;
        (_owner, _awaited) = (null, null);
        owner.Forget(this);
        while (_nested.TryPop(out var steps))
        {
            if (steps is IDisposable disposable)
                Scene.Guard(owner, disposable.Dispose);
        }
    }

    private void Run(bool onlyIfDue)
    {
        if (isDone)
            return;
        _isStepping = true;
        try
        {
            if (!onlyIfDue || !IsWaiting())
                StepToNextWait();
        }
        catch (Exception exception)
        {
            error = exception;
            AppLog.Error($"A routine of {_owner} failed.", exception);
        }
        _isStepping = false;
        if (isDone || error is not null || _nested.Count == 0)
            Stop();
    }

    private void StepToNextWait()
    {
        while (!isDone && _nested.TryPeek(out var steps))
        {
            if (!steps.MoveNext())
            {
                (_nested.Pop() as IDisposable)?.Dispose();
            }
            else if (steps.Current is IEnumerator inner)
            {
                _nested.Push(inner);
            }
            else
            {
                (_awaited, _waitingSince) = (steps.Current, _scene.preciseTime);
                return;
            }
        }
    }

    private bool IsWaiting() => _awaited switch
    {
        WaitForSeconds wait => (float)(_scene.preciseTime - _waitingSince) < wait.seconds,
        WaitCondition condition => condition.keepWaiting,
        Routine other => !other.isDone,
        _ => false,
    };
}
