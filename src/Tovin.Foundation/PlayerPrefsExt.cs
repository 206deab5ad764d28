using Avalonia.Threading;

namespace Tovin.Foundation;

/// <summary>Saves the settings once, however many were written in one go.</summary>
public static class PlayerPrefsExt
{
    private static bool _posted;

    /// <summary>Asks for a save as soon as the UI thread has done its current work.</summary>
    public static void SetDirty()
    {
        if (_posted)
            return;
        _posted = true;
        Dispatcher.UIThread.Post(Flush, DispatcherPriority.Background);
    }

    /// <summary>Saves now, as the program does when it ends.</summary>
    public static void Flush()
    {
        _posted = false;
        PlayerPrefs.Save();
    }
}
