namespace Tovin.Voice;

/// <summary>The voices that the server renders, and who speaks when a voice fails.</summary>
public sealed partial class TovinTTSService
{
    /// <summary>The preference that says who speaks when a voice fails: <see cref="SystemFallback"/>, or <see cref="LocalFallback"/> and an id.</summary>
    public const string FallbackKey = "tts_voice_fallback";

    public const string SystemFallback = "os";
    public const string LocalFallback = "local:";

    private static readonly int[] BackoffSeconds = [5, 15, 45];
    private static readonly TimeSpan DegradedTime = TimeSpan.FromMinutes(5);

    /// <summary>Somebody is waiting to be heard: after this another voice speaks, and what the server still sends is kept for the next time.</summary>
    private static readonly TimeSpan ServerPatience = TimeSpan.FromSeconds(2);

    private EdgeMp3Cache? _edgeCache;
    private DateTime _edgeDegradedUntil = DateTime.MinValue;

    private EdgeMp3Cache EdgeCache => _edgeCache ?? throw new InvalidOperationException("The speech service has not started");

    public static bool IsOnline() => Connection.current.isReachable;

    /// <summary>A server that cannot render is left alone for some minutes.</summary>
    public bool IsEdgeDegraded() => Clock.UtcNow < _edgeDegradedUntil;

    /// <summary>Takes a server voice of the manifest into the list; any other voice, and a known one, is ignored.</summary>
    public void RegisterEdgeVoice(VoiceCatalog.ManifestVoice? voice)
    {
        if (voice == null || !VoiceFiles.IsUsableId(voice.id) || VoiceCatalog.ResolveEngine(voice) != VoiceCatalog.EngineEdge || Find(voice.id) != null)
            return;
        _voices.Add(new TTSVoiceEntry
        {
            id = voice.id,
            backend = TTSBackend.Edge,
            displayIndex = voice.displayIndex,
            gender = ParseGender(voice.gender),
            language = voice.languageCode.ToLowerInvariant(),
            renderUrl = voice.renderUrl,
        });
        onVoicesChanged.Raise();
    }

    /// <summary>Empties the caches of spoken sentences, which do not know whose words they hold.</summary>
    public async Task ForgetWhatWasSaidAsync()
    {
        await StartAsync();
        _clipCache.Clear();
        await Task.WhenAll(Task.Run(EdgeCache.Clear), Task.Run(CrossPlatformTTS.ClearCache));
    }

    private static async Task<bool> IsLateAsync(Task making) => await Task.WhenAny(making, Task.Delay(ServerPatience, Clock.provider)) != making;

    private static async Task<Clip?> LoadMp3ClipAsync(byte[] mp3)
    {
        try
        {
            return await Task.Run(() => new Clip(mp3));
        }
        catch (FormatException error)
        {
            AppLog.Warning("[TTS Edge] MP3 load failed: " + error.Message);
            return null;
        }
    }

    private async Task<Clip?> MakeEdgeClipAsync(TTSVoiceEntry entry, string text, CancellationToken unwanted)
    {
        if (!entry.HasVoiceData || !IsOnline() || IsEdgeDegraded())
            return null;
        var key = ClipCache.KeyOf(entry.id, "edge", text);
        if (_clipCache.Find(key) is { } known)
            return known;
        if (await Task.Run(() => EdgeCache.TryGet(entry.id, text, out var mp3) ? mp3 : null) is { } stored)
        {
            if (await LoadMp3ClipAsync(stored) is { } storedClip)
                return StoreInCache(entry, key, storedClip);
            await Task.Run(() => EdgeCache.Remove(entry.id, text));
        }
        if (await SynthesizeEdgeAsync(entry, text, unwanted) is not { } rendered || await LoadMp3ClipAsync(rendered) is not { } clip)
            return null;
        await Task.Run(() => EdgeCache.Put(entry.id, text, rendered));
        return StoreInCache(entry, key, clip);
    }

