using System.Runtime.InteropServices;

namespace Tovin.Device;

/// <summary>
/// Linux's C library gives each thread a pool of memory of its own, and what a thread has freed serves no other. With the
/// threads of window, drawing and server that holds on to some forty megabytes.
/// </summary>
public static partial class NativeMemoryPools
{
    private const int MostPoolsOption = -8; // M_ARENA_MAX
    private const int MostPools = 1;
    private const int KeptAtEndOption = -1; // M_TRIM_THRESHOLD
    private const int KeptAtEnd = 512 * 1024;
    private const int LargestPooledOption = -3; // M_MMAP_THRESHOLD
    private const int LargestPooled = 4 * 1024 * 1024;

    private static bool isGnu =>
        OperatingSystem.IsLinux() && NativeLibrary.TryLoad("libc.so.6", out var library) && NativeLibrary.TryGetExport(library, "mallopt", out _);

    /// <summary>To be called before the program starts threads.</summary>
    public static void Share()
    {
        if (!isGnu)
            return;
        _ = SetOption(MostPoolsOption, MostPools);
        // By itself the library raises both with every large picture that is freed, and never lowers them again.
        _ = SetOption(KeptAtEndOption, KeptAtEnd);
        _ = SetOption(LargestPooledOption, LargestPooled);
    }

    /// <summary>By itself the library gives back only what is free at the end of a pool.</summary>
    public static void GiveBack()
    {
        if (isGnu)
            _ = Trim(0);
    }

    [LibraryImport("libc.so.6", EntryPoint = "malloc_trim")]
    private static partial int Trim(nuint keptBytes);

    [LibraryImport("libc.so.6", EntryPoint = "mallopt")]
    private static partial int SetOption(int option, int value);
}
