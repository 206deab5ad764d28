namespace Tovin.Reflective;

/// <summary>How the numbers and times of the companion's records are read.</summary>
internal static class ReflectiveValues
{
    /// <summary>A fraction is cut off, not rounded.</summary>
    public static int Whole(this Dictionary<string, object?>? dic, string key) => (int)DicTools.GetValueDouble(dic, key);

    /// <summary>A time that came without an offset counts as UTC.</summary>
    public static DateTime InLocalZone(this DateTime time) =>
        TimeZoneInfo.ConvertTime(time.Kind == DateTimeKind.Unspecified ? DateTime.SpecifyKind(time, DateTimeKind.Utc) : time, Clock.provider.LocalTimeZone);
}
