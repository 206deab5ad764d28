namespace Tovin.Ui;

/// <summary>How a screen waits for the server.</summary>
public static class QuietLock
{
    /// <summary>Waits under the busy lock, which shows only when that takes long.</summary>
    public static async Task<T> QuietlyAsync<T>(this Menu screen, Task<T> call)
    {
        var (busyLock, owner) = (Shell.current!.busyLock, new object());
        var waiting = screen.lifetime.CreateChild(); // a write goes on without its screen, the lock must not
        busyLock.Lock(owner, false, Form.QuietSeconds);
        waiting.OnEnd(() => busyLock.Unlock(owner));
        try
        {
            return await call;
        }
        finally
        {
            waiting.End();
        }
    }
}
