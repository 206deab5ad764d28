using Avalonia.Controls;
using Avalonia.Input;
using static Tovin.Ui.SkinAutoManager;
using static Tovin.Ui.SkinListAssets;

namespace Tovin.Ui;

/// <summary>The choice of colours and of when they are dark. All is shown at once and put back unless it is confirmed.</summary>
public partial class PopupSkins : Popup
{
    private readonly SkinListAssets _skinList = SkinListAssets.packaged;
    private readonly UISkinModel _previousModel = UISkinManager.currentModel;
    private readonly AutoMode _previousAutoMode = GetAutoMode();
    private readonly bool _previousManualDark = GetManualDarkMode();
    private SkinEntry? _selectedEntry;
    private bool _confirmed;

    public PopupSkins()
    {
        InitializeComponent();
        InitAutoModeToggles();
        BuildTiles();
        _validateButton.Click += (_, _) => OnValidateClicked();
    }

    protected override IInputElement? FirstFocus() =>
        _tiles.Children.OfType<RadioButton>().FirstOrDefault(tile => tile.IsChecked == true) ?? _tiles.Children.FirstOrDefault();

    protected override void OnClosed()
    {
        triedSkinId = null;
        if (!_confirmed)
            RestorePreviousSkin();
    }

    private void InitAutoModeToggles()
    {
        foreach (var (toggle, mode) in new[] { (_toggleSystem, AutoMode.SystemDark), (_toggleTime, AutoMode.TimeBased), (_toggleManual, AutoMode.None) })
        {
            toggle.SetValue(mode == _previousAutoMode);
            toggle.OnUserChange(isOn =>
            {
                if (isOn)
                    OnAutoModeChanged(mode);
            });
        }
        _toggleDarkMode.IsVisible = _previousAutoMode == AutoMode.None;
        _toggleDarkMode.InitToggle(_previousManualDark, (_, isOn) => OnDarkModeToggleChanged(isOn));
    }

    /// <summary>One tile a skin; dark variants have none of their own.</summary>
    private void BuildTiles()
    {
        var variants = _skinList.skins.Select(entry => entry.darkVariantId).ToHashSet();
        foreach (var entry in _skinList.skins.Where(entry => !variants.Contains(entry.id)))
        {
            var tile = new SkinTileView { entry = entry };
            if (IsInUse(entry))
            {
                tile.SetValue(true);
                _selectedEntry = entry;
            }
            tile.OnUserChange(isOn =>
            {
                if (isOn)
                    OnTileSelected(entry);
            });
            _tiles.Children.Add(tile);
        }
    }

    private bool IsInUse(SkinEntry entry) => savedSkinId != ""
        ? entry.id == savedSkinId
        : entry.model == _previousModel || _skinList.GetEntryById(entry.darkVariantId)?.model == _previousModel;

    private void OnTileSelected(SkinEntry entry)
    {
        _selectedEntry = entry;
        triedSkinId = entry.id;
        Preview(ShouldUseDarkMode());
    }

    private void OnAutoModeChanged(AutoMode mode)
    {
        var dark = ShouldUseDarkMode();
        SetAutoMode(mode);
        _toggleDarkMode.IsVisible = mode == AutoMode.None;
        if (mode == AutoMode.None)
        {
            SetManualDarkMode(dark); // the look of the moment stays
            _toggleDarkMode.SetValue(dark);
        }
        Preview(ShouldUseDarkMode());
    }

    private void OnDarkModeToggleChanged(bool isOn)
    {
        SetManualDarkMode(isOn);
        Preview(isOn);
    }

    private void Preview(bool dark)
    {
        if (_selectedEntry != null)
            UISkinManager.currentModel = ResolveSkin(_skinList, _selectedEntry.id, dark) ?? _selectedEntry.model;
    }

    private void OnValidateClicked()
    {
        if (_selectedEntry != null)
            SaveSkinId(_selectedEntry.id);
        _confirmed = true;
        ClosePopup();
    }

    private void RestorePreviousSkin()
    {
        SetAutoMode(_previousAutoMode);
        SetManualDarkMode(_previousManualDark);
        UISkinManager.currentModel = _previousModel;
    }
}
