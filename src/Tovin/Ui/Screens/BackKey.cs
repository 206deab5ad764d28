using Avalonia.Controls;

namespace Tovin.Ui;

/// <summary>Escape: ends the reorder mode, else closes the top popup, else goes back in the screens; on the home screen it minimises the window.</summary>
public static class BackKey
{
    public static bool Press()
    {
        if (Shell.current is not { } shell)
            return false;
        if (ReorderableList.Active is { } list)
            list.Commit();
        else if (shell.popups.topPopup is { } popup)
            popup.OnNativeBack();
        else if (shell.menus.currentMenu is { } menu)
            GoBack(shell, menu);
        return true;
    }

    private static void GoBack(Shell shell, Menu menu)
    {
        switch (menu.m_menuId)
        {
            case MenuId.MenuAgenda or MenuId.MenuSocial or MenuId.MenuWidgets:
                shell.menus.SelectNavBarElem(NavBar.NavBarElemType.Home);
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
