using System.Runtime.CompilerServices;

namespace Tovin.Foundation.Tests;

public class InterfaceDelegateTests
{
    private sealed class Listener(Action? onCalled = null)
    {
        public int Calls { get; private set; }

        public void Call()
        {
            Calls++;
            onCalled?.Invoke();
        }
    }

    [Fact]
    public void CallsEveryoneOnceWhileSomeLeave()
    {
        var listeners = new InterfaceDelegate<Listener>();
        var last = new Listener();
        var removed = new Listener();
        Listener first = null!;
        first = new Listener(() =>
        {
            listeners.RemoveListener(first);
            listeners.RemoveListener(removed);
        });
        foreach (var listener in new[] { first, removed, last, last })
            listeners.AddListener(listener);

        foreach (var listener in listeners)
            listener.Call();

        Assert.Equal((1, 0, 1), (first.Calls, removed.Calls, last.Calls));
        Assert.Equal(1, listeners.Count);
    }

    [Fact]
    public void KeepsNobodyAlive()
    {
        var listeners = new InterfaceDelegate<Listener>();
        AddAndForget(listeners);

        GC.Collect();

        Assert.Null(listeners[0]);
        Assert.Equal(0, listeners.Count);
        Assert.Throws<ArgumentOutOfRangeException>(() => listeners[0]);
    }

    [MethodImpl(MethodImplOptions.NoInlining)]
    private static void AddAndForget(InterfaceDelegate<Listener> listeners) => listeners.AddListener(new Listener());
}
