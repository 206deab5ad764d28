using Avalonia.Platform.Storage;

namespace Tovin.Accounts;

/// <summary>Says that a message is on its way. The program's own server sends none: then it shows the folder where they lie.</summary>
internal static class MailNotice
{
    public static PopupInfo Show(string titleId, string bodyId)
    {
        var app = AppManager.instance!;
        if (LocalServer.outbox is not { } folder)
            return app.popupManager.Tell(L.Get(titleId), L.Get(bodyId));
        var popup = app.popupManager.Tell(L.Get(titleId), L.Get(bodyId) + "\n\n" + string.Format(L.Get("MenuLogin_LocalMail"), folder));
        popup.ShowVideoButton(L.Get("MenuLogin_OpenFolder"), () => app.Run(() => app.shell.window.Launcher.LaunchDirectoryInfoAsync(new DirectoryInfo(folder))));
        return popup;
    }
}
