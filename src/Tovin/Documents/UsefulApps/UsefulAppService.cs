namespace Tovin.Documents;

/// <summary>The recommended apps of all themes. They are the same for everybody, so the list outlasts a sign-out.</summary>
public sealed class UsefulAppService
{
    public const int TTL_SECONDS = 300;
    public const int ERROR_RETRY_SECONDS = 60;
    public const string Platform = "android";

    private Dictionary<string, List<Item>>? _widgets;
    private DateTime _nextFetchAt;
    private Task _fetching = Task.CompletedTask;

    public sealed record Item(string name, string descriptionFr, string descriptionEn, string iconUrl, string url);

    /// <summary>The server has sent a list.</summary>
    public Signal onChanged { get; } = new();

    public static string Description(Item item) =>
        item.descriptionFr == "" || L.CurrentLanguage.m_sLanguageISO6391 == "en" && item.descriptionEn != "" ? item.descriptionEn : item.descriptionFr;

    /// <summary>False until the server has answered once.</summary>
    public bool TryGet(string widget, out List<Item> items)
    {
        items = _widgets?.GetValueOrDefault(widget) ?? [];
        return _widgets != null;
    }

    /// <summary>Asks the server, unless it is being asked, has answered lately, or has just failed.</summary>
    public Task RefreshAsync() => Clock.UtcNow >= _nextFetchAt ? RefreshNowAsync() : _fetching;

    /// <summary>Asks the server, unless it is being asked.</summary>
    public Task RefreshNowAsync() => _fetching.IsCompleted ? _fetching = FetchAsync() : _fetching;

    private async Task FetchAsync()
    {
        var widgets = await new WebServiceApiUsefulApps(Platform).ReadAsync();
        _nextFetchAt = Clock.UtcNow.AddSeconds(widgets != null ? TTL_SECONDS : ERROR_RETRY_SECONDS);
        if (widgets == null)
            return;
        _widgets = widgets;
        onChanged.Raise();
    }
}

/// <summary>Lists the recommended apps by theme.</summary>
public sealed class WebServiceApiUsefulApps(string platform) : WebServiceBase<Dictionary<string, List<UsefulAppService.Item>>>(
    RequestType.GET, $"/api/useful-apps?platform={platform}", Answer.Object(Parse))
{
    protected override TimeSpan timeOut => TimeSpan.FromSeconds(10);

    private static Dictionary<string, List<UsefulAppService.Item>> Parse(Dictionary<string, object?> answer) => answer.NeedObject("widgets").ToDictionary(
        theme => theme.Key,
        theme => (theme.Value as List<object?> ?? []).OfType<Dictionary<string, object?>>().Select(ReadItem).Where(item => item.url != "").ToList());

    private static UsefulAppService.Item ReadItem(Dictionary<string, object?> data)
    {
        var icon = Text("icon_url");
        var iconUrl = icon is "" or ['/', ..] || DocumentAddress.HasWebScheme(icon) ? icon : "/" + icon;
        return new(Text("name"), Text("description_fr"), Text("description_en"), iconUrl, Text("url"));

        string Text(string key) => DicTools.GetValueString(data, key) ?? "";
    }
}
