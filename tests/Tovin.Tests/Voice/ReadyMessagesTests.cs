using Avalonia;
using Avalonia.Headless;
using Avalonia.Headless.XUnit;
using Avalonia.Input;
using Avalonia.VisualTree;
using Tovin.Gallery;
using Tovin.Voice;

namespace Tovin.Tests;

/// <summary>Messages are written, recorded, heard and deleted; the calm sounds share their tiles.</summary>
public sealed class ReadyMessagesTests : ProgramTest
{
    private readonly IMicrophone _formerMicrophone = IMicrophone.current;
    private readonly SampleMicrophone _microphone = new();

    public ReadyMessagesTests() => IMicrophone.current = _microphone;

    private IReadOnlyList<ReadyMessage> stored => new ReadyMessages(app.account).all;

    private string folder => RecordMic.GetFolder(app.account);

    public override ValueTask DisposeAsync()
    {
        IMicrophone.current = _formerMicrophone;
        return base.DisposeAsync();
    }

    [AvaloniaFact]
    public async Task Messages_are_written_edited_and_deleted_and_belong_to_their_user()
    {
        await OpenToolAsync();
        await PressAsync("MenuWidgetPreRecordedMessages_Write");
        await FillAsync("PopupEditMessage_Text", "Un <b>thé</b>_ merci");
        await PressAsync("Global_Save", times: 2);
        await PressAsync(On("Global_Edit", "MenuWidgetPreRecordedMessages_TTS_001"));
        await FillAsync("PopupEditMessage_Text", "Plus tard");
        PressKey(PhysicalKey.Escape);
        await PressAsync("PopupConfirm_LeaveProfile_Cancel");
        await PressAsync("Global_Save");
        await PressAsync(On("MessageFace_Delete", "Plus tard"));
        await PressAsync("Global_Cancel");
        await PressAsync(On("MessageFace_Delete", "MenuWidgetPreRecordedMessages_TTS_002"));
        await PressAsync("MessageFace_Delete");

        await OpenToolAsync("hugo");
        Assert.Equal(Enumerable.Range(1, 6).Select(n => L.Get($"MenuWidgetPreRecordedMessages_TTS_00{n}")), All<TTSView>().Select(tile => tile.text));
        await OpenToolAsync();
        Assert.Equal(["default_001", "default_003", "default_004", "default_005", "default_006"], stored.SkipLast(1).Select(message => message.id));
        Assert.Matches("^write_[0-9a-f]{32}$", stored[^1].id);
        Assert.Equal(("Plus tard", "Un <b>thé</b>_ merci"), (All<TTSView>()[0].text, All<TTSView>()[^1].text));

        L.SetLanguage("en");
        Assert.Equal(["Plus tard", "It is too loud for me. I need a quiet place."], stored.Take(2).Select(message => message.text));
    }

    [AvaloniaFact]
    public async Task Ten_seconds_are_recorded_after_the_question_heard_saved_and_sought_in()
    {
        _microphone.seconds = 12;
        await OpenToolAsync();
        await PressAsync("MenuWidgetPreRecordedMessages_Record");
        await SeeAsync("PopupPermissions_Microphone_Ask_Title");
        Assert.False(_microphone.isOpen);
        await PressAsync("PopupPermissions_Allow");
        await StartRecordingAsync();
        Assert.True(SoundService.instance.isPaused && MicrophoneHold.isHeld);
        Pass(TimeSpan.FromSeconds(10));
        Assert.True(Sees("0:10:000"));
        await UntilAsync(() => !_microphone.isOpen && !SoundService.instance.isPaused && !MicrophoneHold.isHeld);
        PressKey(PhysicalKey.Escape);
        await PressAsync("PopupConfirm_LeaveProfile_Cancel");
        await PressAsync("PopupRecordMic_Play");
        var heard = SoundService.instance.playing.Single(source => source.holdsMicrophone);
        Assert.Equal(0.95, RecordMic.MeasurePeak((Clip?)heard.clip), 3);
        Assert.Equal(AudioVolumes.Channel.Voice, heard.channel);
        await FillAsync("PopupRecordMic_Name", "../Salut: " + new string('é', 300));
        await PressAsync("Global_Save", times: 2);
        await UntilAsync(() => app.popupManager.topPopup == null);
        await stage.SettleAsync();

        // All is on the disk without the program having ended.
        var file = Assert.Single(Directory.GetFiles(folder));
        Assert.Matches(@"^\.\.Salut é+_20250312_\d{6}\.wav$", Path.GetFileName(file));
        Assert.Equal(44 + 2 * 441000, new FileInfo(file).Length);
        Assert.Contains(file[^19..], File.ReadAllText(Path.Combine(AppPaths.data, "preferences.json")));

        var (player, bar) = (All<AudioPlayer>().Single(), All<WaveformPlaybackSlider>().Single().slider);
        await UntilAsync(() => player.IsEnabled);
        Pass(TimeSpan.FromSeconds(0.2));
        await UntilAsync(() => All<WaveformRenderer>().Single().isBuilt);
        player.Stop(); // the second click on "save" may have reached the bar
        window.Height = 1600;
        await stage.SettleAsync();
        AvaloniaHeadlessPlatform.ForceRenderTimerTick();
        window.MouseDown(At(0.25), MouseButton.Left);
        window.MouseMove(At(0.5), RawInputModifiers.LeftMouseButton);
        Assert.Equal(0, player.audioSource.time);
        window.MouseUp(At(0.5), MouseButton.Left);
        Assert.InRange(player.audioSource.time, 4.8, 5.2);
        bar.Focus();
        PressKey(PhysicalKey.ArrowRight);
        Assert.InRange(player.audioSource.time, 5.3, 5.7);

        await OpenToolAsync("hugo");
        Assert.Empty(All<SoundView>());
        await OpenToolAsync();
        await PressAsync(On("MessageFace_Delete", "../Salut"));
        await PressAsync("MessageFace_Delete");
        Assert.Equal((0, 6), (Directory.GetFiles(folder).Length, stored.Count));

        Point At(double share) => bar.TranslatePoint(new Point(bar.Bounds.Width * share, bar.Bounds.Height / 2), window)!.Value;
    }

