using Avalonia;
using Tovin.Accounts;

namespace Tovin.App;

public static class Program
{
    [STAThread]
    public static int Main(string[] args) => Run<TovinApp>(args);

    /// <summary>The start reads its files while the toolkit gets ready, and waits for them before it makes the window.</summary>
    internal static Task dataFolder { get; private set; } = Task.CompletedTask;

    /// <inheritdoc cref="dataFolder"/>
    internal static Task packagedFiles { get; private set; } = Task.CompletedTask;

    internal static int Run<TApp>(string[] args) where TApp : TovinApp, new()
    {
        Region.Leave();
        NativeMemoryPools.Share();
        SystemSettings.Prepare();
        dataFolder = Task.Run(() =>
        {
            ProgramCopy.Claim();
            OpenDataFolder();
        });
        packagedFiles = Task.Run(() =>
        {
            _ = SkinListAssets.packaged;
            L.LoadPackagedTexts();
        });
        return BuildAvaloniaApp<TApp>().StartWithClassicDesktopLifetime(args);
    }

    /// <summary>Takes everything that is kept between two starts from the data folder.</summary>
    internal static void OpenDataFolder()
    {
        Settings.Open();
        SecureStorage.Open();
        PlayerPrefs.Open(AppPaths.GetFile(AppPaths.data, "preferences.json"));
    }

    private static AppBuilder BuildAvaloniaApp<TApp>() where TApp : TovinApp, new() => AppBuilder.Configure<TApp>()
        .UsePlatformDetect()
        // Without a graphics card a new buffer for every frame costs more than all the drawing.
        .With(new X11PlatformOptions { OverlayPopups = true, WmClass = "Tovin", UseRetainedFramebuffer = true })
        .With(new Win32PlatformOptions { OverlayPopups = true })
        .With(new AvaloniaNativePlatformOptions { OverlayPopups = true });
}
