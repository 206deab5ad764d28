/*
 * Shows one written message and lets the user play, edit or delete it. The constructor wires the
 * buttons, and each Init swaps in another message. Edit and delete go out through onViewEvent with
 * the tile itself as sender, while playing stays in here, with a Speaker made for the lifetime
 * that WhileAttached hands over.
 */
using Avalonia.Controls;

namespace Tovin.Voice;

/// <summary>The tile of a written message, which the program says aloud.</summary>
public partial class TTSView : UserControl
{
    private Speaker? _speaker;

    public TTSView()
    {
        // Has to come first: it sets _playButton and _face, which the lines below use.
        InitializeComponent();
        InterfaceSounds.Silence(_playButton);
        _playButton.Click += (_, _) => OnPlayClicked();
        _face.onEditClicked += () => onViewEvent?.Invoke(this, ViewEvent.EDIT_VIEW);
        _face.onDeleteClicked += () => onViewEvent?.Invoke(this, ViewEvent.DELETE_VIEW);
        GuideAnchors.RegisterAs(this, nameof(MenuWidgetPreRecordedMessages), "Play", _playButton);
        GuideAnchors.RegisterAs(this, nameof(MenuWidgetPreRecordedMessages), "Text", _face.words);
        this.WhileAttached(lifetime => _speaker = new Speaker(lifetime));
    }

    public enum ViewEvent
    {
        DELETE_VIEW = 0,
        EDIT_VIEW = 1,
    }

    public event Action<TTSView, ViewEvent>? onViewEvent;

    public string? id { get; private set; }

    public string? text { get; private set; }

    public void Init(string? id, string? text)
    {
        (this.id, this.text) = (id, text);
        var shown = _face.Show(text, "TTSView_Empty");
        _playButton.IsEnabled = !string.IsNullOrWhiteSpace(text);
        var spoken = AccessibleElement.Ensure(_playButton);
        spoken.labelKey = "TTSView_Play";
        spoken.valueGetter = () => shown;
    }

    private void OnPlayClicked()
    {
        // The pattern also fails on null, so a click before a Speaker exists does nothing, as does
        // one during synthesis.
        if (_speaker is { isSynthesizing: false })
            _speaker.Say(text, TovinTTSService.chosenVoiceId);
    }
}
