namespace Tovin.Voice;

/// <summary>Speaks texts: keeps the list of voices and the clips that they have made. When a voice fails, another one takes over.</summary>
public sealed partial class TovinTTSService
{
    /// <summary>The text id of the sample sentence.</summary>
    public const string ChoiceTextKey = "PopupVoices_ChoiceText";

    /// <summary>The preference with the id of the chosen voice.</summary>
    public const string VoiceKey = "tts_voice";

    private readonly Lifetime _lifetime;
    private readonly List<TTSVoiceEntry> _voices = [];
    private readonly ClipCache _clipCache = new();
    private readonly TTSManager _ttsManager = new(() => PackagedFiles.Open("Voices/cmudict.txt.gz"));
    private CancellationTokenSource _nextStop = new();

    public TovinTTSService(Lifetime lifetime)
    {
        instance = this;
        _lifetime = lifetime;
        PiperPhonemiserRegistry.Register("fr", new FrenchPhonemiser());
        lifetime.OnEnd(End);
    }

    public static TovinTTSService? instance { get; private set; }

    /// <summary>Empty while the user has not chosen.</summary>
    public static string chosenVoiceId => PlayerPrefs.GetString(VoiceKey);

    /// <summary>Downloaded voices are here once <see cref="StartAsync"/> has ended; those of the server come when it answers.</summary>
    public IReadOnlyList<TTSVoiceEntry> voices => _voices;

    /// <summary>Raised when a voice has come, gone or been replaced.</summary>
    public Signal onVoicesChanged { get; } = new();

    public bool isReady => _starting is { IsCompleted: true };

    /// <summary>Whether an offline voice is being computed just now, not whether one is heard.</summary>
    public bool isSpeaking => _ttsManager.IsBusy();

    /// <summary>"fr" for both kinds of French.</summary>
    public static string GetCurrentLanguageTag() => L.CurrentLanguage.m_sLanguageISO6391.ToLowerInvariant() switch
    {
        "" => "en",
        "ru" => "fr",
        var code => code,
    };

    /// <summary>The name of a voice that has none of its own.</summary>
    public static string BuildLabel(Gender gender, int displayIndex)
    {
        var label = L.Get(gender switch
        {
            Gender.Female => "TTS_Voice_Femme",
            Gender.Neutral => "TTS_Voice_Neutre",
            _ => "TTS_Voice_Homme",
        });
        return displayIndex > 0 ? $"{label} {displayIndex}" : label;
    }

    public string GetDisplayLabel(TTSVoiceEntry? entry) =>
        entry == null ? "" : entry.displayKey != "" ? L.Get(entry.displayKey) : BuildLabel(entry.gender, entry.displayIndex);

    /// <summary>For an empty or unknown id the first voice of the program's language, else the first of all or none.</summary>
    public TTSVoiceEntry? GetVoiceById(string? id) => Find(id) ?? InLanguageFirst(GetCurrentLanguageTag()).FirstOrDefault();

    /// <summary>
    /// Speaks, and ends when the target is silent again. Call <see cref="Stop"/> first to cut off what is being said.
    /// Whatever happens, <paramref name="onSynthesisDone"/> and then <paramref name="onDone"/> are called once each,
    /// unless the target's owner closes: that cancels the task.
    /// </summary>
    public async Task SpeakAsync(string? text, string? voiceId, Source? target, Action? onDone = null, Action? onSynthesisDone = null)
    {
        if (target == null || string.IsNullOrWhiteSpace(text))
        {
            onSynthesisDone?.Invoke();
            onDone?.Invoke();
            return;
        }
        AudioVolumes.Bind(target, AudioVolumes.Channel.Voice);
        using var unwanted = CancellationTokenSource.CreateLinkedTokenSource(_nextStop.Token, target.closing);
        var clip = await MakeClipUnlessStoppedAsync(text, voiceId, unwanted.Token);
        target.closing.ThrowIfCancellationRequested();
        onSynthesisDone?.Invoke();
        if (!unwanted.IsCancellationRequested)
            await PlayAsync(clip, target, unwanted.Token);
        target.closing.ThrowIfCancellationRequested();
        onDone?.Invoke();
    }

