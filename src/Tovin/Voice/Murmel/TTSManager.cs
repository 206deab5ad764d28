using System.IO.Compression;
using System.Runtime.InteropServices;

namespace Tovin.Voice;

/// <summary>Turns a text into sound with an offline voice. The runtime of the models and the dictionary load at their first use, on a worker.</summary>
/// <param name="openDictionary">Opens the compressed English dictionary; without one only the registered languages are spoken.</param>
public sealed class TTSManager(Func<Stream>? openDictionary) : IDisposable
{
    private readonly Lazy<TTSInferencePiper> _ttsInference = new(() => new());
    private readonly Lazy<IPiperPhonemiser?> _english = new(() => openDictionary == null ? null : LoadEnglish(openDictionary));

    /// <summary>The runtime has no library for Macs with an Intel processor.</summary>
    public static bool isSupported => !(OperatingSystem.IsMacOS() && RuntimeInformation.ProcessArchitecture == Architecture.X64);

    /// <summary>Why these files are no voice; none when they are one. Loads the model, so it belongs on a worker.</summary>
    public static string? FindFault(string onnxPath, string configJson) =>
        PiperModelConfig.LoadFromJson(configJson)?.GetPhonemeIdMap() is not { Count: > 0 } ? "no phonemes" : TTSInferencePiper.FindFault(onnxPath);

    public bool IsBusy() => _ttsInference.IsValueCreated && _ttsInference.Value.IsGenerating();

    /// <summary>Unloads a model, once what it is computing is done.</summary>
    public Task DropPiperSession(string voiceId) => _ttsInference.IsValueCreated ? _ttsInference.Value.DisposeSession(voiceId) : Task.CompletedTask;

    /// <summary>None without a configuration or a phonemiser. What the model fails with is passed on.</summary>
    public async Task<Clip?> TextToSpeechPiper(
        string text, string voiceId, string onnxPath, int numSpeakers, PiperModelConfig? config, long? speakerId = null)
    {
        if (string.IsNullOrEmpty(voiceId))
            throw new ArgumentException("voiceId required", nameof(voiceId));
        if (string.IsNullOrEmpty(onnxPath))
            throw new ArgumentException("onnxPath required", nameof(onnxPath));
        if (config != null)
            return await Task.Run(() => SynthesiseAsync(text, voiceId, onnxPath, numSpeakers, config, speakerId));
        AppLog.Error($"[Piper] TextToSpeechPiper({voiceId}): config is null (parse failed?). Aborting.");
        return null;
    }

    public void Dispose()
    {
        if (_ttsInference.IsValueCreated)
            _ttsInference.Value.Dispose();
    }

    private static EnglishPhonemiser LoadEnglish(Func<Stream> open)
    {
        using var reader = new StreamReader(new GZipStream(open(), CompressionMode.Decompress));
        return new EnglishPhonemiser(new CMUDict(reader.ReadToEnd()));
    }

    private static void LogTime(string step, ref long since)
    {
        AppLog.Info($"{step} in {Clock.provider.GetElapsedTime(since).TotalMilliseconds:0} ms");
        since = Clock.provider.GetTimestamp();
    }

    private async Task<Clip?> SynthesiseAsync(string text, string voiceId, string onnxPath, int numSpeakers, PiperModelConfig config, long? speakerId)
    {
        var (inference, since) = (_ttsInference.Value, Clock.provider.GetTimestamp());
        if (!inference.HasSession(voiceId))
        {
            AppLog.Info("Creating ORT session: " + voiceId);
            await inference.CreateSession(voiceId, onnxPath, numSpeakers);
            LogTime("Created session", ref since);
        }
        var family = config.language?.family;
        if ((PiperPhonemiserRegistry.TryGet(family, out var registered) ? registered : _english.Value) is not { } phonemiser)
        {
            AppLog.Error($"[Piper] No phonemiser for language '{family}' and English fallback is not configured (CMU dict missing). "
                + $"Register a custom phonemiser via PiperPhonemiserRegistry.Register(\"{family}\", ...) or give TTSManager a dictionary.");
            return null;
        }
        var ids = phonemiser.TextToPhonemeIds(config, text);
        LogTime("Phonemised text", ref since);
        var clip = await inference.GenerateAudioClip(ids, voiceId, config, speakerId);
        LogTime("Inferred audio", ref since);
        return clip;
    }
}
