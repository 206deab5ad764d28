/*
 * Shows the wellness screens, the activity report on several tabs and a graph with fixed values.
 * Most scenes just open a screen by its id. Report opens the activity report and checks the given
 * tabs one after another, first the period and then the subject.
 */
using Avalonia.Controls;
using Avalonia.VisualTree;
using Tovin.Wellbeing;

namespace Tovin.Gallery;

/// <summary>The energy budget, the report and the breathing guide, with the sample person's data.</summary>
static class WellnessScenes
{
    public static readonly Scene[] All =
    [
        Scene.Screen("Wellness/MenuWidgetMyEnergy", MenuId.MenuWidgetMyEnergy),
        Scene.Screen("Wellness/MenuWellnessConsent", MenuId.MenuWellnessConsent),
        Scene.Screen("Wellness/MenuWidgetCalmMeDown", MenuId.MenuWidgetCalmMeDown),
        Scene.Screen("Wellness/MenuWidgetActivityReport", MenuId.MenuWidgetActivityReport),
        Report("day", "energy"),
        Report("week", "tasks_completion"),
        Report("month", "feelings"),
        Report("6months", "activity_quality"),
        Report("year", "usage"),
        Scene.Of("Wellness/EnergyGraph", () =>
        {
            var graph = new EnergyGraph { Height = 160 };
            graph.ShowGraph([20, 17, 11, 14, 6, 8]);
            return new StackPanel { Children = { graph } };
        }),
    ];

    /// <summary>
    /// The tab ids also make up the scene's name: "day" and "energy" give a name ending in "day
    /// energy".
    /// </summary>
    private static Scene Report(params string[] tabs) => new($"Wellness/MenuWidgetActivityReport {string.Join(" ", tabs)}", async stage =>
    {
        await stage.app.menuManager.OpenAsync<MenuWidgetActivityReport>();
        foreach (var id in tabs)
        {
            // Waits before each tab, so that the screen, or what the previous tab changed, is in
            // place before the search.
            await stage.SettleAsync();
            // Searches the current screen anew each time. Single throws if no tab or more than one
            // has the id, so a renamed tab is noticed.
            stage.app.menuManager.currentMenu!.GetVisualDescendants().OfType<ScrollBaseElem>().Single(tab => tab.id == id).IsChecked = true;
        }
    });
}
