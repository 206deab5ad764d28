/*
 * Follows sentences through the speech service, from the request to the server over the fallbacks
 * to the sound output. Most tests start the program against a local server that can refuse, hang
 * or be cut, say a text, and tell from the rate of the played clip who spoke. Delays pass on the
 * test's clock, so a test first waits until the code has reached a delay and then moves time.
 * Others cover the cloud service, a missing loudspeaker and the erasing of a deleted account's
 * words. The sound output, the system voice and SDL's hints are shared by the process and must be
 * put back.
 */
using System.Net;
using System.Net.Http.Json;
using System.Net.Sockets;
using System.Runtime.InteropServices;
using System.Text;
using Avalonia.Headless.XUnit;
using Avalonia.Input;
using SDL;
using Tovin.Ambiances;
using Tovin.App;
using Tovin.Voice;

namespace Tovin.Tests;

public class SpeechServiceTests : SpeechTest
{
    /// <summary>
    /// Russian is expected to be spoken by the French voice. What reaches the loudspeaker is
    /// compared with the same text rendered in the right and in the wrong language, so a voice that
    /// merely makes some sound does not pass.
    /// </summary>
    [AvaloniaTheory]
    [InlineData("ru", "fr", true)]
    [InlineData("en", "en", true)]
    [InlineData("fr", "fr", false)]
    [InlineData("en", "en", false)]
    public async Task A_new_computer_speaks_its_language_into_the_loudspeaker(string language, string spoken, bool hasServer)
    {
        UseRealSystemVoice();
        await OpenAsAsync();
        if (!hasServer)
            server.Cut();
        L.SetLanguage(language);
        var text = L.Get(TovinTTSService.ChoiceTextKey);

        var heard = await RecordAsync(() => speech.SpeakAsync(text, "", new Source()));

        Assert.Equal(hasServer ? 1 : 0, server.Calls(Render).Count);
        var right = await new LinuxVoice().RenderAsync(new(text, spoken, "", 1, 1), default);
        var wrong = await new LinuxVoice().RenderAsync(new(text, spoken == "fr" ? "en" : "fr", "", 1, 1), default);
        // The measure cannot exceed 1 except by rounding, which the upper limit of 1.001 allows
        // for.
        Assert.InRange(Likeness(heard, right!), 0.95, 1.001);
        Assert.InRange(Likeness(heard, wrong!), 0, 0.9);
        Assert.False(MicrophoneHold.isHeld);
    }

    /// <summary>
    /// An empty 200 and a 503 count against the server itself, so it is passed over for five
    /// minutes even after it is mended. A 400 or 404 concerns this one request, so the next one
    /// goes to the server again. A 408 is tried once more at once.
    /// </summary>
    [AvaloniaTheory]
    [InlineData(200, 1, true)]
    [InlineData(503, 1, true)]
    [InlineData(400, 1, false)]
    [InlineData(404, 1, false)]
    [InlineData(408, 2, false)]
    public async Task A_refusing_server_hands_over_and_is_left_alone_when_it_cannot_render(int status, int tries, bool isLeftAlone)
    {
        await StartAsync();
        server.Answer(Render, "", status);
        Assert.Equal("system", WhoSaid(await SayAsync("Bonjour", ServerVoice)));
        Assert.Equal(tries, server.Calls(Render).Count);

        server.Mend();
        Assert.Equal(isLeftAlone ? "system" : "server", WhoSaid(await SayAsync("Bonjour", ServerVoice)));
        Pass(TimeSpan.FromMinutes(5));
        Assert.Equal("server", WhoSaid(await SayAsync("Bonjour", ServerVoice)));
    }

    /// <summary>
    /// A 429 is answered by waits of 5, 15 and 45 seconds, so there are four requests in all. With
    /// no system voice and no installed one, nobody speaks in the end.
    /// </summary>
    [AvaloniaFact]
    public async Task A_busy_server_is_asked_three_more_times()
    {
        await StartAsync();
        server.Refuse(Render, 429);
        system.isMissing = true;
        var saying = SayAsync("Bonjour", ServerVoice);
        foreach (var (tries, seconds) in new[] { (1, 5), (2, 15), (3, 45) })
        {
            // The log line shows that the code has come to its wait; time moved earlier would not
            // count towards it. One second before the end there must be no further request, and
            // the last second then sets it off.
            await UntilAsync(() => HasLogged($"backoff {seconds}s"));
            await PassAsync(TimeSpan.FromSeconds(seconds - 1));
            await stage.SettleAsync();
            Assert.Equal(tries, server.Calls(Render).Count);
            Pass(TimeSpan.FromSeconds(1));
        }
        Assert.Equal("nobody", WhoSaid(await saying));
        Assert.Equal(4, server.Calls(Render).Count);
    }

