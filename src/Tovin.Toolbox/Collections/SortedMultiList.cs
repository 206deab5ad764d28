namespace Tovin.Toolbox.Collections;

/// <summary>Pairs in the order of their keys. A key may hold several values, each of them once.</summary>
public sealed class SortedMultiList<t_Key, t_Value>
{
    private readonly Policy m_policy;
    private readonly List<KeyValuePair<t_Key, t_Value>> m_internalList = [];

    public SortedMultiList(Policy policy, IEnumerable<KeyValuePair<t_Key, t_Value>>? enumerable = null, IComparer<t_Key>? comparer = null)
    {
        m_policy = policy;
        Comparer = comparer ?? Comparer<t_Key>.Default;
        OrderedList.AddEach(enumerable, Add);
    }

    public SortedMultiList(Policy policy, IComparer<t_Key>? comparer) : this(policy, null, comparer) { }

    public SortedMultiList(IEnumerable<KeyValuePair<t_Key, t_Value>>? enumerable = null, IComparer<t_Key>? comparer = null)
        : this(Policy.Append, enumerable, comparer) { }

    public SortedMultiList(IComparer<t_Key>? comparer) : this(Policy.Append, null, comparer) { }

    /// <summary>Whether a new pair goes after or before those of its key.</summary>
    public enum Policy { Append, Prepend }

    public IComparer<t_Key> Comparer { get; }

    public int Count => m_internalList.Count;

    /// <summary>A copy, with repeats.</summary>
    public List<t_Key> Keys => m_internalList.ConvertAll(pair => pair.Key);

    /// <summary>A copy.</summary>
    public List<t_Value> Values => m_internalList.ConvertAll(pair => pair.Value);

    public KeyValuePair<t_Key, t_Value> this[int nIndex] => m_internalList[nIndex];

    public KeyValuePair<t_Key, t_Value> GetItem(int nIndex) => this[nIndex];

    public bool Add(t_Key key, t_Value value) => Add(KeyValuePair.Create(key, value));

    /// <summary>False when the key holds this value already.</summary>
    public bool Add(KeyValuePair<t_Key, t_Value> item) => OrderedList.InsertMissing(m_internalList, FindIndex(item), item);

    public bool Contains(KeyValuePair<t_Key, t_Value> item) => FindIndex(item) >= 0;

    public bool Remove(KeyValuePair<t_Key, t_Value> item) => OrderedList.RemoveFound(m_internalList, FindIndex(item));

    /// <summary>Removes the first pair with this value, and no other.</summary>
    public bool RemoveValue(t_Value itemValue) =>
        OrderedList.RemoveFound(m_internalList, m_internalList.FindIndex(pair => AreEqual(pair.Value, itemValue)));

    public void RemoveAt(int nIndex) => m_internalList.RemoveAt(nIndex);

    public void RemoveRange(int nIndex, int nCount)
    {
        OrderedList.CheckRange(nIndex, nCount, Count);
        m_internalList.RemoveRange(nIndex, nCount);
    }

    public void Clear() => m_internalList.Clear();

    public void CopyTo(KeyValuePair<t_Key, t_Value>[] arrayArray) => CopyTo(arrayArray, 0);

    /// <summary>Copies everything, to the array's positions from <paramref name="nIndex"/> on.</summary>
    public void CopyTo(KeyValuePair<t_Key, t_Value>[] arrayArray, int nIndex) => OrderedList.Copy(m_internalList, 0, arrayArray, nIndex, Count);

    /// <summary>Copies the entries from <paramref name="nIndex"/> on, to the start of the array.</summary>
    public void CopyTo(KeyValuePair<t_Key, t_Value>[] arrayArray, int nIndex, int nCount) =>
        OrderedList.Copy(m_internalList, nIndex, arrayArray, 0, nCount);

    public KeyValuePair<t_Key, t_Value>[] ToArray() => [.. m_internalList];

    public Enumerator GetEnumerator() => new(this);

    private static bool AreEqual(t_Value a, t_Value b) => EqualityComparer<t_Value>.Default.Equals(a, b);

    private int FindIndex(KeyValuePair<t_Key, t_Value> item) => OrderedList.Search(
        m_internalList, item, (a, b) => Comparer.Compare(a.Key, b.Key), (a, b) => AreEqual(a.Value, b.Value), m_policy == Policy.Prepend);

    public sealed class Enumerator(SortedMultiList<t_Key, t_Value> collection)
        : PositionEnumerator<KeyValuePair<t_Key, t_Value>>(collection.m_internalList);
}
