using Avalonia;
using Avalonia.Controls.ApplicationLifetimes;
using Avalonia.Headless;
using Tovin.App;

namespace Tovin.Gallery;

/// <summary>
/// The program with a list of all its screens, popups and controls beside it, for those who build them.
/// With "--pictures FOLDER" it needs no screen: it writes a picture of each, light and dark, and ends. After that,
/// "--size 1280x800" sets the size of the window; TOVIN_TEXT_SCALE sets that of the texts.
/// </summary>
public static class Program
{
    [STAThread]
    public static int Main(string[] args)
    {
        Region.Leave();
        if (Environment.GetEnvironmentVariable("TOVIN_DATA") is null or "")
            Environment.SetEnvironmentVariable("TOVIN_DATA", Path.Combine(Path.GetTempPath(), "tovin-gallery"));
        PlayerPrefs.Open(AppPaths.GetFile(AppPaths.data, "preferences.json"));
        if (args is ["--pictures", var folder, .. var names])
        {
            Size? size = null;
            if (names is ["--size", var given, .. var rest])
                (size, names) = (Size.Parse(given.Replace('x', ',')), rest);
            using var session = HeadlessUnitTestSession.StartNew(typeof(HeadlessGallery));
            return session.Dispatch(() => Pictures.WriteAsync(folder, names, size), default).GetAwaiter().GetResult() == 0 ? 0 : 1;
        }
        return AppBuilder.Configure<GalleryApp>().UsePlatformDetect().StartWithClassicDesktopLifetime(args);
    }

    public static class HeadlessGallery
    {
        public static AppBuilder BuildAvaloniaApp() => AppBuilder.Configure<TovinApp>()
            .UseSkia()
            .UseHarfBuzz()
            .UseHeadless(new AvaloniaHeadlessPlatformOptions { UseHeadlessDrawing = false });
    }

    private sealed class GalleryApp : TovinApp
    {
        protected override void Start(IClassicDesktopStyleApplicationLifetime desktop)
        {
            UnexpectedErrors.Install();
            var stage = Stage.Open();
            Tween.isInstant = false; // here movements are part of what is looked at
            desktop.MainWindow = stage.window;
            new SceneList(stage).Show();
        }
    }
}
