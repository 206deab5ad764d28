namespace Tovin.Wellbeing;

/// <summary>How the garden's screens wait for the server.</summary>
public static class QuietLock
{
    private const double DelaySeconds = 1.5;

    /// <summary>The sign that the program is busy shows only when it takes long, and goes with the screen.</summary>
    public static async Task<T> RunQuietlyLockedAsync<T>(this Menu screen, Func<Task<T>> work)
    {
        var app = AppManager.instance!;
        app.Lock(screen, false, DelaySeconds);
        try
        {
            return await work();
        }
        finally
        {
            app.Unlock(screen);
        }
    }
}
