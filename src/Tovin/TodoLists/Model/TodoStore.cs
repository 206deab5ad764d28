using Tovin.Accounts;
using static Tovin.TodoLists.UserTodoLists;

namespace Tovin.TodoLists;

/// <summary>
/// The user's lists or templates as the server has them. Every change goes through here and is told to all views, so
/// they always agree; it runs to its end also when its view has closed.
/// </summary>
public abstract class TodoStore<T>(Account account) : IAccountData where T : TodoGroup
{
    private static readonly TimeSpan RetryDelay = TimeSpan.FromSeconds(30);


    /// <summary>Something in the records has changed, or a fetch has begun or ended while there are none.</summary>
    public Signal onChanged { get; } = new();

    /// <summary>The server has named all records once. Before that, an empty store does not mean that there are none.</summary>
    public bool isLoaded { get; private set; }

    /// <summary>The records have never come, and the last try has failed.</summary>
    public bool hasFailed { get; private set; }

    public Account account { get; } = account;

    protected List<T> records { get; } = [];

    protected Turns turns { get; } = new();

    public Task LoadAsync() => FetchAsync();

    /// <summary>Reads all records again; false, and nothing has changed, without a good answer.</summary>
    public async Task<bool> FetchAsync()
    {
        SetFailed(false);
        if (await turns.ReadAsync(() => MakeFetch().ReadAsync()) is not { } fresh)
        {
            SetFailed(!isLoaded);
            return false;
        }
        (isLoaded, hasFailed) = (true, false);
        Refresh(fresh);
        return true;
    }

    /// <summary>The same when the server holds something that is missing here: after a failure it is asked again until it answers.</summary>
    public async Task<bool> CatchUpAsync()
    {
        if (await FetchAsync())
            return true;
        account.lifetime.Once(RetryDelay, () => account.lifetime.Run(CatchUpAsync));
        return false;
    }

    /// <summary>Nothing is made before the existing records are known: it might be made twice.</summary>
    public async Task<bool> EnsureLoadedAsync() => isLoaded || await FetchAsync();

    /// <summary>Merges the server's records: known ones take their new values, new ones are added, missing ones go.</summary>
    public void Refresh(List<T> fresh)
    {
        records.Merge(fresh);
        Changed();
    }

    /// <summary>Sends what makes or changes a record and keeps its answer. None when it has failed.</summary>
    /// <param name="makeCall">Asked when the earlier changes of this record have ended, so that it builds on them.</param>
    /// <param name="id">None for a new record.</param>
    public Task<T?> SaveAsync(Func<WebServiceBase<T>> makeCall, string? id) =>
        ChangeAsync(id, async () => await makeCall().ReadAsync() is { } answer ? Put(answer) : null);

    /// <summary>The same for a task of the record with this id.</summary>
    public Task<TodoItem?> SaveItemAsync(Func<WebServiceBase<TodoItem>> makeCall, string groupId) => ChangeAsync(groupId, async () =>
    {
        if (await makeCall().ReadAsync() is not { } answer)
            return null;
        var items = records.WithId(groupId)?.items;
        if (items?.WithId(answer.id) is { } known)
            answer.SetPosition(known.position); // a new order may be waiting to be sent
        var item = items?.Put(answer) ?? answer;
        Changed();
        return item;
    });

    protected abstract WebServiceBase<List<T>> MakeFetch();

    protected T Put(T fresh)
    {
        var kept = records.Put(fresh);
        Changed();
        return kept;
    }

    /// <summary>Sends a deletion and, when it has succeeded, takes the record out of its sequence.</summary>
    protected Task<bool> DeleteAsync<TRecord>(WebServiceBase call, string groupId, List<TRecord>? from, string id) where TRecord : TodoRecord =>
        ChangeAsync(groupId, async () =>
        {
            if (!await call.RunAsync())
                return false;
            from?.RemoveAll(record => record.id == id);
            Changed();
            return true;
        });

    /// <summary>A list or template, its tasks and their order are changed one after the other.</summary>
    protected Task<TResult> ChangeAsync<TResult>(string? groupId, Func<Task<TResult>> change) => turns.ChangeAsync(groupId ?? new object(), change);

    protected virtual void Changed()
    {
        turns.NoteChange();
        if (!account.hasEnded)
            onChanged.Raise();
    }

    private void SetFailed(bool failed)
    {
        if (hasFailed == failed || account.hasEnded)
            return;
        hasFailed = failed;
        onChanged.Raise();
    }
}
