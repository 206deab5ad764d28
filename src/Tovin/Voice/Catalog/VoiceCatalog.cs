/*
 * Keeps the list of voices on offer and works out how each stands on this computer. RefreshAsync
 * fills manifest from the server, the cached copy or the packaged one, and BuildEntries then
 * filters that list and asks ResolveStatus about each voice. The status comes from the files on
 * disk and the stored RuntimeVoiceMeta, read afresh at each call, so entries built before a
 * download do not change with it. Faults in reading a note or the cache are logged and treated as
 * if nothing were there.
 */
using System.Text;
using System.Text.Json;

namespace Tovin.Voice;

/// <summary>The voices that the server offers, and which of them are on this computer.</summary>
public sealed class VoiceCatalog
{
    public const string EnginePiper = "piper";
    public const string EngineKokoro = "kokoro";
    public const string EngineEdge = "edge";

    /// <summary>
    /// Written by TakeAnswer after a readable answer, and read only when the server gives none.
    /// </summary>
    private readonly string _cachePath = Path.Combine(AppPaths.data, "voices_manifest_cache.json");

    public enum Status
    {
        Available = 0,
        Downloaded = 1,
        Updatable = 2,
    }

    /// <summary>None before the first refresh.</summary>
    public Manifest? manifest { get; private set; }

    public bool isFetching { get; private set; }

    /// <summary>
    /// False as long as there is no AppManager instance, so Kokoro voices stay out of BuildEntries
    /// until then.
    /// </summary>
    public static bool IsDeveloper => !AppManager.IS_QUARN_BUILD && AppManager.instance?.userManager.IsDeveloper == true;

    /// <summary>
    /// A manifest entry without an engine counts as Piper. Others are put in lower case because the
    /// engine constants are compared exactly: "Kokoro" becomes "kokoro".
    /// </summary>
    public static string ResolveEngine(ManifestVoice voice) => voice.engine == "" ? EnginePiper : voice.engine.ToLowerInvariant();

    public static bool IsRemoteEngine(string engine) => engine == EngineEdge;

    /// <summary>
    /// A remote voice needs no files and so counts as downloaded. For others the note must exist
    /// first, then every file that the engine needs, and only then do checksums decide between
    /// Downloaded and Updatable.
    /// </summary>
    public static Status ResolveStatus(ManifestVoice voice)
    {
        var engine = ResolveEngine(voice);
        if (IsRemoteEngine(engine))
            return Status.Downloaded;
        var stem = VoiceFiles.PathOf(voice.id);
        if (!File.Exists(stem + VoiceFiles.Meta))
            return Status.Available;
        // A note that exists but cannot be read gives null here. The voice is then not Available
        // but, if its files are there and the manifest declares a checksum, Updatable.
        var (stored, declared) = (ReadMeta(stem + VoiceFiles.Meta), RuntimeVoiceMeta.Of(voice));
        if (engine != EngineKokoro)
        {
            var hasBoth = File.Exists(stem + VoiceFiles.Model) && File.Exists(stem + VoiceFiles.Config);
            return hasBoth ? CompareSha(stored?.onnxSha256, declared.onnxSha256) : Status.Available;
        }
        // The model's file name depends on the note, as a Kokoro voice may come with either of two
        // models.
        var isWhole = File.Exists(VoiceFiles.GetKokoroModel(voice.id, stored)) && File.Exists(stem + VoiceFiles.VoicesBin)
            && File.Exists(stem + VoiceFiles.Tokens) && Directory.Exists(stem + VoiceFiles.EspeakData);
        return isWhole ? CompareSha(stored?.modelSha256, declared.modelSha256) : Status.Available;
    }

    /// <summary>Takes the server's manifest, else the last good one, else the one that came with the program. False while another refresh runs.</summary>
    public async Task<bool> RefreshAsync(CancellationToken cancellation = default)
    {
        // Nothing is awaited between this check and the assignment, so a second call from the same
        // thread cannot slip in between. Callers on several threads would need a lock.
        if (isFetching)
            return false;
        isFetching = true;
        try
        {
            var call = new WebServiceVoiceManifest();
            var answer = await call.ReadAsync(cancellation);
            if (answer == null)
                AppLog.Warning($"[VoiceCatalog] Remote fetch failed: {call.error ?? $"HTTP {call.statusCode}"}");
            // Each source is tried only if the one before gave null; an answer that cannot be
            // parsed counts as none. The work involves the disk and so runs off the caller's
            // thread.
            var found = await Task.Run(() => TakeAnswer(answer) ?? ReadCached() ?? Parse(PackagedFiles.Read("Voices/voices_manifest.json")), cancellation);
            // Checked before manifest is assigned, so a cancelled refresh leaves the former list
            // standing.
            cancellation.ThrowIfCancellationRequested();
            // When no source can be read, the former list stays and the result is false.
            manifest = found ?? manifest;
            return found != null;
        }
        finally
        {
            isFetching = false;
        }
    }

