using Avalonia.Threading;
using Tmds.DBus.Protocol;

namespace Tovin.Device;

/// <summary>The notification service on the session bus.</summary>
public sealed class LinuxDesktopNotices : IDesktopNotices
{
    private const string Service = "org.freedesktop.Notifications";
    private const string ServicePath = "/org/freedesktop/Notifications";
    private const string StandingKey = "desktop_notices";

    /// <summary>The first notice may have to start the service.</summary>
    private static readonly TimeSpan Patience = TimeSpan.FromSeconds(5);

    private readonly Dictionary<uint, (Notice Notice, Lifetime Shown, Handle Handle)> _open = [];
    private Task<DBusConnection>? _bus;
    private string _busId = "";

    /// <summary>The notices on the desktop, of this run and of earlier ones.</summary>
    private static List<Handle> standing
    {
        get => [.. PlayerPrefs.GetString(StandingKey).Split(';').Select(Handle.Read).OfType<Handle>()];
        set
        {
            PlayerPrefs.SetString(StandingKey, string.Join(';', value));
            PlayerPrefsExt.SetDirty();
        }
    }

    public Task<bool> ShowAsync(Notice notice, Lifetime shown) => TryAsync(async bus =>
    {
        var abilities = await bus.CallMethodAsync(AbilitiesQuestion(bus), (answer, _) => answer.GetBodyReader().ReadArrayOfString()).WaitAsync(Patience);
        var handle = await bus.CallMethodAsync(Request(bus, notice, abilities.Contains("body-markup")), ReadHandle).WaitAsync(Patience);
        _open[handle.id] = (notice, shown, handle);
        standing = [.. standing.Where(other => other.busId == _busId), handle];
        shown.OnEnd(() => Withdraw(bus, handle));
    });

    public async Task WithdrawAllAsync()
    {
        if (standing is not [_, ..] handles)
            return;
        await TryAsync(bus =>
        {
            handles.ForEach(handle => Withdraw(bus, handle));
            return Task.CompletedTask;
        });
    }

    private static uint ReadId(Message message, object? state) => message.GetBodyReader().ReadUInt32();

    private static MessageBuffer AbilitiesQuestion(DBusConnection bus)
    {
        using var writer = bus.GetMessageWriter();
        writer.WriteMethodCallHeader(Service, ServicePath, Service, "GetCapabilities");
        return writer.CreateMessage();
    }

    private static MessageBuffer BusIdQuestion(DBusConnection bus)
    {
        using var writer = bus.GetMessageWriter();
        writer.WriteMethodCallHeader("org.freedesktop.DBus", "/org/freedesktop/DBus", "org.freedesktop.DBus", "GetId");
        return writer.CreateMessage();
    }

    private static MessageBuffer Request(DBusConnection bus, Notice notice, bool readsMarkup)
    {
        var body = readsMarkup ? notice.body.Replace("&", "&amp;").Replace("<", "&lt;").Replace(">", "&gt;") : notice.body;
        using var writer = bus.GetMessageWriter();
        writer.WriteMethodCallHeader(Service, ServicePath, Service, "Notify", "susssasa{sv}i");
        writer.WriteString("Tovin");
        writer.WriteUInt32(0); // replaces none
        writer.WriteString(NoticeIcon.Find());
        writer.WriteString(notice.title.Replace("\0", "")); // the bus hangs up on whoever sends this character
        writer.WriteString(body.Replace("\0", ""));
        writer.WriteArray(new[] { "default", "Tovin" });
        writer.WriteDictionary(new Dictionary<string, VariantValue> { ["urgency"] = VariantValue.Byte(notice.isUrgent ? (byte)2 : (byte)1) });
        writer.WriteInt32(notice.isUrgent ? 0 : -1); // for ever, or as long as the desktop likes
        return writer.CreateMessage();
    }

    private Handle ReadHandle(Message message, object? state) => new(_busId, message.SenderAsString ?? Service, ReadId(message, state));

    /// <summary>False when there is no bus, or no service on it.</summary>
    private async Task<bool> TryAsync(Func<DBusConnection, Task> use)
    {
        if (DBusAddress.Session is not { } address)
            return false;
        try
        {
            await use(await (_bus ??= ConnectAsync(address)).WaitAsync(Patience));
            return true;
        }
        catch (Exception error) when (LinuxDesktop.IsBusError(error))
        {
            if (error is DBusConnectionException)
                _bus = null;
            return false;
        }
    }

    private async Task<DBusConnection> ConnectAsync(string address)
    {
        var bus = new DBusConnection(address);
        await bus.ConnectAsync();
        _busId = await bus.CallMethodAsync(BusIdQuestion(bus), (answer, _) => answer.GetBodyReader().ReadString());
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
        if (!_open.TryGetValue(id, out var open))
            return;
        Forget(open.Handle);
        open.Shown.End();
    }

    /// <summary>False when it had gone already.</summary>
    private bool Forget(Handle handle)
    {
        if (_open.GetValueOrDefault(handle.id).Handle == handle)
            _open.Remove(handle.id);
        var rest = standing;
        if (!rest.Remove(handle))
            return false;
        standing = rest;
        return true;
    }

    private void Withdraw(DBusConnection bus, Handle handle)
    {
        if (!Forget(handle) || handle.busId != _busId)
            return;
        using var writer = bus.GetMessageWriter();
        writer.WriteMethodCallHeader(handle.server, ServicePath, Service, "CloseNotification", "u", MessageFlags.NoReplyExpected | MessageFlags.NoAutoStart);
        writer.WriteUInt32(handle.id);
        bus.TrySendMessage(writer.CreateMessage());
    }

    /// <summary>An id holds only with the process that gave it, on its bus: any other may have given it to another program's notice.</summary>
    private sealed record Handle(string busId, string server, uint id)
    {
        public static Handle? Read(string text) =>
            text.Split(' ') is [var busId, var server, var number] && uint.TryParse(number, out var id) ? new(busId, server, id) : null;

        public override string ToString() => $"{busId} {server} {id}";
    }
}
