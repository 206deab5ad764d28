using Tovin.Foundation;

namespace Tovin.Scenes.Serialisation;

/// <summary>The progress messages of a sliced save.</summary>
public static class SerializerTexts
{
    private const string IdPrefix = "Serializer_SerializeAsync_";

    // The program's own text document, for a host that has no text store.
    private static readonly Dictionary<string, object?>? Packaged = ReadPackaged();

    /// <summary>Set by a host that has a text store: the text of an id in the user's language. Without an answer the message is English.</summary>
    public static Func<string, string?>? translate { get; set; }

    internal static string Get(string name) =>
        translate?.Invoke(IdPrefix + name) ?? DicTools.GetValueString(DicTools.GetValueDictionary(Packaged, IdPrefix + name), "en", $"[[{IdPrefix}{name}]]");

    private static Dictionary<string, object?>? ReadPackaged()
    {
        using var reader = new StreamReader(typeof(SerializerTexts).Assembly.GetManifestResourceStream("Serializer.json")!);
        return JSON.Deserialize(reader.ReadToEnd()) as Dictionary<string, object?>;
    }
}
