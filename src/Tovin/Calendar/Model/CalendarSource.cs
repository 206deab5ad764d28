namespace Tovin.Calendar;

/// <summary>A calendar that feeds the agenda, with the health of its synchronisation.</summary>
public sealed class CalendarSource(Dictionary<string, object?>? dic)
{
    public const string PROVIDER_INTERNAL = "internal";
    public const string PROVIDER_ICS = "ics";
    public const string PROVIDER_GOOGLE = "google";
    public const string PROVIDER_APPLE = "apple";
    public const string REASON_USER_DISABLED = "user_disabled";
    public const string REASON_USER_ARCHIVED = "user_archived";
    public const string REASON_TOO_MANY_FAILURES = "too_many_failures";

    private long _firstFailedAt = ReadTime(dic, "first_failed_at");

    public enum Health { OK, FAILING, PAUSED, ARCHIVED, DISABLED }

    public string? id { get; } = DicTools.GetValueString(dic, "id");

    public string? provider { get; } = DicTools.GetValueString(dic, "provider");

    public string? displayName { get; set; } = DicTools.GetValueString(dic, "display_name");

    public string? url { get; private set; } = DicTools.GetValueString(dic, "url");

    public bool enabled { get; set; } = DicTools.GetValueBool(dic, "enabled");

    public string? colorHex { get; set; } = DicTools.GetValueString(dic, "color");

    public string? disabledReason { get; set; } = DicTools.GetValueString(dic, "disabled_reason");

    /// <summary>The address that the server fetched last.</summary>
    public string? lastEffectiveUrl { get; private set; } = DicTools.GetValueString(dic, "last_effective_url");

    public string? lastError { get; private set; } = DicTools.GetValueString(dic, "last_error");

    public DateTime? lastSyncedAt { get; } = ReadDate(dic, "last_synced_at");

    public DateTime? nextSyncedAt { get; } = ReadDate(dic, "next_sync_at");

    /// <summary>Whether its events are the user's own, which can be changed and deleted.</summary>
    public bool isInternal => provider == PROVIDER_INTERNAL;

    public bool hasFailed => _firstFailedAt > 0;

    /// <summary>For how many days it has been failing, at least 1; 0 when it is not.</summary>
    public int brokenDays => hasFailed ? Math.Max(1, (int)(Clock.UtcNow - CalendarTime.ToUtc(_firstFailedAt)).TotalDays) : 0;

    public Health health => (enabled, disabledReason) switch
    {
        (true, _) => hasFailed ? Health.FAILING : Health.OK,
        (_, REASON_TOO_MANY_FAILURES) => Health.PAUSED,
        (_, REASON_USER_ARCHIVED) => Health.ARCHIVED,
        _ => Health.DISABLED,
    };

    public void SetUrl(string address) => (url, lastEffectiveUrl) = (address, null);

    public void ClearFailureState()
    {
        disabledReason = lastError = null;
        _firstFailedAt = 0;
    }

    private static DateTime? ReadDate(Dictionary<string, object?>? dic, string key) => ReadTime(dic, key) is > 0 and var time ? CalendarTime.ToLocal(time) : null;

    private static long ReadTime(Dictionary<string, object?>? dic, string key) =>
        CalendarTime.TryParse(DicTools.GetValueString(dic, key), out var timestamp) ? timestamp : 0;
}
