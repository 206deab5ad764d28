/*
 * Reads the JSON description of a voice model and turns phoneme symbols into the ids that the
 * model takes. LoadFromJson is the way in: it parses the text, and the private constructor then
 * picks out the sections by key. A missing section leaves its property null, while a missing value
 * inside a section becomes null or a usual figure. ToIds looks up the symbols of a phonemiser in
 * the map filled here. Nothing in the class changes that map after construction, so workers can
 * read it at the same time.
 */
namespace Tovin.Voice;

/// <summary>What the file beside a model says about it. A value of another kind counts as missing.</summary>
public sealed class PiperModelConfig
{
    private readonly Dictionary<string, int> _phonemeIdMap = [];

    private PiperModelConfig(Dictionary<string, object?> root)
    {
        if (Part(root, "audio") is { } sound)
            audio = new(ToInt(sound.GetValueOrDefault("sample_rate"), AudioConfig.UsualRate), Text(sound, "quality"));
        if (Part(root, "espeak") is { } speaker)
            espeak = new(Text(speaker, "voice"));
        // Without this section the property stays null. With it, each scale falls back on its own:
        // a lone "length_scale" of 1.2 gives 0.667, 1.2 and 0.8.
        if (Part(root, "inference") is { } scales)
        {
            var usual = InferenceConfig.Usual;
            inference = new(
                ToFloat(scales, "noise_scale", usual.noise_scale),
                ToFloat(scales, "length_scale", usual.length_scale),
                ToFloat(scales, "noise_w", usual.noise_w));
        }
        if (Part(root, "language") is { } tongue)
        {
            language = new(Text(tongue, "code"), Text(tongue, "family"), Text(tongue, "region"),
                Text(tongue, "name_native"), Text(tongue, "name_english"), Text(tongue, "country_english"));
        }
        (phoneme_type, piper_version, dataset) = (Text(root, "phoneme_type"), Text(root, "piper_version"), Text(root, "dataset"));
        (num_symbols, num_speakers) = (ToInt(root.GetValueOrDefault("num_symbols"), 0), ToInt(root.GetValueOrDefault("num_speakers"), 1));
        // An id may be a bare number or a list, of which only the first counts: 14 and [14] both
        // give 14. An empty list or another kind of value gives 0, the number ToIds also uses as
        // pad.
        foreach (var (symbol, ids) in Part(root, "phoneme_id_map") ?? [])
            _phonemeIdMap[symbol] = ToInt(ids is List<object?> and [var first, ..] ? first : ids, 0);
    }

    public AudioConfig? audio { get; }

    public EspeakConfig? espeak { get; }

    public InferenceConfig? inference { get; }

    public LanguageConfig? language { get; }

    public string? phoneme_type { get; }

    public string? piper_version { get; }

    public string? dataset { get; }

    public int num_symbols { get; }

    /// <summary>
    /// 1 when the file gives no number.
    /// </summary>
    public int num_speakers { get; }

    /// <summary>None when the text is no JSON object.</summary>
    public static PiperModelConfig? LoadFromJson(string? json)
    {
        // An array or a bare value at the root is refused here too. Callers must expect null.
        if (string.IsNullOrEmpty(json) || JSON.Deserialize(json) is not Dictionary<string, object?> root)
        {
            AppLog.Error(string.IsNullOrEmpty(json) ? "PiperModelConfig: empty json." : "PiperModelConfig: root is not an object.");
            return null;
        }
        var config = new PiperModelConfig(root);
        AppLog.Info($"PiperModelConfig loaded: {config._phonemeIdMap.Count} phoneme IDs, {config.num_speakers} speaker(s).");
        return config;
    }

    public IReadOnlyDictionary<string, int> GetPhonemeIdMap() => _phonemeIdMap;

    /// <summary>The ids of the symbols, each followed by the pad. An unknown symbol is taken letter by letter; unknown letters are dropped.</summary>
    public int[] ToIds(IEnumerable<string> symbols) =>
    [
        .. symbols.Where(symbol => symbol != "")
            .SelectMany(symbol => _phonemeIdMap.ContainsKey(symbol) ? [symbol] : symbol.Select(char.ToString).Where(_phonemeIdMap.ContainsKey))
            .SelectMany(symbol => new[] { _phonemeIdMap[symbol], 0 }),
    ];

    /// <summary>
    /// Null both for an absent key and for a value that is no object, so callers need one test
    /// only.
    /// </summary>
    private static Dictionary<string, object?>? Part(Dictionary<string, object?> data, string key) =>
        data.GetValueOrDefault(key) as Dictionary<string, object?>;

    private static string? Text(Dictionary<string, object?> data, string key) => data.GetValueOrDefault(key) as string;

    /// <summary>
    /// A whole number beyond the range of int wraps round, and a fraction is cut off, so 1.9 gives
    /// 1. A number written as a string counts as missing.
    /// </summary>
    private static int ToInt(object? value, int missing) => value switch
    {
        long whole => unchecked((int)whole),
        double number => (int)number,
        _ => missing,
    };

    /// <summary>
    /// Whole numbers are taken as well, since a file may say 1 where it means 1.0.
    /// </summary>
    private static float ToFloat(Dictionary<string, object?> data, string key, float missing) => data.GetValueOrDefault(key) switch
    {
        long whole => whole,
        double number => (float)number,
        _ => missing,
    };

    public sealed record AudioConfig(int sample_rate, string? quality)
    {
        /// <summary>
        /// Used only when there is an "audio" section without a usable rate. With no such section,
        /// audio itself is null.
        /// </summary>
        public const int UsualRate = 22050;
    }

    public sealed record EspeakConfig(string? voice);

    public sealed record InferenceConfig(float noise_scale, float length_scale, float noise_w)
    {
        public static readonly InferenceConfig Usual = new(0.667f, 1, 0.8f);
    }

    public sealed record LanguageConfig(string? code, string? family, string? region, string? name_native, string? name_english, string? country_english);
}
