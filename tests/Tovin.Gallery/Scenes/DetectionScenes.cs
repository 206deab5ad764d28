/*
 * Shows the noise and light tools with a permission granted or refused, at several window sizes,
 * and their settings. The tool scenes go through ShowAsync, which puts sample sensors in static
 * properties, sets the permission, opens the tool from a fresh home menu and gives the sensors
 * back when the screen ends. Size and text scale are set before that call, so the screen is built
 * with them.
 */
using Tovin.Ambiances;
using static Tovin.Ui.MenuHomeViewAssets;

namespace Tovin.Gallery;

/// <summary>Noise and light with and without the user's leave, and the settings of their alerts.</summary>
public static class DetectionScenes
{
    public static readonly Scene[] All =
    [
        new("Detection/MenuWidgetNoiseLevel", stage => ShowAsync(stage, EViewType.NoiseLevel, allowed: true)),
        new("Detection/MenuWidgetNoiseLevel refused", async stage =>
        {
            await ShowAsync(stage, EViewType.NoiseLevel, allowed: false);
            // Closes the popup that the refusal left on top, which shows the screen behind it.
            stage.app.popupManager.topPopup!.ClosePopup();
        }),
        new("Detection/MenuWidgetNoiseLevel small", stage =>
        {
            (stage.window.Width, stage.window.Height, UITextStyleManager.scale) = (360, 640, 2);
            return ShowAsync(stage, EViewType.NoiseLevel, allowed: true);
        }),
        new("Detection/MenuWidgetLightLevel wide", stage =>
        {
            (stage.window.Width, stage.window.Height) = (1280, 800);
            return ShowAsync(stage, EViewType.LightLevel, allowed: true);
        }),
        new("Detection/MenuWidgetLightLevel question", stage => ShowAsync(stage, EViewType.LightLevel, allowed: false)),
        Scene.Screen("Detection/MenuDetectionSettings", MenuId.MenuNoiseSettings),
    ];

    private static async Task ShowAsync(Stage stage, EViewType tool, bool allowed)
    {
        // Kept before the next statement replaces the three, as they are static and shared with
        // the other scenes.
        var former = (IMicrophone.current, ICamera.lightMeter, ILightSensor.current);
        (IMicrophone.current, ICamera.lightMeter, ILightSensor.current) = (new SampleMicrophone(), new SampleCamera(), null);
        AppPermissions.Set(tool == EViewType.NoiseLevel ? AppPermissions.Kind.Microphone : AppPermissions.Kind.Camera, allowed);
        await stage.app.menuManager.StartOverAsync(MenuId.MenuHome);
        Open(tool);
        await stage.SettleAsync();
        var screen = stage.app.menuManager.currentMenu!;
        screen.lifetime.OnEnd(() => (IMicrophone.current, ICamera.lightMeter, ILightSensor.current) = former);
        if (!allowed)
            return;
        // The cast to the light screen is tried when the first half gives null, as it does for a
        // screen that is not the noise one.
        var view = (screen as MenuWidgetNoiseLevel)?._sensor ?? ((MenuWidgetLightLevel)screen)._sensor;
        view._gauge.Show(0.4, 0.54); // before the first reading
        view._emptyLabel.IsVisible = false;
    }
}
