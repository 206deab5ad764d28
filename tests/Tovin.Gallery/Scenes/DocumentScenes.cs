/*
 * Lists the scenes of the document menus and popups. Edit opens PopupDocument on the first of the
 * user's documents that meets a condition, so the sample data needs one of each kind: picture,
 * PDF, link and text.
 */
using Tovin.Documents;

namespace Tovin.Gallery;

/// <summary>The sample person's documents, those of her university, and the recommended apps.</summary>
static class DocumentScenes
{
    public static readonly Scene[] All =
    [
        Scene.Screen("Documents/MenuWidgetMyInfos", MenuId.MenuWidgetMyInfos),
        Scene.Screen("Documents/MenuWidgetCampusInfos", MenuId.MenuWidgetCampusInfos),
        Scene.Screen("Documents/MenuWidgetUsefullAppsCare", MenuId.MenuWidgetUsefullAppsCare),
        Scene.Screen("Documents/MenuWidgetUsefullAppsInfos", MenuId.MenuWidgetUsefullAppsInfos),
        Scene.Screen("Documents/MenuWidgetUsefullAppsOrga", MenuId.MenuWidgetUsefullAppsOrga),
        Scene.Screen("Documents/MenuWidgetUsefullAppsUnderstand", MenuId.MenuWidgetUsefullAppsUnderstand),
        Scene.Popup<PopupDocument>("Documents/PopupDocument"),
        Edit("picture", doc => doc.filePictureUrl != null),
        Edit("pdf", doc => doc.IsPdf),
        Edit("link", doc => doc.IsUrl),
        Edit("text", doc => doc.IsText),
        Scene.Popup<PopupRestoreCampusDocs>(
            "Documents/PopupRestoreCampusDocs", popup => popup.Init([("1", "Plan du campus"), ("2", "Horaires de la bibliothèque")])),
    ];

    /// <summary>
    /// The document is looked up inside the callback, when the popup is set up, and not while the
    /// list of scenes is built. First throws if no document matches.
    /// </summary>
    private static Scene Edit(string kind, Func<UserDocument, bool> isIt) => Scene.Popup<PopupDocument>(
        "Documents/PopupDocument-" + kind, editor => editor.EditDocument(AppManager.instance!.userManager.docs.docList.First(isIt)));
}
