/*
 * Keeps the display on from the call of Keep until the lifetime ends. Windows gets a thread state,
 * macOS a helper process, and other systems a request on the session bus that lasts until the
 * token is cancelled.
 */
using System.ComponentModel;
using System.Diagnostics;
using System.Runtime.InteropServices;

namespace Tovin.Device;

/// <summary>Keeps the screen from going dark while the user only looks at it. A system that will not is left alone.</summary>
public static class ScreenAwake
{
    private const uint Continuous = 0x80000000;
    private const uint DisplayRequired = 2;

    public static void Keep(Lifetime lifetime)
    {
        if (OperatingSystem.IsWindows())
        {
            // Continuous makes the state last beyond this call; sent alone at the end, it drops
            // the display request.
            _ = SetThreadExecutionState(Continuous | DisplayRequired);
            lifetime.OnEnd(() => _ = SetThreadExecutionState(Continuous));
        }
        else if (OperatingSystem.IsMacOS())
        {
            KeepOnMac(lifetime);
        }
        else
        {
            _ = Task.Run(() => LinuxDesktop.InhibitScreenSaverAsync(lifetime.closing));
        }
    }

    private static void KeepOnMac(Lifetime lifetime)
    {
        try
        {
            // With -w the helper also quits when this process does, even if the lifetime never
            // ended properly.
            var helper = Process.Start("/usr/bin/caffeinate", ["-d", "-w", $"{Environment.ProcessId}"]);
            lifetime.Keep(helper);
            lifetime.OnEnd(helper.Kill);
        }
        catch (Win32Exception error)
        {
            AppLog.Info("The screen cannot be kept awake: " + error.Message);
        }
    }

    [DllImport("kernel32")]
    private static extern uint SetThreadExecutionState(uint flags);
}
