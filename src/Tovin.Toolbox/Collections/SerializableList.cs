namespace Tovin.Toolbox.Collections;

/// <summary>A list in an object of its own, so that it can be stored as a field or inside another list.</summary>
[Serializable]
public abstract class SerializableList<T>
{
    private readonly List<T> _list = [];

    /// <summary>The list itself, not a copy.</summary>
    public List<T> List => _list;

    public int Count => _list.Count;

    public T this[int index]
    {
        get => _list[index];
        set => _list[index] = value;
    }

    public void Add(T item) => _list.Add(item);

    public void Clear() => _list.Clear();

    public IEnumerator<T> GetEnumerator() => _list.GetEnumerator();
}
