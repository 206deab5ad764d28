using Avalonia.Controls;
using static Tovin.MenuHomeViewAssets;

namespace Tovin;

/// <summary>A tool's icon with its name beside it.</summary>
public partial class ToolLabel : UserControl
{
    public ToolLabel(EViewType viewType)
    {
        InitializeComponent();
        Look.SetIcon(_plate, ViewSprites[viewType]);
        _plate.Classes.Add(CategorySkin[ViewCategories[viewType]]!);
        TextLocalisation.SetId(_name, NameIdOf(viewType));
    }
}
