/*
 * Holds the note that is stored beside a downloaded voice and later compared with the manifest to
 * find updates. Of builds it from a manifest entry, both when a download writes the note and when
 * the catalog works out what it should say now, so the two sides stay comparable.
 */
namespace Tovin.Voice;

/// <summary>What is noted about a voice when its download has ended. The checksums are as the manifest wrote them.</summary>
internal sealed record RuntimeVoiceMeta(
    string id = "",
    int displayIndex = 0,
    string gender = "",
    string languageCode = "",
    string speakerId = "",
    string engine = "",
    string onnxSha256 = "",
    string configSha256 = "",
    string modelSha256 = "",
    string voicesBinSha256 = "",
    string modelFilename = "")
{
    public static RuntimeVoiceMeta? Read(string path) => VoiceJson.Read<RuntimeVoiceMeta>(File.ReadAllText(path));

    public static RuntimeVoiceMeta Of(VoiceCatalog.ManifestVoice voice)
    {
        var meta = new RuntimeVoiceMeta(voice.id, voice.displayIndex, voice.gender, voice.languageCode, voice.speakerId, VoiceCatalog.ResolveEngine(voice));
        // These voices have one model and one config; the fields for Kokoro stay empty.
        if (meta.engine != VoiceCatalog.EngineKokoro)
            return meta with { onnxSha256 = voice.FindSha(VoiceFiles.Model), configSha256 = voice.FindSha(VoiceFiles.Config) };
        // The first match in the manifest's file order wins, not the first of these endings.
        var model = voice.FindFile("model.int8.onnx", "model.onnx");
        return meta with
        {
            modelSha256 = model?.sha256 ?? "",
            voicesBinSha256 = voice.FindSha("voices.bin"),
            modelFilename = model == null ? "" : VoiceDownloader.ResolveLocalName(voice.id, model.name),
        };
    }
}
