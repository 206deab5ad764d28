namespace Tovin.Toolbox.Files;

/// <summary>The receiver for a file picker that reports by message. It holds one callback, which is called once at most.</summary>
public static class AppFilePickerCallback
{
    private static Action<string?>? _pending;

    /// <summary>Replaces a callback that is still waiting.</summary>
    public static void Initialize(Action<string?>? callback) => _pending = callback;

    /// <param name="path">Empty when the user gave up; the callback then gets none.</param>
    public static void OnFilePicked(string? path) => Interlocked.Exchange(ref _pending, null)?.Invoke(path == "" ? null : path);
}
