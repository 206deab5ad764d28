using Avalonia.Threading;

namespace Tovin.Foundation;

/// <summary>Timers of the program's clock whose actions run on the UI thread.</summary>
public static class UiTimer
{
    /// <summary>Runs the action once after the delay, unless the timer is disposed before.</summary>
    public static ITimer Once(TimeSpan delay, Action action) => Start(delay, Timeout.InfiniteTimeSpan, action);

    public static ITimer Every(TimeSpan period, Action action) => Start(period, period, action);

    private static ITimer Start(TimeSpan delay, TimeSpan period, Action action)
    {
        var timer = new Handle();
        timer.Inner = Clock.provider.CreateTimer(_ => Dispatcher.UIThread.Post(() =>
        {
            if (!timer.IsDisposed)
                action();
        }), null, delay, period);
        return timer;
    }

    /// <summary>Keeps an action that was already on its way to the UI thread from running after the end.</summary>
    private sealed class Handle : ITimer
    {
        public ITimer? Inner { get; set; }

        public bool IsDisposed { get; private set; }

        public bool Change(TimeSpan dueTime, TimeSpan period) => Inner!.Change(dueTime, period);

        public void Dispose()
        {
            IsDisposed = true;
            Inner?.Dispose();
        }

        public ValueTask DisposeAsync()
        {
            Dispose();
            return ValueTask.CompletedTask;
        }
    }
}
