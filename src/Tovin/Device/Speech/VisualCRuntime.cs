using System.Runtime.InteropServices;

namespace Tovin.Device;

/// <summary>Libraries of Microsoft's on which the models of the offline voices run. Windows does not bring them along.</summary>
public static class VisualCRuntime
{
    private static readonly string[] Libraries = ["vcruntime140.dll", "vcruntime140_1.dll", "msvcp140.dll", "msvcp140_1.dll"];

    /// <summary>Tests put one of their own here.</summary>
    public static Func<bool> isMissing { get; set; } =
        () => OperatingSystem.IsWindows() && !Array.TrueForAll(Libraries, name => NativeLibrary.TryLoad(name, out _));

    /// <summary>Its installer, for this computer's processor.</summary>
    public static string address => $"https://aka.ms/vs/17/release/vc_redist.{(RuntimeInformation.OSArchitecture == Architecture.Arm64 ? "arm64" : "x64")}.exe";
}
