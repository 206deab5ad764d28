namespace Tovin.Foundation;

/// <summary>The one source of time. Tests replace the provider and move it by hand.</summary>
public static class Clock
{
    public static TimeProvider provider { get; set; } = TimeProvider.System;

    public static DateTime Now => DateTime.SpecifyKind(provider.GetLocalNow().DateTime, DateTimeKind.Local);

    public static DateTime UtcNow => provider.GetUtcNow().UtcDateTime;

    /// <summary>The IANA name of the computer's time zone, which Windows calls by names of its own.</summary>
    public static string zoneId =>
        provider.LocalTimeZone is { HasIanaId: false, Id: var id } && TimeZoneInfo.TryConvertWindowsIdToIanaId(id, out var known) ? known : provider.LocalTimeZone.Id;
}
