using Tovin.Foundation;

namespace Tovin.Toolbox.Debugging;

/// <summary>Traces the size of the managed heap.</summary>
public static class MemoryLeak
{
    private static long _startMem;
    private static long _oldMem;

    /// <summary>Collects all garbage, then logs the size, its change since the last call, and its growth since it last fell.</summary>
    public static void ShowUsedMemory()
    {
        var total = GC.GetTotalMemory(forceFullCollection: true);
        AppLog.Info(FormattableString.Invariant($"[MEM] {total} {total - _oldMem} {total - _startMem}"));
        if (total < _oldMem)
            _startMem = total;
        _oldMem = total;
    }

    // Marks that callers may leave in their code. They do nothing: a memory profiler follows single objects better.
    public static void CheckObject(object? objToCheck) { }

    public static void IsItDead() { }

    public static void CheckClass(object? classToCheck, bool bCheckMembers, Type? typeToCheck, string? extraInfo) { }

    public static void DetectLeaksInClass() { }

    public static void ClearClassDic() { }

    public static void ShowInstances() { }
}
