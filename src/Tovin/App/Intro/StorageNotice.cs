using Avalonia.Threading;
using Tovin.Backend;

namespace Tovin.App;

/// <summary>Says what is wrong with the data folder, and where that is.</summary>
sealed class StorageNotice
{
    private PopupInfo? _shown;

    public static string TitleId(StorageFault fault) => $"Storage_{fault}_Title";

    /// <summary>What is said at the start, when the fault keeps the server from running.</summary>
    public static string Body(StorageFault fault) => WithFolder($"Storage_{fault}_Body");

    /// <summary>Settings and ready messages look saved at once: when they are not, the user is told, and they are tried again.</summary>
    public void Watch(AppManager app)
    {
        LocalServer.onFault = Tell;
        app.onMinute.Listen(app.lifetime, PlayerPrefs.Save);
        PlayerPrefs.onNotSaved.Listen(app.lifetime, error =>
        {
            if (app.account.userId > 0 && StorageException.FaultOf(error) is { } fault) // the greeting speaks for itself
                Tell(fault);
        });
    }

    /// <summary>The running program has met a fault. One message at a time: every further call meets it too.</summary>
    private void Tell(StorageFault fault) => Dispatcher.UIThread.Post(() =>
    {
        if (_shown != null || AppManager.instance is not { } app)
            return;
        _shown = app.popupManager.TellUnasked(L.Get(TitleId(fault)), fault == StorageFault.Damaged ? WithFolder("Storage_Damaged_Restart") : Body(fault));
        _shown.onClosed += () => _shown = null;
    });

    private static string WithFolder(string textId) => $"{L.Get(textId)}\n\n{L.Get("Storage_Folder")}\n{LocalServer.folder}";
}
