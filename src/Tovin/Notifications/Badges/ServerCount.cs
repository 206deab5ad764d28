using Tovin.Accounts;

namespace Tovin.Notifications;

/// <summary>
/// A number that the server counts for the user. However many badges show it, it is asked for once: when the first one comes, every
/// minute, after a push that concerns it, and when it is told to. Without an answer it stays as it is.
/// </summary>
public abstract class ServerCount : IAccountData
{
    private readonly Account _account;
    private readonly Latest _fetch;
    private int _badges;

    protected ServerCount(Account account)
    {
        (_account, _fetch) = (account, new Latest(account.lifetime));
        AppManager.instance!.onMinute.Listen(account.lifetime, Refresh);
        PushDispatcher.OnIncoming.Listen(account.lifetime, push =>
        {
            if (push == null || IsChangedBy(push))
                Refresh();
        });
    }

    public int total { get; private set; }

    public Signal onChanged { get; } = new();

    public Task LoadAsync() => Task.CompletedTask;

    public void Refresh()
    {
        if (_account.userId > 0 && _badges > 0)
            _fetch.Run(FetchAsync);
    }

    internal void Show(Lifetime badge, Action show)
    {
        onChanged.Listen(badge, show);
        _badges++;
        badge.OnEnd(() => _badges--);
        show();
        Refresh();
    }

    protected abstract bool IsChangedBy(Push push);

    /// <summary>None when the server has not told it.</summary>
    protected abstract Task<int?> CountAsync(CancellationToken cancellation);

    private async Task FetchAsync(CancellationToken cancellation)
    {
        if (await CountAsync(cancellation) is not { } counted)
            return;
        total = counted;
        onChanged.Raise();
    }
}
