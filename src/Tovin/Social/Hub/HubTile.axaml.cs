using Avalonia.Controls;
using FluentIcons.Common;

namespace Tovin.Social;

/// <summary>A large row of the social screen: icon, name, one line on what lies behind it, and perhaps a count.</summary>
public partial class HubTile : Button
{
    public HubTile() => InitializeComponent();

    public Symbol? Icon { get => Look.GetIcon(_plate); set => Look.SetIcon(_plate, value); }

    /// <summary>The style class of the icon's colours.</summary>
    public string Palette { set => _plate.Classes.Add(value); }

    /// <summary>The text id of the name; that of the second line ends in "_Detail".</summary>
    public string TitleId
    {
        set
        {
            TextLocalisation.SetId(_title, value);
            TextLocalisation.SetId(_detail, value + "_Detail");
            AccessibleElement.Ensure(this).labelKey = value; // the count is said after it
        }
    }

    /// <summary>The sign of how much is waiting there.</summary>
    public object? Count { get => _count.Content; set => _count.Content = value; }

    protected override Type StyleKeyOverride => typeof(Button);
}
