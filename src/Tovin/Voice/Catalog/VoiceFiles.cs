using System.Diagnostics.CodeAnalysis;
using System.Text.Json;

namespace Tovin.Voice;

/// <summary>Where downloaded voices lie: in one folder, each file named by the voice's id and an ending.</summary>
internal static class VoiceFiles
{
    public const string Meta = ".meta.json";
    public const string Model = ".onnx";
    public const string Config = ".onnx.json";
    public const string KokoroModel = ".model.onnx";
    public const string KokoroSmallModel = ".model.int8.onnx";
    public const string VoicesBin = ".voices.bin";
    public const string Tokens = ".tokens.txt";
    public const string EspeakData = ".espeak-ng-data";
    public const string EspeakArchive = ".espeak-ng-data.zip";

    public static string folder => Path.Combine(AppPaths.data, "voices");

    /// <summary>Whether it is a plain file name on every system. Ids and names come from the manifest, which may say anything.</summary>
    public static bool IsUsableId([NotNullWhen(true)] string? id) =>
        id is { Length: > 0 and <= 200 } and not "." && !id.Contains("..") && !id.Any(letter => char.IsControl(letter) || "/\\:*?\"<>|".Contains(letter));

    public static string PathOf(string name) => Path.Combine(folder, name);

    public static string GetKokoroModel(string id, RuntimeVoiceMeta? meta) => PathOf(IsUsableId(meta?.modelFilename) ? meta.modelFilename : id + KokoroModel);

    /// <summary>Whether a file is missing, locked, damaged or badly named, or the disk full.</summary>
    public static bool IsFileFault(Exception error) =>
        error is IOException or UnauthorizedAccessException or JsonException or FormatException or InvalidDataException or ArgumentException;

    /// <summary>The note goes first: without it the voice counts as gone, whatever cannot be deleted.</summary>
    public static void Delete(string id, bool isKokoro)
    {
        string[] endings = isKokoro ? [Meta, KokoroModel, KokoroSmallModel, VoicesBin, Tokens, EspeakData] : [Meta, Model, Config];
        foreach (var ending in endings)
            SafeDelete(PathOf(id + ending));
    }

    /// <summary>Deletes a file, or a folder with all in it, if it is there.</summary>
    public static void SafeDelete(string path)
    {
        try
        {
            if (Directory.Exists(path))
                Directory.Delete(path, recursive: true);
            else if (File.Exists(path))
                File.Delete(path);
        }
        catch (Exception error) when (IsFileFault(error))
        {
            AppLog.Warning($"[TTS] SafeDelete {path}: {error.Message}");
        }
    }
}
