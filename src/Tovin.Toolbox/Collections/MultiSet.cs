namespace Tovin.Toolbox.Collections;

/// <summary>Elements in order. Several may have the same rank, as long as they are not equal.</summary>
public sealed class MultiSet<T>
{
    private readonly Policy m_policy;
    private readonly List<T> m_internalList;

    public MultiSet(int nCapacity, Policy policy, IEnumerable<T>? enumerable = null, IComparer<T>? comparer = null)
    {
        m_policy = policy;
        m_internalList = new List<T>(nCapacity);
        Comparer = comparer ?? Comparer<T>.Default;
        OrderedList.AddEach(enumerable, Add);
    }

    public MultiSet(int nCapacity, Policy policy, IComparer<T>? comparer) : this(nCapacity, policy, null, comparer) { }

    public MultiSet(int nCapacity, IEnumerable<T>? enumerable = null, IComparer<T>? comparer = null)
        : this(nCapacity, Policy.Append, enumerable, comparer) { }

    public MultiSet(int nCapacity, IComparer<T>? comparer) : this(nCapacity, Policy.Append, null, comparer) { }

    public MultiSet(Policy policy, IEnumerable<T>? enumerable = null, IComparer<T>? comparer = null) : this(0, policy, enumerable, comparer) { }

    public MultiSet(Policy policy, IComparer<T>? comparer) : this(0, policy, null, comparer) { }

    public MultiSet(IEnumerable<T>? enumerable = null, IComparer<T>? comparer = null) : this(0, Policy.Append, enumerable, comparer) { }

    public MultiSet(IComparer<T>? comparer) : this(0, Policy.Append, null, comparer) { }

    /// <summary>Whether a new element goes after or before those of its rank.</summary>
    public enum Policy { Append, Prepend }

    public IComparer<T> Comparer { get; }

    public int Count => m_internalList.Count;

    /// <summary>False when an equal element of this rank is held already.</summary>
    public bool Add(T item) => OrderedList.InsertMissing(m_internalList, FindIndex(item), item);

    /// <summary>True when at least one element was new.</summary>
    public bool AddRange(IEnumerable<T> itemCollection) => OrderedList.AddEach(itemCollection, Add);

    public bool Contains(T item) => FindIndex(item) >= 0;

    public T? Find(Predicate<T> predicate) => m_internalList.Find(predicate);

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

    private int FindIndex(T item) =>
        OrderedList.Search(m_internalList, item, Comparer.Compare, EqualityComparer<T>.Default.Equals, m_policy == Policy.Prepend);

    public sealed class Enumerator(MultiSet<T> collection) : PositionEnumerator<T>(collection.m_internalList);
}
