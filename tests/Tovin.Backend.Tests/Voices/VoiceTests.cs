/*
 * Checks the voices that the backend offers: those found as folders under its data folder, which
 * anybody may list and download, and those that it renders to MP3 itself for a signed-in user.
 * AddFolder plants a voice on disk, and ListAsync reads the public manifest for one engine, from
 * which the tests take the addresses they call next.
 */
using System.Net;
using System.Text.Json;

namespace Tovin.Backend.Tests;

public class VoiceTests(PlainBackend plain)
{
    private const string Files = "/api/public/tts/voices/files";

    private readonly TestBackend _backend = plain.Backend;

    [Fact]
    public async Task Voice_in_the_data_folder_is_listed_and_handed_out_and_a_damaged_one_is_left_out()
    {
        // The folder is called own but the voice fr_own, so the id has to come from voice.json and
        // not from the folder.
        var folder = AddFolder("own", """{"id":"fr_own","displayIndex":9,"gender":"Neutral","languageCode":"fr"}""");
        AddFolder("cut", "{");
        AddFolder("hostile", """{"id":"../x","displayIndex":9,"gender":"Male","languageCode":"fr"}""");
        AddFolder("greedy", """{"id":"greedy","displayIndex":9,"gender":"Male","languageCode":"fr","files":[{"name":"../../tovin.db"}]}""");

        var voices = await ListAsync("piper");
        var file = Assert.Single(voices[^1].GetProperty("files").EnumerateArray());
        // The description names no files, yet m.onnx is listed with its 3 bytes and voice.json is
        // not.
        Assert.Equal((5, "fr_own", 3), (voices.Count, voices[^1].GetProperty("id").GetString(), file.GetProperty("size").GetInt64()));
        Assert.Equal("ba7816bf8f01cfea414140de5dae2223b00361a396177a9cb410ff61f20015ad", file.GetProperty("sha256").GetString());
        var download = await _backend.Anybody.GetAsync(file.GetProperty("url").GetString()!);
        Assert.Equal(("abc", 3), (download.Text, download.Headers.ContentLength));
        // The slashes are written as %2F because the client would otherwise resolve the ".."
        // before sending. The model in cut does exist, but its description cannot be parsed, so it
        // is not handed out.
        foreach (var path in new[] { "fr_own/voice.json", "fr_own/..%2F..%2Ftovin.db", "greedy/..%2F..%2Ftovin.db", "cut/m.onnx" })
            Assert.Equal(HttpStatusCode.NotFound, (await _backend.Anybody.GetAsync($"{Files}/{path}")).Status);

        // The hash must follow the new content, so one remembered from the first listing without a
        // look at the file would fail here.
        File.WriteAllText(Path.Combine(folder, "m.onnx"), "");
        Assert.StartsWith("e3b0c442", (await ListAsync("piper"))[^1].GetProperty("files")[0].GetProperty("sha256").GetString());
    }

    [Theory]
    [InlineData("J’ai besoin de calme, s’il te plaît.", 8000)]
    [InlineData("--help; $(exit 1) \"\0\u0001 [[ and all of this is spoken to its very end", 15_000)]
    [InlineData("…", 0)]
    public async Task Each_server_voice_speaks_whatever_the_text(string text, int atLeastBytes)
    {
        // On Linux the test runs even without voices and then fails at the comparison of
        // languages, so a missing installation is noticed there.
        Assert.SkipWhen(Speech.Voices.Count == 0 && !OperatingSystem.IsLinux(), "espeak-ng and lame are not installed.");
        var (ida, voices) = (await _backend.AddAccountAsync(), await ListAsync("edge"));
        Assert.Equal(["fr", "en"], voices.Select(voice => voice.GetProperty("languageCode").GetString()));

        foreach (var voice in voices)
        {
            var answer = await ida.PostAsync(voice.GetProperty("renderUrl").GetString()!, new { text });
            Assert.Equal("audio/mpeg", answer.Headers.ContentType?.MediaType);
            // At 6000 bytes a second, 15,000 bytes are 2.5 seconds, which shows that the second
            // text was not cut short at its quote or control characters. A missing length compares
            // as false and fails too.
            Assert.True(answer.Headers.ContentLength > atLeastBytes, $"{answer.Headers.ContentLength} bytes"); // 6000 a second
        }
    }

    /// <summary>
    /// Not skipped where the speech programs are missing, so these answers must not depend on them:
    /// 2001 characters and an empty text give 400, an unknown voice 404.
    /// </summary>
    [Theory]
    [InlineData("espeak-fr", 2001, 400)]
    [InlineData("espeak-fr", 0, 400)]
    [InlineData("--help", 5, 404)]
    public async Task Wrong_request_never_makes_the_voices_look_broken(string voice, int length, int status)
    {
        var ida = await _backend.AddAccountAsync();

        Assert.Equal(status, (int)(await ida.PostAsync($"/api/tts/voices/{voice}/render", new { text = new string('a', length) })).Status);
    }

    private string AddFolder(string name, string description)
    {
        var folder = Directory.CreateDirectory(Path.Combine(_backend.Folder, "voices", name)).FullName;
        File.WriteAllText(Path.Combine(folder, "voice.json"), description);
        File.WriteAllText(Path.Combine(folder, "m.onnx"), "abc");
        return folder;
    }

    private async Task<List<JsonElement>> ListAsync(string engine) =>
        [.. (await _backend.Anybody.GetAsync("/api/public/tts/voices/manifest.json")).Body.GetProperty("voices").EnumerateArray()
            .Where(voice => voice.GetProperty("engine").GetString() == engine)];
}
