using Tovin.Accounts;

namespace Tovin.Ambiances;

/// <summary>A list of the server's, merged by id: known records keep their place and their identity.</summary>
public abstract class AmbianceCollection<T> : IAccountData where T : AmbianceRecord<T>
{
    private readonly List<T> _records = [];

    /// <summary>Counts what was asked for or changed here, so that a late answer does not undo something newer.</summary>
    private int _moment;
    private int _shownMoment;

    /// <summary>Raised when records were added or removed.</summary>
    public Signal onListChangedAction { get; } = new();

    protected IReadOnlyList<T> records => _records;

    /// <summary>Fetched at the sign-in already: what is in the cache must be on offer when the server goes away later.</summary>
    public abstract Task LoadAsync();

    public void Refresh(IReadOnlyList<T> list)
    {
        var ids = list.Select(record => record.id).ToHashSet();
        var added = list.Count(Merge);
        if (added + _records.RemoveAll(record => !ids.Contains(record.id)) > 0)
            onListChangedAction.Raise();
    }

    /// <summary>A call that fails changes nothing.</summary>
    protected async Task<bool> FetchAsync(WebServiceBase<List<T>> call, CancellationToken cancellation)
    {
        var asked = ++_moment;
        if (await call.ReadAsync(cancellation) is not { } list)
            return false;
        if (asked > _shownMoment)
        {
            _shownMoment = asked;
            Refresh(list);
        }
        return true;
    }

    protected T? Find(string? id) => _records.Find(record => record.id == id);

    protected void UpdateOrAdd(T record)
    {
        _shownMoment = ++_moment;
        if (Merge(record))
            onListChangedAction.Raise();
    }

    protected void Remove(T record)
    {
        if (!_records.Remove(record))
            return;
        _shownMoment = ++_moment;
        onListChangedAction.Raise();
    }

    /// <returns>Whether the record is new.</returns>
    private bool Merge(T fresh)
    {
        var known = Find(fresh.id);
        if (known == null)
            _records.Add(fresh);
        else
            known.UpdateData(fresh);
        return known == null;
    }
}

/// <summary>The sounds and pictures that the user has uploaded.</summary>
public sealed class AmbianceAssets(Account account) : AmbianceCollection<AmbianceAsset>
{
    public IReadOnlyList<AmbianceAsset> assetList => records;

    public override Task LoadAsync() => FetchAmbianceAssetsAsync(account.lifetime.closing);

    public Task<bool> FetchAmbianceAssetsAsync(CancellationToken cancellation = default) => FetchAsync(new WebServiceApiAmbianceAssetGetList(), cancellation);

    public AmbianceAsset? GetAssetFromId(string? id) => Find(id);

    public List<AmbianceAsset> GetByKind(AmbianceAsset.Kind kind) => [.. records.Where(asset => asset.kind == kind)];

    public List<AmbianceAsset> GetAllImages() => [.. records.Where(asset => asset.IsImage)];

    public void UpdateOrAddAsset(AmbianceAsset asset) => UpdateOrAdd(asset);

    public void RemoveAsset(AmbianceAsset asset) => Remove(asset);
}

/// <summary>The ambiances that the user has composed.</summary>
public sealed class Ambiances(Account account) : AmbianceCollection<Ambiance>
{
    public IReadOnlyList<Ambiance> ambianceList => records;

    public override Task LoadAsync() => FetchAmbiancesAsync(account.lifetime.closing);

    public Task<bool> FetchAmbiancesAsync(CancellationToken cancellation = default) => FetchAsync(new WebServiceApiAmbianceGetList(), cancellation);

    public Ambiance? GetAmbianceFromId(string? id) => Find(id);

    public void UpdateOrAddAmbiance(Ambiance ambiance) => UpdateOrAdd(ambiance);

    public void RemoveAmbiance(Ambiance ambiance) => Remove(ambiance);
}
