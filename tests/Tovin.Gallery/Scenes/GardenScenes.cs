/*
 * Shows the garden screen with fixed looks, its information, its tile on the home menu, its
 * settings and the testers' panel. OpenAsync starts over from home, opens the garden and replaces
 * its look with the given one, then returns the screen for further steps. Fullest is the look
 * shared by the scenes that are not about an earlier stage.
 */
using Avalonia.Controls;
using Avalonia.Interactivity;
using Avalonia.LogicalTree;
using Tovin.App;
using Tovin.Wellbeing;
using static Tovin.Ui.MenuHomeViewAssets;

namespace Tovin.Gallery;

/// <summary>The garden in its four stages, its tile, its settings and what testers see.</summary>
public static class GardenScenes
{
    public static readonly GardenLook Fullest = new(82, "lush", 8, 4);

    public static readonly Scene[] All =
    [
        new("Garden/MenuWidgetMyGarden 1", stage => OpenAsync(stage, new(12, "dry", 0, 0))),
        new("Garden/MenuWidgetMyGarden 2", stage => OpenAsync(stage, new(40, "normal", 0, 1))),
        new("Garden/MenuWidgetMyGarden 3", stage => OpenAsync(stage, new(62, "normal", 0, 2))),
        new("Garden/MenuWidgetMyGarden 4", stage => OpenAsync(stage, Fullest)),
        new("Garden/GardenDebugPanel", ShowTestersAsync),
        new("Garden/MenuWidgetMyGarden info", async stage => Press((await OpenAsync(stage, Fullest))._infoButton)),
        new("Garden/GardenTile", async stage =>
        {
            // Set before the home menu opens, so that the tile finds this look when it is made.
            stage.app.lastGarden.look = Fullest;
            await stage.app.menuManager.OpenAsync<MenuHome>();
        }),
        new("Garden/MenuGardenSettings", async stage =>
        {
            await stage.app.menuManager.OpenAsync<MenuGardenSettings>();
            await stage.SettleAsync();
            // Rows must have loaded by now, hence the settling above, as Last throws on an empty
            // list.
            stage.app.menuManager.GetInCurrent<MenuGardenSettings>()!.rows.Last()._enabledToggle.SetToggleOn(false, false);
        }),
    ];

    public static async Task<MenuWidgetMyGarden> OpenAsync(Stage stage, GardenLook look)
    {
        await stage.app.menuManager.StartOverAsync(MenuId.MenuHome);
        Open(EViewType.MyGarden);
        await stage.SettleAsync();
        var garden = stage.app.menuManager.GetInCurrent<MenuWidgetMyGarden>()!;
        // Comes after the settling, so that what the screen loads on opening does not replace this
        // look.
        garden.Show(look);
        return garden;
    }

    private static async Task ShowTestersAsync(Stage stage)
    {
        var garden = await OpenAsync(stage, Fullest);
        var panel = new GardenDebugPanel(garden);
        (garden._testers.Child, garden._testers.IsVisible) = (panel, true);
        // Single demands exactly one button directly in the panel, so a second one there would
        // make this scene throw.
        Press(panel.Children.OfType<Button>().Single());
        // The slider is recognised by its maximum of 1, which no other slider in the panel may
        // share, and is moved to that end.
        panel.GetLogicalDescendants().OfType<Slider>().Single(slider => slider.Maximum == 1).Value = 1;
    }

    private static void Press(Button button) => button.RaiseEvent(new RoutedEventArgs(Button.ClickEvent));
}
