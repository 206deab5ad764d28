/*
 * Stores mp3 data as one file per voice and text, with an index of sizes and times held in memory
 * and in index.json. Init loads the index and has to run before entries of an earlier run can be
 * found. TryGet and Put then work on the index in memory, and Flush writes it out when _dirty says
 * it has changed. Public methods take _gate around the index and files; the private ones that
 * touch them count on the caller to hold it.
 */
using System.Diagnostics.CodeAnalysis;
using System.Security.Cryptography;
using System.Text;

namespace Tovin.Voice;

/// <summary>What the server has rendered, kept on disk for a week, up to 50 MiB. A failure is a miss or a skipped store. For any thread.</summary>
public sealed class EdgeMp3Cache(string folder)
{
    public const long CapBytes = 52_428_800;

    /// <summary>
    /// Counted from an entry's creation and checked when the index is read; being played does not
    /// prolong it.
    /// </summary>
    private static readonly TimeSpan Ttl = TimeSpan.FromDays(7);
    private static readonly TimeSpan FlushPause = TimeSpan.FromSeconds(5);

    private readonly string _indexPath = Path.Combine(folder, "index.json");
    private readonly Dictionary<string, Entry> _index = [];
    /// <summary>
    /// The same thread may enter it again, which Init, TryGet, Put and Clear need, as they call
    /// Flush while holding it.
    /// </summary>
    private readonly Lock _gate = new();
    /// <summary>
    /// Stays set when writing the index fails, so the next Flush tries again.
    /// </summary>
    private bool _dirty;
    private long _lastFlushTime;

