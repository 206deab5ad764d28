/*
 * Downloads one voice so that a failure midway leaves the installed one untouched. DownloadAsync
 * checks the manifest entry, then InstallAsync fetches and verifies each file under a waiting
 * name, Prepare tests the model or unpacks the speech data and writes the note, and StagedFiles
 * swaps everything in last. Expected faults travel as Failure, whose text id ends in failureId
 * while its message goes to the log. Whatever the outcome, the waiting files are cleaned up at the
 * end.
 */
using System.IO.Compression;
using System.Security.Cryptography;

namespace Tovin.Voice;

/// <summary>One download of a voice. Its files are fetched and checked beside the old ones, and replace them only when all are good.</summary>
public sealed class VoiceDownloader
{
    /// <summary>
    /// In bytes. It bounds a single download, the sum of a voice's declared sizes, and the unpacked
    /// size of its archive.
    /// </summary>
    private const long LargestFile = 1_000_000_000;
    private const string LineFailure = "TTS_Download_Line";
    private const string DiskFailure = "TTS_Download_Disk";
    private const string DamagedFailure = "TTS_Download_Damaged";
    private const string UnusableFailure = "TTS_Download_Unusable";

    /// <summary>
    /// The first match wins, so longer endings must stand before shorter ones: with ".onnx" ahead,
    /// "model.onnx" would be stored as a Piper model. Both archive endings lead to one local name.
    /// </summary>
    private static readonly (string Ending, string Local)[] LocalEndings =
    [
        ("model.int8.onnx", VoiceFiles.KokoroSmallModel), ("model.onnx", VoiceFiles.KokoroModel), ("voices.bin", VoiceFiles.VoicesBin),
        ("tokens.txt", VoiceFiles.Tokens), ("espeak-ng-data.zip", VoiceFiles.EspeakArchive), ("espeak-ng-data.tar", VoiceFiles.EspeakArchive),
        (".json", VoiceFiles.Config), (".onnx", VoiceFiles.Model),
    ];

    public static string VoicesDir => VoiceFiles.folder;

    /// <summary>The text id of a plain sentence on why the download has failed; none after a success and after a cancellation.</summary>
    public string? failureId { get; private set; }

    /// <summary>
    /// Known endings give the voice's id plus a fixed ending, so files of different voices do not
    /// collide. Others keep their last path segment: "en/readme.txt" becomes "readme.txt". When
    /// nothing matches, Find returns a default tuple whose Local is null, which leads to that last
    /// case.
    /// </summary>
    public static string ResolveLocalName(string voiceId, string name) =>
        name == "" ? voiceId + ".bin"
        : Array.Find(LocalEndings, known => name.EndsWith(known.Ending, StringComparison.OrdinalIgnoreCase)).Local is { } ending ? voiceId + ending
        : name[(name.LastIndexOfAny(['/', '\\']) + 1)..];

    public static string BuildMetaJson(VoiceCatalog.ManifestVoice voice) => VoiceJson.Write(RuntimeVoiceMeta.Of(voice));

    /// <summary>
    /// Drops a prefix up to the first colon: "sha256:AB12" becomes "ab12". Without a colon IndexOf
    /// gives -1, so the slice starts at 0 and keeps it all.
    /// </summary>
    public static string NormalizeSha(string sha) => sha[(sha.IndexOf(':') + 1)..].Trim().ToLowerInvariant();

    /// <summary>
    /// True when the voice is in place; then <see cref="TovinTTSService.ReloadVoiceFromDisk"/> lets it speak.
    /// After a failure or a cancellation, which raises nothing, all is as it was.
    /// </summary>
    public async Task<bool> DownloadAsync(VoiceCatalog.ManifestVoice? voice, IProgress<Progress>? progress, CancellationToken cancellation = default)
    {
        failureId = null;
        if (voice != null && VoiceCatalog.IsRemoteEngine(VoiceCatalog.ResolveEngine(voice)))
        {
            // A remote voice has nothing to fetch, so it reports one finished file at once.
            progress?.Report(new Progress(0, 0, 1, 1));
            await Task.Yield();
            return true;
        }
        var staged = new StagedFiles(VoicesDir);
        try
        {
            await InstallAsync(CheckDescription(voice), staged, progress, cancellation);
            return true;
        }
        catch (OperationCanceledException) when (cancellation.IsCancellationRequested)
        {
            // Only the caller's own cancellation ends quietly here, with failureId still null.
            return false;
        }
        catch (Exception error) when (error is Failure || VoiceFiles.IsFileFault(error))
        {
            // A fault that no step has named comes from working with files, so it is shown as a
            // disk problem.
            failureId = (error as Failure)?.textId ?? DiskFailure;
            AppLog.Error("[VoiceDownloader] " + (error is Failure ? "" : "cannot write: ") + error.Message);
            return false;
        }
        finally
        {
            // Runs without the caller's token, since a cancelled download has files to remove too.
            // After a success it still removes the unpacked archive, which was never moved.
            await Task.Run(staged.CleanupTmpFiles, CancellationToken.None);
        }
    }

