using Tovin.Accounts;
using static Tovin.Ui.MenuHomeViewAssets;

namespace Tovin.App;

/// <summary>Which tools stand on the home screen. The server keeps the choice, the device a copy for when it cannot be reached.</summary>
public sealed class FavoritesManager
{
    /// <summary>What a new user finds there.</summary>
    private static readonly EViewType[] FirstChoice =
        [EViewType.ToDoLists, EViewType.TimeTimer, EViewType.MyInfos, EViewType.CampusInfos, EViewType.MyEnergy, EViewType.MyGarden];

    private readonly HashSet<EViewType> _visible = [];
    private bool _sending;

    public event Action? onFavoritesChanged;

    private static UserManager Account => AppManager.instance!.userManager;

    public bool IsVisible(EViewType type) => _visible.Contains(type);

    public void ClearVisibilities(bool save)
    {
        _visible.Clear();
        if (save)
            SaveVisibilities();
    }

    public void SetVisibility(EViewType type, bool visible, bool save)
    {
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
        var userId = Account.userId;
        if (userId > 0)
        {
            WriteCopy(userId);
            SetUnsent(userId, true);
        }
        onFavoritesChanged?.Invoke();
        if (userId > 0)
            AppManager.instance!.Run(() => SendAsync(userId));
    }

    /// <summary>Reads the choice of the user who has signed in. A change that never reached the server wins over the server's.</summary>
    public async Task LoadAsync()
    {
        var userId = Account.userId;
        if (IsUnsent(userId))
        {
            Show(ReadCopy(userId));
            await SendAsync(userId);
            return;
        }
        var call = new WebServiceApiFavoritesGet(Account.token);
        await call.RunAsync();
        if (Account.userId != userId)
            return;
        var names = DicTools.GetValueList(call.GetResultAsDic(), "widgets");
        Show(names != null ? ToTypes(names) : ReadCopy(userId));
        if (names != null)
            WriteCopy(userId);
    }

    /// <summary>Sends what is visible, once more when it has changed meanwhile, so that the last choice always arrives last.</summary>
    private async Task SendAsync(int userId)
    {
        if (_sending)
            return;
        _sending = true;
        try
        {
            EViewType[] sent;
            do
            {
                sent = [.. _visible];
                var call = new WebServiceApiFavoritesSet(Account.token, sent);
                await call.RunAsync();
                if (call.hasFailed || Account.userId != userId)
                    return;
            }
            while (!_visible.SetEquals(sent));
            SetUnsent(userId, false);
        }
        finally
        {
            _sending = false;
        }
    }

    private void Show(IEnumerable<EViewType> visible)
    {
        _visible.Clear();
        _visible.UnionWith(visible);
        onFavoritesChanged?.Invoke();
    }

    private void WriteCopy(int userId)
    {
        PlayerPrefs.SetString("favorites_u" + userId, JSON.Serialize(_visible));
        PlayerPrefsExt.SetDirty();
    }

    private static IEnumerable<EViewType> ReadCopy(int userId) =>
        JSON.Deserialize(PlayerPrefs.GetString("favorites_u" + userId)) is List<object?> names ? ToTypes(names) : FirstChoice;

    /// <summary>Names that this version does not know are left out.</summary>
    private static IEnumerable<EViewType> ToTypes(IEnumerable<object?> names)
    {
        foreach (var name in names)
        {
            if (ParseTools.TryParseEnum<EViewType>(name as string, out var type))
                yield return type;
        }
    }

    private static bool IsUnsent(int userId) => PlayerPrefs.HasKey("favorites_unsent_u" + userId);

    private static void SetUnsent(int userId, bool unsent)
    {
        if (unsent)
            PlayerPrefs.SetInt("favorites_unsent_u" + userId, 1);
        else
            PlayerPrefs.DeleteKey("favorites_unsent_u" + userId);
        PlayerPrefsExt.SetDirty();
    }
}