    /// <summary>Cuts off what is being said or about to be.</summary>
    public void Stop()
    {
        var stop = _nextStop;
        _nextStop = new();
        stop.Cancel();
    }

    private static async Task PlayAsync(Clip? clip, Source target, CancellationToken unwanted)
    {
        if (clip == null)
        {
            AppManager.instance?.popupManager.Tell(null, L.Get("TTS_NoVoice"));
            return;
        }
        (target.clip, target.onUnheard) = (clip, NoLoudspeaker.Tell);
        using var cutOff = unwanted.Register(target.Stop);
        await target.PlayAsync();
    }

    private TTSVoiceEntry? Find(string? id) => _voices.Find(voice => voice.id == id);

    private IEnumerable<TTSVoiceEntry> InLanguageFirst(string language) => _voices.OrderBy(voice => voice.language != language);

    private async Task<Clip?> MakeClipUnlessStoppedAsync(string text, string? voiceId, CancellationToken unwanted)
    {
        try
        {
            await WaitForVoiceAsync(voiceId).WaitAsync(unwanted);
            var entry = GetVoiceById(voiceId);
            if (entry == null)
                AppLog.Warning($"[TovinTTSService] No voice for id '{voiceId}'");
            var making = entry == null ? Task.FromResult<Clip?>(null) : MakeClipAsync(entry, text, unwanted);
            if (entry is { isRemote: true } && await IsLateAsync(making))
                return await MakeFallbackClipAsync(entry, text, unwanted) ?? await making;
            return await making ?? await MakeFallbackClipAsync(entry, text, unwanted);
        }
        catch (OperationCanceledException) when (unwanted.IsCancellationRequested)
        {
            return null;
        }
    }

    /// <summary>A stop ends the wait at once; what is under way is still finished and kept for the next time.</summary>
    private Task<Clip?> MakeClipAsync(TTSVoiceEntry entry, string text, CancellationToken unwanted)
    {
        unwanted.ThrowIfCancellationRequested();
        return (entry.isRemote ? MakeEdgeClipAsync(entry, text, unwanted) : MakeOfflineClipAsync(entry, text)).WaitAsync(unwanted);
    }

    private async Task<Clip?> MakeOfflineClipAsync(TTSVoiceEntry entry, string text)
    {
        var key = ClipCache.KeyOf(entry.id, GetCurrentLanguageTag(), text);
        if (_clipCache.Find(key) is { } known)
            return known;
        try
        {
            if (await StartSynthesis(entry, text) is { frames: > 0 } clip)
                return StoreInCache(entry, key, clip);
            AppLog.Warning("[TovinTTSService] Synthesis failed: ");
        }
        catch (Exception error) // a model can fail in any way, and another voice is still to speak
        {
            AppLog.Warning("[TovinTTSService] Synthesis failed: " + error.GetBaseException().Message);
        }
        return null;
    }

    private Task<Clip?> StartSynthesis(TTSVoiceEntry entry, string text)
    {
        if (entry.piperVoice is { } voice)
            return _ttsManager.TextToSpeechPiper(text, voice.id, voice.onnxPath, voice.numSpeakers, voice.GetOrLoadConfig(), entry.speakerId);
        AppLog.Warning($"[TTS] Kokoro inference not yet wired (voice {entry.id}). Skipping synthesis.");
        return Task.FromResult<Clip?>(null);
    }

    /// <summary>What a voice has made that was replaced meanwhile is not kept: it would pass for the new one's.</summary>
    private Clip StoreInCache(TTSVoiceEntry entry, string key, Clip clip)
    {
        if (_voices.Contains(entry))
            _clipCache.Store(key, clip);
        return clip;
    }

    private void End()
    {
        Stop();
        if (instance == this)
            instance = null;
        _edgeCache?.Flush();
        _clipCache.Clear();
        _ttsManager.Dispose();
    }
}
