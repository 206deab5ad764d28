/*
 * Covers the way of a voice from the server's manifest to the disk and into the speech service.
 * The downloads check names, sizes and hashes and must leave the installed files untouched when
 * anything goes wrong. The tiny test model turns each phoneme id into samples of a matching
 * height, so a clip reveals which model spoke, with which speaker and which sounds. Installing
 * goes by listing, downloading and reloading, in this order.
 */
using System.IO.Compression;
using Avalonia.Headless.XUnit;
using Tovin.Gallery;
using Tovin.Voice;

namespace Tovin.Tests;

public class VoiceDownloadTests : SpeechTest
{
    private const string Files = "/api/public/tts/voices/files";
    private const string Manifest = "/api/public/tts/voices/manifest.json";

    private static readonly TinyVoice First = new("tiny");
    /// <summary>
    /// Both have the same id and differ only in level, so the height of the first sample tells
    /// which of the two spoke.
    /// </summary>
    private static readonly TinyVoice Update = First with { Level = 0.01f };

    /// <summary>
    /// Speaker "2" counts only where the model has three speakers; with a single one, or with "x",
    /// speaker 0 is used. The language code may be in capitals.
    /// </summary>
    [AvaloniaTheory]
    [InlineData("fr", 1, "", 0, "Oui.", "^wi. $")]
    [InlineData("FR", 3, "2", 2, "Oui.", "^wi. $")]
    [InlineData("fr", 3, "x", 0, "Oui.", "^wi. $")]
    [InlineData("en", 1, "2", 0, "I’m 3.", "^ˈaɪm θɹˈiː. $")]
    public async Task A_downloaded_voice_speaks_through_its_model(string language, int speakers, string speakerId, int speaker, string text, string sounds)
    {
        await StartAsync();
        await InstallAsync(new("tiny", language, Speakers: speakers, SpeakerId: speakerId));

        var clip = (await SayAsync(text, "tiny"))!;

        // This undoes the model's arithmetic. With speaker 2 the start symbol, id 1, comes out as
        // 3 times the level; dividing and taking off the speaker gives 1 again. A separator is
        // expected after each sound.
        var ids = clip.samples.Chunk(TinyVoice.SamplesPerId).Select(part => (int)MathF.Round(part[0] / First.Level) - speaker);
        Assert.Equal(string.Concat(sounds.Select(sound => sound + "_")), string.Concat(ids.Select(id => TinyVoice.Phonemes[id])));
    }

    [AvaloniaFact]
    public async Task A_voice_is_updated_kept_over_a_restart_and_removed()
    {
        await StartAsync();
        await InstallAsync(First);
        var sample = L.Get(TovinTTSService.ChoiceTextKey);
        Assert.Equal((VoiceCatalog.Status.Downloaded, First.Level), ((await ListAsync("tiny")).status, await LevelAsync(sample)));

        Update.Publish();
        var (entry, reports) = (await ListAsync("tiny"), new Reports());
        Assert.Equal(VoiceCatalog.Status.Updatable, entry.status);
        Assert.True(await new VoiceDownloader().DownloadAsync(entry.voice, reports));
        await speech.ReloadVoiceFromDisk("tiny");
        Assert.Equal(reports.Order(), reports);
        Assert.Equal(1, reports[^1], 0.001);
        // The same sentence was said before the update, so the new level proves that no clip of
        // the old model was reused.
        Assert.Equal(Update.Level, await LevelAsync(sample));

        await StartAsync();
        Assert.Equal("Neutre 9", speech.GetDisplayLabel(speech.voices[0]));
        await UntilAsync(() => HasLogged("Loaded cached WAV tiny/fr"));
        Assert.Equal(Update.Level, await LevelAsync("Oui"));

        speech.RemoveVoice("tiny");
        // The files of a voice have extensions, so an entry with one would be a leftover.
        Assert.DoesNotContain(Directory.GetFileSystemEntries(VoiceDownloader.VoicesDir), Path.HasExtension);
        await InstallAsync(First);
        // "Oui" was last spoken by the updated model; hearing the first level shows that removing
        // the voice also dropped its kept clips.
        Assert.Equal(First.Level, await LevelAsync("Oui"));
    }

