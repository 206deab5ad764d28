namespace Tovin.Voice;

/// <summary>The clips that were made last. The one that came first goes first, however often it is played.</summary>
internal sealed class ClipCache
{
    public const int CacheLimit = 50;

    private readonly OrderedDictionary<string, Clip> _clips = [];

    public static string KeyOf(string voiceId, string kind, string text) => $"{voiceId}|{kind}|{text}";

    public Clip? Find(string key) => _clips.GetValueOrDefault(key);

    public void Store(string key, Clip clip)
    {
        if (_clips.TryAdd(key, clip) && _clips.Count > CacheLimit)
            _clips.RemoveAt(0);
    }

    public void RemoveVoice(string voiceId)
    {
        foreach (var key in _clips.Keys.Where(key => key.StartsWith(voiceId + "|", StringComparison.Ordinal)).ToList())
            _clips.Remove(key);
    }

    public void Clear() => _clips.Clear();
}
