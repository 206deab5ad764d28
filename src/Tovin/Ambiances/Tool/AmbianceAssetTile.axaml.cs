using Avalonia.Controls;

namespace Tovin.Ambiances;

/// <summary>The small tile of a sound or picture of the library.</summary>
public partial class AmbianceAssetTile : UserControl
{
    public AmbianceAssetTile(AmbianceAsset asset)
    {
        InitializeComponent();
        this.asset = asset;
        _titleLabel.Text = AccessibleElement.Ensure(_button).runtimeLabel = asset.title ?? "";
        ToolTip.SetTip(_button, asset.title);
        (_thumbnailRoot.IsVisible, _soundIcon.IsVisible) = (asset.IsImage, asset.IsSound);
        _thumbnail.asset = asset.IsImage ? asset : null;
        _button.Click += (_, _) => onClicked?.Invoke(this);
    }

    public event Action<AmbianceAssetTile>? onClicked;

    public AmbianceAsset asset { get; }

    /// <summary>Whether it still looks as a new tile of that asset would.</summary>
    public bool Shows(AmbianceAsset other) => other.id == asset.id && (other.title ?? "") == _titleLabel.Text;

    public void LoadMissing() => _thumbnail.LoadMissing();

    public void SetSelected(bool selected)
    {
        _selectedOverlay.IsVisible = selected;
        AccessibleElement.Ensure(_button).valueGetter = selected ? () => L.Get("AmbianceAssetTile_Selected") : null;
    }
}
