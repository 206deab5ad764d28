using Avalonia.Controls;
using Avalonia.Interactivity;
using Avalonia.VisualTree;
using Tovin.Ambiances;

namespace Tovin.Gallery;

/// <summary>The ambiances, their composer and their player.</summary>
static class AmbianceScenes
{
    public static readonly Scene[] All =
    [
        Loaded(Scene.Screen("Ambiances/MenuWidgetMyAmbiances", MenuId.MenuWidgetMyAmbiances)),
        Loaded(Scene.Popup<PopupComposeAmbiance>("Ambiances/PopupComposeAmbiance", popup =>
        {
            popup.Init(AmbianceCatalog.packaged);
            popup._imageTilesParent.tiles.First()._button.RaiseEvent(new RoutedEventArgs(Button.ClickEvent));
        })),
        Loaded(Scene.Popup<PopupPlayAmbiance>(
            "Ambiances/PopupPlayAmbiance", popup => popup.Init(BuiltinAmbiances.GetComposition(AmbianceCatalog.packaged.compositions[1])))),
        Loaded(Scene.Popup<PopupPlayAmbiance>(
            "Ambiances/PopupPlayAmbiance missing file", popup => popup.InitFromAsset(new("99", AmbianceAsset.Kind.ImageStatic, "Chez mamie", "image/png")))),
    ];

    /// <summary>Pictures and sounds are decoded on workers, of which the stage knows nothing.</summary>
    private static Scene Loaded(Scene scene) => new(scene.Name, async stage =>
    {
        await scene.Show(stage);
        var end = DateTime.UtcNow + Stage.Patience;
        do
        {
            await stage.SettleAsync();
        }
        while (DateTime.UtcNow < end && stage.window.GetVisualDescendants().Any(part => part is WaitingRing { IsEffectivelyVisible: true }));
    });
}
