using Avalonia.Controls;
using FluentIcons.Common;

namespace Tovin.Voice;

/// <summary>One voice to choose. Its one button does what its state allows, and so keeps the keyboard from download to delete.</summary>
public partial class VoiceRowView : UserControl
{
    private bool _hasButton = true;

    public VoiceRowView()
    {
        InitializeComponent();
        _toggle.OnUserChange(isOn => onToggleChanged?.Invoke(this, isOn));
        _stateButton.Click += (_, _) => onStateButtonClicked?.Invoke(this);
    }

    public enum RowState
    {
        Available = 0,
        Downloading = 1,
        Downloaded = 2,
        Updatable = 3,
    }

    public event Action<VoiceRowView, bool>? onToggleChanged;

    /// <summary>Download, cancel, delete or update, by the state.</summary>
    public event Action<VoiceRowView>? onStateButtonClicked;

    public string id { get; private set; } = "";

    public RowState state { get; private set; }

    public bool isDownloaded => state is RowState.Downloaded or RowState.Updatable;

    public SkinnedToggleRadio toggleRadio => _toggle;

    /// <param name="toggleGroup">Of the rows with the same group one is chosen.</param>
    public void Bind(string voiceId, string label, RowState initialState, string toggleGroup)
    {
        _toggle.id = id = voiceId;
        (_toggle.Content, _toggle.GroupName) = (label, toggleGroup);
        AccessibleElement.Ensure(_stateButton).valueGetter = () => label;
        SetState(initialState);
    }

    /// <summary>The second line, which tells voices of one name apart.</summary>
    public void SetDetail(string language, string? more)
    {
        string?[] parts = [LocText.GetOr("VoiceRowView_Language_" + language, language), more];
        Look.SetDetail(_toggle, string.Join(" · ", parts.Where(part => !string.IsNullOrEmpty(part))));
    }

    public void SetState(RowState state)
    {
        this.state = state;
        var (icon, textId) = state switch
        {
            RowState.Available => (Symbol.ArrowDownload, "VoiceRowView_Download"),
            RowState.Downloading => (Symbol.Dismiss, "VoiceRowView_Cancel"),
            RowState.Downloaded => (Symbol.Delete, "VoiceRowView_Delete"),
            _ => (Symbol.ArrowSync, "VoiceRowView_Update"),
        };
        Look.SetIcon(_stateButton, icon);
        TextLocalisation.SetTipId(_stateButton, textId);
        AccessibleElement.Ensure(_stateButton).labelKey = textId;
        _stateButton.Classes.Set("tinted", state is RowState.Available or RowState.Updatable);
        _stateButton.IsVisible = _hasButton;
        _toggle.IsEnabled = isDownloaded;
        _progressBar.IsVisible = state == RowState.Downloading;
        if (state != RowState.Downloading)
            SetProgress(0);
        _problem.Hide();
    }

    public void SetProgress(double fraction) => _progressBar.Value = Math.Clamp(fraction, 0, 1);

    /// <summary>Tells nobody.</summary>
    public void SetSelected(bool selected) => _toggle.SetValue(selected);

    /// <summary>A voice of the server has nothing on this computer that could be deleted.</summary>
    public void SetCloudBadgeVisible(bool visible)
    {
        _cloudBadge.IsVisible = visible;
        if (visible)
            HideButton();
    }

    public void HideButton() => _stateButton.IsVisible = _hasButton = false;

    /// <summary>Stands until the state changes.</summary>
    public void ShowProblem(string textId) => _problem.ShowInView(textId);
}
