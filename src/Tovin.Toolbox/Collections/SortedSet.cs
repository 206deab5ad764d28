namespace Tovin.Toolbox.Collections;

/// <summary>Elements in order, one of each rank, read by position. Only the comparer says what is the same.</summary>
public sealed class SortedSet<T>
{
    private readonly List<T> m_internalList;

    public SortedSet(int nCapacity, IEnumerable<T>? enumerable = null, IComparer<T>? comparer = null)
    {
        m_internalList = new List<T>(nCapacity);
        Comparer = comparer ?? Comparer<T>.Default;
        OrderedList.AddEach(enumerable, Add);
    }

    public SortedSet(int nCapacity, IComparer<T>? comparer) : this(nCapacity, null, comparer) { }

    public SortedSet(IEnumerable<T>? enumerable = null, IComparer<T>? comparer = null) : this(0, enumerable, comparer) { }

    public SortedSet(IComparer<T>? comparer) : this(0, null, comparer) { }

    public IComparer<T> Comparer { get; }

    public int Count => m_internalList.Count;

    public T this[int nIndex] => m_internalList[nIndex];

    /// <summary>False when an element of this rank is held already; that one stays.</summary>
    public bool Add(T item) => OrderedList.InsertMissing(m_internalList, FindIndex(item), item);

    /// <summary>True when at least one element was new.</summary>
    public bool AddRange(IEnumerable<T> itemCollection) => OrderedList.AddEach(itemCollection, Add);

    public bool Contains(T item) => FindIndex(item) >= 0;

    public bool Remove(T item) => OrderedList.RemoveFound(m_internalList, FindIndex(item));

    public void Clear() => m_internalList.Clear();

    public void CopyTo(T[] arrayArray) => CopyTo(arrayArray, 0);

    /// <summary>Copies everything, to the array's positions from <paramref name="nIndex"/> on.</summary>
    public void CopyTo(T[] arrayArray, int nIndex) => OrderedList.Copy(m_internalList, 0, arrayArray, nIndex, Count);

    /// <summary>Copies the entries from <paramref name="nIndex"/> on, to the start of the array.</summary>
    public void CopyTo(T[] arrayArray, int nIndex, int nCount) =>
        OrderedList.Copy(m_internalList, nIndex, arrayArray, 0, nCount);

    public T[] ToArray() => [.. m_internalList];

    public Enumerator GetEnumerator() => new(this);

    private int FindIndex(T item) => OrderedList.Search(m_internalList, item, Comparer.Compare, (_, _) => true);

    public sealed class Enumerator(SortedSet<T> collection) : PositionEnumerator<T>(collection.m_internalList);
}
