using Avalonia.Controls;
using Avalonia.Headless;
using Avalonia.Media.Imaging;

namespace Tovin.Gallery;

/// <summary>Writes what is on the stage into picture files.</summary>
public static class Pictures
{
    /// <summary>Each scene whose name holds one of the words, or every scene without words, in the light and the dark skin.</summary>
    public static async Task<int> WriteAsync(string folder, params string[] words)
    {
        var stage = Stage.Open();
        await stage.SignInAsync();
        foreach (var skin in new[] { "rivage", "rivage_dark" })
        {
            UISkinManager.currentModel = SkinListAssets.packaged.GetEntryById(skin)!.model;
            foreach (var scene in Scenes.all.Where(scene => words.Length == 0 || words.Any(word => scene.Name.Contains(word, StringComparison.OrdinalIgnoreCase))))
            {
                await stage.ShowAsync(scene);
                Write(stage.window, folder, $"{scene.Name}-{skin}");
            }
        }
        stage.Close();
        return 0;
    }

    public static void Write(Window window, string folder, string name)
    {
        var file = Path.Combine(folder, name.Replace('/', '-') + ".png");
        Directory.CreateDirectory(folder);
        using var picture = window.CaptureRenderedFrame()!;
        picture.Save(file, PngBitmapEncoderOptions.Default);
        Console.WriteLine(file);
    }
}
