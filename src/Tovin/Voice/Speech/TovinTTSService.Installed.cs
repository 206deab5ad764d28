/*
 * Fills the voice list in two stages: the downloaded voices are in it before StartAsync ends, and
 * those of the server follow from a manifest request that nobody has to await. AddVoiceFromDisk
 * and ReloadVoiceFromDisk wait for that start, while RemoveVoice acts on the list as it stands.
 * Files are read on workers, so the list is looked at again after such a wait, since it may have
 * changed meanwhile. Samples are made last, and an entry that has left the list gets none.
 */
namespace Tovin.Voice;

/// <summary>How the list of voices is filled at the start, and follows what is downloaded and deleted.</summary>
public sealed partial class TovinTTSService
{
    private const string CacheWipeFlag = "tov.tts.cache_wiped_v2";

    /// <summary>So long a sentence waits for a voice that the manifest may still bring.</summary>
    private static readonly TimeSpan ManifestPatience = TimeSpan.FromSeconds(1);

    /// <summary>
    /// The folder also holds the "edge" folder of the server's clips, so wiping all of it takes
    /// both.
    /// </summary>
    private readonly VoiceSamples _samples = new(Path.Combine(AppPaths.data, "tts_cache"));
    /// <summary>
    /// Null until somebody asks for the start; afterwards every caller shares this one task, and
    /// isReady reads it.
    /// </summary>
    private Task? _starting;
    /// <summary>
    /// Completed from the beginning, so it needs no null check. LoadAsync puts the real request
    /// here before StartAsync ends, which is why WaitForVoiceAsync awaits the start first.
    /// </summary>
    private Task _manifest = Task.CompletedTask;

    public static string VoicesDir => VoiceFiles.folder;

    /// <summary>Ends when the downloaded voices are in the list. Only the first call does the work.</summary>
    public Task StartAsync() => _starting ??= LoadAsync();

    /// <summary>Takes a voice that has been downloaded into the list, and makes its sample.</summary>
    public async Task AddVoiceFromDisk(string? voiceId)
    {
        await StartAsync();
        // The list is asked twice: another call may have added the voice during the read, and the
        // id inside the meta file, which is the one that counts, may differ from the id passed in.
        if (Find(voiceId) != null || await ReadEntryAsync(voiceId, nameof(AddVoiceFromDisk)) is not { } entry || Find(entry.id) != null)
            return;
        _voices.Add(entry);
        // Raised before the sample is made, so that listeners need not wait for a synthesis.
        onVoicesChanged.Raise();
        await PreBakeForVoice(entry);
    }

    /// <summary>Lets a voice speak with its new files, in its old place in the list.</summary>
    public async Task ReloadVoiceFromDisk(string? voiceId)
    {
        await StartAsync();
        if (Find(voiceId) is not { } old)
        {
            await AddVoiceFromDisk(voiceId);
            return;
        }
        try
        {
            var entry = await ReadEntryAsync(voiceId, nameof(ReloadVoiceFromDisk));
            // The search is for the old object itself, not its id. If it was removed or replaced
            // during the read, the index is -1 and the newly read entry is dropped.
            if (entry == null || _voices.IndexOf(old) is not (>= 0 and var place))
                return;
            // The swap comes before the caches are emptied: StoreInCache then refuses a clip that
            // the old entry is still computing, which could otherwise slip in after the clean-up.
            _voices[place] = entry;
            await ForgetSoundOfAsync(old.id);
            onVoicesChanged.Raise();
            await PreBakeForVoice(entry);
        }
        catch (Exception error) when (VoiceFiles.IsFileFault(error))
        {
            AppLog.Error($"[TTS] ReloadVoiceFromDisk({voiceId}) failed: {error}");
        }
    }

    /// <summary>Takes a voice out of the list and deletes its files.</summary>
    public void RemoveVoice(string? voiceId)
    {
        if (Find(voiceId) is not { } entry)
            return;
        // Out of the list first, for the same reason: a clip finished later is no longer kept.
        _voices.Remove(entry);
        _lifetime.Run(() => ForgetSoundOfAsync(entry.id));
        if (!entry.isRemote)
            VoiceFiles.Delete(entry.id, entry.backend == TTSBackend.Kokoro);
        onVoicesChanged.Raise();
    }

