namespace Tovin.Ui;

/// <summary>The running routines of one screen, popup or service: they end with their owner.</summary>
public sealed class Routines
{
    private readonly CancellationTokenSource _closing = new();

    /// <summary>Cancelled when the owner closes. Reads take it; writes run to their end without it.</summary>
    public CancellationToken closing => _closing.Token;

    /// <summary>Starts a routine and watches it: an error reaches the log and the user, never the process.</summary>
    public async void Run(Func<Task> routine)
    {
        try
        {
            await routine();
        }
        catch (OperationCanceledException) when (_closing.IsCancellationRequested)
        {
            // The owner has closed.
        }
        catch (Exception error)
        {
            UnexpectedErrors.Report(error);
        }
    }

    public void End() => _closing.Cancel();
}
