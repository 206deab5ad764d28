/*
 * Asks macOS through the Objective-C runtime whether the user wants less motion, by sending
 * messages to the shared NSWorkspace; the other settings keep their defaults.
 */
using System.Runtime.InteropServices;

namespace Tovin.Device;

/// <summary>The accessibility settings of macOS, which has none for text in other makers' programs.</summary>
public sealed partial class MacSystemSettings : ISystemSettings
{
    private const string ObjectiveC = "/usr/lib/libobjc.dylib";

    public Task<ReadingSettings> ReadAsync()
    {
        var workspace = Send(GetClass("NSWorkspace"), GetSelector("sharedWorkspace"));
        // The answer is a one-byte BOOL in a wider return value, so the upper bytes mean nothing:
        // 0x1200 must count as no.
        var isStill = (Send(workspace, GetSelector("accessibilityDisplayShouldReduceMotion")) & 0xFF) != 0;
        return Task.FromResult(new ReadingSettings { ReduceMotion = isStill });
    }

    [LibraryImport(ObjectiveC, EntryPoint = "objc_getClass", StringMarshalling = StringMarshalling.Utf8)]
    private static partial nint GetClass(string name);

    [LibraryImport(ObjectiveC, EntryPoint = "sel_registerName", StringMarshalling = StringMarshalling.Utf8)]
    private static partial nint GetSelector(string name);

    [LibraryImport(ObjectiveC, EntryPoint = "objc_msgSend")]
    private static partial nint Send(nint receiver, nint selector);
}
