namespace Tovin.Server;

/// <summary>The start-up configuration that the server gives before anybody signs in.</summary>
public sealed class ConfigManager
{
    /// <summary>Raised with the first answer, and when a later one differs.</summary>
    public Signal onFeaturesUpdated { get; } = new();

    public ConfigFeatures features { get; private set; } = new(null);

    public ConfigMessages messages { get; private set; } = new(null);

    /// <summary>None before the first answer.</summary>
    public ConfigMobile? mobile { get; private set; }

    public void Update(StartupConfig config)
    {
        var isNew = mobile == null || features != config.features;
        (features, messages, mobile) = config;
        if (isNew)
            onFeaturesUpdated.Raise();
    }
}

/// <summary>What the server switches on; a missing flag is off.</summary>
public sealed record ConfigFeatures
{
    public ConfigFeatures(Dictionary<string, object?>? data)
    {
        HasVisualSettings = DicTools.GetValueBool(data, "visual_settings");
        HasAgendaMonthView = DicTools.GetValueBool(data, "agenda_month_view");
        HasAgendaYearView = DicTools.GetValueBool(data, "agenda_year_view");
        HasEventRecurrence = DicTools.GetValueBool(data, "event_recurrence");
        HasTodoListTemplates = DicTools.GetValueBool(data, "todo_list_templates");
        HasEstablishmentDocs = DicTools.GetValueBool(data, "establishment_docs");
    }

    public bool HasVisualSettings { get; }

    public bool HasAgendaMonthView { get; }

    public bool HasAgendaYearView { get; }

    public bool HasEventRecurrence { get; }

    public bool HasTodoListTemplates { get; }

    public bool HasEstablishmentDocs { get; }
}

/// <summary>The maintenance message; empty while the server is at work.</summary>
public sealed record ConfigMessages
{
    private readonly string _french;
    private readonly string _english;

    public ConfigMessages(Dictionary<string, object?>? data)
    {
        _french = DicTools.GetValueString(data, "maintenance_fr") ?? "";
        _english = DicTools.GetValueString(data, "maintenance_en") ?? "";
    }

    public string maintenance => L.CurrentLanguage.m_sLanguageISO6391 == "en" && _english != "" ? _english : _french != "" ? _french : _english;
}

/// <summary>Versions the server still speaks with, where to get a newer one, and the timetable address.</summary>
public sealed record ConfigMobile
{
    private const string ResourcePlaceholder = "<RESOURCE_ID>";

    /// <summary>The usual address of a university timetable; its host is a setting.</summary>
    private const string UsualTimetablePath =
        "/jsp/custom/modules/plannings/anonymous_cal.jsp?projectId=1&resources=<RESOURCE_ID>&calType=ical&firstDate=<YYYY-MM-DD>&lastDate=<YYYY-MM-DD>";

    public ConfigMobile(Dictionary<string, object?>? data)
    {
        MinVersion = DicTools.GetValueString(data, "min_version") ?? "";
        RecommendedVersion = DicTools.GetValueString(data, "recommended_version") ?? "";
        StoreUrl = DicTools.GetValueString(data, "store_url") ?? "";
        var template = DicTools.GetValueString(data, "ade_project_id") ?? "";
        AdeUrlTemplate = template.Contains(ResourcePlaceholder) ? template : "https://" + Settings.timetableHost + UsualTimetablePath;
    }

    public string MinVersion { get; }

    public string RecommendedVersion { get; }

    public string StoreUrl { get; }

    public string AdeUrlTemplate { get; }
}
