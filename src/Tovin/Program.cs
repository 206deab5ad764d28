using Avalonia;
using Tovin.Foundation;

namespace Tovin;

public static class Program
{
    [STAThread]
    public static int Main(string[] args)
    {
        SystemSettings.Prepare();
        SecureStorage.Prepare();
        PlayerPrefs.Open(AppPaths.GetFile(AppPaths.data, "preferences.json"));
        return BuildAvaloniaApp().StartWithClassicDesktopLifetime(args);
    }

    public static AppBuilder BuildAvaloniaApp() => AppBuilder.Configure<App>()
        .UsePlatformDetect()
        .With(new X11PlatformOptions { OverlayPopups = true, WmClass = "Tovin" })
        .With(new Win32PlatformOptions { OverlayPopups = true })
        .With(new AvaloniaNativePlatformOptions { OverlayPopups = true });
}
