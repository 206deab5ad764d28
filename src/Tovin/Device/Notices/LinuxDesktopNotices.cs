using Avalonia;
using Avalonia.Media.Imaging;
using Avalonia.Threading;
using Tmds.DBus.Protocol;

namespace Tovin.Device;

/// <summary>The notification service on the session bus.</summary>
public sealed class LinuxDesktopNotices : IDesktopNotices
{
    private const string Service = "org.freedesktop.Notifications";
    private const string ServicePath = "/org/freedesktop/Notifications";

    /// <summary>The first notice may have to start the service.</summary>
    private static readonly TimeSpan Patience = TimeSpan.FromSeconds(5);

    private readonly Dictionary<uint, (Notice Notice, Lifetime Shown)> _open = [];
    private Task<DBusConnection>? _bus;

    public async Task<bool> ShowAsync(Notice notice, Lifetime shown)
    {
        if (DBusAddress.Session is not { } address)
            return false;
        try
        {
            var bus = await (_bus ??= ConnectAsync(address)).WaitAsync(Patience);
            var abilities = await bus.CallMethodAsync(AbilitiesQuestion(bus), (answer, _) => answer.GetBodyReader().ReadArrayOfString()).WaitAsync(Patience);
            var id = await bus.CallMethodAsync(Request(bus, notice, abilities.Contains("body-markup")), ReadId).WaitAsync(Patience);
            _open[id] = (notice, shown);
            shown.OnEnd(() => Withdraw(bus, id));
            return true;
        }
        catch (Exception error) when (LinuxDesktop.IsBusError(error))
        {
            if (error is DBusConnectionException)
                _bus = null;
            return false;
        }
    }

    private static uint ReadId(Message message, object? state) => message.GetBodyReader().ReadUInt32();

    private static MessageBuffer AbilitiesQuestion(DBusConnection bus)
    {
        using var writer = bus.GetMessageWriter();
        writer.WriteMethodCallHeader(Service, ServicePath, Service, "GetCapabilities");
        return writer.CreateMessage();
    }

    private static MessageBuffer Request(DBusConnection bus, Notice notice, bool readsMarkup)
    {
        var body = readsMarkup ? notice.body.Replace("&", "&amp;").Replace("<", "&lt;").Replace(">", "&gt;") : notice.body;
        using var writer = bus.GetMessageWriter();
        writer.WriteMethodCallHeader(Service, ServicePath, Service, "Notify", "susssasa{sv}i");
        writer.WriteString("Tovin");
        writer.WriteUInt32(0); // replaces none
        writer.WriteString(FindIcon());
        writer.WriteString(notice.title.Replace("\0", "")); // the bus hangs up on whoever sends this character
        writer.WriteString(body.Replace("\0", ""));
        writer.WriteArray(new[] { "default", "Tovin" });
        writer.WriteDictionary(new Dictionary<string, VariantValue> { ["urgency"] = VariantValue.Byte(notice.isUrgent ? (byte)2 : (byte)1) });
        writer.WriteInt32(notice.isUrgent ? 0 : -1); // for ever, or as long as the desktop likes
        return writer.CreateMessage();
    }

    /// <summary>The service takes its icon from a file, and not from one of the window's kind.</summary>
    private static string FindIcon()
    {
        try
        {
            var file = AppPaths.GetFile(AppPaths.cache, "notice.png");
            if (File.Exists(file))
                return file;
            using var packaged = PackagedFiles.Open("Tovin.ico");
            using var icon = new Bitmap(packaged);
            using var small = icon.CreateScaledBitmap(new PixelSize(64, 64));
            small.Save(file, PngBitmapEncoderOptions.Default);
            return file;
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            return "";
        }
    }

    private async Task<DBusConnection> ConnectAsync(string address)
    {
        var bus = new DBusConnection(address);
        await bus.ConnectAsync();
        await WatchAsync("ActionInvoked", OnClicked);
        await WatchAsync("NotificationClosed", OnClosed);
        return bus;

        async Task WatchAsync(string signal, Action<uint> handler) => await bus.AddMatchAsync(
            new MatchRule { Type = MessageType.Signal, Sender = Service, Interface = Service, Member = signal },
            ReadId,
            (Notification<uint> heard) =>
            {
                if (heard is { HasValue: true, Value: var id })
                    Dispatcher.UIThread.Post(() => handler(id));
            },
            emitOnCapturedContext: false);
    }

    private void OnClicked(uint id)
    {
        if (_open.TryGetValue(id, out var open))
            open.Notice.onClicked();
    }

    private void OnClosed(uint id)
    {
        if (_open.Remove(id, out var open))
            open.Shown.End();
    }

    private void Withdraw(DBusConnection bus, uint id)
    {
        if (!_open.Remove(id))
            return;
        using var writer = bus.GetMessageWriter();
        writer.WriteMethodCallHeader(Service, ServicePath, Service, "CloseNotification", "u", MessageFlags.NoReplyExpected | MessageFlags.NoAutoStart);
        writer.WriteUInt32(id);
        bus.TrySendMessage(writer.CreateMessage());
    }
}
