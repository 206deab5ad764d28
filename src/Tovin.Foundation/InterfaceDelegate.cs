using System.Collections;

namespace Tovin.Foundation;

/// <summary>
/// The listeners of a publisher, held weakly: one that forgets to leave is not kept alive.
/// Listeners may come and go while they are being called.
/// </summary>
public class InterfaceDelegate<T> : IEnumerable<T> where T : class
{
    private readonly List<WeakReference<T>> _listeners = [];

    /// <summary>How many still exist; the others leave the list.</summary>
    public int Count
    {
        get
        {
            DropDead();
            return _listeners.Count;
        }
    }

    /// <summary>Null for one that has gone since the list was last counted.</summary>
    public T? this[int key] => _listeners[key].TryGetTarget(out var target) ? target : null;

    /// <summary>Those that are gone leave the list, which rows that come and go would fill otherwise.</summary>
    public void AddListener(T? obj)
    {
        if (obj is null)
            return;
        DropDead();
        if (!_listeners.Exists(listener => listener.TryGetTarget(out var target) && ReferenceEquals(target, obj)))
            _listeners.Add(new WeakReference<T>(obj));
    }

    public void RemoveListener(T? obj) =>
        _listeners.RemoveAll(listener => !listener.TryGetTarget(out var target) || ReferenceEquals(target, obj));

    public void Clear() => _listeners.Clear();

    public IEnumerator<T> GetEnumerator()
    {
        DropDead();
        foreach (var listener in _listeners.ToArray())
        {
            // One that another listener has just removed must not be called any more.
            if (listener.TryGetTarget(out var target) && _listeners.Contains(listener))
                yield return target;
        }
    }

    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();

    private void DropDead() => _listeners.RemoveAll(listener => !listener.TryGetTarget(out _));
}
