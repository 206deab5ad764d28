using System.Diagnostics;
using Avalonia.Controls;
using Avalonia.Interactivity;
using Tovin.Ambiances;
using Tovin.Gallery;

namespace Tovin.Bench;

/// <summary>
/// Whether decoding leaves the UI thread free, whether the largest GIF keeps to its memory and gives it back, and what long sounds cost.
/// </summary>
static class AmbianceBench
{
    private const int Rounds = 7;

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
        await MeasureLongSoundAsync(stage);
        stage.Close();
    }

    /// <summary>
    /// Three ambiances with one sound of twenty minutes, against three with one of half a minute. They take turns, and of each
    /// the quickest opening counts, so that what else the computer does meanwhile hardly weighs on the difference.
    /// </summary>
    private static async Task MeasureLongSoundAsync(Stage stage)
    {
        var (brief, lengthy) = (await UploadSoundAsync(1), await UploadSoundAsync(40));
        var (without, with) = (new List<(Opening First, Opening Later)>(), new List<(Opening First, Opening Later)>());
        for (var round = 0; round <= Rounds; round++)
        {
            without.Add(await OpenTwiceAsync(stage, brief));
            with.Add(await OpenTwiceAsync(stage, lengthy));
        }
        Tell("not fetched yet", openings => openings.First);
        Tell("later", openings => openings.Later);

        void Tell(string time, Func<(Opening First, Opening Later), Opening> which)
        {
            var pairs = with.Select(which).Zip(without.Select(which)).Skip(1).ToList(); // the first time compiles the code
            var memory = pairs.ConvertAll(pair => pair.First.Memory - pair.Second.Memory).Median();
            var (longer, work) = (pairs.Min(pair => pair.First.Time) - pairs.Min(pair => pair.Second.Time), pairs.Min(pair => pair.First.Work) - pairs.Min(pair => pair.Second.Work));
            Console.WriteLine($"  three long sounds, {time}: {memory:0} MB (30 may be) and {longer:0} ms (100 may be) more, {work:0} ms more work of the UI thread");
            Console.WriteLine($"    heard {pairs.ConvertAll(pair => pair.First.Hearing).Median():0} ms after the press (500 may be), "
                + $"a short one {pairs.ConvertAll(pair => pair.Second.Hearing).Median():0} ms");
        }
    }

    /// <returns>The id of a new sound in the library.</returns>
    private static async Task<string> UploadSoundAsync(int halfMinutes)
    {
        var path = AppPaths.GetFile(AppPaths.cache, "sound.mp3");
        File.WriteAllBytes(path, [.. Enumerable.Repeat(PackagedFiles.Read("Sounds/calm-rain.mp3"), halfMinutes).SelectMany(bytes => bytes)]);
        return (await new WebServiceApiAmbianceAssetCreate(AssetFile.Read(path, AmbianceAsset.Kind.Sound), AmbianceAsset.Kind.Sound, "Rain").ReadAsync())!.id;
    }

    private static async Task<(Opening First, Opening Later)> OpenTwiceAsync(Stage stage, string sound)
    {
        await ComposeAsync(stage, sound);
        AmbianceAssetCache.CleanupStaleVersions(sound, null);
        return (await OpenToolAsync(stage), await OpenToolAsync(stage));
    }

    /// <summary>Puts three ambiances with one sound in the place of those there are.</summary>
    private static async Task ComposeAsync(Stage stage, string sound)
    {
        var (assets, ambiances) = (stage.app.userManager.ambianceAssets, stage.app.userManager.ambiances);
        foreach (var former in ambiances.ambianceList)
            await new WebServiceApiAmbianceDelete(former.id).RunAsync();
        for (var number = 1; number <= 3; number++)
            await new WebServiceApiAmbianceCreate($"Rain {number}", long.Parse(assets.GetAllImages()[0].id), long.Parse(sound)).RunAsync();
        await ambiances.FetchAmbiancesAsync(default);
    }

    /// <summary>Opens the tool, plays its last ambiance at once, and waits until all outlines are drawn.</summary>
    private static async Task<Opening> OpenToolAsync(Stage stage)
    {
        await stage.ClearAsync();
        await GetMemoryAsync();
        var (before, most, watch, work) = (Probe.privateMemory, 0.0, Stopwatch.StartNew(), Probe.work);
        using var looks = new Timer(_ => most = Math.Max(most, Probe.privateMemory), null, 0, 20);
        MenuHomeViewAssets.Open(MenuHomeViewAssets.EViewType.MyAmbiances);
        await stage.SettleAsync();
        var (opening, worked) = (watch.Elapsed, Probe.work - work);
        var tiles = stage.app.menuManager.GetInCurrent<MenuWidgetMyAmbiances>()!._viewsParent.Children.Cast<AmbianceView>().ToList();
        tiles[^1]._playButton.RaiseEvent(new RoutedEventArgs(Button.ClickEvent));
        var player = (PopupPlayAmbiance)stage.app.popupManager.topPopup!;
        while (player._audioPlayer.audioSource.time == 0)
            await Task.Delay(1);
        var hearing = watch.Elapsed - opening;
        while (!tiles.TrueForAll(tile => tile._waveform.isBuilt))
            await Task.Delay(20);
        return new(most - before, opening.TotalMilliseconds, worked, hearing.TotalMilliseconds);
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

    /// <param name="Memory">The most that it took, in megabytes.</param>
    /// <param name="Time">Milliseconds until the tool stood still.</param>
    /// <param name="Work">How many of them the UI thread worked.</param>
    /// <param name="Hearing">Milliseconds from the press to the first sound.</param>
    private sealed record Opening(double Memory, double Time, double Work, double Hearing);
}
