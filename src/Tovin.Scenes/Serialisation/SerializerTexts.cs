namespace Tovin.Scenes.Serialisation;

/// <summary>The progress messages of a sliced save.</summary>
public static class SerializerTexts
{
    private const string IdPrefix = "Serializer_SerializeAsync_";

    private static readonly Dictionary<string, string> English = new()
    {
        ["CountObject"] = "Counting the objects",
        ["ObjectToSerialize"] = "objects to save",
        ["SerializingObjects"] = "Reading the objects ",
        ["SerializeSucessfull"] = "All objects are read",
        ["ToDictionaryProgress"] = "Preparing the data",
        ["ToJson"] = "The data is ready",
        ["WriteFile"] = "Writing the file",
        ["WriteFileSucess"] = "The file is saved",
        ["ToBinary"] = "Writing the file",
        ["ToBinarySucess"] = "The file is saved",
    };

    /// <summary>Set by a host that has a text store: the text of an id in the user's language. Without an answer the message is English.</summary>
    public static Func<string, string?>? translate { get; set; }

    internal static string Get(string name) => translate?.Invoke(IdPrefix + name) ?? English[name];
}
