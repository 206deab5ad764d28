using System.Collections.Concurrent;
using System.Security.Cryptography;
using System.Text.Json;
using System.Text.RegularExpressions;
using Microsoft.Extensions.Logging;

namespace Tovin.Backend;

/// <summary>
/// The voices that this server hands out itself: each a folder in <c>voices</c> with its files and a <c>voice.json</c>.
/// Where that lists no files, all of the folder are meant; a checksum that it does not give is worked out.
/// </summary>
sealed partial class VoiceFolders(DataFolder data, BackendSettings settings, ILogger<VoiceFolders> logger)
{
    public const string FilesPath = "/api/public/tts/voices/files";

    private const string Description = "voice.json";

    private readonly ConcurrentDictionary<(string Path, long Length, DateTime ChangedAt), string> _checksums = new();

    public List<Voice> List() =>
        [.. ReadAll().Select(found => found.Voice with { RenderUrl = "", Files = [.. found.Files.Select(file => Describe(found.Voice, file))] })];

    /// <summary>Looks among the listed files, so that no text of a request ever becomes a path.</summary>
    public FileInfo? Find(string voice, string name) =>
        ReadAll().FirstOrDefault(found => found.Voice.Id == voice)?.Files.Find(file => file.Name == name);

    private IEnumerable<VoiceFolder> ReadAll() =>
        Directory.GetDirectories(data.Voices).Order(StringComparer.Ordinal).Select(Read).OfType<VoiceFolder>().DistinctBy(found => found.Voice.Id);

    /// <summary>A folder that is damaged or still being filled costs its own voice only.</summary>
    private VoiceFolder? Read(string folder)
    {
        try
        {
            var voice = JsonSerializer.Deserialize<Voice>(File.ReadAllText(Path.Combine(folder, Description)), VoiceManifest.Format);
            if (voice is null || !PlainName().IsMatch(voice.Id))
                throw new JsonException("The id must be a plain file name.");
            var present = new DirectoryInfo(folder).GetFiles().Where(file => file.Name != Description && PlainName().IsMatch(file.Name)).ToList();
            return new(voice, voice.Files is { Count: > 0 } listed
                ? [.. listed.Select(wanted => present.Find(file => file.Name == wanted?.Name)
                    ?? throw new FileNotFoundException("A listed file is missing."))]
                : [.. present.OrderBy(file => file.Name, StringComparer.Ordinal)]);
        }
        catch (Exception e) when (e is JsonException or IOException or UnauthorizedAccessException)
        {
            logger.LogWarning("The voice in {Folder} is left out: {Reason}", folder, e.Message);
            return null;
        }
    }

    private VoiceFile Describe(Voice voice, FileInfo file) => new(
        file.Name,
        $"{settings.Address}{FilesPath}/{voice.Id}/{file.Name}",
        voice.Files?.FirstOrDefault(listed => listed.Name == file.Name)?.Sha256 is { Length: > 0 } given
            ? given.ToLowerInvariant()
            : _checksums.GetOrAdd((file.FullName, file.Length, file.LastWriteTimeUtc), key => Checksum(key.Path)),
        file.Length);

    private static string Checksum(string path)
    {
        using var file = File.OpenRead(path);
        return Convert.ToHexStringLower(SHA256.HashData(file));
    }

    [GeneratedRegex(@"^[A-Za-z0-9_][A-Za-z0-9_.-]*\z")]
    private static partial Regex PlainName();

    private sealed record VoiceFolder(Voice Voice, List<FileInfo> Files);
}
