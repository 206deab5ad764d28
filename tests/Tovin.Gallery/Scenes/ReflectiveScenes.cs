/*
 * Opens the reflective screens on data read from the server, so the signed-in user must already
 * have sessions and a synthesis there. Show covers the screens that need a session: it reads one
 * of the wanted status, then opens the screen and hands it over. The other scenes open a screen by
 * its id or prepare it themselves.
 */
using Tovin.Reflective;

namespace Tovin.Gallery;

/// <summary>The companion, with the sample person's two talks.</summary>
static class ReflectiveScenes
{
    public static readonly Scene[] All =
    [
        new("Reflective/MenuWidgetReflexiveTime", async stage =>
        {
            await stage.app.menuManager.OpenAsync<MenuWidgetReflexiveTime>(tool => tool._closedSectionRoot.Expand());
        }),
        Scene.Screen("Reflective/MenuReflectivePrefs", MenuId.MenuReflectivePrefs),
        Scene.Screen("Reflective/MenuReflectiveSynthesesAll", MenuId.MenuReflectiveSynthesesAll),
        Show<MenuReflectiveChat>("Reflective/MenuReflectiveChat", ReflectiveStatus.Open, (chat, session) => chat.SetSession(session, null)),
        Show<MenuReflectiveChat>("Reflective/MenuReflectiveChat-closed", ReflectiveStatus.Closed, (chat, session) => chat.SetSession(session, null)),
        Show<MenuReflectiveSynthesisEditor>("Reflective/MenuReflectiveSynthesisEditor", ReflectiveStatus.Closed, (editor, session) => editor.SetSession(session)),
        new("Reflective/MenuReflectiveSynthesisEditor-reading", async stage =>
        {
            // Read before the screen opens, because the callback of OpenAsync is synchronous here
            // and cannot wait for the server. An empty list makes the index fail.
            var newest = (await new WebServiceApiReflectiveSynthesisListAll(1, 0).ReadAsync())!.items[0];
            await stage.app.menuManager.OpenAsync<MenuReflectiveSynthesisEditor>(editor => editor.SetViewSynthesis(newest));
        }),
    ];

    private static Scene Show<T>(string name, ReflectiveStatus status, Action<T, ReflectiveSession> set) where T : Menu => new(name, async stage =>
    {
        // The status picks the session, so the same chat screen can be shown once open and once
        // closed. At least one session of that status must exist.
        var session = (await new WebServiceApiReflectiveSessionList(1, 0, status).ReadAsync())!.items[0];
        await stage.app.menuManager.OpenAsync<T>(screen => set(screen, session));
    });
}
