using Avalonia.Controls;
using static Tovin.Ui.MenuHomeViewAssets;

namespace Tovin.App;

/// <summary>A tool's icon with its name beside it.</summary>
public partial class ToolLabel : UserControl
{
    public ToolLabel() => InitializeComponent();

    public EViewType viewType
    {
        set
        {
            ShowIcon(_plate, value);
            TextLocalisation.SetId(_name, NameIdOf(value));
        }
    }
}
