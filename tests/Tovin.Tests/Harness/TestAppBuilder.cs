using System.Globalization;
using System.Runtime.CompilerServices;
using Avalonia;
using Avalonia.Headless;
using Avalonia.Logging;
using Tovin.App;
using Tovin.Tests;

[assembly: AvaloniaTestApplication(typeof(TestAppBuilder))]

namespace Tovin.Tests;

/// <summary>The program without a screen, but with real text and real pictures.</summary>
public static class TestAppBuilder
{
    /// <summary>Nothing that a test does may touch the data of the person who runs it, or go by that person's language.</summary>
    [ModuleInitializer]
    internal static void UseOwnData()
    {
        CultureInfo.DefaultThreadCurrentUICulture = CultureInfo.InvariantCulture;
        Region.Leave();
        Environment.SetEnvironmentVariable("TOVIN_DATA", Directory.CreateTempSubdirectory("tovin-tests-").FullName);
        PlayerPrefs.Open(AppPaths.GetFile(AppPaths.data, "preferences.json"));
        ProcessState.UseStandIns();
    }

    /// <summary>Where the toolkit gives up a layout that comes to no end, parts of the window are missing: an error, as any other that is logged.</summary>
    public static AppBuilder BuildAvaloniaApp() => AppBuilder.Configure<TovinApp>()
        .LogToDelegate(text => AppLog.Error(text), LogEventLevel.Warning, LogArea.Layout)
        .UseSkia()
        .UseHarfBuzz()
        .UseHeadless(new AvaloniaHeadlessPlatformOptions { UseHeadlessDrawing = false });
}
