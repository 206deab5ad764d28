namespace Tovin.Foundation;

/// <summary>The one source of time. Tests replace the provider and move it by hand.</summary>
public static class Clock
{
    private static readonly TimeSpan LongestPause = TimeSpan.FromMinutes(1);

    private static (DateTime Day, TimeZoneInfo Zone)? _seen;
    private static DateTime _lastLook;

    public static TimeProvider provider
    {
        get;
        set => (field, _seen) = (value, null);
    } = TimeProvider.System;

    public static DateTime Now => DateTime.SpecifyKind(provider.GetLocalNow().DateTime, DateTimeKind.Local);

    public static DateTime UtcNow => provider.GetUtcNow().UtcDateTime;

    /// <summary>What the user's clock shows at a moment.</summary>
    public static DateTime At(DateTimeOffset moment) => DateTime.SpecifyKind(TimeZoneInfo.ConvertTime(moment, provider.LocalTimeZone).DateTime, DateTimeKind.Local);

    /// <summary>When the user's clock shows a time.</summary>
    public static DateTime ToUtc(DateTime shown) => WithOffset(shown, provider.LocalTimeZone).UtcDateTime;

    /// <summary>
    /// The moment at which the clocks of a zone show a time. One that a change to summer time leaves out moves on by the hour left out;
    /// of an hour that comes twice the first one is meant.
    /// </summary>
    public static DateTimeOffset WithOffset(DateTime shown, TimeZoneInfo zone)
    {
        var time = DateTime.SpecifyKind(shown, DateTimeKind.Unspecified);
        return new DateTimeOffset(time, zone.IsAmbiguousTime(time) ? zone.GetAmbiguousTimeOffsets(time).Max() : zone.GetUtcOffset(time));
    }

    /// <summary>The IANA name of the computer's time zone, which Windows calls by names of its own. None for one that was made by hand.</summary>
    public static string? zoneId => provider.LocalTimeZone is { HasIanaId: true, Id: var id } ? id
        : TimeZoneInfo.TryConvertWindowsIdToIanaId(provider.LocalTimeZone.Id, out var known) ? known
        : null;

    /// <summary>
    /// The clocks show another day, or those of another time zone: midnight has passed, the computer has slept or travelled.
    /// Whatever shows days or has counted with them begins anew.
    /// </summary>
    public static Signal onDayChanged { get; } = new();

    /// <summary>Asks the computer where it is, and not only what it said when the program started.</summary>
    public static void Look()
    {
        TimeZoneInfo.ClearCachedData();
        var former = _seen;
        (_seen, _lastLook) = ((Now.Date, provider.LocalTimeZone), UtcNow);
        if (former != null && !former.Equals(_seen))
            onDayChanged.Raise();
    }

    /// <summary>The same for what happens often: looks only when midnight has passed, or the timers have stood still since the last look.</summary>
    public static void LookIfDue()
    {
        if (_seen?.Day != Now.Date || (UtcNow - _lastLook).Duration() > LongestPause)
            Look();
    }
}