    /// <summary>The MP3 of a text; none when another voice has to speak.</summary>
    private async Task<byte[]?> SynthesizeEdgeAsync(TTSVoiceEntry entry, string text, CancellationToken unwanted)
    {
        var (backoffs, hasTimedOut) = (0, false);
        while (true)
        {
            unwanted.ThrowIfCancellationRequested();
            var call = new WebServiceApiTTSEdgeRender(entry.renderUrl, text);
            if (await call.ReadAsync(_lifetime.closing) is { Length: > 0 } mp3)
                return mp3;
            switch (call.statusCode)
            {
                case 408 when !hasTimedOut:
                    hasTimedOut = true;
                    break;
                case 429 when backoffs < BackoffSeconds.Length:
                    var seconds = BackoffSeconds[backoffs++];
                    AppLog.Warning($"[TTS Edge] 429 — backoff {seconds}s before retry ({backoffs}/{BackoffSeconds.Length})");
                    await Task.Delay(TimeSpan.FromSeconds(seconds), Clock.provider, unwanted);
                    break;
                case 408 or 429:
                    return null;
                default:
                    NoteRefusal(call.statusCode, entry.id);
                    return null;
            }
        }
    }

    private void NoteRefusal(int status, string id)
    {
        var cannotRender = status is 200 or 500 or 502 or 503;
        if (cannotRender)
            _edgeDegradedUntil = Clock.UtcNow + DegradedTime;
        AppLog.Warning("[TTS Edge] " + status switch
        {
            _ when cannotRender => $"{status} — marking Edge degraded until {_edgeDegradedUntil:HH:mm:ss}",
            400 => $"400 text too long for {id}",
            401 or 403 => $"{status} for {id} after refresh — falling back",
            404 => $"404 voice {id} unknown — manifest may be stale",
            _ => $"unhandled code {status} for {id} — falling back",
        });
    }

    private async Task<Clip?> MakeFallbackClipAsync(TTSVoiceEntry? failed, string text, CancellationToken unwanted)
    {
        var language = failed is { language: not "" } ? failed.language : GetCurrentLanguageTag();
        foreach (var entry in ListFallbacks(failed, language))
        {
            if (await (entry == null ? MakeSystemClipAsync(text, language, unwanted) : MakeClipAsync(entry, text, unwanted)) is { } clip)
                return clip;
        }
        AppLog.Warning("[TTS Edge] no usable fallback voice available — giving up");
        return null;
    }

    /// <summary>
    /// Who is tried, each once: the user's choice, the offline voices of the language, the system's voice (which stands in the list as none),
    /// the other offline voices, which are hard to understand, and at last a server voice, unless it was one that failed.
    /// </summary>
    private List<TTSVoiceEntry?> ListFallbacks(TTSVoiceEntry? failed, string language)
    {
        var choice = PlayerPrefs.GetString(FallbackKey);
        var others = InLanguageFirst(language).Where(voice => voice != failed && voice.HasVoiceData).ToList();
        List<TTSVoiceEntry?> chosen = choice == SystemFallback ? [null] : [.. others.Where(voice => choice == LocalFallback + voice.id)];
        var server = others.Where(voice => voice.isRemote && failed is not { isRemote: true }).Take(1);
        var offline = others.FindAll(voice => !voice.isRemote);
        return [.. chosen.Concat(offline.Where(voice => voice.language == language)).Append(null).Concat(offline).Concat(server).Distinct()];
    }

    private async Task<Clip?> MakeSystemClipAsync(string text, string language, CancellationToken unwanted)
    {
        var key = ClipCache.KeyOf("", language, text);
        var clip = _clipCache.Find(key) ?? await CrossPlatformTTS.RenderAsync(text, language == "en" ? "en-GB" : null, cancellation: unwanted);
        if (clip != null)
            _clipCache.Store(key, clip);
        return clip;
    }
}
