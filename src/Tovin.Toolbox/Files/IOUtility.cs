using System.Diagnostics.CodeAnalysis;

namespace Tovin.Toolbox.Files;

/// <summary>Works on paths as texts, whichever system wrote them. A missing path gives null.</summary>
public static class IOUtility
{
    public static string? CombinePaths(string? sPath1, string? sPath2) =>
        string.IsNullOrEmpty(sPath1) ? sPath2
        : string.IsNullOrEmpty(sPath2) ? sPath1
        : Path.Combine(sPath1, sPath2);

    /// <summary>A later part that begins with a separator is still appended; it loses the separator, also in the array.</summary>
    public static string? CombineMultiplePaths(params string?[]? sPathArray)
    {
        if (sPathArray is null or [])
            return sPathArray is null ? null : "";
        var path = sPathArray[0];
        for (var i = 1; i < sPathArray.Length; i++)
        {
            if (!string.IsNullOrEmpty(path) && sPathArray[i] is [var first, .. var rest] && IsSeparator(first))
                sPathArray[i] = rest;
            path = CombinePaths(path, sPathArray[i]);
            if (path is null)
                return null;
        }
        return ReplacePathSeparator(path);
    }

    [return: NotNullIfNotNull(nameof(sPath))]
    public static string? GetFileName(string? sPath) => sPath?[(sPath.LastIndexOfAny(['/', '\\']) + 1)..];

    public static string? GetFileNameWithoutExtension(string? sPath) => Path.GetFileNameWithoutExtension(GetFileName(sPath));

    /// <summary>Writes a path with this system's separator.</summary>
    public static string? ReplacePathSeparator(string? sPathToReplace) =>
        sPathToReplace?.Replace(OperatingSystem.IsWindows() ? '/' : '\\', Path.DirectorySeparatorChar);

    /// <summary>-1 when there is none.</summary>
    public static int LastIndexOfDirectorySeparator(string? sPath) => ReplacePathSeparator(sPath)?.LastIndexOf(Path.DirectorySeparatorChar) ?? -1;

    /// <summary>The name of the path's last part.</summary>
    public static string? GetFolderName(string? sPath, bool bKeepLastSeparator = false) =>
        sPath is null ? null : new DirectoryInfo(sPath).Name + (bKeepLastSeparator ? Path.DirectorySeparatorChar : "");

    private static bool IsSeparator(char unit) =>
        unit == Path.DirectorySeparatorChar || unit == Path.AltDirectorySeparatorChar || unit == Path.VolumeSeparatorChar;
}
