using System.Runtime.CompilerServices;

namespace Tovin.Foundation.Tests;

/// <summary>Keeps the tests away from the data of whoever runs them.</summary>
internal static class TestFolder
{
    public static readonly string Path = Directory.CreateTempSubdirectory("tovin-tests-").FullName;

    [ModuleInitializer]
    internal static void Use()
    {
        Environment.SetEnvironmentVariable("TOVIN_DATA", Path);
        AppDomain.CurrentDomain.ProcessExit += (_, _) => Directory.Delete(Path, recursive: true);
    }
}