    /// <summary>
    /// After two seconds the system voice speaks in the server's place, but the request goes on.
    /// Its late answer is stored on disk and serves the second saying, which is why there is one
    /// request in total.
    /// </summary>
    [AvaloniaFact]
    public async Task A_server_that_hangs_keeps_nobody_from_being_heard_and_its_late_answer_serves_the_next_time()
    {
        await StartAsync();
        server.Hold(Render);
        var saying = SayAsync("Bonjour", ServerVoice);
        await UntilAsync(() => server.isHolding);
        Pass(TimeSpan.FromSeconds(2));
        Assert.Equal("system", WhoSaid(await saying));

        server.Release();
        await UntilAsync(() => Directory.GetFiles(Path.Combine(AppPaths.data, "tts_cache"), "*.mp3", SearchOption.AllDirectories).Length > 0);
        Assert.Equal("server", WhoSaid(await SayAsync("Bonjour", ServerVoice)));
        Assert.Single(server.Calls(Render));
    }

    [AvaloniaFact]
    public async Task The_chain_of_fallbacks_ends_in_a_voice_or_in_a_plain_sentence()
    {
        await StartAsync();
        await InstallAsync(new("a"));
        // The negative level turns the samples of this voice below zero, which tells it from the
        // other installed voice, as both have the same rate.
        await InstallAsync(new("b", Level: -0.005f));
        // The server answers with success but sends no sound, so the fallbacks have to decide.
        server.Answer(Render, "<html>No sound</html>");
        (string Choice, bool HasSystem, string Expected)[] cases =
        [
            ("", true, "offline"), ("os", true, "system"), ("os", false, "offline"),
            ("local:gone", true, "offline"), ("local:" + ServerVoice, true, "offline"),
        ];
        // Each case says a phrase of its own, so that no clip kept from an earlier case can
        // answer. A fallback that is empty, not installed, or names a server voice as a local one
        // ends at an installed voice, and so does "os" without a system voice.
        foreach (var (index, (choice, hasSystem, expected)) in cases.Index())
        {
            PlayerPrefs.SetString(TovinTTSService.FallbackKey, choice);
            system.isMissing = !hasSystem;
            Assert.Equal((choice, expected), (choice, WhoSaid(await SayAsync($"Phrase {index}", ServerVoice))));
        }
        PlayerPrefs.SetString(TovinTTSService.FallbackKey, "local:b");
        Assert.True((await SayAsync("Oui", ServerVoice))!.samples[0] < 0);

        // With one voice removed and the other damaged, no offline voice is left. The request for
        // "a" passes to the system, then to nobody with a message to the user, and at last to the
        // mended server.
        system.isMissing = false;
        speech.RemoveVoice("b");
        File.WriteAllText(VoiceFiles.PathOf("a.onnx"), "damaged");
        await speech.ReloadVoiceFromDisk("a");
        Assert.Equal("system", WhoSaid(await SayAsync("Oui", "a")));
        system.isMissing = true;
        Assert.Equal("nobody", WhoSaid(await SayAsync("Non", "a")));
        await SeeAsync("TTS_NoVoice");
        server.Mend();
        Assert.Equal("server", WhoSaid(await SayAsync("Non", "a")));
    }

    /// <summary>
    /// The requested voice is French and the installed one English: a wrong accent is worse than
    /// the system voice but better than silence.
    /// </summary>
    [AvaloniaFact]
    public async Task A_voice_of_another_language_stands_in_only_after_the_system()
    {
        await StartAsync();
        await InstallAsync(new("a", "en"));
        server.Refuse(Render, 404);
        Assert.Equal("system", WhoSaid(await SayAsync("Oui", ServerVoice)));
        system.isMissing = true;
        Assert.Equal("offline", WhoSaid(await SayAsync("Non", ServerVoice)));
    }

