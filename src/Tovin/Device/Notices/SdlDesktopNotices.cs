using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using System.Xml;
using Avalonia.Threading;
using SDL;
using static SDL.SDL3;

namespace Tovin.Device;

/// <summary>
/// The notices of Windows and macOS, by way of SDL. They vanish after some seconds, urgent ones too.
/// macOS shows them only for an application bundle.
/// </summary>
public sealed unsafe partial class SdlDesktopNotices : IDesktopNotices
{
    private static readonly Dictionary<uint, Notice> _open = [];
    private static readonly Lazy<bool> _isReady = new(Start);

    public Task<bool> ShowAsync(Notice notice, Lifetime shown)
    {
        var id = _isReady.Value ? SDL_ShowNotification(ToText(notice.title), ToText(notice.body), 0, 0, 0) : 0;
        if (id == 0)
            return Task.FromResult(false);
        _open[id] = notice;
        shown.OnEnd(() =>
        {
            _open.Remove(id);
            SDL_RemoveNotification(id);
        });
        return Task.FromResult(!notice.isUrgent);
    }

    /// <summary>An id means nothing beyond the run that got it.</summary>
    public Task WithdrawAllAsync()
    {
        foreach (var id in _open.Keys)
            SDL_RemoveNotification(id);
        return Task.CompletedTask;
    }

    /// <summary>Protects a text that is put between the marks of an XML text as it is.</summary>
    internal static string ToXmlText(string text) =>
        string.Concat(text.Where(character => XmlConvert.IsXmlChar(character) || char.IsSurrogate(character))).Replace("]]>", "]]]]><![CDATA[>");

    private static string ToText(string text) => OperatingSystem.IsWindows() ? ToXmlText(text) : text;

    private static bool Start()
    {
        try
        {
            SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1"u8);
            if (!SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_EVENTS))
                return false;
            SDL_SetAppMetadata("Tovin", Version.GetVersion(), "Tovin.Desktop");
            SDL_SetStringProperty(SDL_GetGlobalProperties(), "SDL.notification.header_icon", NoticeIcon.Find());
            SDL_RequestNotificationPermission(); // the user may still say yes later
            return SDL_AddEventWatch(&OnEvent, 0);
        }
        catch (Exception error) when (error is DllNotFoundException or EntryPointNotFoundException)
        {
            AppLog.Info($"No notices on this computer: {error.Message}");
            return false;
        }
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static SDLBool OnEvent(IntPtr state, SDL_Event* happened)
    {
        if (happened->Type == SDL_EventType.SDL_EVENT_NOTIFICATION_ACTION_INVOKED)
        {
            var id = (uint)happened->notification.which;
            Dispatcher.UIThread.Post(() => _open.GetValueOrDefault(id)?.onClicked());
        }
        return true;
    }

    [LibraryImport("SDL3", StringMarshalling = StringMarshalling.Utf8)]
    private static partial uint SDL_ShowNotification(string title, string message, IntPtr image, IntPtr actions, int actionCount);

    [LibraryImport("SDL3")]
    [return: MarshalAs(UnmanagedType.U1)]
    private static partial bool SDL_RemoveNotification(uint id);

    [LibraryImport("SDL3")]
    [return: MarshalAs(UnmanagedType.U1)]
    private static partial bool SDL_RequestNotificationPermission();
}