    private static VoiceCatalog.ManifestVoice CheckDescription(VoiceCatalog.ManifestVoice? voice)
    {
        // The pattern also refuses null. Either engine needs at least two files.
        if (voice is not { files.Count: >= 2 })
            throw new Failure(UnusableFailure, "voice has no files");
        var names = voice.files.ConvertAll(file => ResolveLocalName(voice.id, file.name));
        var meta = RuntimeVoiceMeta.Of(voice);
        string[] needed = meta.engine == VoiceCatalog.EngineKokoro
            ? [meta.modelFilename, voice.id + VoiceFiles.VoicesBin, voice.id + VoiceFiles.Tokens, voice.id + VoiceFiles.EspeakArchive]
            : [voice.id + VoiceFiles.Model, voice.id + VoiceFiles.Config];
        // The first fault found is the one logged. Names are compared without case, as some file
        // systems do, and a voice that lists two archives or two plain ".onnx" files fails there
        // because both get one local name. Sizes are added as double because a sum of long values
        // throws on overflow; negative ones count as zero.
        var fault =
            !VoiceFiles.IsUsableId(voice.id) || !names.All(IsUsableName) ? "unusable file name"
            : names.Distinct(StringComparer.OrdinalIgnoreCase).Count() < names.Count ? "two files of one name"
            : !needed.All(names.Contains) ? "a file is missing"
            : voice.files.Exists(file => file.url == "") ? "empty url"
            : voice.files.Exists(file => NormalizeSha(file.sha256) == "") ? "a file has no checksum"
            : voice.files.Sum(file => (double)Math.Max(0, file.size)) > LargestFile ? "the voice is too large"
            : null;
        return fault == null ? voice : throw new Failure(UnusableFailure, fault);
    }

    /// <summary>The program's own server keeps folders beside the voices, which no file may replace.</summary>
    private static bool IsUsableName(string name) => StagedFiles.IsUsableName(name) && !Directory.Exists(VoiceFiles.PathOf(name));

    private static async Task InstallAsync(
        VoiceCatalog.ManifestVoice voice, StagedFiles staged, IProgress<Progress>? progress, CancellationToken cancellation)
    {
        // The sum cannot overflow here, as CheckDescription has already bounded it.
        var (count, total, finished) = (voice.files.Count, voice.files.Sum(file => Math.Max(0, file.size)), 0L);
        await Task.Run(() => Directory.CreateDirectory(VoicesDir), cancellation);
        foreach (var (index, file) in voice.files.Index())
        {
            // With sizes 300 and 100, the second file starts at 0.75 with a share of 0.25, so half
            // of it shows 0.875. Without any sizes each file counts equally. If only some are
            // given, the parts may add up to more than 1, hence the Min in the report.
            var before = total > 0 ? (float)finished / total : (float)index / count;
            var share = file.size > 0 ? (float)file.size / total : 1f / count;
            // Registered before the first byte is written, so that cleanup also finds a
            // half-written file.
            var path = staged.Add(ResolveLocalName(voice.id, file.name));
            await DownloadFile(file, path, part => progress?.Report(new Progress(index, count, part, Math.Min(1, before + share * part))), cancellation);
            await Task.Run(() => Verify(file, path), cancellation);
            finished += Math.Max(0, file.size);
        }
        await Task.Run(() => Prepare(voice, staged), cancellation);
        // The token can only keep the swap from starting. Once begun, it runs to its end or undoes
        // itself.
        await Task.Run(staged.PutInPlace, cancellation);
    }

    private static async Task DownloadFile(VoiceCatalog.ManifestFile file, string path, Action<float> report, CancellationToken cancellation)
    {
        await using var target = await Task.Run(() => new WatchedFile(path), cancellation);
        var (shown, isRunning) = (-1f, true);
        // Progress posts its callbacks, so some may arrive after the copy has ended; isRunning
        // turns those away.
        var progress = new Progress<(long Done, long? Total)>(bytes =>
        {
            // The length from the server goes before the manifest's. If neither is above zero, the
            // part stays 0 until the file is done.
            var part = (bytes.Total ?? file.size) is > 0 and var size ? Math.Min(1, (float)bytes.Done / size) : 0;
            // Steps below half a percent are skipped, which limits the updates sent to the caller.
            // As shown starts at -1, the first report passes.
            if (isRunning && !cancellation.IsCancellationRequested && part - shown >= 0.005f) // a late report must not move the bar back
                report(shown = part);
        });
        var call = new WebServiceDownload(file.url, LargestFile, mayBeOutside: true) { isUncompressed = true };
        var hasCome = await call.CopyToAsync(target, progress, cancellation);
        isRunning = false;
        report(1);
        if (!hasCome)
            throw new Failure(target.hasFailed ? DiskFailure : LineFailure, $"{file.name} failed (HTTP {call.statusCode}, {call.error}). URL={file.url}");
        // Pushes the bytes to the disk itself, so that a fault in writing shows before the file is
        // verified and takes an old one's place.
        await Task.Run(() => target.Flush(flushToDisk: true), cancellation);
    }

