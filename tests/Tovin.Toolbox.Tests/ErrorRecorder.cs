using Tovin.Foundation;

namespace Tovin.Toolbox.Tests;

/// <summary>The errors that are logged while it lives.</summary>
internal sealed class ErrorRecorder : List<string>, IDisposable
{
    public ErrorRecorder() => AppLog.onError += Add;

    public void Dispose() => AppLog.onError -= Add;
}
