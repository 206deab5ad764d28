using Tovin.Ambiances;
using Tovin.Gallery;

namespace Tovin.Bench;

/// <summary>Whether decoding leaves the UI thread free, and whether the largest GIF keeps to its memory and gives it back.</summary>
static class AmbianceBench
{
    public static async Task RunAsync()
    {
        var stage = Stage.Open();
        await stage.SignInAsync();
        var photo = AppPaths.GetFile(AppPaths.cache, "photo.jpg");
        using (var picture = new SkiaSharp.SKBitmap(4000, 3000))
            File.WriteAllBytes(photo, picture.Encode(SkiaSharp.SKEncodedImageFormat.Jpeg, 90).ToArray());
        await UploadAsync(photo); // the first time compiles the code
        await stage.SettleAsync();
        MeasureWaits("a photo of 12 megapixels, scaled and uploaded", () => UploadAsync(photo));

        var asset = new AmbianceAsset("0", AmbianceAsset.Kind.ImageAnimated, "GIF", "image/gif");
        var path = AppPaths.GetFile(AmbianceAssetCache.CacheDir, AmbianceAssetCache.LocalPath(asset));
        byte[] image = [0x2C, 0, 0, 0, 0, 1, 0, 1, 0, 0, 2, 2, 0x44, 1, 0];
        File.WriteAllBytes(path, [.. "GIF89a"u8, 0, 8, 0, 8, 0x80, 0, 0, 9, 9, 9, 0, 0, 0, .. Enumerable.Repeat(image, 500).SelectMany(bytes => bytes)]);
        var owner = new Lifetime();
        (await AmbianceMedia.ReadStillAsync(path, asset.kind, 480, default))!.Dispose(); // its tile is always seen before it plays
        var before = await GetMemoryAsync();
        MeasureWaits("500 frames of 2048 x 2048, decoded", () => new GifPlayer(new(), owner).LoadAndPlayAsync(path));
        var playing = await GetMemoryAsync();
        owner.End();
        Console.WriteLine($"  its memory: {playing - before:0.00} of the limit while it plays, {await GetMemoryAsync() - before:0.00} after its end");
        stage.Close();
    }

    private static async Task UploadAsync(string photo)
    {
        const AmbianceAsset.Kind Kind = AmbianceAsset.Kind.ImageStatic;
        await new WebServiceApiAmbianceAssetCreate(await Task.Run(() => AssetFile.Read(photo, Kind)), Kind, "Photo").RunAsync();
    }

    private static void MeasureWaits(string name, Func<Task> work) =>
        Console.WriteLine($"  {name}: the UI thread is held for {Holds.MeasureLongest(work):0.0} ms at most (8 may be)");

    private static async Task<double> GetMemoryAsync()
    {
        await Task.Delay(500);
        GC.Collect(2, GCCollectionMode.Aggressive, blocking: true, compacting: true);
        return (double)Environment.WorkingSet / GifDecoder.MAX_TOTAL_BYTES;
    }
}
