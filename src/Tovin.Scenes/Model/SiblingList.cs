using System.Collections;

namespace Tovin.Scenes.Model;

/// <summary>
/// The children of one object, or the roots, in their order. Who leaves only leaves a gap, which closes when somebody looks next:
/// so a load that makes thousands of objects can hand them on to their parents one by one.
/// </summary>
internal sealed class SiblingList : IReadOnlyList<Transform>
{
    private readonly List<Transform> _slots = [];
    private int _gaps;

    public int Count => _slots.Count - _gaps;

    public Transform this[int index] => CloseGaps()[index];

    public void Add(Transform transform)
    {
        transform.slot = _slots.Count;
        _slots.Add(transform);
    }

    public void Insert(int index, Transform transform)
    {
        CloseGaps().Insert(index, transform);
        Number(index);
    }

    public bool Remove(Transform transform)
    {
        if (!Holds(transform))
            return false;
        if (transform.slot == _slots.Count - 1)
        {
            _slots.RemoveAt(transform.slot);
            return true;
        }
        _slots[transform.slot] = null!;
        if (++_gaps > _slots.Count / 2)
            CloseGaps();
        return true;
    }

    public int IndexOf(Transform transform)
    {
        CloseGaps();
        return Holds(transform) ? transform.slot : -1;
    }

    public IEnumerator<Transform> GetEnumerator() => CloseGaps().GetEnumerator();

    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();

    private bool Holds(Transform transform) => transform.slot < _slots.Count && _slots[transform.slot] == transform;

    private List<Transform> CloseGaps()
    {
        if (_gaps > 0)
        {
            _slots.RemoveAll(transform => transform is null);
            _gaps = 0;
            Number(0);
        }
        return _slots;
    }

    private void Number(int first)
    {
        for (var i = first; i < _slots.Count; i++)
            _slots[i].slot = i;
    }
}
