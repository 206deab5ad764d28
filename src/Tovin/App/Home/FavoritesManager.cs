using Tovin.Accounts;
using static Tovin.Ui.MenuHomeViewAssets;

namespace Tovin.App;

/// <summary>Which tools stand on the home screen. The server keeps the choice, the device a copy for as long as the server has not answered.</summary>
public sealed class FavoritesManager : IAccountData
{
    /// <summary>What a new user finds there.</summary>
    private static readonly EViewType[] FirstChoice =
        [EViewType.ToDoLists, EViewType.TimeTimer, EViewType.MyInfos, EViewType.CampusInfos, EViewType.MyEnergy, EViewType.MyGarden];

    private readonly Account _account;
    private readonly string _copyKey;
    private readonly string _unsentKey;
    private HashSet<EViewType> _visible;

    /// <summary>What the server does not have yet. Only that is changed there: another window may have chosen other tools.</summary>
    private readonly Dictionary<EViewType, bool> _unsent = [];

    private bool _isChangedHere;
    private bool _isSending;

    public FavoritesManager(Account account)
    {
        (_account, _copyKey, _unsentKey) = (account, account.KeyOf("favorites"), account.KeyOf("favorites_unsent"));
        _visible = [.. JSON.Deserialize(PlayerPrefs.GetString(_copyKey)) is List<object?> names ? ToTypes(names) : FirstChoice];
    }

    public Signal onFavoritesChanged { get; } = new();

    public bool IsVisible(EViewType type) => _visible.Contains(type);

    public void ClearVisibilities(bool save)
    {
        foreach (var type in _visible)
            _unsent[type] = false;
        _visible.Clear();
        if (save)
            SaveVisibilities();
    }

    public void SetVisibility(EViewType type, bool visible, bool save)
    {
        _unsent[type] = visible;
        if (visible)
            _visible.Add(type);
        else
            _visible.Remove(type);
        if (save)
            SaveVisibilities();
    }

    /// <summary>Keeps the choice on the device, shows it, and sends it to the server.</summary>
    public void SaveVisibilities()
    {
        _isChangedHere = true;
        PlayerPrefs.SetInt(_unsentKey, 1);
        KeepAndShow();
        _account.lifetime.Run(SendAsync);
    }

    /// <summary>A change that never reached the server, or was made while its answer was on the way, wins over the server's choice.</summary>
    public async Task LoadAsync()
    {
        if (PlayerPrefs.HasKey(_unsentKey))
        {
            foreach (var type in Enum.GetValues<EViewType>())
                _unsent.TryAdd(type, _visible.Contains(type));
            await SendAsync();
        }
        else if (await new WebServiceApiFavoritesGet().ReadAsync() is { } served && !_isChangedHere && !_visible.SetEquals(served))
        {
            _visible = [.. served];
            KeepAndShow();
        }
    }

    /// <summary>Names that this version does not know are left out.</summary>
    internal static IEnumerable<EViewType> ToTypes(IEnumerable<object?> names)
    {
        foreach (var name in names)
        {
            if (ParseTools.TryParseEnum<EViewType>(name as string, out var type))
                yield return type;
        }
    }

    /// <summary>Sends what has changed, once more when there is more by then, so that the last choice always arrives last.</summary>
    private async Task SendAsync()
    {
        if (_isSending)
            return;
        _isSending = true;
        var isSaved = true;
        while (isSaved && _unsent.Count > 0)
        {
            var sent = _unsent.ToList();
            isSaved = await new WebServiceApiFavoritesGet().ReadAsync() is { } served && await new WebServiceApiFavoritesSet([.. Apply(served, sent)]).RunAsync();
            if (isSaved)
                sent.ForEach(one => _ = _unsent.GetValueOrDefault(one.Key) == one.Value && _unsent.Remove(one.Key));
        }
        _isSending = false;
        if (!isSaved)
            return;
        PlayerPrefs.DeleteKey(_unsentKey);
        PlayerPrefsExt.SetDirty();
    }

    private static IEnumerable<EViewType> Apply(IEnumerable<EViewType> served, List<KeyValuePair<EViewType, bool>> changes) =>
        served.Except(changes.Where(one => !one.Value).Select(one => one.Key)).Union(changes.Where(one => one.Value).Select(one => one.Key));

    private void KeepAndShow()
    {
        PlayerPrefs.SetString(_copyKey, JSON.Serialize(_visible));
        PlayerPrefsExt.SetDirty();
        onFavoritesChanged.Raise();
    }
}
