namespace Tovin.Guides;

/// <summary>The guides of the server, and which of them have been seen. Both belong to the computer, whoever is signed in.</summary>
public sealed class AppGuideService
{
    public const int TTL_SECONDS = 300;
    public const int ERROR_RETRY_SECONDS = 60;
    public const bool DRAFTS = true;

    private const string SeenPrefix = "guide_seen_";

    private DateTime _nextFetchAt;
    private Task _fetching = Task.CompletedTask;

    /// <summary>The guides are written in French only.</summary>
    public static bool languageSupported => L.CurrentLanguage.m_sLanguageISO6391 != "en";

    /// <summary>None until the server has answered once.</summary>
    public IReadOnlyList<AppGuide>? guides { get; private set; }

    public static bool IsSeen(string id) => PlayerPrefs.GetInt(SeenPrefix + id) == 1;

    public static void MarkSeen(string id) => SetSeen(id, true);

    public static void SetSeen(string id, bool seen)
    {
        if (seen)
            PlayerPrefs.SetInt(SeenPrefix + id, 1);
        else
            PlayerPrefs.DeleteKey(SeenPrefix + id);
        PlayerPrefsExt.SetDirty();
    }

    /// <summary>The first guide of a screen or popup that has not been seen.</summary>
    public AppGuide? NextFor(string trigger) => guides?.FirstOrDefault(guide => guide.triggers.Contains(trigger) && !IsSeen(guide.id));

    /// <summary>The first guide of a screen or popup, seen or not.</summary>
    public AppGuide? Find(string trigger) => guides?.FirstOrDefault(guide => guide.triggers.Contains(trigger));

    /// <summary>Asks the server, unless it is being asked, has answered lately, or has just failed. A failure leaves the older list.</summary>
    public Task RefreshAsync() => Clock.UtcNow >= _nextFetchAt ? FetchAsync() : _fetching;

    /// <summary>Asks at once, for a user who wants to try again.</summary>
    public Task FetchAsync() => _fetching.IsCompleted ? _fetching = AskServerAsync() : _fetching;

    private async Task AskServerAsync()
    {
        var fetched = await new WebServiceApiAppGuides(DRAFTS).ReadAsync();
        _nextFetchAt = Clock.UtcNow.AddSeconds(fetched != null ? TTL_SECONDS : ERROR_RETRY_SECONDS);
        guides = fetched ?? guides;
    }
}

/// <summary>Lists the guides, in the order in which those of one screen are played.</summary>
public sealed class WebServiceApiAppGuides(bool drafts) : WebServiceBase<List<AppGuide>>(
    RequestType.GET, $"/api/app-guides?drafts={(drafts ? 1 : 0)}", Answer.Object(Parse))
{
    protected override TimeSpan timeOut => TimeSpan.FromSeconds(10);

    private static List<AppGuide> Parse(Dictionary<string, object?> answer) =>
        DicTools.GetValue(answer, "items") is List<object?> items
            ? [.. items.Select(item => AppGuide.FromDic(item as Dictionary<string, object?>)).OfType<AppGuide>()]
            : throw new FormatException("no items");
}
