using System.Diagnostics;
using Avalonia.Headless;
using Tovin.Gallery;

namespace Tovin.Bench;

/// <summary>How long the home screen takes to speak another language or to wear another skin, in frames of 60 a second.</summary>
static class ChangeBench
{
    private const int Rounds = 20;
    private const double Frame = 1000 / 60.0;

    public static async Task RunAsync()
    {
        var stage = Stage.Open();
        await stage.SignInAsync();
        await stage.ShowAsync(Scenes.all.First(scene => scene.Name == "Shell/MenuHome"));
        var skins = SkinListAssets.packaged.skins;
        Measure(stage, "skin", round => UISkinManager.currentModel = skins[round % skins.Count].model);
        Measure(stage, "language", round => L.SetLanguage(round % 2 == 0 ? SystemLanguage.English : SystemLanguage.Russian));
        stage.Close();
    }

    private static void Measure(Stage stage, string what, Action<int> change)
    {
        var times = new List<double>();
        for (var round = 0; round < Rounds; round++)
        {
            var watch = Stopwatch.StartNew();
            change(round);
            using var picture = stage.window.CaptureRenderedFrame();
            times.Add(watch.Elapsed.TotalMilliseconds);
        }
        var typical = times.Median();
        Console.WriteLine($"  {what} change: {typical / Frame:0.0} frames ({typical:0.0} ms with drawing)");
    }
}
