/*
 * Points TOVIN_DATA at a fresh temporary folder before other code of the assembly runs, and
 * deletes that folder when the process exits.
 */
using System.Runtime.CompilerServices;

namespace Tovin.Scenes.Tests;

/// <summary>Holds the files that tests write, and their log.</summary>
internal static class TestFolder
{
    private static readonly DirectoryInfo Folder = Directory.CreateTempSubdirectory("tovin-scenes-");

    /// <summary>
    /// A random folder name keeps equal file names apart; that folder is not created here.
    /// </summary>
    public static string NewPath(string name) => Path.Combine(Folder.FullName, Path.GetRandomFileName(), name);

    [ModuleInitializer]
    internal static void Use()
    {
        Environment.SetEnvironmentVariable("TOVIN_DATA", Folder.FullName);
        AppDomain.CurrentDomain.ProcessExit += (_, _) => Folder.Delete(recursive: true);
    }
}
