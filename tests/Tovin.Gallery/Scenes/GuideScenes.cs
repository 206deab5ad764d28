/*
 * Shows guides over their screens, one step at a time or at their end, and the popup that lists
 * them. Guide and the end scene both use OpenAsync to open the screen, refresh the guides and pick
 * one by id, then draw on the overlay given by OverlayOf. The overlay belongs to the app's guide
 * runner and is tied to the current screen, so the screen must be open first.
 */
using Tovin.Guides;

namespace Tovin.Gallery;

/// <summary>The guides over their screens, and the list that switches them on again.</summary>
public static class GuideScenes
{
    public static readonly Scene[] All =
    [
        Guide("first step", MenuId.MenuHome, "first_launch"),
        Guide("hand", MenuId.MenuAgenda, "agenda"),
        Guide("wide", MenuId.MenuHome, "first_launch", 2, stage => (stage.window.Width, stage.window.Height) = (1280, 800)),
        Guide("small", MenuId.MenuHome, "first_launch", 0, Shrink),
        Guide("small hand", MenuId.MenuSocial, "social", 0, Shrink),
        new("Guides/MenuAgenda end", async stage =>
        {
            var guide = await OpenAsync(stage, MenuId.MenuAgenda, "agenda");
            OverlayOf(stage).ShowEnd(guide.end, guide.tutos.Select(tuto => tuto.title));
        }),
        Scene.Popup<PopupGuides>("Guides/PopupGuides"),
    ];

    /// <summary>One step of a guide of the server, until its screen closes.</summary>
    public static Scene Guide(string name, MenuId screen, string id, int index = 0, Action<Stage>? prepare = null) => new($"Guides/{screen} {name}", async stage =>
    {
        // Runs before the screen opens, so that the anchors are found in a layout of the final
        // size.
        prepare?.Invoke(stage);
        var guide = await OpenAsync(stage, screen, id);
        var step = guide.steps[index];
        if (!GuideAnchors.TryFind(step.anchor, out var targets))
            throw new InvalidOperationException($"{step.anchor} is not there");
        // The guide's title goes with step 0 alone; the "wide" scene asks for index 2, the third
        // step, and passes an empty title.
        OverlayOf(stage).ShowStep(new(index == 0 ? guide.title : "", step.text, targets, step.advance, GuideCharacter.Pose.Point));
    });

    private static void Shrink(Stage stage) => (stage.window.Width, stage.window.Height, UITextStyleManager.scale) = (360, 640, 2);

    private static async Task<AppGuide> OpenAsync(Stage stage, MenuId screen, string id)
    {
        await stage.app.menuManager.StartOverAsync(screen);
        await stage.app.guideService.RefreshAsync();
        await stage.SettleAsync();
        return stage.app.guideService.guides!.Single(guide => guide.id == id);
    }

    private static GuideOverlay OverlayOf(Stage stage)
    {
        var overlay = stage.app.guideRunner.overlay;
        // Without this the shared overlay would stay over the next scene.
        stage.app.menuManager.currentMenu!.lifetime.OnEnd(overlay.Hide);
        return overlay;
    }
}
