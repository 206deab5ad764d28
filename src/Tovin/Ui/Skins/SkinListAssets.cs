using System.Text.Json;
using Avalonia.Media;
using static Tovin.Ui.UISkinDefinition;

namespace Tovin.Ui;

/// <summary>The skins that come with the program, in display order.</summary>
public sealed class SkinListAssets
{
    /// <summary>A selectable skin and, when it has one, the id of its dark variant.</summary>
    public sealed record SkinEntry(string id, UISkinModel model, string darkVariantId)
    {
        public string nameTextId => "PopupSkins_Name_" + id;
    }

    private static readonly Lazy<SkinListAssets> _packaged = new(Load);
    private readonly string _defaultId;

    private SkinListAssets(IReadOnlyList<SkinEntry> entries, string defaultId)
    {
        skins = entries;
        _defaultId = defaultId;
    }

    public static SkinListAssets packaged => _packaged.Value;

    public IReadOnlyList<SkinEntry> skins { get; }

    public SkinEntry defaultEntry => GetEntryById(_defaultId) ?? skins[0];

    public SkinEntry? GetEntryById(string id) => skins.FirstOrDefault(entry => entry.id == id);

    private static SkinListAssets Load()
    {
        using var file = PackagedFiles.Open("Skins/skins.json");
        using var document = JsonDocument.Parse(file);
        var root = document.RootElement;
        return new SkinListAssets(
            [.. root.GetProperty("skins").EnumerateArray().Select(ReadEntry)],
            root.GetProperty("default").GetString()!);
    }

    private static SkinEntry ReadEntry(JsonElement skin)
    {
        var colors = skin.GetProperty("colors");
        var model = new UISkinModel(Enum.GetNames<SkinColorDefinitions>()
            .Select(name => Color.Parse(colors.GetProperty(name).GetString()!)));
        return new SkinEntry(
            skin.GetProperty("id").GetString()!, model, skin.GetProperty("darkVariantId").GetString()!);
    }
}
