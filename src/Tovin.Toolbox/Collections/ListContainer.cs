namespace Tovin.Toolbox.Collections;

/// <summary>A list of texts that can be stored.</summary>
[Serializable]
public sealed class ListContainer : SerializableList<string?>
{
    public bool Contains(string? s) => List.Contains(s);
}
