using Avalonia;
using Avalonia.Controls;
using Avalonia.Controls.ApplicationLifetimes;

namespace Tovin.Toolbox.Global;

/// <summary>The window of the program that uses the toolkit.</summary>
internal static class MainWindow
{
    public static Window? current => (Application.Current?.ApplicationLifetime as IClassicDesktopStyleApplicationLifetime)?.MainWindow;
}
