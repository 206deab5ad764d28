using Avalonia.Automation;
using Avalonia.Controls;
using Avalonia.Media;
using static Tovin.SkinListAssets;

namespace Tovin;

/// <summary>A skin to choose: its name and its four main colours.</summary>
public partial class SkinTileView : RadioButton
{
    public SkinTileView(SkinEntry entry)
    {
        InitializeComponent();
        this.entry = entry;
        _swatch1.Fill = new SolidColorBrush(entry.model.palette1_300);
        _swatch2.Fill = new SolidColorBrush(entry.model.palette2_300);
        _swatch3.Fill = new SolidColorBrush(entry.model.palette3_300);
        _swatch4.Fill = new SolidColorBrush(entry.model.palette4_300);
        _nameLabel.Text = LocText.GetOr(entry.nameTextId, entry.id);
        AutomationProperties.SetName(this, _nameLabel.Text);
    }

    public SkinEntry entry { get; }

    protected override Type StyleKeyOverride => typeof(RadioButton);
}
