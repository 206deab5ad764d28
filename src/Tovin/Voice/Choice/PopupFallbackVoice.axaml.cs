/*
 * Offers the computer's own voice and the downloaded ones as a single choice, and stores the key
 * of the chosen row on OK. The system row stands there at once, while the others follow when the
 * speech service has started. Toggles change only _selectedKey, so closing without OK leaves the
 * stored choice as it was.
 */
using static Tovin.Voice.TovinTTSService;

namespace Tovin.Voice;

/// <summary>Chooses who speaks when the chosen voice cannot: the computer's own voice, or a downloaded one.</summary>
public partial class PopupFallbackVoice : Popup
{
    private string _selectedKey = PlayerPrefs.GetString(FallbackKey) is { Length: > 0 } stored ? stored : SystemFallback;

    public PopupFallbackVoice()
    {
        InitializeComponent();
        _okButton.Click += (_, _) => OnOkClicked();
        AddRow(SystemFallback, L.Get("PopupFallbackVoice_OSEntry"));
        Run(AddDownloadedAsync);
    }

    public event Action? onValidPopup;

    private async Task AddDownloadedAsync()
    {
        var speech = AppManager.instance!.ttsService;
        await speech.StartAsync().WaitAsync(closing);
        // The prefix keeps a voice's key apart from SystemFallback; the prefixed form is also what
        // gets stored.
        foreach (var voice in speech.voices.Where(voice => !voice.isRemote))
            AddRow(LocalFallback + voice.id, speech.GetDisplayLabel(voice)).SetDetail(voice.language, null);
    }

    private VoiceRowView AddRow(string key, string label)
    {
        var row = new VoiceRowView();
        row.Bind(key, label, VoiceRowView.RowState.Downloaded, nameof(PopupFallbackVoice));
        row.HideButton();
        row.SetSelected(key == _selectedKey);
        // A row that is switched off keeps the key, so the order in which two rows report does not
        // matter.
        row.onToggleChanged += (_, isOn) => _selectedKey = isOn ? key : _selectedKey;
        _toggleGroup.Children.Add(row);
        return row;
    }

    private void OnOkClicked()
    {
        PlayerPrefs.SetString(FallbackKey, _selectedKey);
        PlayerPrefsExt.SetDirty();
        onValidPopup?.Invoke();
        ClosePopup();
    }
}
