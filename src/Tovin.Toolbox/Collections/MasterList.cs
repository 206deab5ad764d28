namespace Tovin.Toolbox.Collections;

/// <summary>A list of lists of texts that can be stored.</summary>
[Serializable]
public sealed class MasterList : SerializableList<ListContainer>;
