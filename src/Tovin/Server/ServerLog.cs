using Microsoft.Extensions.Logging;
using Tovin.Backend;

namespace Tovin.Server;

/// <summary>Writes the warnings and errors of the program's own server into the program's log.</summary>
/// <param name="onFault">Hears of the errors that lie with the data folder, on any thread.</param>
sealed class ServerLog(Action<StorageFault>? onFault = null) : ILoggerProvider, ILogger
{
    public ILogger CreateLogger(string categoryName) => this;

    public IDisposable? BeginScope<TState>(TState state) where TState : notnull => null;

    public bool IsEnabled(LogLevel logLevel) => logLevel >= LogLevel.Warning;

    public void Log<TState>(LogLevel logLevel, EventId eventId, TState state, Exception? exception, Func<TState, Exception?, string> formatter)
    {
        var text = "[Server] " + formatter(state, exception);
        if (logLevel >= LogLevel.Error)
            AppLog.Error(text, exception);
        else
            AppLog.Warning(text, exception);
        if (StorageException.FaultOf(exception) is { } fault)
            onFault?.Invoke(fault);
    }

    public void Dispose() { }
}
