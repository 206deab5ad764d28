/*
 * Shows the message, sound and voice screens, and the recorder with a sample microphone in place
 * of a real one. Recorder swaps the program-wide microphone, sets the permission, opens the popup
 * and presses the named buttons in order. The swap lasts as long as the popup. The other helpers
 * build message tiles, a spectrum with its player, and a row for each voice state.
 */
using Avalonia.Controls;
using Avalonia.Interactivity;
using Tovin.Voice;

namespace Tovin.Gallery;

/// <summary>Ready messages, the recorder, the voices and the calm sounds.</summary>
static class VoiceScenes
{
    public static readonly Scene[] All =
    [
        Scene.Screen("Voice/MenuWidgetPreRecordedMessages", MenuId.MenuWidgetPreRecordedMessages),
        Scene.Screen("Voice/MenuWidgetMySounds", MenuId.MenuWidgetMySounds),
        Scene.Of("Voice/SoundMessageView", () => new StackPanel { Spacing = 12, Children = { Tile("Bonjour, c’est Léa", Hum), Tile("", Hum), Tile("Merci", null) } }),
        Scene.Of("Voice/SpectrumVisualizer", Bars),
        Scene.Of("Voice/VoiceRowView", Rows),
        Scene.Popup<PopupEditMessage>("Voice/PopupEditMessage"),
        Scene.Popup<PopupVoices>("Voice/PopupVoices"),
        Scene.Popup<PopupFallbackVoice>("Voice/PopupFallbackVoice"),
        Recorder("Voice/PopupRecordMic", true),
        Recorder("Voice/PopupRecordMic recorded", true, "_startButton", "_stopButton"),
        Recorder("Voice/PopupRecordMic refused", false),
    ];

    /// <summary>
    /// Makes a new clip at each read. The samples are multiplied by 4.5, which makes the hum
    /// louder.
    /// </summary>
    private static Clip Hum => new(Array.ConvertAll(SampleMicrophone.Hum(4, 8000), sample => sample * 4.5f), 1, 8000);

    /// <summary>
    /// The clip may be null, which gives a tile without sound; the name may be empty.
    /// </summary>
    private static SoundMessageView Tile(string name, Clip? clip)
    {
        var tile = new SoundMessageView();
        tile.SetAudioClip(name, name, clip, 0);
        return tile;
    }

    private static StackPanel Bars()
    {
        // The visualizer and the player in the column share this one object, so the bars belong to
        // the clip that the player holds.
        var player = new AudioPlayer { audioSource = { clip = Hum } };
        return new StackPanel { Spacing = 12, Children = { new SpectrumVisualizer(player) { Height = 100 }, player } };
    }

    private static StackPanel Rows()
    {
        var rows = new StackPanel();
        // Walks the enum itself, so a new state gets its row without a change here. Names count
        // from the value: 0 gives "Femme 1".
        foreach (var state in Enum.GetValues<VoiceRowView.RowState>())
        {
            var row = new VoiceRowView();
            row.Bind($"{state}", $"Femme {(int)state + 1}", state, "voices");
            row.SetDetail("fr", "63 Mo");
            // Every row gets the same detail and progress, whatever its state, so the rows differ
            // by state alone. The last one also gets a problem text after the loop.
            row.SetProgress(0.4);
            rows.Children.Add(row);
        }
        ((VoiceRowView)rows.Children[^1]).ShowProblem("TTS_Download_Line");
        return rows;
    }

    private static Scene Recorder(string name, bool isAllowed, params string[] presses) => new(name, async stage =>
    {
        // The former microphone is read before the next line replaces it.
        var (microphone, former) = (new SampleMicrophone(), IMicrophone.current);
        IMicrophone.current = microphone;
        AppPermissions.Set(AppPermissions.Kind.Microphone, isAllowed);
        // Borrows the Show of an ordinary popup scene, so the microphone and the permission are
        // already set when the popup opens.
        await Scene.Popup<PopupRecordMic>(name).Show(stage);
        var popup = stage.app.popupManager.topPopup!;
        // Put back only when the popup ends, since the popup may use the microphone for as long as
        // it is open.
        popup.lifetime.OnEnd(() => IMicrophone.current = former);
        foreach (var button in presses)
        {
            // Raises the click directly, without a pointer. The wait after it lets the start
            // button take effect before the stop button is pressed.
            popup.FindControl<Button>(button)!.RaiseEvent(new RoutedEventArgs(Button.ClickEvent));
            await stage.SettleAsync();
        }
    });
}
