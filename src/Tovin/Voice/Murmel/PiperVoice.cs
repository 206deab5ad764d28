/*
 * Describes voices installed on disk, once their files are known to exist.
 * PiperVoice.CreateFromDisk reads the configuration text at once but leaves parsing to the first
 * GetOrLoadConfig, which numSpeakers also goes through. The model file is only checked for, not
 * opened. KokoroVoice keeps paths alone and borrows the file check and the language rule of
 * PiperVoice.
 */
namespace Tovin.Voice;

/// <summary>An installed offline voice. Its configuration is read once, so a changed file needs a new one.</summary>
public sealed class PiperVoice
{
    private readonly string _configJson;
    /// <summary>
    /// Null until a parse has succeeded.
    /// </summary>
    private PiperModelConfig? _parsedConfig;

    private PiperVoice(string id, string languageCode, string onnxPath, string configJson) =>
        (this.id, this.languageCode, this.onnxPath, _configJson) = (id, languageCode, onnxPath, configJson);

    public string id { get; }

    public string languageCode { get; }

    public string onnxPath { get; }

    /// <summary>0 when the configuration cannot be read.</summary>
    public int numSpeakers => GetOrLoadConfig()?.num_speakers ?? 0;

    public static PiperVoice CreateFromDisk(string onnxPath, string configPath, string languageCode, string id)
    {
        NeedFile(onnxPath, "PiperVoice: onnx file missing");
        NeedFile(configPath, "PiperVoice: config file missing");
        // The id is checked after the files, so a missing file is reported first.
        return id == ""
            ? throw new ArgumentException("PiperVoice: id required", nameof(id))
            : new(id, ToLanguage(languageCode), onnxPath, File.ReadAllText(configPath));
    }

    /// <summary>
    /// Only a success is kept. Text that gives no configuration is parsed, and its error logged,
    /// again at each call, while empty text gives null without a log entry.
    /// </summary>
    public PiperModelConfig? GetOrLoadConfig() => _parsedConfig ??= _configJson == "" ? null : PiperModelConfig.LoadFromJson(_configJson);

    /// <summary>
    /// "FR" becomes "fr", whatever the culture of the machine, and an empty code means English.
    /// </summary>
    internal static string ToLanguage(string code) => code == "" ? "en" : code.ToLowerInvariant();

    internal static void NeedFile(string path, string message)
    {
        // Also false for a directory, so a folder at this path throws as well.
        if (!File.Exists(path))
            throw new FileNotFoundException(message, path);
    }
}

/// <summary>The files of a voice of the second family of models, which does not speak yet.</summary>
public sealed record KokoroVoice(string id, string languageCode, string modelPath, string voicesBinPath, string tokensPath, string espeakDataDir)
{
    public static KokoroVoice CreateFromDisk(string modelPath, string voicesBinPath, string tokensPath, string espeakDataDir, string languageCode, string id)
    {
        PiperVoice.NeedFile(modelPath, "KokoroVoice: model.onnx missing");
        PiperVoice.NeedFile(voicesBinPath, "KokoroVoice: voices.bin missing");
        PiperVoice.NeedFile(tokensPath, "KokoroVoice: tokens.txt missing");
        // This one is a folder, which NeedFile would refuse, so it has its own test and exception.
        if (!Directory.Exists(espeakDataDir))
            throw new DirectoryNotFoundException("KokoroVoice: espeak-ng-data dir missing: " + espeakDataDir);
        return id == ""
            ? throw new ArgumentException("KokoroVoice: id required", nameof(id))
            : new(id, PiperVoice.ToLanguage(languageCode), modelPath, voicesBinPath, tokensPath, espeakDataDir);
    }
}
