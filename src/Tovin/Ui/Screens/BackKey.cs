using Avalonia.Controls;

namespace Tovin.Ui;

/// <summary>Escape, the Back key and the mouse's back button: leave a guide or the reorder mode, else close the top popup, else go back.</summary>
public static class BackKey
{
    /// <param name="mayMinimise">Whether the window goes away where there is no way back. One Escape too many must not do that.</param>
    public static bool Press(bool mayMinimise)
    {
        if (Shell.current is not { } shell)
            return false;
        if (shell.leaveGuide is { } leaveGuide)
            leaveGuide();
        else if (ReorderableList.Active is { } list)
            list.Commit();
        else if (shell.popups.topPopup is { } popup)
            popup.OnNativeBack();
        else if (shell.menus.currentMenu is { } menu)
            GoBack(shell, menu, mayMinimise);
        return true;
    }

    private static void GoBack(Shell shell, Menu menu, bool mayMinimise)
    {
        switch (menu.m_menuId)
        {
            case MenuId.MenuAgenda or MenuId.MenuSocial or MenuId.MenuWidgets:
                shell.menus.SelectNavBarElem(NavBar.NavBarElemType.Home);
                break;
            case MenuId.MenuHome or MenuId.MenuLogin or MenuId.MenuIntro:
                if (mayMinimise && TopLevel.GetTopLevel(menu) is Window window)
                    window.WindowState = WindowState.Minimized;
                break;
            default:
                menu.OnNativeBack();
                break;
        }
    }
}