    /// <summary>Reads files and parses a configuration, so it runs on a worker.</summary>
    private static TTSVoiceEntry? BuildRuntimeEntry(string metaPath)
    {
        // The id becomes part of the paths below, so it is checked before any is built.
        if (RuntimeVoiceMeta.Read(metaPath) is not { } meta || !VoiceFiles.IsUsableId(meta.id))
            return null;
        var stem = Path.Combine(Path.GetDirectoryName(metaPath)!, meta.id);
        // Stays null for any engine name but Kokoro's, compared without regard to case; a null
        // here leads to Piper below.
        var kokoro = !meta.engine.Equals(VoiceCatalog.EngineKokoro, StringComparison.OrdinalIgnoreCase) ? null : KokoroVoice.CreateFromDisk(
            VoiceFiles.GetKokoroModel(meta.id, meta), stem + VoiceFiles.VoicesBin, stem + VoiceFiles.Tokens, stem + VoiceFiles.EspeakData,
            meta.languageCode, meta.id);
        var piper = kokoro != null ? null : PiperVoice.CreateFromDisk(stem + VoiceFiles.Model, stem + VoiceFiles.Config, meta.languageCode, meta.id);
        // The configuration is asked for here so that a fault in it shows during loading, where
        // Load can leave the voice out.
        piper?.GetOrLoadConfig();
        return new TTSVoiceEntry
        {
            id = meta.id,
            backend = kokoro != null ? TTSBackend.Kokoro : TTSBackend.Piper,
            displayIndex = meta.displayIndex,
            gender = ParseGender(meta.gender),
            language = kokoro?.languageCode ?? piper!.languageCode,
            piperVoice = piper,
            kokoroVoice = kokoro,
            piperSpeakerId = meta.speakerId,
        };
    }

    /// <summary>
    /// Gives null for an unusable id, a missing meta file or one that BuildRuntimeEntry rejects.
    /// File faults go on to the caller; the purpose only serves the warning.
    /// </summary>
    private static async Task<TTSVoiceEntry?> ReadEntryAsync(string? voiceId, string purpose)
    {
        if (!VoiceFiles.IsUsableId(voiceId))
            return null;
        var meta = VoiceFiles.PathOf(voiceId + VoiceFiles.Meta);
        if (File.Exists(meta))
            return await Task.Run(() => BuildRuntimeEntry(meta));
        AppLog.Warning($"[TTS] {purpose}: missing meta for {voiceId}");
        return null;
    }

    private static List<TTSVoiceEntry> LoadRuntimeVoicesFromDisk(string folder)
    {
        try
        {
            // Sorted because the file system promises no order, and order matters: of two equal
            // ids the first stays, and GetVoiceById takes the first voice of a language.
            return Directory.Exists(folder) ? [.. Directory.GetFiles(folder, "*" + VoiceFiles.Meta).Order(StringComparer.Ordinal).SelectMany(Load)] : [];
        }
        catch (Exception error) when (VoiceFiles.IsFileFault(error))
        {
            AppLog.Warning("[TTS] LoadRuntimeVoicesFromDisk failed: " + error.Message);
            return [];
        }

        // Returns a finished list of one or none instead of yielding, so the reading happens
        // inside this try and a damaged voice costs only itself.
        static IEnumerable<TTSVoiceEntry> Load(string meta)
        {
            try
            {
                return BuildRuntimeEntry(meta) is { } entry ? [entry] : [];
            }
            catch (Exception error) when (VoiceFiles.IsFileFault(error))
            {
                AppLog.Warning($"[TTS] Skipping runtime voice {Path.GetFileName(meta)}: {error.Message}");
                return [];
            }
        }
    }

