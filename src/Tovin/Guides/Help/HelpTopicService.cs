using Tovin.Documents;

namespace Tovin.Guides;

/// <summary>Fetches the articles of the help and remembers them. They are the same for everybody, so they outlast a sign-out.</summary>
public sealed class HelpTopicService
{
    public const string BUBBLE_PREFIX = "HelpBubble_";
    public const string TITLE_SUFFIX = "_Title";
    public const int ERROR_RETRY_SECONDS = 60;
    public const int LIST_TTL_SECONDS = 1800;

    private readonly Dictionary<string, Entry> _cache = [];
    private readonly Dictionary<string, ListEntry> _listCache = [];

    /// <summary>The topic in the text id of a bubble's title; none when the id has another form.</summary>
    public static string? TopicFromTitleKey(string titleKey) =>
        titleKey.Length > BUBBLE_PREFIX.Length + TITLE_SUFFIX.Length
        && titleKey.StartsWith(BUBBLE_PREFIX, StringComparison.Ordinal) && titleKey.EndsWith(TITLE_SUFFIX, StringComparison.Ordinal)
            ? titleKey[BUBBLE_PREFIX.Length..^TITLE_SUFFIX.Length]
            : null;

    /// <summary>Whatever is no web address counts as a path on the server.</summary>
    public static string AbsoluteUrl(string? path) =>
        string.IsNullOrEmpty(path) ? "" : DocumentAddress.HasWebScheme(path) ? path : WebServiceBase.URL_BASE + (path[0] == '/' ? "" : "/") + path;

    public bool TryGetCachedList(string topic, out List<HelpTopic> topics)
    {
        var entry = _listCache.GetValueOrDefault(topic);
        topics = entry?.topics ?? [];
        return entry != null && IsWithin(entry.fetchedAt, entry.hasFailed ? ERROR_RETRY_SECONDS : LIST_TTL_SECONDS);
    }

    /// <summary>True with no article when the topic is known to have none.</summary>
    public bool TryGetCached(string topic, out HelpTopic? article)
    {
        var entry = _cache.GetValueOrDefault(topic);
        article = entry?.topic;
        return entry != null && (entry.failedAt is not { } failedAt || IsWithin(failedAt, ERROR_RETRY_SECONDS));
    }

    public bool ListFailed(string topic) => _listCache.GetValueOrDefault(topic) is { hasFailed: true };

    /// <summary>The next question reaches the server, however lately one has failed.</summary>
    public void ForgetList(string topic) => _listCache.Remove(topic);

    /// <summary>The articles of a topic. After a failure those that were known before, if any.</summary>
    public async Task<List<HelpTopic>> FetchListAsync(string topic, CancellationToken cancellation)
    {
        if (topic == "")
            return [];
        if (TryGetCachedList(topic, out var known))
            return known;
        var fetched = await new WebServiceApiHelpTopicArticles(topic).ReadAsync(cancellation);
        var topics = fetched ?? _listCache.GetValueOrDefault(topic)?.topics ?? [];
        _listCache[topic] = new(topics, Clock.provider.GetTimestamp(), hasFailed: fetched == null);
        return topics;
    }

    /// <summary>The first article of a topic. One that has none is not asked for again.</summary>
    public async Task<HelpTopic?> FetchAsync(string topic, CancellationToken cancellation)
    {
        if (TryGetCached(topic, out var known))
            return known;
        var call = new WebServiceApiHelpTopic(topic);
        var article = await call.ReadAsync(cancellation);
        _cache[topic] = new(article, article != null || call.errorCode == 404 ? null : Clock.provider.GetTimestamp());
        return article;
    }

    private static bool IsWithin(long since, int seconds) => Clock.provider.GetElapsedTime(since).TotalSeconds <= seconds;

    private sealed record Entry(HelpTopic? topic, long? failedAt);

    private sealed record ListEntry(List<HelpTopic> topics, long fetchedAt, bool hasFailed);
}
