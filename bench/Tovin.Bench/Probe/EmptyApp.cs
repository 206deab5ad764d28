using Avalonia;
using Avalonia.Controls;
using Avalonia.Controls.ApplicationLifetimes;
using Avalonia.Themes.Fluent;

namespace Tovin.Bench;

/// <summary>The least that the toolkit can show. It starts from the same files and with the same settings as the program.</summary>
sealed class EmptyApp : Application
{
    public override void Initialize() => Styles.Add(new FluentTheme());

    public override void OnFrameworkInitializationCompleted() =>
        ((IClassicDesktopStyleApplicationLifetime)ApplicationLifetime!).MainWindow = new Window { Width = 430, Height = 900 };
}
