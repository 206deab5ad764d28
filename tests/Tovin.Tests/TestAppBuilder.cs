using Avalonia;
using Avalonia.Headless;
using Tovin.Tests;

[assembly: AvaloniaTestApplication(typeof(TestAppBuilder))]

namespace Tovin.Tests;

/// <summary>The program without a screen, but with real text and real pictures.</summary>
public static class TestAppBuilder
{
    public static AppBuilder BuildAvaloniaApp() => AppBuilder.Configure<App>()
        .UseSkia()
        .UseHarfBuzz()
        .UseHeadless(new AvaloniaHeadlessPlatformOptions { UseHeadlessDrawing = false });
}
