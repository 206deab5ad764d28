namespace Tovin.Toolbox.Files;

/// <summary>A piece of work that others can wait for. It runs on whichever thread starts it.</summary>
public class ThreadedJob
{
    private static bool _initialized;

    private readonly TaskCompletionSource _done = new(TaskCreationOptions.RunContinuationsAsynchronously);

    public bool IsDone => _done.Task.IsCompletedSuccessfully;

    public virtual bool sucess => IsDone;

    /// <summary>Runs before the first job of the process, and before no other.</summary>
    public virtual void Initialize() => _initialized = true;

    /// <summary>Does the work before it returns.</summary>
    public virtual void Start()
    {
        try
        {
            if (!_initialized)
                Initialize();
            ThreadFunction();
            OnFinished();
            _done.TrySetResult();
        }
        catch (Exception error)
        {
            // Whoever waits must not wait for ever.
            _done.TrySetException(error);
            _ = _done.Task.Exception;
            throw;
        }
    }

    /// <summary>For jobs that can be stopped half-way.</summary>
    public virtual void Abort() { }

    /// <summary>Ends when the job does, with its error if it fails.</summary>
    public Task WaitFor() => _done.Task;

    protected virtual void ThreadFunction() { }

    protected virtual void OnFinished() { }
}
