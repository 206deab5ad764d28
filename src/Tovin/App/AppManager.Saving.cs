namespace Tovin;

/// <summary>
/// The one way to save what the user has changed or asked for. It goes on without its screen until the server has answered,
/// and tells of a failure wherever the user is by then: in the screen's own line, else in a message.
/// </summary>
public sealed partial class AppManager
{
    /// <summary>Sends a change. False when it has failed, and when its account has ended: then the outcome is for nobody.</summary>
    /// <param name="sign">Where and how a failure is told.</param>
    public Task<bool> SaveAsync(WebServiceBase call, FailureSign? sign = null) => SaveAsync(() => call.RunAsync(), sign, call);

    /// <summary>Sends a change that is answered with a record; none when <see cref="SaveAsync(WebServiceBase, FailureSign?)"/> would be false.</summary>
    public async Task<T?> SaveAsync<T>(WebServiceBase<T> call, FailureSign? sign = null) where T : class
    {
        T? record = null;
        return await SaveAsync(async () => (record = await call.ReadAsync()) != null, sign, call) ? record : null;
    }

    /// <summary>The same for a change that its store sends.</summary>
    /// <param name="change">Answers whether it has succeeded.</param>
    /// <param name="call">By whose status the sentence is chosen.</param>
    public Task<bool> SaveAsync(Func<Task<bool>> change, FailureSign? sign = null, WebServiceBase? call = null) =>
        SaveInBackgroundAsync(sign?.form is { } form ? form.WaitForAsync(change) : RunQuietlyAsync(change, sign?.view), sign, call);

    /// <summary>The same for what shows at once and need not be waited for: a tick, a switch, a new order.</summary>
    /// <param name="change">Answers whether it has succeeded.</param>
    /// <param name="call">By whose status the sentence is chosen.</param>
    public async Task<bool> SaveInBackgroundAsync(Task<bool> change, FailureSign? sign = null, WebServiceBase? call = null)
    {
        var saving = account;
        var (check, isSaved) = (lifetime.CreateChild(), false);
        Connection.current.onCheckingChanged.Listen(check, () => sign?.TellChecking(Connection.current.isChecking));
        try
        {
            isSaved = await change;
        }
        finally
        {
            check.End();
        }
        if (saving.hasEnded)
            return false;
        sign?.TellChecking(false);
        if (!isSaved)
            (sign ?? new FailureSign()).Tell(popupManager, call?.errorCode ?? 0);
        return isSaved;
    }

    /// <summary>
    /// Saves a tick or a switch, which may be pressed again before the answer: the last press is the last to be sent, and none is sent that
    /// was taken back.
    /// </summary>
    /// <param name="what">What is ticked or switched.</param>
    /// <param name="send">Answers whether it has succeeded.</param>
    /// <returns>What the server has in the end. None when an earlier press is on its way, which then sees to this one.</returns>
    public async Task<bool?> SavePressAsync(object what, bool isOn, Func<bool, Task<bool>> send, FailureSign? sign = null)
    {
        var (saving, atServer, isFirst) = (account, !isOn, !account.presses.ContainsKey(what));
        saving.presses[what] = isOn;
        if (!isFirst)
            return null;
        await SaveInBackgroundAsync(SendAsync(), sign);
        return atServer;

        async Task<bool> SendAsync()
        {
            try
            {
                while (saving.presses[what] is var wanted && wanted != atServer && !saving.hasEnded)
                {
                    if (await send(wanted))
                        atServer = wanted;
                    else if (saving.presses[what] == wanted)
                        return false;
                }
                return true;
            }
            finally
            {
                saving.presses.Remove(what); // at once, so that the next press is a first one
            }
        }
    }
}