    /// <summary>
    /// Reads the file back from its path, so it also covers what went wrong in writing.
    /// DownloadFile has closed its stream by then.
    /// </summary>
    private static void Verify(VoiceCatalog.ManifestFile file, string path)
    {
        using var content = File.OpenRead(path);
        var (expected, actual) = (NormalizeSha(file.sha256), Convert.ToHexStringLower(SHA256.HashData(content)));
        if (actual != expected)
        {
            throw new Failure(DamagedFailure, $"SHA256 mismatch for {file.name}\n  url={file.url}\n  expected={expected}\n  actual=  {actual}\n"
                + $"  size={content.Length}B (manifest declared {file.size}B)");
        }
    }

    /// <summary>All that can still fail, the note's need of room too, happens before the first old file is touched.</summary>
    private static void Prepare(VoiceCatalog.ManifestVoice voice, StagedFiles staged)
    {
        if (VoiceCatalog.ResolveEngine(voice) != VoiceCatalog.EngineKokoro)
        {
            // A checksum tells only that this is what the manifest meant.
            var config = File.ReadAllText(staged.PathOf(voice.id + VoiceFiles.Config));
            // Model and config are tested under their waiting names, before either has replaced
            // anything.
            if (TTSManager.FindFault(staged.PathOf(voice.id + VoiceFiles.Model), config) is { } fault)
                throw new Failure(UnusableFailure, "not a voice: " + fault);
        }
        ExtractEspeakIfNeeded(voice.id, staged);
        // Added last and therefore moved last. As ResolveStatus looks for the note first, a new
        // voice does not count as downloaded before its other files are in place.
        File.WriteAllText(staged.Add(voice.id + VoiceFiles.Meta), BuildMetaJson(voice));
    }

    private static void ExtractEspeakIfNeeded(string voiceId, StagedFiles staged)
    {
        // False for a voice without an archive, which then needs no unpacking. Otherwise the
        // archive is barred from being moved, yet stays on the list for cleanup.
        if (!staged.Discard(voiceId + VoiceFiles.EspeakArchive))
            return;
        try
        {
            using var archive = ZipFile.OpenRead(staged.PathOf(voiceId + VoiceFiles.EspeakArchive));
            // Adds up the sizes that the entries declare, before anything is unpacked.
            if (archive.Entries.Sum(entry => (double)entry.Length) > LargestFile)
                throw new InvalidDataException("The archive is too large");
            var folder = staged.Add(voiceId + VoiceFiles.EspeakData);
            // Leftovers of an interrupted run would make the extraction fail, since it does not
            // overwrite existing files.
            VoiceFiles.SafeDelete(folder);
            archive.ExtractToDirectory(Directory.CreateDirectory(folder).FullName);
        }
        catch (Exception error) when (VoiceFiles.IsFileFault(error))
        {
            throw new Failure(UnusableFailure, "espeak extract failed: " + error.Message);
        }
    }

    /// <summary>How far the download is; the fractions run from 0 to 1.</summary>
    public readonly record struct Progress(int currentFileIndex, int totalFiles, float currentFileFraction, float totalFraction);

    /// <summary>
    /// Carries two texts: the id of a sentence for the user, and a message with details for the
    /// log.
    /// </summary>
    private sealed class Failure(string textId, string message) : Exception(message)
    {
        public string textId { get; } = textId;
    }

    /// <summary>Tells a full disk from a cut line, which look the same to the call.</summary>
    private sealed class WatchedFile(string path) : FileStream(path, FileMode.Create, FileAccess.Write, FileShare.Read, 0)
    {
        /// <summary>
        /// Lets DownloadFile choose between the disk and the line as the cause. The stream is
        /// opened with a buffer size of 0, so a failed write shows in the call that made it and not
        /// in a later flush.
        /// </summary>
        public bool hasFailed { get; private set; }

        public override async ValueTask WriteAsync(ReadOnlyMemory<byte> buffer, CancellationToken cancellationToken = default)
        {
            // Set beforehand and cleared only after success, so an exception from the write leaves
            // it true without a catch.
            hasFailed = true;
            await base.WriteAsync(buffer, cancellationToken);
            hasFailed = false;
        }
    }
}
