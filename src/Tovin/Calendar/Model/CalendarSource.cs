/*
 * Holds one calendar's record, read from a dictionary when the object is built, and derives its
 * state from it. Times are kept as milliseconds, with 0 for none, and become local clock times
 * only when read. The failure time and the disabled reason, together with the enabled flag, decide
 * the health that is shown. Edits change only this object; GetDataAsDic turns its present state
 * back into a record under the same keys that the constructor reads.
 */
using System.Globalization;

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

    private readonly long _lastSyncedAt = ReadTime(dic, "last_synced_at");
    private readonly long _nextSyncedAt = ReadTime(dic, "next_sync_at");
    /// <summary>
    /// Not readonly like the two above, because ClearFailureState sets it back to 0, which is what
    /// hasFailed, brokenDays and health take as not failing.
    /// </summary>
    private long _firstFailedAt = ReadTime(dic, "first_failed_at");

    public enum Provider { ICS, GOOGLE, APPLE }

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

    public DateTime? lastSyncedAt => ToDate(_lastSyncedAt);

    public DateTime? nextSyncedAt => ToDate(_nextSyncedAt);

    /// <summary>Whether its events are the user's own, which can be changed and deleted.</summary>
    public bool isInternal => provider == PROVIDER_INTERNAL;

    public bool hasFailed => _firstFailedAt > 0;

    /// <summary>For how many days it has been failing, at least 1; 0 when it is not.</summary>
    public int brokenDays => hasFailed ? Math.Max(1, (int)(Clock.UtcNow - CalendarTime.ToUtc(_firstFailedAt)).TotalDays) : 0;

    /// <summary>
    /// The enabled flag is looked at first, so a reason left over on an enabled calendar has no
    /// effect. Once disabled, a past failure no longer counts: only the reason does, and
    /// user_disabled, null or an unknown one gives DISABLED.
    /// </summary>
    public Health health => (enabled, disabledReason) switch
    {
        (true, _) => hasFailed ? Health.FAILING : Health.OK,
        (_, REASON_TOO_MANY_FAILURES) => Health.PAUSED,
        (_, REASON_USER_ARCHIVED) => Health.ARCHIVED,
        _ => Health.DISABLED,
    };

    /// <summary>The name under which the server knows a provider.</summary>
    public static string GetProvider(Provider provider) => provider switch
    {
        Provider.ICS => PROVIDER_ICS,
        Provider.GOOGLE => PROVIDER_GOOGLE,
        Provider.APPLE => PROVIDER_APPLE,
        _ => PROVIDER_INTERNAL,
    };

    /// <summary>
    /// The last fetched address belonged to the old one, so it is dropped along with it.
    /// </summary>
    public void SetUrl(string address) => (url, lastEffectiveUrl) = (address, null);

    /// <summary>
    /// Leaves enabled alone: a PAUSED calendar becomes DISABLED by this until enabled is set too,
    /// while a FAILING one becomes OK at once.
    /// </summary>
    public void ClearFailureState()
    {
        disabledReason = lastError = null;
        _firstFailedAt = 0;
    }

    /// <summary>The record from which the calendar can be read again.</summary>
    public Dictionary<string, object?> GetDataAsDic()
    {
        var data = new Dictionary<string, object?> { ["id"] = id, ["provider"] = provider, ["display_name"] = displayName };
        if (!string.IsNullOrEmpty(url))
            data["url"] = url;
        data["enabled"] = enabled;
        data["color"] = colorHex;
        // Written even when there is none: 0 becomes the text of 1970-01-01, which
        // CalendarTime.TryParse rejects as too early, so that it is read as 0 again.
        data["last_synced_at"] = WriteTime(_lastSyncedAt);
        data["next_sync_at"] = WriteTime(_nextSyncedAt);
        data["last_effective_url"] = lastEffectiveUrl;
        data["disabled_reason"] = disabledReason;
        data["last_error"] = lastError;
        if (hasFailed)
            data["first_failed_at"] = WriteTime(_firstFailedAt);
        return data;
    }

    /// <summary>For the log, and so without the address, which may hold a secret.</summary>
    public override string ToString() => $"{id} - {displayName} --> provider:{provider} enabled:{enabled}";

    private static DateTime? ToDate(long timestamp) => timestamp > 0 ? CalendarTime.ToLocal(timestamp) : null;

    private static string WriteTime(long timestamp) => CalendarTime.ToUtc(timestamp).ToString("o", CultureInfo.InvariantCulture);

    /// <summary>
    /// A missing, unreadable or too early text gives 0, so one bad time does not keep the rest of
    /// the record from loading.
    /// </summary>
    private static long ReadTime(Dictionary<string, object?>? dic, string key) =>
        CalendarTime.TryParse(DicTools.GetValueString(dic, key), out var timestamp) ? timestamp : 0;
}
