namespace Tovin.Wellbeing;

/// <summary>Reads the report of the period around a day.</summary>
public sealed class WebServiceApiWellnessSummary : WebServiceApiBase<WellnessSummary>
{
    /// <param name="activityGrouping">"tag" or "category".</param>
    public WebServiceApiWellnessSummary(DateTime date, string period, string? activityGrouping = null)
        : base(RequestType.GET, $"/wellness/summary?date={date:yyyy-MM-dd}&period={period}", Answer.Object(Read)) =>
        AddQuery("activity_grouping", activityGrouping);

    private static WellnessSummary Read(Dictionary<string, object?> record) =>
        record.ContainsKey(WellnessSummary.KEY_INDICATORS) ? new(record) : throw new FormatException("The indicators are missing");
}

/// <summary>Reads one indicator of the period around a day.</summary>
public sealed class WebServiceApiWellnessIndicator(string name, string period, DateTime anchor) : WebServiceApiBase<WellnessIndicator>(
    RequestType.GET, $"/wellness/indicator/{name}?period={period}&anchor={anchor:yyyy-MM-dd}", Answer.Object(record => new WellnessIndicator(record, name)));

/// <summary>Reads to which indicators the user consents.</summary>
public sealed class WebServiceApiWellnessConsentGet()
    : WebServiceApiBase<WellnessConsent>(RequestType.GET, $"/wellness/consent", Answer.Object(WellnessConsent.Read));

/// <summary>Gives or withdraws the consent to the named indicators.</summary>
public sealed class WebServiceApiWellnessConsentPatch(Dictionary<string, bool> diff)
    : WebServiceApiBase(RequestType.PATCH, $"/wellness/consent", diff.ToDictionary(flag => flag.Key, object? (flag) => flag.Value));

/// <summary>Reads which indicators are shown.</summary>
public sealed class WebServiceApiWellnessDisplayPrefs()
    : WebServiceApiBase<WellnessDisplayPrefs>(RequestType.GET, $"/wellness/display-prefs", Answer.Object(record => new WellnessDisplayPrefs(record)));
