namespace Tovin.Scenes.Model;

/// <summary>The names of a scene's 32 layers. Only layer 0, "Default", has one at first.</summary>
public sealed class Layers
{
    public const int Count = 32;

    private readonly string?[] _names = new string?[Count];

    internal Layers() => _names[0] = "Default";

    public void SetName(int layer, string name) => _names[layer] = name;

    /// <summary>Empty for a layer without a name.</summary>
    public string LayerToName(int layer) => _names.ElementAtOrDefault(layer) ?? "";

    /// <summary>-1 for an unknown name.</summary>
    public int NameToLayer(string name) => name == "" ? -1 : Array.IndexOf(_names, name);

    /// <summary>One bit for each layer named; unknown names add nothing.</summary>
    public int GetMask(params IEnumerable<string> names) =>
        names.Select(NameToLayer).Where(layer => layer >= 0).Aggregate(0, (mask, layer) => mask | 1 << layer);
}