    private async Task LoadAsync()
    {
        await WipeTtsCacheOnce(); // before the server's cache opens, whose folder it takes too
        var (cache, folder) = (new EdgeMp3Cache(Path.Combine(_samples.folder, "edge")), VoicesDir);
        await Task.Run(cache.Init, _lifetime.closing);
        _edgeCache = cache;
        var installed = await Task.Run(() => LoadRuntimeVoicesFromDisk(folder), _lifetime.closing);
        // The token given to Task.Run only stops work that has not begun, so closing is checked
        // again before the list changes.
        _lifetime.closing.ThrowIfCancellationRequested();
        // Placed in front of voices registered earlier, so that a downloaded voice is preferred to
        // a server voice of the same language.
        _voices.InsertRange(0, [.. installed.DistinctBy(entry => entry.id).Where(entry => Find(entry.id) == null)]);
        onVoicesChanged.Raise();
        // Not awaited, so a slow server does not hold up the start.
        _manifest = LoadEdgeVoicesFromManifestAsync();
        _lifetime.Run(() => _manifest);
        _lifetime.Run(PreBakeChoiceText);
    }

    private async Task WipeTtsCacheOnce()
    {
        if (PlayerPrefs.GetInt(CacheWipeFlag) == 1)
            return;
        await Task.Run(_samples.WipeAll);
        // If the program closes during the wipe, the flag stays unset and the next start wipes
        // again.
        _lifetime.closing.ThrowIfCancellationRequested();
        PlayerPrefs.SetInt(CacheWipeFlag, 1);
        PlayerPrefs.Save();
    }

    private async Task LoadEdgeVoicesFromManifestAsync()
    {
        var catalog = new VoiceCatalog();
        if (await catalog.RefreshAsync(_lifetime.closing))
            catalog.manifest!.voices.ForEach(RegisterEdgeVoice);
    }

    /// <summary>
    /// Does not say whether the voice came; the caller looks it up again. A manifest that answers
    /// after 0.3 seconds is waited for, one that needs 3 seconds is left behind after 1.
    /// </summary>
    private async Task WaitForVoiceAsync(string? voiceId)
    {
        await StartAsync();
        var isKnown = string.IsNullOrEmpty(voiceId) ? _voices.Exists(voice => voice.language == GetCurrentLanguageTag()) : Find(voiceId) != null;
        if (!isKnown && !_manifest.IsCompleted)
            await Task.WhenAny(_manifest, Task.Delay(ManifestPatience, Clock.provider));
    }

    /// <summary>Drops the loaded model of a voice and all that it has said.</summary>
    private Task ForgetSoundOfAsync(string voiceId)
    {
        _clipCache.RemoveVoice(voiceId);
        return Task.WhenAll(_ttsManager.DropPiperSession(voiceId), Task.Run(() => _samples.WipeWavCacheFor(voiceId)));
    }

    private async Task PreBakeChoiceText()
    {
        // A copy, because the list may change during the awaits and that would break the
        // enumeration.
        foreach (var entry in _voices.Where(voice => !voice.isRemote).ToList())
            await PreBakeForVoice(entry);
    }

    /// <summary>Keeps the sample sentence ready, so that the first press on a voice is answered at once.</summary>
    private async Task PreBakeForVoice(TTSVoiceEntry entry)
    {
        var text = L.Get(entry.language, ChoiceTextKey);
        var (key, name) = (ClipCache.KeyOf(entry.id, entry.language, text), $"{entry.id}/{entry.language}");
        if (text.StartsWith("[[", StringComparison.Ordinal) || _clipCache.Find(key) != null || !IsWanted())
            return;
        try
        {
            // The file is tried first, as it spares a synthesis; null means missing, empty or
            // unreadable.
            if (await Task.Run(() => _samples.Read(entry.id, entry.language, text)) is { } stored)
            {
                StoreInCache(entry, key, stored);
                AppLog.Info("[TTS] Loaded cached WAV " + name);
            }
            else if (IsWanted() && await StartSynthesis(entry, text) is { frames: > 0 } clip && IsWanted())
            {
                StoreInCache(entry, key, clip);
                await Task.Run(() => _samples.Write(entry.id, entry.language, text, clip));
                AppLog.Info(FormattableString.Invariant($"[TTS] Pre-baked {name} ({clip.length:0.00}s)"));
            }
        }
        catch (Exception error) // one damaged model must not keep the others from their samples
        {
            AppLog.Warning($"[TTS] PreBake synth failed for {name}: {error.Message}");
        }

        // Compares the object, so after a reload the old entry is unwanted although its id is
        // still listed. Asked again after the synthesis, it keeps a deleted voice from leaving a
        // new file.
        bool IsWanted() => !_lifetime.hasEnded && _voices.Contains(entry);
    }
}