    [AvaloniaFact]
    public async Task A_failed_update_leaves_all_as_it_was_and_says_why()
    {
        await StartAsync();
        await InstallAsync(First);
        // The names and contents of the whole folder are compared after each failure, so a
        // leftover temporary file counts as a change too.
        var before = Contents();
        Update.Publish();
        var good = (await ListAsync("tiny")).voice;
        var (model, config) = (good.files[0], good.files[1]);
        ExpectError("[VoiceDownloader]");

        // The second file arrives in full but carries the hash of the first, so the check fails
        // after the model is already there.
        await FailsAsync("Damaged", good with { files = [model, config with { sha256 = model.sha256 }] });
        using (server.Cut($"{Files}/tiny/tiny.onnx.json"))
            await FailsAsync("Line", good);
        // On Linux, writing to this device fails as on a full disk, and the link leads the
        // temporary file there.
        File.CreateSymbolicLink(VoiceFiles.PathOf("tiny.onnx.json.tmp"), "/dev/full");
        await FailsAsync("Disk", good);
        await FailsAsync("Line", good with { files = [model, config with { url = "file:///etc/passwd" }] });
        await FailsAsync("Unusable", good with { id = "../tiny" });
        await FailsAsync("Unusable", good with { id = "*" });
        await FailsAsync("Unusable", good with { files = [model] });
        await FailsAsync("Unusable", good with { files = [model, config with { sha256 = "sha256: " }] });
        // Each size is valid alone, but their sum overflows a long.
        await FailsAsync("Unusable", good with { files = [model with { size = long.MaxValue }, config with { size = long.MaxValue }] });
        await FailsAsync("Unusable", good with { files = [config with { name = "tiny.onnx" }, config] });
        // These names lead out of the folder or name no file in it, belong to another voice, clash
        // with a temporary file, or lack an extension.
        foreach (var name in new[] { "a/..", ".", "a/", "other.meta.json", "tiny.onnx.tmp", "tiny" })
            await FailsAsync("Unusable", good with { files = [model, config, config with { name = name }] });

        using var cancel = new CancellationTokenSource();
        server.Hold($"{Files}/tiny/tiny.onnx.json");
        // Cancelling is not a failure to report, so no reason is given, but the old files must
        // stay just the same.
        var cancelled = FailsAsync(null, good, cancel.Token);
        await UntilAsync(() => server.isHolding);
        cancel.Cancel();
        await cancelled;
        Assert.Equal(First.Level, await LevelAsync("Oui"));

        async Task FailsAsync(string? reason, VoiceCatalog.ManifestVoice voice, CancellationToken cancellation = default)
        {
            var downloader = new VoiceDownloader();
            Assert.False(await downloader.DownloadAsync(voice, null, cancellation));
            Assert.Equal(reason == null ? null : "TTS_Download_" + reason, downloader.failureId);
            Assert.True(reason == null || L.HasKey(downloader.failureId));
            Assert.Equal(before, Contents());
        }

        static List<string> Contents() =>
            [.. Directory.GetFiles(VoiceDownloader.VoicesDir).Order().Select(file => file + Convert.ToHexString(File.ReadAllBytes(file)))];
    }

