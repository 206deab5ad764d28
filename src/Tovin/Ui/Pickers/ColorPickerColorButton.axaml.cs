using Avalonia.Automation;
using Avalonia.Controls;
using Avalonia.Media;
using static Tovin.Ui.PopupColorPicker;
using static Tovin.Ui.UISkinDefinition;

namespace Tovin.Ui;

/// <summary>A colour that is taken as it is: one of the last, or the colour of a tag with its name.</summary>
public partial class ColorPickerColorButton : Button
{
    private ColorData? _colorData;

    public ColorPickerColorButton() => InitializeComponent();

    protected override Type StyleKeyOverride => typeof(Button);

    public void Init(ColorData colorData, Action<ColorData> onClicked, string? label = null)
    {
        _colorData = colorData;
        _image.Fill = new SolidColorBrush(colorData.color);
        _label.Text = label;
        _label.IsVisible = !string.IsNullOrEmpty(label);
        AutomationProperties.SetName(this, _label.IsVisible ? label : SpokenColor.NameOf(colorData.color));
        Click += (_, _) => onClicked(colorData);
    }

    /// <summary>Puts a ring around the colour that is in use.</summary>
    public void ShowChosen(ColorData? chosen) =>
        BorderBrush = chosen != null && chosen == _colorData ? UISkinManager.GetBrush(SkinColorDefinitions.Palette1_300) : null;
}