    /// <summary>The voices that can be offered here, in the server's order and with their status at this moment.</summary>
    public List<CatalogEntry> BuildEntries() =>
    [
        .. from voice in manifest?.voices.DistinctBy(voice => voice.id) ?? []
           let engine = ResolveEngine(voice)
           where VoiceFiles.IsUsableId(voice.id) && (engine != EngineKokoro || IsDeveloper) && (IsRemoteEngine(engine) || TTSManager.isSupported)
           select new CatalogEntry(voice, ResolveStatus(voice), voice.files.Aggregate(0L, (sum, file) => unchecked(sum + file.size))),
    ];

    /// <summary>
    /// An empty declared checksum leaves nothing to compare, so the voice counts as current. If one
    /// is declared and none is stored, it is Updatable.
    /// </summary>
    private static Status CompareSha(string? stored, string declared) =>
        declared == "" || declared.Equals(stored, StringComparison.OrdinalIgnoreCase) ? Status.Downloaded : Status.Updatable;

    private static RuntimeVoiceMeta? ReadMeta(string path)
    {
        try
        {
            return RuntimeVoiceMeta.Read(path);
        }
        catch (Exception error) when (VoiceFiles.IsFileFault(error))
        {
            AppLog.Warning($"[VoiceCatalog] ReadStoredSha {path}: {error.Message}");
            return null;
        }
    }

    /// <summary>None for a document without a list of voices.</summary>
    private static Manifest? Parse(byte[] document)
    {
        try
        {
            // The type says voices is not null, but a JSON document can still leave it out, hence
            // the check. Null entries in the list are dropped, so later code can use each voice
            // without asking. The exception is caught just below, to share its log line.
            return VoiceJson.Read<Manifest>(Encoding.UTF8.GetString(document)) is { voices: not null } read
                ? read with { voices = [.. read.voices.OfType<ManifestVoice>()] }
                : throw new JsonException("No list of voices");
        }
        catch (JsonException error)
        {
            AppLog.Warning("[VoiceCatalog] The manifest cannot be read: " + error.Message);
            return null;
        }
    }

    /// <summary>Keeps only what could be read, so that one bad answer does not spoil the copy.</summary>
    private Manifest? TakeAnswer(byte[]? answer)
    {
        // Parsing comes before writing, which keeps an unreadable answer from replacing a good
        // cache.
        if (answer == null || Parse(answer) is not { } read)
            return null;
        try
        {
            SafeFile.Write(_cachePath, Encoding.UTF8.GetString(answer));
        }
        catch (Exception error) when (VoiceFiles.IsFileFault(error))
        {
            // The answer is still used when it could not be stored; only the next start without a
            // server has less to fall back on.
            AppLog.Warning("[VoiceCatalog] cache write failed: " + error.Message);
        }
        return read;
    }

    private Manifest? ReadCached()
    {
        try
        {
            return File.Exists(_cachePath) ? Parse(File.ReadAllBytes(_cachePath)) : null;
        }
        catch (Exception error) when (VoiceFiles.IsFileFault(error))
        {
            AppLog.Warning("[VoiceCatalog] cache read failed: " + error.Message);
            return null;
        }
    }

    public sealed record Manifest(List<ManifestVoice> voices, int version = 0, string lastUpdated = "");

    /// <summary>A voice to download, which has files, or one that the server speaks, which has an address for that.</summary>
    public sealed record ManifestVoice(
        string id = "",
        int displayIndex = 0,
        string gender = "",
        string languageCode = "",
        string speakerId = "",
        string license = "",
        string engine = "",
        string renderUrl = "")
    {
        /// <summary>
        /// A null list in the JSON becomes an empty one and null entries are removed, so FindFile
        /// and the sums over sizes need no null checks.
        /// </summary>
        public List<ManifestFile> files { get; init => field = [.. value?.OfType<ManifestFile>() ?? []]; } = [];

        /// <summary>The first file whose name has one of the endings, in any case.</summary>
        public ManifestFile? FindFile(params string[] endings) =>
            files.Find(file => endings.Any(ending => file.name.EndsWith(ending, StringComparison.OrdinalIgnoreCase)));

        /// <summary>
        /// Empty when no file matches, which CompareSha takes as nothing to compare.
        /// </summary>
        public string FindSha(string ending) => FindFile(ending)?.sha256 ?? "";
    }

    public sealed record ManifestFile(string name = "", string url = "", string sha256 = "", long size = 0);

    /// <summary>
    /// A snapshot. The total adds up the declared sizes and wraps on overflow instead of throwing,
    /// so absurd numbers in the manifest cannot break the list.
    /// </summary>
    public sealed record CatalogEntry(ManifestVoice voice, Status status, long totalSize);

    private sealed class WebServiceVoiceManifest() : WebServiceBytes(RequestType.GET, $"/api/public/tts/voices/manifest.json", mostBytes: 1_000_000)
    {
        protected override TimeSpan timeOut => TimeSpan.FromSeconds(10);
    }
}
