namespace Tovin.Backend;

/// <summary>The present on the user's own clock, by which the companion understands and names hours.</summary>
sealed record UserTime(DateTime Now, TimeZoneInfo Zone)
{
    public DateTime Clock => Days.Clock(Now, Zone);

    public DateOnly Today => DateOnly.FromDateTime(Clock);

    /// <summary>Without a zone that this computer knows it is the time of France.</summary>
    public static UserTime In(string? zoneId, DateTime now) =>
        new(now, Days.FindZone(zoneId) ?? Days.Zone);
}
