using Avalonia.Controls;
using static Tovin.Ui.MenuHomeViewAssets;

namespace Tovin.App;

/// <summary>The tools of one category: to open them, or to choose which of them stand on the home screen.</summary>
public partial class MenuHomeCategories : UserControl
{
    /// <summary>With a switch beside it a name needs a row of its own.</summary>
    private const double SwitchWidth = 250;

    public MenuHomeCategories() => InitializeComponent();

    public Control firstTile => _tiles.Children[0];

    public void SetData(EViewCategory category, IEnumerable<EViewType> tools, bool isChoosing)
    {
        TextLocalisation.SetId(_title, "WidgetCategory_" + category);
        if (isChoosing)
            _tiles.TileWidth = SwitchWidth;
        foreach (var tool in tools)
            _tiles.Children.Add(isChoosing ? MakeSwitch(tool) : MakeButton(tool));
    }

    private static Button MakeButton(EViewType tool)
    {
        var button = new Button { Content = new ToolLabel { viewType = tool }, MinHeight = 68 };
        button.Classes.Add("tool");
        TextLocalisation.SetNameId(button, NameIdOf(tool));
        button.Click += (_, _) => MenuHomeViewAssets.Open(tool);
        return button;
    }

    private static Border MakeSwitch(EViewType tool)
    {
        var favorites = AppManager.instance!.favoritesManager;
        var toggle = new Avalonia.Controls.Primitives.ToggleButton { Content = new ToolLabel { viewType = tool } };
        toggle.Classes.Add("switch");
        TextLocalisation.SetNameId(toggle, NameIdOf(tool));
        toggle.SetValue(favorites.IsVisible(tool));
        toggle.WhileAttached(lifetime => // the server's choice may come after the screen
            favorites.onFavoritesChanged.Listen(lifetime, () => toggle.SetValue(favorites.IsVisible(tool))));
        toggle.OnUserChange(isOn => favorites.SetVisibility(tool, isOn, true));
        var card = new Border { Child = toggle, Padding = new(12, 8) };
        card.Classes.Add("card");
        return card;
    }
}
