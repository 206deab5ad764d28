namespace Tovin.Wellbeing;

/// <summary>Has the garden worked out with the settings as they are now. An answer without a score must not dry it out.</summary>
public sealed class WebServiceApiGardenState() : WebServiceApiBase<GardenState>(RequestType.GET, $"/wellness/garden/state", Answer.Object(
    dic => DicTools.GetValue(dic, GardenState.KEY_SCORE_NOTE) != null ? new GardenState(dic) : throw new FormatException("The score is missing")));

/// <summary>Reads how the garden is scored. An answer without weights must not pass for a garden with every criterion off.</summary>
public sealed class WebServiceApiGardenSettingsGet() : WebServiceApiBase<GardenSettings>(RequestType.GET, $"/wellness/garden/settings", Answer.Object(
    dic => dic.ContainsKey(GardenSettings.KEY_CRITERIA_WEIGHTS) ? new GardenSettings(dic) : throw new FormatException("The weights are missing")));

/// <summary>Saves how the garden is scored.</summary>
public sealed class WebServiceApiGardenSettingsPut(GardenSettings settings)
    : WebServiceApiBase(RequestType.PUT, $"/wellness/garden/settings", settings.ToApiDict());

/// <summary>Lists the criteria, which come bare or as the items of an object.</summary>
public sealed class WebServiceApiCriteriaCatalog() : WebServiceApiBase<CriterionCatalog>(
    RequestType.GET, $"/wellness/criteria", json => json is List<object?> list ? new(list) : new(json as Dictionary<string, object?>));
