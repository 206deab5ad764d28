namespace Tovin.Toolbox.Objects;

/// <summary>Reads weak references in one expression.</summary>
public static class WeakReferenceExtension
{
    /// <summary>Null when there is no reference or its target has gone.</summary>
    public static T? Get<T>(this WeakReference<T>? me) where T : class => me is not null && me.TryGetTarget(out var target) ? target : null;
}
