using Tovin.Foundation;
using Tovin.Toolbox.Files;

namespace Tovin.Toolbox.Global;

// What cannot be loaded is null. The installed files lie beside the program, the packaged ones inside it, below "Assets".
public static partial class GlobalTools
{
    /// <summary>Takes the address of a web page, a file or a packaged file, and gives up after a minute.</summary>
    public static async Task<byte[]?> LoadBytesFromURL(string sFullPath, CancellationToken token = default) =>
        (await Addresses.ReadAsync(sFullPath, token: token)).data;

    public static async Task<string?> LoadTextFromURL(string sFullPath, CancellationToken token = default) =>
        Addresses.ToText(await LoadBytesFromURL(sFullPath, token));

    /// <summary>Takes a path or an address.</summary>
    public static Task<byte[]?> LoadBinaryFileAtFullPath(string sFullPath, CancellationToken token = default) =>
        File.Exists(sFullPath) ? Task.Run(() => Addresses.ReadFile(sFullPath), token) : LoadBytesFromURL(sFullPath, token);

    public static Task<string?> LoadTextFileAtFullPath(string sFullPath, CancellationToken token = default) => LoadTextFromURL(sFullPath, token);

    /// <summary>The address of a packaged file. The extension brings its own dot.</summary>
    public static string GetCompleteFileName(string sFileName, string sExtension) => Addresses.packaged + sFileName + sExtension;

    /// <summary>Reads a packaged file.</summary>
    public static byte[]? LoadBinaryFile(string sFileName, string sExtension) => Addresses.ReadPackaged(GetCompleteFileName(sFileName, sExtension));

    /// <summary>The installed file, else the packaged text of that name, whatever its extension.</summary>
    /// <param name="sSubPath">The folder of the installed file, with its closing slash.</param>
    public static string? LoadTextFile(string? sFileName, string sExtension, string sSubPath = "")
    {
        if (string.IsNullOrEmpty(sFileName))
            return null;
        var installed = Path.Join(AppContext.BaseDirectory, sSubPath + sFileName + (sExtension == "" ? "" : "." + sExtension));
        var name = WithoutExtension(sFileName);
        var bytes = Addresses.ReadFile(installed) ?? Addresses.ReadPackagedText(name);
        if (bytes is null)
            AppLog.Warning($"Can't open resource {name} !");
        return WithoutMark(Addresses.ToText(bytes));
    }

    /// <summary>The installed files of a folder, else all packaged texts below it, each followed by a line break.</summary>
    /// <param name="sExtension">A pattern such as "*.txt".</param>
    public static string? LoadAllTextFile(string? sFolder, string? sExtension)
    {
        if (sFolder is null || sExtension is null)
            return null;
        var installed = Path.Join(AppContext.BaseDirectory, sFolder);
        var texts = Directory.Exists(installed) ? Directory.GetFiles(installed, sExtension).Select(File.ReadAllText).ToList() : [];
        if (texts.Count == 0)
        {
            var packaged = Addresses.ListPackagedTexts((sFolder.TrimEnd('*', '/') + "/").TrimStart('/'));
            texts.AddRange(packaged.Select(address => WithoutMark(Addresses.ToText(Addresses.ReadPackaged(address))) ?? ""));
        }
        return string.Concat(texts.Select(text => text + "\n"));
    }

    /// <summary>All files below a folder, the nearest first. What cannot be listed is left out.</summary>
    /// <param name="bFromResources">Gives what follows "Resources" in each path, with forward slashes, and leaves out ".meta" files.</param>
    public static IEnumerable<string> GetFiles(string sPath, string? sFilter = null, bool bFromResources = false)
    {
        var folders = new Queue<string>([sPath]);
        while (folders.TryDequeue(out var folder))
        {
            // A link may lead back up, and the walk would never end.
            foreach (var child in List(() => [.. Directory.GetDirectories(folder).Where(child => new DirectoryInfo(child).LinkTarget is null)]))
                folders.Enqueue(child);
            foreach (var file in List(() => Directory.GetFiles(folder, sFilter ?? "*")))
            {
                if (!bFromResources)
                    yield return file;
                else if (!file.EndsWith(".meta", StringComparison.Ordinal))
                    yield return file.Replace('\\', '/').Split("Resources", 2)[^1];
            }
        }
    }

    private static string[] List(Func<string[]> listing)
    {
        try
        {
            return listing();
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException or ArgumentException)
        {
            return [];
        }
    }

    private static string WithoutExtension(string name) => name.LastIndexOf('.') is >= 0 and var dot ? name[..dot] : name;

    private static string? WithoutMark(string? text) => text is ['\uFEFF', .. var rest] ? rest : text;
}
