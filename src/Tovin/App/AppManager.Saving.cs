namespace Tovin;

/// <summary>
/// The one way to save what the user has changed or asked for. It goes on without its screen until the server has answered,
/// and tells of a failure wherever the user is by then: in the screen's own line, else in a message.
/// </summary>
public sealed partial class AppManager
{
    /// <summary>What a failure says that has no sentence of its own.</summary>
    public const string GeneralError = "Social_Error_Generic";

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
    public async Task<bool> SaveAsync(Func<Task<bool>> change, FailureSign? sign = null, WebServiceBase? call = null)
    {
        sign ??= new FailureSign();
        var saving = account;
        var isSaved = await RunQuietlyAsync(change, sign.view);
        if (saving.hasEnded)
            return false;
        if (!isSaved)
            sign.Tell(popupManager, call?.errorCode ?? 0);
        return isSaved;
    }
}

/// <summary>How the user learns that something was not saved.</summary>
/// <param name="view">The lifetime of the view that saves. Without it, or after its end, a message says so.</param>
/// <param name="line">The line in that view.</param>
public sealed record FailureSign(Lifetime? view = null, MessageLine? line = null)
{
    /// <summary>The message's title: what it is about.</summary>
    public string? title { get; init; }

    public string textId { get; init; } = AppManager.GeneralError;

    /// <summary>Statuses that have a sentence of their own.</summary>
    public (int status, string textId)[] refusals { get; init; } = [];

    internal void Tell(PopupManager popups, int status)
    {
        var id = Array.Find(refusals, refusal => refusal.status == status).textId ?? textId;
        if (line != null && view is not { hasEnded: true })
            line.ShowInView(id);
        else
            popups.Tell(title, L.Get(id));
    }
}
