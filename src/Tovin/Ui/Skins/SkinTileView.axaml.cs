using Avalonia.Automation;
using Avalonia.Controls;
using Avalonia.Media;
using static Tovin.Ui.SkinListAssets;

namespace Tovin.Ui;

/// <summary>A skin to choose: its name and its four main colours.</summary>
public partial class SkinTileView : RadioButton
{
    public SkinTileView() => InitializeComponent();

    public required SkinEntry entry
    {
        get;
        init
        {
            field = value;
            _swatch1.Fill = new SolidColorBrush(value.model.palette1_300);
            _swatch2.Fill = new SolidColorBrush(value.model.palette2_300);
            _swatch3.Fill = new SolidColorBrush(value.model.palette3_300);
            _swatch4.Fill = new SolidColorBrush(value.model.palette4_300);
            _nameLabel.Text = LocText.GetOr(value.nameTextId, value.id);
            AutomationProperties.SetName(this, _nameLabel.Text);
        }
    }

    protected override Type StyleKeyOverride => typeof(RadioButton);
}
