using System.Collections.Concurrent;
using System.Diagnostics.CodeAnalysis;

namespace Tovin.Voice;

/// <summary>Turns a text into what a model takes in. Called on workers, several at once.</summary>
public interface IPiperPhonemiser
{
    int[] TextToPhonemeIds(PiperModelConfig config, string text);
}

/// <summary>The phonemiser of each language family. Any other family is read as English.</summary>
public static class PiperPhonemiserRegistry
{
    private static readonly ConcurrentDictionary<string, IPiperPhonemiser> ByLanguage = new(StringComparer.OrdinalIgnoreCase);

    public static void Register(string? languageFamily, IPiperPhonemiser? phonemiser)
    {
        if (!string.IsNullOrEmpty(languageFamily) && phonemiser != null)
            ByLanguage[languageFamily] = phonemiser;
    }

    public static bool TryGet(string? languageFamily, [NotNullWhen(true)] out IPiperPhonemiser? phonemiser) =>
        ByLanguage.TryGetValue(languageFamily ?? "", out phonemiser);
}
