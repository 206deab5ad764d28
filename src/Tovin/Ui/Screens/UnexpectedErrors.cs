using Avalonia.Threading;

namespace Tovin.Ui;

/// <summary>The last resort for errors nobody caught: logged, told in a plain sentence, and the program goes on.</summary>
public static class UnexpectedErrors
{
    private static bool _showing;

    public static void Install()
    {
        Dispatcher.UIThread.UnhandledException += (_, e) =>
        {
            e.Handled = true;
            Report(e.Exception);
        };
        TaskScheduler.UnobservedTaskException += (_, e) =>
        {
            e.SetObserved();
            AppLog.Error("A background task failed", e.Exception);
        };
    }

    public static void Report(Exception error)
    {
        AppLog.Error("Unexpected error", error);
        Dispatcher.UIThread.Post(Tell);
    }

    /// <summary>One message at a time: a fault that repeats must not bury the screen.</summary>
    private static void Tell()
    {
        if (_showing || AppManager.instance?.popupManager.OpenPopup<PopupInfo>(PopupManager.PopupId.Info, true) is not { } popup)
            return;
        _showing = true;
        popup.SetTitle(L.Get("UnexpectedError_Title"));
        popup.SetBody(L.Get("UnexpectedError_Body"));
        popup.onClosed += () => _showing = false;
    }
}
