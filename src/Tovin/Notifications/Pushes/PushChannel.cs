using Tovin.Accounts;

namespace Tovin.Notifications;

/// <summary>Listens to the server's pushes for as long as the user is signed in, also while the window is minimised. The demo account gets none.</summary>
public sealed class PushChannel(Account account) : IAccountData
{
    private readonly AppManager _app = AppManager.instance!;
    private bool _isRegistered;
    private string? _zoneId;

    public Task LoadAsync()
    {
        if (_app.authManager.isDemoSession)
            return Task.CompletedTask;
        var socket = new ServerSocket(account.lifetime, AskEntryAsync);
        socket.onFrame += frame => PushDispatcher.Dispatch(new Push(frame));
        socket.onOpened += () => PushDispatcher.OnIncoming.Raise(null); // of what was on its way when the line broke, only alerts are sent again
        socket.onDropped += refusal => _isRegistered &= refusal != 401;
        _app.shell.onWindowActivated.Listen(account.lifetime, socket.TryNow);
        Clock.onDayChanged.Listen(account.lifetime, FollowZone);
        socket.Start();
        return Task.CompletedTask;
    }

    /// <summary>The server reminds of whole days by the clocks of the place.</summary>
    private void FollowZone()
    {
        if (_isRegistered && _zoneId != Clock.zoneId)
            account.lifetime.Run(() => RegisterAsync(account.lifetime.closing));
    }

    private async Task<ServerSocket.Entry?> AskEntryAsync(CancellationToken cancellation)
    {
        if (!_isRegistered)
            await RegisterAsync(cancellation);
        return _isRegistered ? new("/api/push/channel", _app.firebaseManager.fcmToken) : null;
    }

    private async Task RegisterAsync(CancellationToken cancellation)
    {
        var device = _app.firebaseManager;
        _zoneId = Clock.zoneId;
        _isRegistered = await new WebServiceApiPushRegister(Version.GetVersion(), device.deviceId, device.fcmToken, Region.current.Name).RunAsync(cancellation);
    }
}
