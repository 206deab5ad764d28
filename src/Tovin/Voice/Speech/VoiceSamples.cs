/*
 * Keeps one WAV file for each voice, language and sentence; Read and Write both get its name from
 * PathOf and so meet at the same file. The methods block on the disk, and TovinTTSService calls
 * them on workers. File faults are logged and end here, while other exceptions reach the caller.
 */
using System.Security.Cryptography;
using System.Text;

namespace Tovin.Voice;

/// <summary>The sample sentence of each offline voice, as a WAV file. A failure costs the sample only.</summary>
internal sealed class VoiceSamples(string folder)
{
    public string folder { get; } = folder;

    public Clip? Read(string id, string language, string text)
    {
        try
        {
            var file = PathOf(id, language, text);
            // A recording without frames counts as missing, so the caller makes a new one.
            return File.Exists(file) && WavSerializer.Read(file) is { frames: > 0 } clip ? clip : null;
        }
        catch (Exception error) when (VoiceFiles.IsFileFault(error))
        {
            AppLog.Warning("[TTS] cached WAV unreadable, regenerating: " + error.Message);
            return null;
        }
    }

    public void Write(string id, string language, string text, Clip clip)
    {
        try
        {
            WavSerializer.Write(clip, PathOf(id, language, text));
        }
        catch (Exception error) when (VoiceFiles.IsFileFault(error))
        {
            AppLog.Warning($"[TTS] PreBake WAV write failed for {id}/{language}: {error.Message}");
        }
    }

    public void WipeWavCacheFor(string id)
    {
        try
        {
            // Looks at the top folder only, so the server's clips in the folder below stay.
            foreach (var file in Directory.Exists(folder) ? Directory.GetFiles(folder, "*.wav") : [])
            {
                // The underscore ends the id: without it, wiping "ann" would also take
                // "anna_fr_1a2b3c4d.wav".
                if (Path.GetFileName(file).StartsWith(id + "_", StringComparison.Ordinal))
                    VoiceFiles.SafeDelete(file);
            }
        }
        catch (Exception error) when (VoiceFiles.IsFileFault(error))
        {
            AppLog.Warning("[TTS] WipeWavCacheFor scan: " + error.Message);
        }
    }

    public void WipeAll()
    {
        if (!Directory.Exists(folder))
            return;
        try
        {
            Directory.Delete(folder, recursive: true);
            AppLog.Info("[TTS] Wiped tts_cache for ORT migration.");
        }
        catch (Exception error) when (VoiceFiles.IsFileFault(error))
        {
            AppLog.Warning("[TTS] WipeTtsCacheOnce failed: " + error.Message);
        }
    }

    /// <summary>
    /// The first 4 bytes give 8 hex digits, enough to tell sentences apart in a file name. A
    /// changed sentence gets another name, so its old recording is not played in its place.
    /// </summary>
    private static string ShortHash(string text) => Convert.ToHexStringLower(SHA1.HashData(Encoding.UTF8.GetBytes(text)), 0, 4);

    /// <summary>The language comes from the manifest, so the name is checked to stay in the folder.</summary>
    private string PathOf(string id, string language, string text) => AppPaths.GetFile(folder, $"{id}_{language}_{ShortHash(text)}.wav");
}