    /// <summary>
    /// Both ways of cutting free the microphone, but they end differently: Stop lets the task
    /// finish and calls the callback, while a closing owner cancels the task and leaves the
    /// callback out.
    /// </summary>
    [AvaloniaFact]
    public async Task Stop_and_a_closing_owner_cut_a_sentence_at_any_moment()
    {
        await StartAsync();
        var (older, owner, done) = (new Source(), new Lifetime(), 0);
        server.Hold(Render);
        var waiting = speech.SpeakAsync("Un", ServerVoice, older, () => done++);
        await UntilAsync(() => server.isHolding);
        speech.Stop();
        await waiting; // although the server has not answered
        // The refusal arrives after Stop. It would normally start the fallbacks, so the untouched
        // source and the unasked system voice show that a stopped sentence does not come back to
        // life.
        server.Refuse(Render, 404);
        server.Release();
        await stage.SettleAsync();
        Assert.Equal((1, null, 0), (done, older.clip, system.asked.Count));

        var source = new Source(owner.closing);
        var playing = speech.SpeakAsync("Deux", ServerVoice, source, () => done++);
        await UntilAsync(() => source.isPlaying);
        Assert.True(MicrophoneHold.isHeld);
        owner.End();
        await Assert.ThrowsAnyAsync<OperationCanceledException>(() => playing);
        Assert.Equal((1, false), (done, MicrophoneHold.isHeld));
    }

    /// <summary>
    /// Two layers are told apart. Within one run the very same clip object returns from memory;
    /// after a restart the MP3 on disk is decoded without a new request. A file that cannot be
    /// decoded leads to a second request instead of silence.
    /// </summary>
    [AvaloniaFact]
    public async Task What_the_server_rendered_is_kept_over_a_restart_unless_it_is_damaged()
    {
        await StartAsync();
        Assert.Same(await SayAsync("Merci", ServerVoice), await SayAsync("Merci", ServerVoice));
        await StartAsync();
        Assert.Equal("server", WhoSaid(await SayAsync("Merci", ServerVoice)));
        Assert.Single(server.Calls(Render));

        File.WriteAllBytes(Directory.GetFiles(Path.Combine(AppPaths.data, "tts_cache", "edge"), "*.mp3").Single(), [0xFF, 0xFB, 1, 2, 3]);
        await StartAsync();
        Assert.Equal("server", WhoSaid(await SayAsync("Merci", ServerVoice)));
        Assert.Equal(2, server.Calls(Render).Count);
    }

    [AvaloniaFact]
    public async Task The_speech_service_of_the_settings_stands_in_for_a_missing_engine()
    {
        await StartAsync();
        system.isMissing = true;
        Assert.Null(await CrossPlatformTTS.RenderAsync("Oui", "en", pitch: 3, rate: 0.1f));
        // The pitch of 3 and the rate of 0.1 are brought to the limits 2 and 0.5 before a voice
        // sees them.
        Assert.Equal(new Utterance("Oui", "en", "FR", 2, 0.5f), system.asked.Single());

        // A bare socket plays the cloud service, so the request can be checked to the letter. Port
        // 0 lets the system choose a free one.
        using var cloud = new TcpListener(IPAddress.Loopback, 0);
        cloud.Start();
        Set("TOVIN_CLOUD_SPEECH_ADDRESS", $"http://{cloud.LocalEndpoint}/tts");
        Set("TOVIN_CLOUD_SPEECH_TOKEN", "secret");
        // The answer needs a real MP3 that can be decoded, so one is borrowed from the local
        // server.
        var mp3 = (await new WebServiceApiTTSEdgeRender($"api/tts/voices/{ServerVoice}/render", "Oui").ReadAsync())!;
        var rendering = CrossPlatformTTS.RenderAsync("Oui");
        using var line = await cloud.AcceptSocketAsync();
        var (request, buffer) = ("", new byte[1000]);
        // Headers and body may arrive in several pieces. The closing brace of the JSON marks the
        // end, and a count of 0 means that the other side has hung up.
        while (!request.EndsWith('}') && await line.ReceiveAsync(buffer) is > 0 and var count)
            request += Encoding.UTF8.GetString(buffer, 0, count);
        line.Send([.. Encoding.UTF8.GetBytes($"HTTP/1.1 200 OK\r\nContent-Length: {mp3.Length}\r\n\r\n"), .. mp3]);

        Assert.Contains("Authorization: Bearer secret", request);
        Assert.EndsWith("""{"input":"Oui","voice":"fr-FR","pitch":1,"rate":1,"format":"mp3"}""", request);
        Assert.NotNull(await rendering);
        // With the service gone and no system voice, the same text can only come from what was
        // kept of the first rendering.
        cloud.Stop();
        line.Close();
        Assert.NotNull(await CrossPlatformTTS.RenderAsync("Oui"));
    }

