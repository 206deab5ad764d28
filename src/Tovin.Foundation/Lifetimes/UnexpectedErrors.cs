using Avalonia.Threading;

namespace Tovin.Foundation;

/// <summary>The last resort for errors nobody caught: they are logged and told, and the program goes on.</summary>
public static class UnexpectedErrors
{
    [ThreadStatic]
    private static bool _isTelling;

    /// <summary>Raised on the UI thread, for whoever tells the user.</summary>
    public static Signal onReported { get; } = new();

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
        if (onReported.hasListeners && !_isTelling) // a failure to tell would be told again without end
            Dispatcher.UIThread.Post(Tell);
    }

    /// <summary>Does something whose failure must not stop the caller.</summary>
    public static void Guard(Action action)
    {
        try
        {
            action();
        }
        catch (Exception error)
        {
            Report(error);
        }
    }

    private static void Tell()
    {
        _isTelling = true;
        onReported.Raise();
        _isTelling = false;
    }
}
