namespace Tovin.App;

/// <summary>
/// Gives back to the system what closed screens have left behind. The runtime only collects while the program works, so one
/// that rests for hours would keep whatever it held last. The window stands still for it, so it waits until nothing happens.
/// </summary>
internal sealed class MemoryTidying(Func<long> allocated, Func<bool> isPlaying, Action tidy)
{
    /// <summary>About what five screens use up.</summary>
    internal const long WorthBytes = 100_000_000;

    /// <summary>Typing, scrolling and calls to the server all use up more than this in the quiet time.</summary>
    internal const long QuietBytes = 100_000;

    internal static readonly TimeSpan QuietTime = TimeSpan.FromSeconds(3);

    /// <summary>After so many it waits for the next screen or minute, so that it does not keep the processor awake itself.</summary>
    private const int MostLooks = 3;

    private long _tidiedAt;

    public MemoryTidying() : this(() => GC.GetTotalAllocatedBytes(), IsAnythingPlaying, Tidy)
    {
    }

    public void Watch(Lifetime lifetime, params Signal[] occasions)
    {
        var waiting = new Latest(lifetime);
        foreach (var occasion in occasions)
            occasion.Listen(lifetime, () => Look(waiting, MostLooks));
    }

    private static bool IsAnythingPlaying() => FrameClock.isMoving || SoundService.instance.playing.Count > 0;

    private static void Tidy()
    {
        GC.Collect(GC.MaxGeneration, GCCollectionMode.Aggressive, blocking: true, compacting: true);
        Task.Run(() =>
        {
            GC.WaitForPendingFinalizers(); // they free the pictures and fonts of what was collected
            NativeMemoryPools.GiveBack();
        });
    }

    private void Look(Latest waiting, int looksLeft)
    {
        var before = allocated();
        if (looksLeft == 0 || before - _tidiedAt < WorthBytes)
            return;
        waiting.After(QuietTime, () =>
        {
            if (allocated() - before > QuietBytes || isPlaying())
            {
                Look(waiting, looksLeft - 1);
                return;
            }
            _tidiedAt = before;
            tidy();
        });
    }
}