    /// <summary>
    /// This kind of voice is downloaded and unpacked but neither offered in the list nor able to
    /// speak here, so the system voice takes over.
    /// </summary>
    [AvaloniaFact]
    public async Task A_voice_of_the_second_family_is_unpacked_and_leaves_the_speaking_to_another()
    {
        await StartAsync();
        var folder = Directory.CreateDirectory(Path.Combine(LocalServer.folder, "voices", "k")).FullName;
        File.WriteAllText(Path.Combine(folder, "voice.json"), """{"id":"k","displayIndex":1,"gender":"Female","languageCode":"en","engine":"kokoro"}""");
        foreach (var name in new[] { "model.int8.onnx", "voices.bin", "tokens.txt" })
            File.WriteAllText(Path.Combine(folder, name), name);
        var catalog = new VoiceCatalog();
        ExpectError("espeak extract failed");

        Assert.True(await DownloadWithAsync("old"));
        Assert.True(await DownloadWithAsync("newer"));
        // The entry would be written outside the voice's folder. The download fails, and the
        // assertion after it finds the data of the previous one still in place; that data had in
        // turn replaced "old" entirely.
        Assert.False(await DownloadWithAsync("../../escaped"));

        Assert.Equal("newer", Path.GetFileName(Directory.GetFiles(VoiceFiles.PathOf("k.espeak-ng-data")).Single()));
        Assert.DoesNotContain(catalog.BuildEntries(), entry => entry.voice.id == "k");
        Assert.Equal(VoiceCatalog.Status.Downloaded, VoiceCatalog.ResolveStatus(Listed()));
        await speech.AddVoiceFromDisk("k");
        Assert.Equal("system", WhoSaid(await SayAsync("Hello", "k")));
        speech.RemoveVoice("k");
        Assert.DoesNotContain(Directory.GetFileSystemEntries(VoiceDownloader.VoicesDir), Path.HasExtension);

        VoiceCatalog.ManifestVoice Listed() => catalog.manifest!.voices.Single(voice => voice.id == "k");

        async Task<bool> DownloadWithAsync(string entry)
        {
            // The archive is complete only once it is closed, so the block ends before the
            // manifest is fetched again for the new file.
            using (var archive = new ZipArchive(File.Create(Path.Combine(folder, "espeak-ng-data.zip")), ZipArchiveMode.Create))
                archive.CreateEntry(entry);
            await catalog.RefreshAsync();
            return await new VoiceDownloader().DownloadAsync(Listed(), null);
        }
    }

    [AvaloniaFact]
    public async Task A_bad_manifest_gives_way_to_the_last_good_one_or_the_packaged_one()
    {
        await OpenAsAsync();
        server.Cut(Manifest);
        // No good manifest has been fetched yet, so the four packaged voices are listed.
        Assert.Equal(4, (await IdsAsync()).Count);

        // Unusable entries are dropped one by one and a repeated id is listed once, without losing
        // the rest of the manifest.
        server.Answer(Manifest,
            """{"voices":[null,{"id":null},{"id":"../x"},{"id":"a","engine":"Edge","files":null},{"id":"a"},{"id":"b","files":[null]}]}""");
        Assert.Equal(["a", "b"], await IdsAsync());
        foreach (var lie in new[] { "<html>", "{}", "null", """{"voices":[{"id":7}]}""", "" })
        {
            // Here the document as a whole is useless, even where it is valid JSON. Each round
            // uses a new catalog, so the last good manifest must have been kept outside the
            // object.
            server.Answer(Manifest, lie);
            Assert.Equal(["a", "b"], await IdsAsync());
        }

        static async Task<List<string>> IdsAsync()
        {
            var catalog = new VoiceCatalog();
            Assert.True(await catalog.RefreshAsync());
            return catalog.BuildEntries().ConvertAll(entry => entry.voice.id);
        }
    }

    /// <summary>The first sample is that of the start symbol, whose id is 1.</summary>
    private async Task<float> LevelAsync(string text) => (await SayAsync(text, "tiny"))!.samples[0];

    /// <summary>
    /// Reports are added at once on the calling thread. Progress&lt;T&gt; would post them, and they
    /// could arrive late or out of order.
    /// </summary>
    private sealed class Reports : List<float>, IProgress<VoiceDownloader.Progress>
    {
        public void Report(VoiceDownloader.Progress value) => Add(value.totalFraction);
    }
}
