using Avalonia.Platform.Storage;

namespace Tovin.Documents;

/// <summary>Has the user choose one file.</summary>
public static class AppFilePicker
{
    /// <summary>The system's dialog. Tests put one of their own here.</summary>
    public static Func<FilePickerOpenOptions, Task<string?>> dialog { get; set; } = async options =>
        await Shell.current!.window.StorageProvider.OpenFilePickerAsync(options) is [var file, ..] ? file.TryGetLocalPath() : null;

    /// <summary>The file's path; none when the user gave up.</summary>
    /// <param name="mimes">By the ending of the name: some systems go by the one, some by the other.</param>
    public static Task<string?> PickFileAsync(IReadOnlyDictionary<string, string> mimes) => dialog(new FilePickerOpenOptions
    {
        Title = L.Get("PopupDocument_PickFile"),
        FileTypeFilter = [new(L.Get("PopupDocument_FileKinds")) { Patterns = [.. mimes.Keys.Select(end => "*" + end)], MimeTypes = [.. mimes.Values] }],
    });
}