    /// <summary>
    /// The zero character keeps the two parts apart: "ab" with "c" and "a" with "bc" get different
    /// keys.
    /// </summary>
    public static string ComputeKey(string voiceId, string text) => Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes($"{voiceId}\0{text}")));

    /// <summary>Reads the index, and deletes what is too old or not listed.</summary>
    public void Init()
    {
        lock (_gate)
        {
            if (!Try("mkdir failed", () => Directory.CreateDirectory(folder)))
                return;
            _index.Clear();
            Try("index parse failed", ReadIndex);
            // Must follow ReadIndex, as it deletes each sound without an entry. After an index
            // that could not be parsed, that is the whole cache.
            Try(null, SweepOrphans);
            // ReadIndex leaves out entries without setting the flag, so the index is written anew
            // in any case.
            _dirty = true;
            Flush();
        }
    }

    public bool TryGet(string voiceId, string text, [NotNullWhen(true)] out byte[]? mp3)
    {
        var key = ComputeKey(voiceId, text);
        // A lambda cannot capture an out parameter, hence this local.
        byte[]? read = null;
        lock (_gate)
        {
            // An entry whose file has vanished is dropped; one whose file merely fails to be read
            // stays for the next try.
            if (_index.TryGetValue(key, out var entry) && !File.Exists(BlobPath(key)))
            {
                Drop(key);
            }
            else if (entry != null && Try("read " + key, () => read = File.ReadAllBytes(BlobPath(key))))
            {
                _index[key] = entry with { lastAccessTicks = Clock.UtcNow.Ticks };
                _dirty = true;
                // A hit changes only the access time, so the index is not written for each one.
                // Losing some of these times would only affect the order of eviction.
                if (Clock.provider.GetElapsedTime(_lastFlushTime) > FlushPause)
                    Flush();
            }
        }
        mp3 = read;
        return mp3 != null;
    }

    public void Put(string voiceId, string text, byte[]? mp3)
    {
        if (mp3 is not { Length: > 0 })
            return;
        var key = ComputeKey(voiceId, text);
        lock (_gate)
        {
            // The file comes before its entry, so a failed write adds nothing to the index.
            if (!WriteBlob(key, mp3))
                return;
            var now = Clock.UtcNow.Ticks;
            // Replacing a sound keeps its creation time, so storing it again does not make it last
            // longer.
            _index[key] = new Entry(key, mp3.Length, _index.GetValueOrDefault(key)?.createdAtTicks ?? now, now);
            _dirty = true;
            EvictIfOver();
            Flush();
        }
    }

    /// <summary>For a file that turns out to be damaged.</summary>
    public void Remove(string voiceId, string text)
    {
        lock (_gate)
            Drop(ComputeKey(voiceId, text));
    }

    public void Clear()
    {
        lock (_gate)
        {
            // Works on a copy of the keys, because Drop removes from the dictionary.
            _index.Keys.ToList().ForEach(Drop);
            Flush();
        }
    }

    public void Flush()
    {
        lock (_gate)
        {
            // The flag and the time change only after the write has succeeded.
            if (_dirty && Try("flush failed", () => SafeFile.Write(_indexPath, VoiceJson.Write(new IndexFile([.. _index.Values])))))
                (_dirty, _lastFlushTime) = (false, Clock.provider.GetTimestamp());
        }
    }

    /// <param name="failure">What the log says; none to keep quiet.</param>
    private static bool Try(string? failure, Action action)
    {
        try
        {
            action();
            return true;
        }
        catch (Exception error) when (VoiceFiles.IsFileFault(error))
        {
            if (failure != null)
                AppLog.Warning($"[EdgeMp3Cache] {failure}: {error.Message}");
            return false;
        }
    }

    private string BlobPath(string key) => Path.Combine(folder, key + ".mp3");

    private void ReadIndex()
    {
        if (!File.Exists(_indexPath))
            return;
        var oldest = (Clock.UtcNow - Ttl).Ticks;
        foreach (var entry in VoiceJson.Read<IndexFile>(File.ReadAllText(_indexPath))?.entries ?? [])
        {
            // The key becomes part of a path, so only hex digits pass.
            if (entry is { key: not "" } && entry.key.All(char.IsAsciiHexDigit) && entry.createdAtTicks >= oldest && File.Exists(BlobPath(entry.key)))
                _index[entry.key] = entry;
        }
    }

    private void SweepOrphans()
    {
        foreach (var file in Directory.GetFiles(folder, "*.mp3").Concat(Directory.GetFiles(folder, "*.part")))
        {
            // A leftover "abc.mp3.part" gives "abc.mp3", which is no key, so unfinished files go
            // as well.
            if (!_index.ContainsKey(Path.GetFileNameWithoutExtension(file)))
                Try(null, () => File.Delete(file));
        }
    }

    private bool WriteBlob(string key, byte[] mp3)
    {
        // Written under another name first, so that an interrupted write leaves no half file where
        // TryGet looks.
        var part = BlobPath(key) + ".part";
        var isWritten = Try("write " + key, () =>
        {
            File.WriteAllBytes(part, mp3);
            SafeFile.Move(part, BlobPath(key));
        });
        if (!isWritten)
            Try(null, () => File.Delete(part));
        return isWritten;
    }

    private void EvictIfOver()
    {
        var total = _index.Values.Sum(entry => entry.sizeBytes);
        // The condition is asked again before each entry, with the total lowered by the loop.
        // Three files of 20,000,000 bytes exceed the cap; dropping the one unused longest leaves
        // 40,000,000, and the loop ends.
        foreach (var entry in _index.Values.OrderBy(entry => entry.lastAccessTicks).ToList().TakeWhile(_ => total > CapBytes))
        {
            Drop(entry.key);
            total -= entry.sizeBytes;
        }
    }

    private void Drop(string key)
    {
        // The entry goes even if the file cannot be deleted; the next Init then sweeps the file
        // up.
        Try(null, () => File.Delete(BlobPath(key)));
        // With |= a key that was not there leaves an earlier change still marked.
        _dirty |= _index.Remove(key);
    }

    private sealed record Entry(string key = "", long sizeBytes = 0, long createdAtTicks = 0, long lastAccessTicks = 0);

    private sealed record IndexFile(List<Entry?>? entries);
}
