/*
 * Drives the popups for choosing a voice as a user would, by pressing labelled buttons and reading
 * the state of the rows. A tiny voice is published on the local server, then downloaded, updated,
 * chosen and deleted through its row. The tests look at the topmost popup, so what the row helpers
 * return changes as popups open and close.
 */
using Avalonia.Controls;
using Avalonia.Headless.XUnit;
using Avalonia.Input;
using Avalonia.VisualTree;
using Tovin.Gallery;
using Tovin.Voice;
using static Tovin.Voice.VoiceRowView;

namespace Tovin.Tests;

public sealed class VoiceChoiceTests : ProgramTest
{
    private const string Files = "/api/public/tts/voices/files";

    private static readonly TinyVoice Tiny = new("tiny");

    /// <summary>
    /// The rows are collected afresh at each use, because a popup that was reopened or lies on top
    /// has rows of its own.
    /// </summary>
    private List<VoiceRowView> rows => [.. app.popupManager.topPopup!.GetVisualDescendants().OfType<VoiceRowView>()];

    private VoiceRowView tiny => rows.Single(row => row.id == Tiny.Id);

    [AvaloniaFact]
    public async Task A_download_is_cancelled_fails_is_tried_again_and_updated()
    {
        await OpenAsAsync();
        Tiny.Publish();
        await OpenVoicesAsync();
        Assert.Equal(5, rows.Count(row => row.state == RowState.Available));
        Assert.False(Sees("VoiceRowView_Delete"), "The server's voices cannot be deleted");

        await CancelAsync("VoiceRowView_Download", RowState.Available);
        // The error is announced before the connection is cut, as the failing download logs it.
        ExpectError("[VoiceDownloader]");
        server.Cut(Files);
        await PressOnTinyAsync("VoiceRowView_Download");
        await SeeAsync("TTS_Download_Line");
        server.Mend();
        await PressOnTinyAsync("VoiceRowView_Download");
        await UntilAsync(() => tiny.state == RowState.Downloaded);
        Assert.False(Sees("TTS_Download_Line"));

        (Tiny with { Level = 0.01f }).Publish();
        // Opening the popup again fetches the list anew, which is how the row learns of the
        // changed voice.
        await OpenVoicesAsync();
        await CancelAsync("VoiceRowView_Update", RowState.Updatable);
        await PressOnTinyAsync("VoiceRowView_Update");
        await UntilAsync(() => tiny.state == RowState.Downloaded);
    }

    [AvaloniaFact]
    public async Task Without_the_runtime_of_the_voices_nothing_is_downloaded_and_its_maker_is_named()
    {
        await OpenAsAsync();
        Tiny.Publish();
        await OpenVoicesAsync();
        var former = VisualCRuntime.isMissing;
        // The check is a replaceable function shared by the process, so the former one is put back
        // before the assertions, where a failure would end the test.
        VisualCRuntime.isMissing = () => true;
        await PressOnTinyAsync("VoiceRowView_Download");
        await PressAsync("PopupVoices_Runtime_Get");
        VisualCRuntime.isMissing = former;

        Assert.Equal("aka.ms", Assert.Single(opened).Host);
        Assert.Empty(server.Calls(Files));
    }

    [AvaloniaFact]
    public async Task A_chosen_voice_gives_a_sample_and_is_kept_by_ok_alone()
    {
        await OpenAsAsync();
        L.SetLanguage("en");
        Tiny.Publish();
        await OpenVoicesAsync();
        Assert.Equal("en", app.ttsService.GetVoiceById(rows.Single(row => row.toggleRadio.IsChecked == true).id)!.language);
        // Opening the popup preselects a voice in the current language but must not render
        // anything by itself.
        Assert.Empty(server.Calls("POST /api/tts"));
        await PressOnTinyAsync("VoiceRowView_Download");
        await UntilAsync(() => tiny.isDownloaded);
        await PressAsync("Neutral 9");
        await UntilAsync(() => SoundService.instance.playing.Any(source => source is { channel: AudioVolumes.Channel.Voice, clip.rate: 16000 }));
        // Escape discards the choice although its sample was already playing, and frees the
        // microphone.
        PressKey(PhysicalKey.Escape);
        Assert.Equal(("", false), (TovinTTSService.chosenVoiceId, MicrophoneHold.isHeld));

        await OpenVoicesAsync();
        await PressAsync("PopupFallbackVoice_Title");
        await SeeAsync<PopupFallbackVoice>();
        Assert.Equal([("os", true), ("local:tiny", false)], rows.Select(row => (row.id, row.toggleRadio.IsChecked == true)));
        // The same label is pressed in two popups: first the fallback is confirmed, which uncovers
        // the list of voices, and there the voice itself.
        await PressAsync("Neutral 9");
        await PressAsync("Global_Validate");
        await PressAsync("Neutral 9");
        await PressAsync("Global_Validate");
        Assert.Equal(("tiny", "local:tiny"), (TovinTTSService.chosenVoiceId, PlayerPrefs.GetString(TovinTTSService.FallbackKey)));

        await OpenVoicesAsync();
        Assert.True(tiny.toggleRadio.IsChecked);
        await PressOnTinyAsync("VoiceRowView_Delete");
        Assert.Equal((RowState.Available, false), (tiny.state, tiny.toggleRadio.IsChecked));
        Assert.Empty(Directory.GetFiles(VoiceDownloader.VoicesDir));
    }

    private async Task OpenVoicesAsync()
    {
        app.popupManager.topPopup?.ClosePopup();
        app.popupManager.OpenPopup<PopupVoices>();
        await UntilAsync(() => rows.Count > 0);
        await stage.SettleAsync();
    }

    /// <summary>
    /// The buttons of different rows have the same caption, so the voice's label is part of the
    /// name looked for.
    /// </summary>
    private Task PressOnTinyAsync(string buttonId, int times = 1) => PressAsync($"{L.Get(buttonId)}, {tiny.toggleRadio.Content}", times);

    private async Task CancelAsync(string startId, RowState after)
    {
        // Holding the file request keeps the download under way long enough to see its progress
        // and cancel it. The row must then return to the state it started from, so a cancelled
        // update stays an update.
        using var hold = server.Hold(Files);
        await PressOnTinyAsync(startId, times: 2);
        await UntilAsync(() => server.isHolding);
        await FindAsync<ProgressBar>("VoiceRowView_Progress");
        await PressOnTinyAsync("VoiceRowView_Cancel");
        await UntilAsync(() => tiny.state == after);
    }
}
