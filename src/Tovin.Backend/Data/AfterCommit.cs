using Microsoft.Extensions.Logging;

namespace Tovin.Backend;

/// <summary>What a request does once its transaction has ended well: whoever hears of a change asks for it at once.</summary>
sealed class AfterCommit(ILogger<AfterCommit> logger)
{
    private readonly List<Func<Task>> _steps = [];

    public void Do(Func<Task> step) => _steps.Add(step);

    public void Do(Action step) => _steps.Add(() =>
    {
        step();
        return Task.CompletedTask;
    });

    /// <summary>The request has succeeded, whatever goes wrong here.</summary>
    public async Task RunAsync()
    {
        foreach (var step in _steps)
        {
            try
            {
                await step();
            }
            catch (Exception e)
            {
                logger.LogError(e, "A change was saved, but not all that follows from it was done");
            }
        }
    }
}
