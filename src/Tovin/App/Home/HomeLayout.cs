using Tovin.Accounts;
using static Tovin.Ui.MenuHomeViewAssets;

namespace Tovin.App;

/// <summary>The user's own order of the home tiles. Tools that are not shown just now keep their place in it.</summary>
public sealed class HomeLayout
{
    private readonly string _key;
    private readonly List<Tile> _tiles;

    public HomeLayout(Account account)
    {
        _key = account.KeyOf("home_layout");
        var kept = Read(PlayerPrefs.GetString(_key)).DistinctBy(tile => tile.type).ToList();
        _tiles = [.. kept, .. Enum.GetValues<EViewType>().Except(kept.Select(tile => tile.type)).Select(type => new Tile(type, ViewTypes[type]))];
    }

    public sealed record Tile(EViewType type, EViewSize size);

    public IReadOnlyList<Tile> tiles => _tiles;

    /// <summary>Takes over the order in which the shown tiles stand now.</summary>
    public void SetOrder(IReadOnlyCollection<EViewType> shown)
    {
        var next = new Queue<Tile>(shown.Select(type => _tiles.Find(tile => tile.type == type)!));
        for (var i = 0; i < _tiles.Count; i++)
        {
            if (shown.Contains(_tiles[i].type))
                _tiles[i] = next.Dequeue();
        }
        PlayerPrefs.SetString(_key, JSON.Serialize(_tiles.Select(tile => new Dictionary<string, object?> { ["type"] = tile.type, ["size"] = tile.size })));
        PlayerPrefsExt.SetDirty();
    }

    private static IEnumerable<Tile> Read(string json)
    {
        foreach (var entry in (JSON.Deserialize(json) as List<object?> ?? []).OfType<Dictionary<string, object?>>())
        {
            if (ParseTools.TryParseEnum<EViewType>(DicTools.GetValueString(entry, "type"), out var type))
                yield return new Tile(type, DicTools.GetValueStringAsEnum(entry, "size", ViewTypes[type]));
        }
    }
}
