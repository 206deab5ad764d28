using Avalonia.Controls;

namespace Tovin.Ui;

/// <summary>Escape: ends the reorder mode, else closes the top popup, else goes back in the screens; on the home screen it minimises the window.</summary>
public static class BackKey
{
    public static bool Press()
    {
        if (AppManager.instance is not { } app)
            return false;
        if (ReorderableList.Active is { } list)
            list.Commit();
        else if (app.popupManager.topPopup is { } popup)
            popup.OnNativeBack();
        else if (app.menuManager.currentMenu is { } menu)
            GoBack(app, menu);
        return true;
    }

    private static void GoBack(AppManager app, Menu menu)
    {
        switch (menu.m_menuId)
        {
            case MenuId.MenuAgenda or MenuId.MenuSocial or MenuId.MenuWidgets:
                app.menuManager.SelectNavBarElem(NavBar.NavBarElemType.Home);
                break;
            case MenuId.MenuHome or MenuId.MenuLogin or MenuId.MenuIntro:
                if (TopLevel.GetTopLevel(menu) is Window window)
                    window.WindowState = WindowState.Minimized;
                break;
            default:
                menu.OnNativeBack();
                break;
        }
    }
}
