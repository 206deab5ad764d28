namespace Tovin.Foundation;

/// <summary>The one source of time. Tests replace the provider and move it by hand.</summary>
public static class Clock
{
    public static TimeProvider provider { get; set; } = TimeProvider.System;

    public static DateTime Now => DateTime.SpecifyKind(provider.GetLocalNow().DateTime, DateTimeKind.Local);

    public static DateTime UtcNow => provider.GetUtcNow().UtcDateTime;
}
