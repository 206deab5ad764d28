namespace Tovin.Device;

/// <summary>
/// Counts the sounds that play just now, so that nothing listens to the room while the program itself is heard.
/// Every hold is given back exactly once.
/// </summary>
public static class MicrophoneHold
{
    private static int _count;

    /// <summary>Raised when the first hold is taken and when the last one is given back.</summary>
    public static event Action<bool>? onChanged;

    public static bool isHeld => _count > 0;

    public static void HoldForPlayback()
    {
        if (++_count == 1)
            onChanged?.Invoke(true);
    }

    public static void ReleasePlaybackHold()
    {
        if (_count > 0 && --_count == 0)
            onChanged?.Invoke(false);
    }
}
