namespace Tovin.Toolbox.Collections;

/// <summary>Hands out the smallest priority number first, and among equal ones what came first.</summary>
public sealed class PriorityQueue<T>
{
    private readonly List<T> m_internalList = [];
    private readonly List<int> m_priorityList = [];

    public int nCount => m_internalList.Count;

    public void Add(int nPriority, T item)
    {
        var index = FindIndex(nPriority);
        m_internalList.Insert(index, item);
        m_priorityList.Insert(index, nPriority);
    }

    public T Peek() => Front(m_internalList);

    public int PeekPriority() => Front(m_priorityList);

    public T Pop()
    {
        var item = Peek();
        m_internalList.RemoveAt(0);
        m_priorityList.RemoveAt(0);
        return item;
    }

    public void Clear()
    {
        m_internalList.Clear();
        m_priorityList.Clear();
    }

    public void CopyTo(T[] arrayArray) => CopyTo(arrayArray, 0);

    /// <summary>Copies everything, to the array's positions from <paramref name="nIndex"/> on.</summary>
    public void CopyTo(T[] arrayArray, int nIndex) => OrderedList.Copy(m_internalList, 0, arrayArray, nIndex, nCount);

    /// <summary>Copies the entries from <paramref name="nIndex"/> on, to the start of the array.</summary>
    public void CopyTo(T[] arrayArray, int nIndex, int nCount) =>
        OrderedList.Copy(m_internalList, nIndex, arrayArray, 0, nCount);

    public T[] ToArray() => [.. m_internalList];

    public Enumerator GetEnumerator() => new(this);

    private static TEntry Front<TEntry>(List<TEntry> list) =>
        list.Count > 0 ? list[0] : throw new IndexOutOfRangeException("Priority queue does not have any element.");

    /// <summary>The position behind everything that is as urgent or more.</summary>
    private int FindIndex(int nPriority) => ~OrderedList.Search(m_priorityList, nPriority, (a, b) => a < b ? -1 : 1, (_, _) => false);

    public sealed class Enumerator(PriorityQueue<T> collection) : PositionEnumerator<T>(collection.m_internalList);
}
