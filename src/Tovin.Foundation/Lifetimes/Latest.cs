namespace Tovin.Foundation;

/// <summary>Work of which only the newest counts, such as a search or a reload: starting it again ends the one before.</summary>
public sealed class Latest(Lifetime owner)
{
    private Lifetime? _current;

    public void Run(Func<CancellationToken, Task> routine)
    {
        Stop();
        var run = _current = owner.CreateChild();
        run.Run(() => routine(run.closing));
    }

    /// <summary>Waits with the action; asked again meanwhile, the wait begins anew.</summary>
    public void After(TimeSpan delay, Action action)
    {
        Stop();
        _current = owner.Once(delay, action);
    }

    public void Stop() => _current?.End();
}
