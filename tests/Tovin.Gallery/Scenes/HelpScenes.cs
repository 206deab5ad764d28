/*
 * Shows the list of help topics, filled and empty, and one article whose video loads or fails.
 * OpenAsync fetches the article, lets the caller alter it and returns the opened popup.
 */
using Tovin.Guides;

namespace Tovin.Gallery;

/// <summary>The articles of a screen, a bubble's message, and an article with its video and without.</summary>
public static class HelpScenes
{
    public static readonly Scene[] All =
    [
        Scene.Popup<PopupHelpTopics>("Help/PopupHelpTopics", popup => popup.Init("MenuHome")),
        Scene.Popup<PopupHelpTopics>("Help/PopupHelpTopics empty", popup => popup.Init("Nothing")),
        new("Help/PopupHelpVideo", async stage =>
        {
            var popup = await OpenAsync(stage, article => article);
            // Ends when the loading sign is gone or the time is up, whichever comes first; running
            // out of time does not throw, so the scene then shows the popup still loading.
            for (var end = DateTime.UtcNow + Stage.Patience; popup._loading.IsEffectivelyVisible && DateTime.UtcNow < end;)
                await stage.SettleAsync();
        }),
        new("Help/PopupHelpVideo error", stage => OpenAsync(stage, article => article with { videoUrl = "/aide/videos/none.mp4" })),
    ];

    private static async Task<PopupHelpVideo> OpenAsync(Stage stage, Func<HelpTopic, HelpTopic> change)
    {
        var article = await stage.app.helpTopics.FetchAsync("MenuWidgetMyEnergy", CancellationToken.None);
        await Scene.Popup<PopupHelpVideo>("", popup => popup.Init(change(article!))).Show(stage);
        return (PopupHelpVideo)stage.app.popupManager.topPopup!;
    }
}
