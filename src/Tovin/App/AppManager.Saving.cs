using Avalonia.Controls;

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
    public Task<bool> SaveAsync(Func<Task<bool>> change, FailureSign? sign = null, WebServiceBase? call = null) =>
        SaveInBackgroundAsync(sign?.form is { } form ? form.WaitForAsync(change) : RunQuietlyAsync(change, sign?.view), sign, call);

    /// <summary>The same for what shows at once and need not be waited for: a tick, a switch, a new order.</summary>
    /// <param name="change">Answers whether it has succeeded.</param>
    /// <param name="call">By whose status the sentence is chosen.</param>
    public async Task<bool> SaveInBackgroundAsync(Task<bool> change, FailureSign? sign = null, WebServiceBase? call = null)
    {
        var saving = account;
        var isSaved = await change;
        if (saving.hasEnded)
            return false;
        if (!isSaved)
            (sign ?? new FailureSign()).Tell(popupManager, call?.errorCode ?? 0);
        return isSaved;
    }
}

/// <summary>How the user learns that something was not saved.</summary>
/// <param name="view">The lifetime of the view that saves. Without it, or after its end, a message says so.</param>
/// <param name="line">The line in that view.</param>
public sealed record FailureSign(Lifetime? view = null, MessageLine? line = null)
{
    /// <summary>What cannot be used meanwhile: the form that is sent, or its button.</summary>
    public Control? form { get; init; }

    /// <summary>The message's title: what it is about.</summary>
    public string? title { get; init; }

    public string textId { get; init; } = AppManager.GeneralError;

    /// <summary>What is said to whoever has left the view meanwhile, when the same sentence would not be understood there.</summary>
    public string? lateTextId { get; init; }

    /// <summary>Statuses that have a sentence of their own, or none, where the view shows by itself what has happened.</summary>
    public (int status, string? textId)[] refusals { get; init; } = [];

    internal void Tell(PopupManager popups, int status)
    {
        var id = Array.Exists(refusals, refusal => refusal.status == status) ? Array.Find(refusals, refusal => refusal.status == status).textId : textId;
        if (id == null)
            return;
        var isLate = view is { hasEnded: true };
        if (line != null && !isLate)
            line.ShowInView(id);
        else
            popups.TellUnasked(title, L.Get(isLate ? lateTextId ?? id : id));
    }
}
