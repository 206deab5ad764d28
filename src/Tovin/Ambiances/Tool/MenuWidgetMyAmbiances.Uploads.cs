/*
 * Takes a file from the picker to the server and reports on the line of its section. AddAssetAsync
 * guards the section and picks, UploadAssetAsync reports, and SendAsync reads and sends. SendAsync
 * returns null for success or the end of a text id, which is appended to UploadId. If the screen
 * has closed by then, a failure is told in a popup instead of on the line.
 */
using Avalonia.Controls;
using Avalonia.Platform.Storage;
using static Tovin.Ambiances.AmbianceAsset;

namespace Tovin.Ambiances;

// The user's own files, from the picker to the library. One at a time for each section, whose line tells how it goes.
public partial class MenuWidgetMyAmbiances
{
    private const string UploadId = "MenuWidgetMyAmbiances_Upload_";

    /// <summary>
    /// Holds lines, not kinds: photos and GIFs share one and so wait for each other, while a sound
    /// can go up beside them.
    /// </summary>
    private readonly HashSet<UploadLine> _busy = [];

    internal async Task UploadAssetAsync(string path, Kind kind)
    {
        var (line, title) = (LineOf(kind), Path.GetFileNameWithoutExtension(path));
        line.Show(UploadId + "Running", title, "info", isWorking: true);
        var problem = await SendAsync(path, kind, title);
        // Tried only for a sound that was sent. One that this computer cannot open stays in the
        // library, and only the message differs.
        var isPlayable = problem != null || kind != Kind.Sound || await AmbianceMedia.OpenSoundAsync(path, default) != null;
        // The account can end during the upload, and its result must not be shown to the next
        // user.
        if (_account.hasEnded)
            return;
        if (problem == null)
        {
            line.Show(UploadId + (isPlayable ? "Done" : "Unplayable"), title, isPlayable ? "success" : "info");
            Fetch();
        }
        else if (lifetime.hasEnded)
            _popups.TellUnasked(L.Get("Widget_MyAmbiances"), string.Format(L.Get(UploadId + problem), title));
        else
            line.Show(UploadId + problem, title, "alert");
    }

    /// <summary>For a sound it tells what this computer can play.</summary>
    private static async Task<string> GetPickerTitleAsync(Kind kind) => L.Get("MenuWidgetMyAmbiances_" + kind switch
    {
        Kind.Sound => await Task.Run(() => Vlc.isInstalled) ? "PickSoundOrAac" : "PickSound",
        Kind.ImageAnimated => "AddGif",
        _ => "AddPhoto",
    });

    private static FilePickerFileType GetFileType(Kind kind) => kind switch
    {
        Kind.Sound => new(L.Get("MenuWidgetMyAmbiances_SoundsSection"))
        {
            Patterns = ["*.mp3", "*.wav", "*.aac", "*.m4a"],
            MimeTypes = ["audio/*"],
            AppleUniformTypeIdentifiers = ["public.audio"],
        },
        Kind.ImageAnimated => new("GIF") { Patterns = ["*.gif"], MimeTypes = ["image/gif"], AppleUniformTypeIdentifiers = ["com.compuserve.gif"] },
        _ => FilePickerFileTypes.ImageAll,
    };

    private UploadLine LineOf(Kind kind) => kind == Kind.Sound ? _soundUploads : _imageUploads;

    private async Task AddAssetAsync(Kind kind)
    {
        if (!_busy.Add(LineOf(kind)))
            return;
        try
        {
            var options = new FilePickerOpenOptions { Title = await GetPickerTitleAsync(kind), FileTypeFilter = [GetFileType(kind)] };
            // A cancelled picker gives an empty list, and a file may have no local path. Neither
            // matches, and nothing happens.
            if (await TopLevel.GetTopLevel(this)!.StorageProvider.OpenFilePickerAsync(options) is [var file, ..] && file.TryGetLocalPath() is { } path)
                await UploadAssetAsync(path, kind);
        }
        finally
        {
            // Also after a failure or cancellation, or the section would take no more files.
            _busy.Remove(LineOf(kind));
        }
    }

    /// <returns>The end of the text id that says what went wrong, or none.</returns>
    private async Task<string?> SendAsync(string path, Kind kind, string title)
    {
        AssetFile? file;
        try
        {
            // The length is checked first, so that a huge file is not read into memory. Null means
            // too large.
            file = await Task.Run(() => new FileInfo(path).Length > AssetFile.MostBytes ? null : AssetFile.Read(path, kind));
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            AppLog.Warning($"[MenuWidgetMyAmbiances] Read failed: {error.Message}");
            return "Unreadable";
        }
        if (file == null)
            return "TooLarge";
        _account.lifetime.closing.ThrowIfCancellationRequested(); // one user's file must not go to the next one's library
        var call = new WebServiceApiAmbianceAssetCreate(file, kind, title);
        if (await call.ReadAsync() is { } created)
        {
            _assets.UpdateOrAddAsset(created);
            return null;
        }
        AppLog.Warning($"[MenuWidgetMyAmbiances] Upload asset failed: {call.statusCode} {call.error}");
        // The server can refuse a file that passed the check here, so 413 gets the same text as
        // the local limit.
        return call.errorCode switch
        {
            400 => "WrongKind",
            413 => "TooLarge",
            _ => "Failed",
        };
    }
}
