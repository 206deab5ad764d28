using Tmds.DBus.Protocol;

namespace Tovin.Device;

/// <summary>Questions to the services of a Linux desktop, by way of its session bus.</summary>
internal static class LinuxDesktop
{
    private static readonly TimeSpan Patience = TimeSpan.FromSeconds(2);

    /// <summary>
    /// Whether secrets can be read and written without asking the user for a password.
    /// A key store that is not running is not started for this.
    /// </summary>
    public static Task<bool> IsKeyStoreOpenAsync() => AskAsync(
        bus =>
        {
            using var writer = bus.GetMessageWriter();
            writer.WriteMethodCallHeader("org.freedesktop.secrets", "/org/freedesktop/secrets/aliases/default",
                "org.freedesktop.DBus.Properties", "Get", "ss", MessageFlags.NoAutoStart);
            writer.WriteString("org.freedesktop.Secret.Collection");
            writer.WriteString("Locked");
            return writer.CreateMessage();
        },
        (answer, _) => !answer.GetBodyReader().ReadVariantValue().GetBool());

    /// <summary>The desktop's settings by "namespace key". None when there is no settings service.</summary>
    public static async Task<Dictionary<string, VariantValue>> ReadSettingsAsync(params string[] namespaces) => await AskAsync(
        bus =>
        {
            using var writer = bus.GetMessageWriter();
            writer.WriteMethodCallHeader("org.freedesktop.portal.Desktop", "/org/freedesktop/portal/desktop",
                "org.freedesktop.portal.Settings", "ReadAll", "as", MessageFlags.None);
            writer.WriteArray(namespaces);
            return writer.CreateMessage();
        },
        (answer, _) =>
        {
            var settings = new Dictionary<string, VariantValue>();
            var reader = answer.GetBodyReader();
            var end = reader.ReadDictionaryStart();
            while (reader.HasNext(end))
            {
                var name = reader.ReadString();
                foreach (var (key, value) in reader.ReadDictionaryOfStringToVariantValue())
                    settings[$"{name} {key}"] = value;
            }
            return settings;
        }) ?? [];

    /// <summary>The address of the bus on which screen readers listen; none when there is none.</summary>
    public static Task<string?> GetAccessibilityBusAsync() => AskAsync(
        bus =>
        {
            using var writer = bus.GetMessageWriter();
            writer.WriteMethodCallHeader("org.a11y.Bus", "/org/a11y/bus", "org.a11y.Bus", "GetAddress");
            return writer.CreateMessage();
        },
        (answer, _) => answer.GetBodyReader().ReadString());

    /// <summary>Keeps the screen saver away until the token is cancelled: the desktop forgets the wish with the connection that made it.</summary>
    public static async Task InhibitScreenSaverAsync(CancellationToken until)
    {
        if (DBusAddress.Session is not { } address)
            return;
        try
        {
            using var bus = new DBusConnection(address);
            await bus.ConnectAsync();
            await bus.CallMethodAsync(Inhibit(bus)).WaitAsync(until);
            await Task.Delay(Timeout.InfiniteTimeSpan, Clock.provider, until);
        }
        catch (Exception error) when (IsBusError(error) || error is OperationCanceledException)
        {
            // Over, or this desktop has no screen saver.
        }

        static MessageBuffer Inhibit(DBusConnection bus)
        {
            using var writer = bus.GetMessageWriter();
            writer.WriteMethodCallHeader("org.freedesktop.ScreenSaver", "/org/freedesktop/ScreenSaver", "org.freedesktop.ScreenSaver", "Inhibit", "ss");
            writer.WriteString("Tovin");
            writer.WriteString("Timer");
            return writer.CreateMessage();
        }
    }

    public static bool IsBusError(Exception error) =>
        error is DBusErrorReplyException or DBusConnectionException or DBusReadException or TimeoutException;

    /// <summary>The answer, or the default value when nobody answers in time.</summary>
    private static async Task<T?> AskAsync<T>(Func<DBusConnection, MessageBuffer> question, MessageValueReader<T> read)
    {
        if (DBusAddress.Session is not { } address)
            return default;
        try
        {
            using var bus = new DBusConnection(address);
            await bus.ConnectAsync().AsTask().WaitAsync(Patience).ConfigureAwait(false);
            return await bus.CallMethodAsync(question(bus), read).WaitAsync(Patience).ConfigureAwait(false);
        }
        catch (Exception error) when (IsBusError(error))
        {
            return default;
        }
    }
}
