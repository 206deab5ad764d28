namespace Tovin.Foundation;

/// <summary>
/// How long something lives: a screen, a popup, an account, the program. The routines, timers and subscriptions that
/// are given to it end with it. For the UI thread.
/// </summary>
public sealed class Lifetime
{
    private readonly CancellationTokenSource _closing = new();

    /// <summary>Cancelled at the end. Reads take it; writes run to their end without it.</summary>
    public CancellationToken closing => _closing.Token;

    public bool hasEnded => _closing.IsCancellationRequested;

    /// <summary>Starts a routine and watches it: an error reaches the log and the user, never the process.</summary>
    public async void Run(Func<Task> routine)
    {
        try
        {
            await routine();
        }
        catch (OperationCanceledException stopped) when (hasEnded || stopped.CancellationToken.IsCancellationRequested)
        {
            // Nobody waits for it any more.
        }
        catch (Exception error)
        {
            UnexpectedErrors.Report(error);
        }
    }

    /// <summary>Does something at the end, the last one given first; at once when the end has been.</summary>
    public void OnEnd(Action action) => closing.Register(() => UnexpectedErrors.Guard(action));

    /// <summary>Disposes of something at the end.</summary>
    public void Keep(IDisposable resource) => OnEnd(resource.Dispose);

    /// <summary>A lifetime that ends with this one at the latest.</summary>
    public Lifetime CreateChild()
    {
        var child = new Lifetime();
        child.Keep(closing.Register(child.End));
        return child;
    }

    /// <summary>Runs the action after the delay, unless the answer is ended before.</summary>
    public Lifetime Once(TimeSpan delay, Action action)
    {
        var wait = CreateChild();
        wait.Keep(UiTimer.Once(delay, () =>
        {
            wait.End();
            action();
        }));
        return wait;
    }

    public void Every(TimeSpan period, Action action) => Keep(UiTimer.Every(period, action));

    public void End() => _closing.Cancel();
}
