using System.Text.Json;

namespace Tovin.Backend;

/// <summary>All voices that the program can offer. Unlike the other answers it has its keys in camel case.</summary>
sealed record VoiceManifest(int Version, string LastUpdated, IReadOnlyList<Voice> Voices)
{
    public static readonly JsonSerializerOptions Format = new(Json.Options) { PropertyNamingPolicy = JsonNamingPolicy.CamelCase };

    private static readonly Lazy<VoiceManifest> Packaged = new(() =>
    {
        using var file = typeof(VoiceManifest).Assembly.GetManifestResourceStream("voices.json")!;
        return JsonSerializer.Deserialize<VoiceManifest>(file, Format)!;
    });

    /// <summary>Openly licensed voices, which the program downloads from where they are published.</summary>
    public static VoiceManifest Published => Packaged.Value;
}

/// <summary>A voice to download (it has files) or one that the server speaks (it has an address for that).</summary>
sealed record Voice(
    string Id,
    int DisplayIndex,
    string Gender,
    string LanguageCode,
    string SpeakerId = "",
    string License = "",
    string Engine = "piper",
    string RenderUrl = "",
    IReadOnlyList<VoiceFile>? Files = null);

sealed record VoiceFile(string Name, string Url = "", string Sha256 = "", long Size = 0);
