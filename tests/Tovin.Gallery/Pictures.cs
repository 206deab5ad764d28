using Avalonia;
using Avalonia.Controls;
using Avalonia.Headless;
using Avalonia.Media.Imaging;
using Avalonia.Threading;

namespace Tovin.Gallery;

/// <summary>Shows scene after scene and writes what is seen into picture files.</summary>
public static class Pictures
{
    /// <summary>A light and a dark one.</summary>
    public static readonly string[] skins = ["rivage", "rivage_dark"];

    /// <summary>Writes all that can be shown, names the others, and answers how many faults there were.</summary>
    /// <param name="words">Leaves out the scenes whose name holds none of them; without words all are shown.</param>
    public static async Task<int> WriteAsync(string folder, string[] words, Size? size = null)
    {
        var (faults, name) = (0, "The start");
        Dispatcher.UIThread.UnhandledException += (_, e) => // a layout, say, fails outside of what is awaited here
        {
            e.Handled = true;
            Tell(e.Exception);
        };
        var stage = Stage.Open(size);
        await stage.SignInAsync();
        foreach (var skin in skins)
        {
            foreach (var scene in Scenes.all.Where(scene => words.Length == 0 || words.Any(word => scene.Name.Contains(word, StringComparison.OrdinalIgnoreCase))))
            {
                name = $"{scene.Name}-{skin}";
                try
                {
                    Wear(skin); // each time: the program looks at the clock now and then, and puts the user's skin back
                    await stage.ShowAsync(scene);
                    Write(stage.window, folder, name);
                }
                catch (Exception error)
                {
                    Tell(error);
                }
            }
        }
        stage.Close();
        return faults;

        void Tell(Exception error)
        {
            faults++;
            Console.Error.WriteLine($"{name} has a fault: {error}");
        }
    }

    public static void Wear(string skin) => UISkinManager.currentModel = SkinListAssets.packaged.GetEntryById(skin)!.model;

    /// <summary>Draws the window. Without a folder the picture is not kept.</summary>
    public static void Write(Window window, string? folder, string name)
    {
        using var picture = window.CaptureRenderedFrame()!;
        if (string.IsNullOrEmpty(folder))
            return;
        Directory.CreateDirectory(folder);
        var file = Path.Combine(folder, name.Replace('/', '-') + ".png");
        picture.Save(file, PngBitmapEncoderOptions.Default);
        Console.WriteLine(file);
    }
}
