namespace Tovin.Foundation;

/// <summary>
/// An event of something that outlives its listeners. Whoever listens says for how long, so nobody can forget to leave.
/// A listener that fails does not keep the others from hearing. For the UI thread.
/// </summary>
public sealed class Signal<T>
{
    private readonly List<(Lifetime Lifetime, Action<T> Handler)> _listeners = [];

    internal bool hasListeners => _listeners.Count > 0;

    public void Listen(Lifetime lifetime, Action<T> handler)
    {
        _listeners.Add((lifetime, handler));
        lifetime.OnEnd(() => _listeners.Remove((lifetime, handler)));
    }

    /// <summary>For who does not care what is told.</summary>
    public void Listen(Lifetime lifetime, Action handler) => Listen(lifetime, _ => handler());

    public void Raise(T value)
    {
        foreach (var (lifetime, handler) in _listeners.ToArray())
        {
            if (!lifetime.hasEnded) // an earlier listener may have closed it
                UnexpectedErrors.Guard(() => handler(value));
        }
    }
}

/// <summary>A signal that tells nothing but its moment.</summary>
public sealed class Signal
{
    private readonly Signal<bool> _inner = new();

    internal bool hasListeners => _inner.hasListeners;

    public void Listen(Lifetime lifetime, Action handler) => _inner.Listen(lifetime, handler);

    public void Raise() => _inner.Raise(true);
}