    /// <summary>
    /// The preview plays on the voice channel with the voice from the preferences. Closing the
    /// popup has to stop it, which shows in the microphone being free again.
    /// </summary>
    [AvaloniaFact]
    public async Task The_volume_of_the_voice_is_tried_with_the_chosen_voice_until_the_popup_closes()
    {
        await StartAsync();
        await InstallAsync(new("a"));
        PlayerPrefs.SetString(TovinTTSService.VoiceKey, ServerVoice);
        app.popupManager.OpenPopup<PopupVolumes>();
        await PressAsync(string.Format(L.Get("PopupVolumes_Preview"), L.Get("PopupVolumes_Voice")));
        await UntilAsync(() => MicrophoneHold.isHeld);
        Assert.Equal("server", WhoSaid((Clip?)SoundService.instance.playing.Single(source => source.channel == AudioVolumes.Channel.Voice).clip));
        PressKey(PhysicalKey.Escape);
        await UntilAsync(() => !MicrophoneHold.isHeld);
    }

    /// <summary>
    /// The message comes at each failed attempt, not just the first, and speaking still completes
    /// instead of hanging. Once a device is there, playing opens it without a restart or another
    /// message.
    /// </summary>
    [AvaloniaFact]
    public async Task Without_a_loudspeaker_the_user_is_told_and_one_plugged_in_serves_at_once()
    {
        await StartAsync();
        var (former, output) = (SoundService.instance, new Headphones());
        SoundService.instance = new SoundService(output);
        try
        {
            var source = new Source();
            for (var tries = 0; tries < 2; tries++)
            {
                var speaking = speech.SpeakAsync("Bonjour", ServerVoice, source);
                await SeeAsync("TTS_NoLoudspeaker");
                await speaking;
                app.popupManager.topPopup!.ClosePopup();
                await stage.SettleAsync();
            }
            output.isPluggedIn = true;
            source.Play();
            await UntilAsync(() => output.isOpen);
            await stage.SettleAsync();
            Assert.True(source.isPlaying && !Sees("TTS_NoLoudspeaker"));
            source.Stop();
        }
        finally
        {
            // Sources are stopped while the service that plays them is still current; then the
            // former one returns for the tests that follow.
            SoundService.instance.playing.ToList().ForEach(source => source.Stop());
            SoundService.instance = former;
        }
    }

    /// <summary>
    /// Three returns are tried before the erasing: logging in on this computer after 29 days,
    /// logging in on another one, and a server that cannot be asked whether the account is gone. In
    /// each the words stay although more than thirty days pass in the end. Only when the server can
    /// answer are they erased, together with the cached copies, while the other account's words
    /// remain.
    /// </summary>
    [AvaloniaFact]
    public async Task The_words_of_a_deleted_account_come_back_with_it_or_leave_the_computer_after_thirty_days()
    {
        var hugos = await KeepWordsAsync("hugo");
        var leas = await KeepWordsAsync("lea");
        string[] copies = [AppPaths.GetFile(AmbianceAssetCache.CacheDir, "1_2.wav"), AppPaths.GetFile(SpriteManager.CacheDir, "avatar")];
        Array.ForEach(copies, copy => File.WriteAllText(copy, ""));
        Assert.Equal("server", WhoSaid(await SayAsync("Mon secret", ServerVoice)));
        await DeleteAndWaitAsync(29);
        await OpenAsAsync();
        End();
        // 29 + 5 days are past the limit counted from the deletion, so the words survive only
        // because the login in between called it off.
        Pass(TimeSpan.FromDays(5));
        await OpenAsAsync();
        Assert.True(File.Exists(leas) && new ReadyMessages(app.account).all[^1].text == "Secret de lea");

        await DeleteAndWaitAsync(10);
        using (var otherComputer = new HttpClient { BaseAddress = new Uri(await LocalServer.GetAddressAsync()) })
            (await otherComputer.PostAsJsonAsync("/login", new { identifier = "lea", password = "bienvenue" })).EnsureSuccessStatusCode();
        // 10 + 25 days are over the limit here too, but this computer knows nothing of the login
        // elsewhere and has to learn it from the server.
        Pass(TimeSpan.FromDays(25));
        await AssertKeptAsync();

        await OpenAsAsync();
        server.Cut("GET /auth/erased");
        await DeleteAndWaitAsync(31);
        await AssertKeptAsync();

        server.Mend();
        Open();
        await UntilAsync(() => !ReadPreferences().Contains("Secret de lea"));
        Assert.False(File.Exists(leas) || Array.Exists(copies, File.Exists));
        Assert.True(File.Exists(hugos) && ReadPreferences().Contains("Secret de hugo"));

        static string ReadPreferences() => File.ReadAllText(Path.Combine(AppPaths.data, "preferences.json"));

        async Task AssertKeptAsync()
        {
            // The erasing is called directly and awaited, since a check that nothing was deleted
            // would prove little while it might still be running.
            await Accounts.DeletedAccounts.EraseOverdueAsync([RecordMic.RECORDED_WAVES_FOLDER], [.. copies.Select(copy => Path.GetDirectoryName(copy)!)]);
            Assert.True(File.Exists(leas) && Array.TrueForAll(copies, File.Exists) && ReadPreferences().Contains("Secret de lea"));
        }

        async Task<string> KeepWordsAsync(string pseudo)
        {
            await OpenAsAsync(pseudo);
            var file = AppPaths.GetFile(RecordMic.GetFolder(app.account), "words.wav");
            File.WriteAllText(file, "");
            new ReadyMessages(app.account).AddRecorded("Secret de " + pseudo, "words");
            return file;
        }

        async Task DeleteAndWaitAsync(int days)
        {
            app.userManager.DeleteAccount();
            await SeeAsync<Accounts.MenuLogin>();
            // Rendered speech does not wait for the thirty days: its MP3 files go soon after the
            // deletion. The program is then closed while the days pass and looks for overdue
            // accounts when opened again.
            await UntilAsync(() => Directory.GetFiles(AppPaths.data, "*.mp3", SearchOption.AllDirectories).Length == 0);
            End();
            Pass(TimeSpan.FromDays(days));
            Open();
        }
    }

