using Avalonia;
using Avalonia.Controls;
using Avalonia.Headless;
using Avalonia.Media.Imaging;

namespace Tovin.Gallery;

/// <summary>Shows scene after scene and writes what is seen into picture files.</summary>
public static class Pictures
{
    /// <param name="folder">None: the scenes are drawn, but not kept.</param>
    /// <param name="skins">Ids of the skins, each of which every scene wears.</param>
    /// <param name="words">Leaves out the scenes whose name holds none of them; without words all are shown.</param>
    public static async Task WriteAsync(string? folder, string[] skins, string[] words, Size? size = null)
    {
        var stage = Stage.Open(size);
        await stage.SignInAsync();
        foreach (var skin in skins)
        {
            UISkinManager.currentModel = SkinListAssets.packaged.GetEntryById(skin)!.model;
            foreach (var scene in Scenes.all.Where(scene => words.Length == 0 || words.Any(word => scene.Name.Contains(word, StringComparison.OrdinalIgnoreCase))))
            {
                await stage.ShowAsync(scene);
                Write(stage.window, folder, $"{scene.Name}-{skin}");
            }
        }
        stage.Close();
    }

    private static void Write(Window window, string? folder, string name)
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
