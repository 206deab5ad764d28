using System.Collections;

namespace Tovin.Foundation;

/// <summary>
/// The listeners of a publisher, held weakly: one that forgets to leave is not kept alive.
/// Listeners may come and go while they are being called.
/// </summary>
public class InterfaceDelegate<T> : IEnumerable<T> where T : class
{
    private readonly List<WeakReference<T>> _listeners = [];

    public int Count => this.Count();

    /// <summary>Those that are gone leave the list, which rows that come and go would fill otherwise.</summary>
    public void AddListener(T obj)
    {
        _listeners.RemoveAll(listener => !listener.TryGetTarget(out _));
        if (!_listeners.Exists(listener => listener.TryGetTarget(out var target) && ReferenceEquals(target, obj)))
            _listeners.Add(new WeakReference<T>(obj));
    }

    public void RemoveListener(T obj) =>
        _listeners.RemoveAll(listener => !listener.TryGetTarget(out var target) || ReferenceEquals(target, obj));

    public IEnumerator<T> GetEnumerator()
    {
        _listeners.RemoveAll(listener => !listener.TryGetTarget(out _));
        foreach (var listener in _listeners.ToArray())
        {
            // One that another listener has just removed must not be called any more.
            if (listener.TryGetTarget(out var target) && _listeners.Contains(listener))
                yield return target;
        }
    }

    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();
}
