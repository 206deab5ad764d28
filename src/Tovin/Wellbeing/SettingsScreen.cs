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
}
