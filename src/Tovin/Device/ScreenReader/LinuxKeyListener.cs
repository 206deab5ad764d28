/*
 * Sends each offered key over the accessibility bus to the registry and passes on its yes or no.
 * The constructor starts the connection in the background; once it stands, listener signals and
 * the connection itself lead to a delayed count, which sets isListening. OfferAsync does not look
 * at isListening, only at whether the bus is there and whether the keyboard can describe the key.
 */
using Tmds.DBus.Protocol;

namespace Tovin.Device;

/// <summary>Hands keys to Orca, or whoever else has asked the accessibility bus for them.</summary>
public sealed class LinuxKeyListener : IKeyListener
{
    private const string Registry = "org.a11y.atspi.Registry";
    private const string ControllerPath = "/org/a11y/atspi/registry/deviceeventcontroller";
    private const string Controller = "org.a11y.atspi.DeviceEventController";

    /// <summary>A reader that starts registers hundreds of listeners, one after the other.</summary>
    private static readonly TimeSpan CountDelay = TimeSpan.FromSeconds(0.2);

    private readonly XKeyboard _keyboard = new();
    private DBusConnection? _bus;
    /// <summary>
    /// 1 while a count waits out its delay, else 0; an int because Interlocked.Exchange swaps it.
    /// </summary>
    private int _isCountDue;
    private int _serial;

    /// <summary>Connects in the background: the start does not wait for the bus.</summary>
    public LinuxKeyListener() => Task.Run(ConnectAsync);

    /// <summary>
    /// False until the first count has been answered, and again after a count that failed.
    /// </summary>
    public bool isListening { get; private set; }

    /// <summary>
    /// Everything up to the await runs on the caller's thread, so serials and the remembered lock
    /// keys follow the order of the calls.
    /// </summary>
    public async Task<bool> OfferAsync(KeyStroke stroke)
    {
        if (_bus == null || _keyboard.Describe(stroke) is not { } key)
            return false;
        try
        {
            return await _bus.CallMethodAsync(Notice(_bus, stroke, key), (answer, _) => answer.GetBodyReader().ReadBool()).ConfigureAwait(false);
        }
        catch (Exception error) when (LinuxDesktop.IsBusError(error))
        {
            return false;
        }
    }

    private async Task ConnectAsync()
    {
        if (await LinuxDesktop.GetAccessibilityBusAsync() is not { Length: > 0 } address)
            return;
        try
        {
            var bus = new DBusConnection(address);
            await bus.ConnectAsync();
            _bus = bus;
            // No member is named, so any signal of this interface leads to a new count.
            // Subscribing comes before the first count, or a listener that registers between the
            // two would be missed.
            var changes = new MatchRule { Type = MessageType.Signal, Interface = "org.a11y.atspi.DeviceEventListener" };
            await bus.AddMatchAsync(changes, (Notification _) => CountSoon(bus), emitOnCapturedContext: false);
            CountSoon(bus);
        }
        catch (Exception error) when (LinuxDesktop.IsBusError(error))
        {
            AppLog.Warning("The accessibility bus cannot be reached: a screen reader gets no keys", error);
        }
    }

    private void CountSoon(DBusConnection bus)
    {
        // Only the caller that turns 0 into 1 starts a count: 300 signals within the delay cost
        // one question.
        if (Interlocked.Exchange(ref _isCountDue, 1) == 0)
            _ = CountAsync(bus);
    }

    private async Task CountAsync(DBusConnection bus)
    {
        await Task.Delay(CountDelay, Clock.provider);
        // Cleared before the question goes out, so that a signal arriving during the call starts
        // another count instead of being lost.
        _isCountDue = 0;
        try
        {
            isListening = await bus.CallMethodAsync(ListenersQuestion(bus), (answer, _) =>
            {
                var reader = answer.GetBodyReader();
                // One element is enough for a yes; the entries themselves are not read.
                return reader.HasNext(reader.ReadArrayStart(DBusType.Struct));
            });
        }
        catch (Exception error) when (LinuxDesktop.IsBusError(error))
        {
            isListening = false; // no registry runs, so no reader either
        }
    }

    private static MessageBuffer ListenersQuestion(DBusConnection bus)
    {
        using var writer = bus.GetMessageWriter();
        writer.WriteMethodCallHeader(Registry, ControllerPath, Controller, "GetKeystrokeListeners", null, MessageFlags.NoAutoStart);
        return writer.CreateMessage();
    }

    private MessageBuffer Notice(DBusConnection bus, KeyStroke stroke, (int symbol, short code, short modifiers) key)
    {
        // Enter or Escape may write a control character, which counts as no text: the symbol alone
        // then names the key.
        var isText = stroke.text is [var first, ..] && !char.IsControl(first);
        // An "a" typed into a password box gives the symbol 42 and the text "*".
        var (symbol, text) = !isText ? (key.symbol, "") : stroke.isSecret ? ('*', "*") : (key.symbol, stroke.text!);
        using var writer = bus.GetMessageWriter();
        writer.WriteMethodCallHeader(Registry, ControllerPath, Controller, "NotifyListenersSync", "(uinnisb)"); // the documented signature is refused
        writer.WriteStructureStart();
        writer.WriteUInt32(stroke.isPress ? 0u : 1u);
        writer.WriteInt32(symbol);
        writer.WriteInt16(key.code);
        writer.WriteInt16(key.modifiers);
        writer.WriteInt32(++_serial); // in place of the time: a reader drops what looks like the same event twice
        writer.WriteString(text);
        writer.WriteBool(isText);
        return writer.CreateMessage();
    }
}
