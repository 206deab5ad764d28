using Avalonia;
using Avalonia.Media.Imaging;
using Tovin.Documents;
using Tovin.Gallery;

namespace Tovin.Bench;

/// <summary>For how long reading, encoding and sending a document keep the UI thread from anything else; 8 ms is the most that may be.</summary>
static class UploadBench
{
    private const int Rounds = 5;

    public static async Task RunAsync()
    {
        var stage = Stage.Open();
        await stage.SignInAsync();
        await stage.SettleAsync();
        var path = Path.Combine(Directory.CreateDirectory(AppPaths.cache).FullName, "large.pdf");
        File.WriteAllBytes(path, new byte[DocumentFile.MostBytes]);
        using var photo = new WriteableBitmap(new PixelSize(1024, 1024), new Vector(96, 96));

        Measure("the largest file", async () => (await DocumentFile.ReadAsync(path)).file!);
        Measure("a photo", () => DocumentFile.EncodeAsync(photo, "photo"));
        stage.Close();
    }

    private static void Measure(string what, Func<Task<DocumentFile>> prepare)
    {
        var holds = Enumerable.Range(0, Rounds).Select(round => Holds.MeasureLongest(() => SendAsync($"{what} {round}", prepare))).ToList();
        Console.WriteLine($"  {what}: the longest hold is {holds.Median():0.0} ms, at worst {holds.Max():0.0} ms; at most 8 are meant");
    }

    private static async Task SendAsync(string name, Func<Task<DocumentFile>> prepare)
    {
        if (!await new WebServiceApiDocumentAdd(new(name), await prepare()).RunAsync())
            throw new InvalidOperationException($"The server did not take {name}");
    }
}
