using Avalonia.Headless.XUnit;
using Avalonia.Input;

namespace Tovin.Tests.Ui;

/// <summary>One screen follows another within a moment, which on a busy computer is long enough to press the next thing.</summary>
public sealed class TransitionTests : ProgramTest
{
    [AvaloniaTheory]
    [InlineData("", "NavBar_Social MenuSocial_Contacts", "MenuContacts MenuSocial")]
    [InlineData("", "NavBar_Social NavBar_Agenda NavBar_Widgets", "MenuWidgets")] // the last wish counts
    [InlineData("", "NavBar_Social NavBar_Agenda NavBar_Social", "MenuSocial")]
    [InlineData("NavBar_Social", "MenuSocial_Contacts Escape", "MenuSocial")]
    [InlineData("NavBar_Social MenuSocial_Contacts", "Escape MenuSocial_Groups", "MenuGroups MenuSocial")]
    [InlineData("NavBar_Social MenuSocial_Contacts MenuAddFriend_Title", "Escape Escape", "MenuContacts MenuSocial")] // pressed twice
    public async Task What_is_pressed_while_screens_still_move_comes_after_it(string before, string meanwhile, string expected)
    {
        await OpenAsAsync();
        await app.menuManager.StartOverAsync(MenuId.MenuHome);
        await stage.SettleAsync();
        PressAll(before);
        await stage.SettleAsync();

        Tween.isInstant = false;
        PressAll(meanwhile);
        Assert.True(app.menuManager.isInTransition);
        await stage.SettleAsync();
        Tween.isInstant = true;
        Assert.Equal(expected, string.Join(' ', app.menuManager.openMenus.Select(menu => menu.m_menuId)));
    }

    /// <summary>All before the next picture.</summary>
    private void PressAll(string buttons)
    {
        foreach (var button in buttons.Split(' ', StringSplitOptions.RemoveEmptyEntries))
        {
            if (button == "Escape")
                PressKey(PhysicalKey.Escape);
            else
                PressNow(button);
        }
    }
}