    [AvaloniaTheory]
    [InlineData("refused", "PopupRecordMic_NotAllowed")]
    [InlineData("withdrawn", "PopupRecordMic_NotAllowed")]
    [InlineData("missing", "PopupRecordMic_NoMicrophone")]
    [InlineData("deaf", "PopupRecordMic_NothingHeard")]
    [InlineData("closed", "MenuWidgetPreRecordedMessages_Write")]
    public async Task A_recording_that_fails_says_why_offers_no_save_and_gives_everything_back(string fault, string sentence)
    {
        (_microphone.isMissing, _microphone.seconds) = (fault == "missing", fault == "deaf" ? 0 : 2);
        await OpenToolAsync();
        await PressAsync("MenuWidgetPreRecordedMessages_Record");
        await PressAsync(fault == "refused" ? "PopupPermissions_Refuse" : "PopupPermissions_Allow");
        await (fault is "refused" or "missing" ? PressAsync("PopupRecordMic_Start") : StartRecordingAsync());
        if (fault == "withdrawn")
            AppPermissions.Set(AppPermissions.Kind.Microphone, false);
        else if (fault == "deaf")
            await PressAsync("PopupRecordMic_Stop");
        else if (fault == "closed")
            PressKey(PhysicalKey.Escape);

        await UntilAsync(() => Sees(sentence) && !_microphone.isOpen);
        Assert.False(Sees("PopupRecordMic_Name") || SoundService.instance.isPaused || MicrophoneHold.isHeld);
    }

    [AvaloniaFact]
    public async Task A_recording_that_cannot_be_written_stays_for_another_try()
    {
        await OpenToolAsync();
        AppPermissions.Set(AppPermissions.Kind.Microphone, true);
        File.WriteAllText(AppPaths.GetFile(AppPaths.data, folder), "in the way");
        await PressAsync("MenuWidgetPreRecordedMessages_Record");
        await StartRecordingAsync();
        await PressAsync("PopupRecordMic_Stop");
        await PressAsync("Global_Save");
        await SeeAsync("PopupRecordMic_NotSaved");
        Assert.Equal(6, stored.Count);

        File.Delete(folder);
        await PressAsync("Global_Save");
        await SeeAsync("SoundMessageView_Unnamed");
        Assert.Equal(44 + 220500, new FileInfo(Directory.GetFiles(folder, "_*").Single()).Length);
    }

    [AvaloniaFact]
    public async Task A_damaged_recording_says_so_a_lost_one_is_dropped_and_a_moved_one_can_be_renamed()
    {
        await OpenAsAsync();
        File.WriteAllText(AppPaths.GetFile(folder, "bad.wav"), "RIFF and nothing more");
        WavSerializer.Write(new Clip([0.5f], 1, 8000), AppPaths.GetFile(folder, "moved.wav"));
        PlayerPrefs.SetString(app.account.KeyOf("messages_key"), """
            [{"id":"a","text":"Abîmé","sound":"bad"},{"id":"b","text":"Perdu","sound":"lost"},{"id":"/old/moved.wav","text":"Ancien","sound":"moved"}]
            """);
        ExpectError("Load error: ");
        app.menuManager.Open(MenuId.MenuWidgetPreRecordedMessages);

        await SeeAsync("SoundView_Unreadable");
        await PressAsync(On("Global_Edit", "Ancien"));
        await FillAsync("PopupEditMessage_Text", "Nouveau");
        await PressAsync("Global_Save");
        Assert.Equal(["Abîmé", "Nouveau"], stored.Where(message => message.isRecorded).Select(message => message.text));
        Assert.Equal(8, stored.Count);
    }

    [AvaloniaFact]
    public async Task One_calm_sound_plays_at_a_time_and_ends_with_its_screen()
    {
        await OpenAsAsync();
        app.menuManager.Open(MenuId.MenuWidgetMySounds);
        await PressAsync(On("AudioPlayer_Play", "MenuWidgetMySounds_Rain"));
        var (rain, waves) = (All<AudioPlayer>()[0].audioSource, All<AudioPlayer>()[1].audioSource);
        rain.time = 3;
        await PressAsync(On("AudioPlayer_Play", "MenuWidgetMySounds_Waves"));
        Assert.Equal((false, 0, true, AudioVolumes.Channel.Ambiance), (rain.isPlaying, rain.time, waves.isPlaying, waves.channel));

        await app.menuManager.StartOverAsync(MenuId.MenuHome);
        Assert.False(waves.isPlaying || MicrophoneHold.isHeld);
    }

    /// <summary>The spoken name of a tile's button.</summary>
    private static string On(string buttonId, string words) => $"{L.Get(buttonId)}, {LocText.GetOr(words, words)}";

    private List<T> All<T>() => [.. app.menuManager.currentMenu!.GetVisualDescendants().OfType<T>()];

    private async Task OpenToolAsync(string pseudo = "lea")
    {
        await OpenAsAsync(pseudo);
        app.menuManager.Open(MenuId.MenuWidgetPreRecordedMessages);
        await SeeAsync<MenuWidgetPreRecordedMessages>();
    }

    private async Task StartRecordingAsync()
    {
        await PressAsync("PopupRecordMic_Start", times: 2);
        await UntilAsync(() => Sees("PopupRecordMic_Recording"));
    }
}
