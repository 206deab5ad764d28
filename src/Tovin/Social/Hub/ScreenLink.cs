using Avalonia.Controls;

namespace Tovin.Social;

/// <summary>Buttons that do nothing but open a screen.</summary>
internal static class ScreenLink
{
    public static void LeadTo(this Button button, MenuId screen) => button.Click += (_, _) => AppManager.instance!.menuManager.Open(screen);
}
