namespace Tovin.Reflective;

/// <summary>Talks with the companion about a period, and the syntheses that the user writes of them.</summary>
public static class ReflectiveFeature
{
    public static void AddTo(AppManager app)
    {
        app.menuManager.Add<MenuWidgetReflexiveTime>(MenuId.MenuWidgetReflexiveTime);
        app.menuManager.Add<MenuReflectiveChat>(MenuId.MenuReflectiveChat);
        app.menuManager.Add<MenuReflectiveSynthesisEditor>(MenuId.MenuReflectiveSynthesisEditor);
        app.menuManager.Add<MenuReflectivePrefs>(MenuId.MenuReflectivePrefs);
        app.menuManager.Add<MenuReflectiveSynthesesAll>(MenuId.MenuReflectiveSynthesesAll);
        app.userManager.Add(_ => new ReflectiveDrafts());
    }

    /// <summary>Waits under the busy lock, which shows only when that takes long.</summary>
    internal static async Task<T> QuietlyAsync<T>(this Menu screen, Task<T> call)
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
