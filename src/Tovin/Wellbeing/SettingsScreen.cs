using Avalonia.Controls;

namespace Tovin.Wellbeing;

/// <summary>What the screens share whose buttons come and go with what there is to do.</summary>
internal static class SettingsScreen
{
    /// <summary>A button that goes while it has the keyboard hands it on; else it would be nowhere.</summary>
    public static void HideKeepingFocusIn(this Button button, Control heir)
    {
        if (button.IsFocused)
            heir.Focus();
        button.IsVisible = false;
    }

    /// <summary>Shows the button, or hides it as <see cref="HideKeepingFocusIn"/> does.</summary>
    public static void ShowOnlyIf(this Button button, bool isShown, Control heir)
    {
        if (isShown)
            button.IsVisible = true;
        else
            button.HideKeepingFocusIn(heir);
    }

    /// <summary>Goes back without saving, if the user really wants to. A save that is on its way goes on, and the question says so.</summary>
    public static void AskToLeave(this Menu screen, string titleId, string bodyId, bool isSaving)
    {
        if (isSaving)
            (titleId, bodyId) = ("Wellbeing_StillSaving_Title", "Wellbeing_StillSaving_Body");
        Shell.current!.popups.Ask(titleId, bodyId, "Wellbeing_Leave", "Wellbeing_Stay").onValidPopup += screen.Back;
    }
}
