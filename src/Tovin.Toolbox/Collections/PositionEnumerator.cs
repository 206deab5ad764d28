using System.Collections;

namespace Tovin.Toolbox.Collections;

/// <summary>Walks a live list by position: the list may change meanwhile, and the last element stays current after the end.</summary>
public abstract class PositionEnumerator<T>(IReadOnlyList<T> list) : IEnumerator<T>
{
    private int m_nCurrentIndex = -1;

    public T Current { get; private set; } = default!;

    object? IEnumerator.Current => Current;

    public bool MoveNext()
    {
        if (++m_nCurrentIndex >= list.Count)
            return false;
        Current = list[m_nCurrentIndex];
        return true;
    }

    public void Reset()
    {
        m_nCurrentIndex = -1;
        Current = default!;
    }

    public void Dispose()
    {
    }
}
