using Avalonia.Controls;
using Avalonia.Headless;
using Avalonia.Headless.XUnit;
using Avalonia.Media.Imaging;

namespace Tovin.Tests.Ui;

/// <summary>Pictures of all controls, written when the environment variable TOVIN_PICTURES names a folder.</summary>
public class ThemePictures : ProgramTest
{
    [AvaloniaTheory]
    [InlineData("rivage", 1)]
    [InlineData("rivage_dark", 1)]
    [InlineData("rivage", 2)]
    public void Controls(string skin, double scale)
    {
        UITextStyleManager.scale = scale;
        Draw($"controls-{skin}-{scale:0}", skin, new ThemeSheet(), 1320, 1400 * scale);
    }

    [AvaloniaFact]
    public void Drawings() => Draw("drawings", "rivage", new DrawingSheet(), 1320, 1200);

    private static void Draw(string name, string skin, Control sheet, double width, double height)
    {
        Gallery.Pictures.Wear(skin);
        var window = new Window { Width = width, Height = height, Content = sheet };
        window.SetRenderScaling(2);
        window.Show();
        using var picture = window.CaptureRenderedFrame()!;
        if (Environment.GetEnvironmentVariable("TOVIN_PICTURES") is { Length: > 0 } folder)
            picture.Save(Path.Combine(folder, name + ".png"), PngBitmapEncoderOptions.Default);
        window.Close();
    }
}
