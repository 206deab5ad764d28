using System.Globalization;
using System.Runtime.CompilerServices;

// Settings, log and folders are the process's own: one test at a time.
[assembly: CollectionBehavior(DisableTestParallelization = true)]

namespace Tovin.Foundation.Tests;

/// <summary>Keeps the tests away from the data and the language of whoever runs them.</summary>
internal static class TestFolder
{
    public static readonly string Path = Directory.CreateTempSubdirectory("tovin-tests-").FullName;

    [ModuleInitializer]
    internal static void Use()
    {
        CultureInfo.DefaultThreadCurrentCulture = CultureInfo.DefaultThreadCurrentUICulture = CultureInfo.InvariantCulture;
        Environment.SetEnvironmentVariable("TOVIN_DATA", Path);
        AppDomain.CurrentDomain.ProcessExit += (_, _) => Directory.Delete(Path, recursive: true);
    }
}
