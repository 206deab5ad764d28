using System.Runtime.InteropServices;
using System.Runtime.Versioning;
using Microsoft.Win32;

namespace Tovin.Device;

/// <summary>The accessibility settings of Windows, which has none for bold text.</summary>
[SupportedOSPlatform("windows")]
public sealed partial class WindowsSystemSettings : ISystemSettings
{
    private const uint GetClientAreaAnimation = 0x1042;

    public Task<ReadingSettings> ReadAsync()
    {
        var percent = Registry.GetValue(@"HKEY_CURRENT_USER\Software\Microsoft\Accessibility", "TextScaleFactor", 100) as int? ?? 100;
        var isAnimated = !SystemParametersInfo(GetClientAreaAnimation, 0, out var animation, 0) || animation != 0;
        return Task.FromResult(new ReadingSettings { TextScale = percent / 100.0, ReduceMotion = !isAnimated });
    }

    [LibraryImport("user32.dll", EntryPoint = "SystemParametersInfoW")]
    [return: MarshalAs(UnmanagedType.Bool)]
    private static partial bool SystemParametersInfo(uint action, uint parameter, out int value, uint options);
}
