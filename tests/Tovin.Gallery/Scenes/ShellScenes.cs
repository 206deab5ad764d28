using static Tovin.PopupManager;

namespace Tovin.Gallery;

/// <summary>The home screen, the tools, the settings and the dialogs that everybody uses.</summary>
static class ShellScenes
{
    public static readonly Scene[] All =
    [
        Scene.Screen("Shell/MenuHome", MenuId.MenuHome),
        Scene.Screen("Shell/MenuWidgets", MenuId.MenuWidgets),
        Scene.Popup("Shell/PopupParameters", PopupId.Parameters),
        Scene.Popup("Shell/PopupVolumes", PopupId.Volumes),
        Scene.Popup("Shell/PopupPermissions", PopupId.Permissions),
        Scene.Popup("Shell/PopupSkins", PopupId.Skins),
        Scene.Popup("Shell/PopupLangs", PopupId.Langs),
    ];
}
