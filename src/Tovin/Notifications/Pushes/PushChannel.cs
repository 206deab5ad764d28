using Tovin.Accounts;

namespace Tovin.Notifications;

/// <summary>Listens to the server's pushes for as long as the user is signed in, also while the window is minimised. The demo account gets none.</summary>
public sealed class PushChannel(Account account) : IAccountData
{
    private readonly AppManager _app = AppManager.instance!;
    private bool _isRegistered;

    public Task LoadAsync()
    {
        if (_app.authManager.isDemoSession)
            return Task.CompletedTask;
        var socket = new ServerSocket(account.lifetime, AskEntryAsync);
        socket.onFrame += frame => PushDispatcher.Dispatch(new Push(frame));
        socket.onOpened += () => PushDispatcher.OnIncoming.Raise(null); // a push that was on its way when the line broke is not sent again
        socket.onDropped += refusal => _isRegistered &= refusal != 401;
        _app.shell.onWindowActivated.Listen(account.lifetime, socket.TryNow);
        socket.Start();
        return Task.CompletedTask;
    }

    private async Task<ServerSocket.Entry?> AskEntryAsync(CancellationToken cancellation)
    {
        var device = _app.firebaseManager;
        var registration = new WebServiceApiPushRegister(Version.GetVersion(), device.deviceId, device.fcmToken, Region.current.Name);
        _isRegistered = _isRegistered || await registration.RunAsync(cancellation);
        return _isRegistered ? new("/api/push/channel", device.fcmToken) : null;
    }
}
