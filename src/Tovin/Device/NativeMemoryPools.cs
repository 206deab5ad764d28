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

    /// <summary>To be called before the program starts threads.</summary>
    public static void Share()
    {
        if (OperatingSystem.IsLinux() && NativeLibrary.TryLoad("libc.so.6", out var library) && NativeLibrary.TryGetExport(library, "mallopt", out _))
            _ = SetOption(MostPoolsOption, MostPools);
    }

    [LibraryImport("libc.so.6", EntryPoint = "mallopt")]
    private static partial int SetOption(int option, int value);
}
