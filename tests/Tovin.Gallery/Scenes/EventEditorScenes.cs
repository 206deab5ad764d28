/*
 * Shows the event editor on its tabs, the event card, the recurrence editor and the popups for
 * tags. Editor picks a sample event by a condition, opens it through OpenAsync and then chooses a
 * tab and perhaps scrolls. OpenAsync and WithTags reload the shared calendar or tags before they
 * show a popup, so a scene does not depend on those run earlier. Large wraps a finished scene to
 * repeat it in a small window with large text.
 */
using Avalonia.Controls;
using Avalonia.VisualTree;
using Tovin.Calendar;

namespace Tovin.Gallery;

/// <summary>The editor of an event with what opens from it, and the user's tags.</summary>
static class EventEditorScenes
{
    public static readonly Scene[] All =
    [
        Scene.Popup<PopupAgendaEvent>("Calendar/PopupAgendaEvent new", editor => editor.Init(Clock.Now.AddDays(1), 15 * 3600, 16 * 3600)),
        Editor("overnight", item => item.title == "Soirée chez Inès"),
        Editor("several days", item => item.title == "Week-end à la mer"),
        Editor("end of the form", item => item.title == "Groupe de travail", toEnd: true),
        Editor("reminder", item => item.firstReminder != null, toEnd: true),
        Editor("feed", item => item.hasOverride),
        Editor("energy", item => item.title == "TD de statistiques", PopupAgendaEvent.EventTab.Energy),
        Editor("tasks", item => item.title == "Examen de statistiques", PopupAgendaEvent.EventTab.TodoList),
        Large(Editor("feed", item => item.hasOverride)),
        Large(Editor("energy", item => item.title == "TD de statistiques", PopupAgendaEvent.EventTab.Energy)),
        new("Calendar/PopupAgendaShowEvent tasks", stage => OpenAsync<PopupAgendaShowEvent>(stage, card => card.Init(Find(item => item.hasTodoLists)))),
        Recurrence(),
        Large(Recurrence()),
        WithTags<PopupTags>("Calendar/PopupTags", chooser => chooser.Init([tags.tagList[1].id])),
        WithTags<PopupGroupedTags>(
            "Calendar/PopupGroupedTags", chooser => chooser.Init(PopupGroupedTags.GetMixedSelection([tags.tagList[0].id], [tags.tagList[2].id]), true)),
        Scene.Popup<PopupTagCategories>("Calendar/PopupTagCategories"),
        Large(Scene.Popup<PopupTagCategories>("Calendar/PopupTagCategories")),
        Scene.Popup<PopupEditTag>("Calendar/PopupEditTag", editor => editor.EditTag(tags.tagList[0])),
        Scene.Popup<PopupEditTagCategory>("Calendar/PopupEditTagCategory", editor => editor.EditCategory(tags.categoryList[0])),
    ];

    private static UserTags tags => AppManager.instance!.userManager.tags;

    /// <summary>
    /// Takes the earliest match, so that a title borne by several events gives the same one each
    /// time. MinBy returns null when nothing matches, and the exclamation mark does not check for
    /// it.
    /// </summary>
    private static CalendarItem Find(Func<CalendarItem, bool> isRight) =>
        AppManager.instance!.calendarManager.allItems.Where(isRight).MinBy(item => item.startTimestamp)!;

    private static Scene Editor(string kind, Func<CalendarItem, bool> isRight, PopupAgendaEvent.EventTab tab = default, bool toEnd = false) =>
        new("Calendar/PopupAgendaEvent " + kind, async stage =>
        {
            await OpenAsync<PopupAgendaEvent>(stage, editor => editor.Init(Find(isRight)));
            // The list is a snapshot of the popup's controls taken before the tab changes. It
            // relies on OpenAsync having settled the stage, since templated parts are missing from
            // the tree until then.
            var parts = stage.app.popupManager.topPopup!.GetVisualDescendants().ToList();
            // The tab's numeric value serves as an index into the strip's elements, so the enum
            // must keep the order in which they stand in the tree. The default, 0, takes the
            // first.
            parts.OfType<ScrollBaseElem>().ElementAt((int)tab).IsChecked = true;
            if (toEnd)
                parts.OfType<ScrollViewer>().First(view => view.Name == "PART_Scroll").ScrollToEnd();
        });

    private static async Task OpenAsync<T>(Stage stage, Action<T> set) where T : Popup, new()
    {
        await stage.app.calendarManager.LoadAsync(); // other scenes fill the calendar with events of their own
        // The scene is a throwaway used for its Show, so its name can stay empty.
        await Scene.Popup("", set).Show(stage);
        await stage.SettleAsync();
    }

    private static Scene WithTags<T>(string name, Action<T> set) where T : Popup, new() => new(name, async stage =>
    {
        await tags.FetchTagsAsync(); // other scenes put tags of their own in place of the user's
        await Scene.Popup(name, set).Show(stage);
    });

    /// <summary>
    /// In the terms of a calendar rule this is every second week, ten times: nine gaps of two weeks
    /// put the last occurrence 18 weeks after the first.
    /// </summary>
    private static Scene Recurrence() => Scene.Popup<PopupAgendaRecurrence>("Calendar/PopupAgendaRecurrence", editor =>
        editor.Init(new(new() { ["frequency"] = "WEEKLY", ["interval"] = 2L, ["count"] = 10L }), _ => { }, Clock.Now, null));

    /// <summary>
    /// The suffix keeps the name apart from that of the wrapped scene, as in
    /// "Calendar/PopupAgendaRecurrence large text". Size and scale are set before the inner scene
    /// is shown.
    /// </summary>
    private static Scene Large(Scene scene) => new(scene.Name + " large text", stage =>
    {
        (stage.window.Width, stage.window.Height, UITextStyleManager.scale) = (360, 640, 2);
        return scene.Show(stage);
    });
}