    /// <summary>How alike the rise and fall of two sounds is from their first sound on: 1 for the same.</summary>
    private static double Likeness(Clip one, Clip other)
    {
        var (a, b) = (Loudness(one), Loudness(other));
        // This is the cosine of the two loudness curves, so a difference in volume cancels out.
        // The pairing stops at the shorter curve but the sums below take in both entirely, so
        // extra sound at the end lowers the result.
        return a.Zip(b, (x, y) => x * y).Sum() / Math.Sqrt(a.Sum(x => x * x) * b.Sum(y => y * y));

        // Leading near-silence is skipped to line up the starts. Each value then covers 1/25
        // second over all channels, for example 320 samples at 8000 Hz in mono, which makes clips
        // of different rates and channel counts comparable.
        static double[] Loudness(Clip clip) =>
        [
            .. clip.samples.SkipWhile(sample => Math.Abs(sample) < 0.05).Chunk(clip.rate / 25 * clip.channels)
                .Select(part => (double)part.Average(Math.Abs)),
        ];
    }

    /// <summary>What the real sound library sends to a loudspeaker that is a file.</summary>
    private async Task<Clip> RecordAsync(Func<Task> speak)
    {
        var (file, former, output) = (Path.Combine(AppPaths.data, "heard.raw"), SoundService.instance, new SdlSoundOutput());
        // SDL reads these hints when audio is opened, so they come before anything is played. The
        // disk driver writes the mixed sound to the file, and the small time scale shortens its
        // waiting between writes.
        SDL3.SDL_SetHint(SDL3.SDL_HINT_AUDIO_DRIVER, "disk"u8);
        SDL3.SDL_SetHint(SDL3.SDL_HINT_AUDIO_DISK_OUTPUT_FILE, file);
        SDL3.SDL_SetHint(SDL3.SDL_HINT_AUDIO_DISK_TIMESCALE, "0.1"u8);
        SoundService.instance = new SoundService(output);
        try
        {
            await speak();
            await UntilAsync(() =>
            {
                Pass(TimeSpan.FromSeconds(1)); // until the idle device closes, and with it the file
                return SDL3.SDL_WasInit(SDL_InitFlags.SDL_INIT_AUDIO) == 0;
            });
            // This pause needs real time, so it names the system clock instead of the one the test
            // moves.
            await Task.Delay(TimeSpan.FromMilliseconds(100), TimeProvider.System);
        }
        finally
        {
            SoundService.instance = former;
            SDL3.SDL_ResetHints();
        }
        return new Clip(MemoryMarshal.Cast<byte, float>(File.ReadAllBytes(file)).ToArray(), 2, ISoundOutput.Rate);
    }

    private sealed class Headphones : ISoundOutput
    {
        public bool isPluggedIn { get; set; }

        public bool isOpen { get; private set; }

        /// <summary>
        /// When it throws, the assignment is not reached and the output stays closed.
        /// </summary>
        public void Open(SoundFill fill) => isOpen = isPluggedIn ? true : throw new InvalidOperationException("No device");

        public void Close() => isOpen = false;
    }
}
