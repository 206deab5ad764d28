/*
 * Drives the ambiance screens as a user would, by key presses, button labels and visible texts,
 * and then looks at the player, the asset lists and the calls the server received. Most tests sign
 * in and open the tool through OpenToolAsync, and start a player through PlayAsync, which returns
 * once sound and picture are both there. Failures are staged on the server with Cut, Refuse and
 * Answer, and Mend ends them. The last theory needs no server call: it checks how pictures are
 * scaled before an upload.
 */
using System.Runtime.CompilerServices;
using Avalonia.Automation;
using Avalonia.Automation.Peers;
using Avalonia.Controls;
using Avalonia.Headless.XUnit;
using Avalonia.Input;
using Avalonia.Media.Imaging;
using SkiaSharp;
using Tovin.Ambiances;
using static Tovin.Ambiances.AmbianceAsset;

namespace Tovin.Tests;

/// <summary>Ambiances are played, composed and deleted, and files come into the library, against the real server.</summary>
public sealed class AmbianceTests : ProgramTest
{
    /// <summary>
    /// The query is evaluated anew at each use, so it shows the list as it stands at that moment.
    /// </summary>
    private IEnumerable<string?> assetTitles => app.userManager.ambianceAssets.assetList.Select(asset => asset.title);

    [AvaloniaFact]
    public async Task The_picture_moves_and_rests_with_its_sound_and_both_end_with_the_popup()
    {
        var player = await PlayAsync(await OpenToolAsync(), "Bord de mer");
        // The first frame is kept because moving the bar back to 0 must later show this very
        // object again.
        var (source, first) = (player._audioPlayer.audioSource, player._picture.Source);
        Assert.True(source.loop);
        Pass(TimeSpan.FromSeconds(1));
        Assert.NotSame(first, player._picture.Source);

        PressKey(PhysicalKey.Space);
        var paused = (Bitmap)player._picture.Source!;
        Pass(TimeSpan.FromSeconds(1));
        Assert.False(source.isPlaying);
        Assert.Same(paused, player._picture.Source);

        PressKey(PhysicalKey.Space);
        Pass(TimeSpan.FromSeconds(1));
        Assert.NotSame(paused, player._picture.Source);

        var bar = player._waveformSlider.slider;
        var spoken = 0;
        // Counts the value changes that reach assistive tools. Playback that moves the bar must
        // add none, while setting the bar must add exactly one.
        ControlAutomationPeer.CreatePeerForElement(bar).PropertyChanged += (_, e) => spoken += e.Property == RangeValuePatternIdentifiers.ValueProperty ? 1 : 0;
        source.time = 5;
        Pass(TimeSpan.FromSeconds(1));
        Assert.Equal((true, 0), (bar.Value > 0.15, spoken)); // a screen reader does not count along
        bar.Value = 0;
        Assert.Equal((first, 1), (player._picture.Source, spoken));

        PressKey(PhysicalKey.Escape);
        Assert.False(source.isPlaying);
        // A disposed bitmap throws when its size is read. The test polls for this, as the release
        // need not happen during the key press.
        await UntilAsync(() => Record.Exception(() => paused.PixelSize) != null); // its memory has been given back
    }

    [AvaloniaFact]
    public async Task Without_a_loudspeaker_the_player_says_so_and_the_picture_moves_on()
    {
        var tool = await OpenToolAsync();
        // The output is swapped before anything plays, so the attempt to open it throws and the
        // player has to cope.
        SoundService.instance = new SoundService(new NoLoudspeaker());
        await PressAsync(string.Format("{0}, Bord de mer", L.Get("AmbianceView_Play")));
        await SeeAsync("TTS_NoLoudspeaker");
        var player = await SeeAsync<PopupPlayAmbiance>();
        await UntilAsync(() => player._picture.Source != null);
        var first = player._picture.Source;
        Pass(TimeSpan.FromSeconds(1));
        Assert.Equal((false, false), (player._audioPlayer.audioSource.isPlaying, player._picture.Source == first));
    }

    [AvaloniaFact]
    public async Task A_file_is_fetched_once_and_then_plays_without_the_server_also_after_a_restart()
    {
        await OpenAsAsync();
        var ambiance = app.userManager.ambiances.ambianceList[0];
        // A leftover of an interrupted download; the next fetch of this sound has to clear it
        // away.
        var stale = AppPaths.GetFile(AmbianceAssetCache.CacheDir, ambiance.sound!.id + "_1.wav.part");
        File.WriteAllText(stale, "old");
        // The server is cut before the popup opens, so the first attempt fails and the placeholder
        // shows in place of the sound controls.
        server.Cut();
        var player = app.popupManager.OpenPopup<PopupPlayAmbiance>();
        player.Init(ambiance);
        await UntilAsync(() => !player._soundRoot.IsVisible && player._placeholder.IsVisible);
        server.Mend();
        // Forgets the failed attempts, so that the count below covers only what follows.
        server.ForgetCalls();
        // Asks for the same sound while the popup retries. Both must share one download, which
        // leaves two calls in all: one for the sound and one for the picture.
        var alongside = AmbianceAssetCache.EnsureLocalAsync(ambiance.sound, default);
        await PressAsync("Global_Retry");
        await UntilAsync(() => player._audioPlayer.audioSource.isPlaying && player._picture.Source != null);
        Assert.NotNull(await alongside);
        Assert.Equal(2, server.Calls("GET /media").Count);
        Assert.False(File.Exists(stale));
        player.ClosePopup();

        await OpenAsAsync();
        // From here the list cannot be fetched, which gives the error, yet the ambiance must still
        // play from the files on disk.
        server.Cut();
        MenuHomeViewAssets.Open(MenuHomeViewAssets.EViewType.MyAmbiances);
        await SeeAsync("Social_Error_Generic");
        await PlayAsync(await SeeAsync<MenuWidgetMyAmbiances>(), "Fin de journée");
    }

    [AvaloniaFact]
    public async Task Composing_keeps_all_after_a_failure_and_uploads_what_is_built_in_once()
    {
        var tool = await OpenToolAsync();
        await PressAsync("MenuWidgetMyAmbiances_Compose");
        var form = await SeeAsync<PopupComposeAmbiance>();
        await PressAsync("Nuit d’été");
        await PressAsync("Berceuse");
        await FillAsync("PopupComposeAmbiance_Name", "  ");
        // Lets the form react to the blanks before its button is read; a name of blanks alone does
        // not count.
        await stage.SettleAsync();
        Assert.False(form._saveButton.IsEnabled);
        await FillAsync("PopupComposeAmbiance_Name", "Dormir");
        // Only the ambiance itself is refused. The two built-in files are uploaded by the first
        // attempt, and the second must reuse them, so the count of asset uploads stays at 2.
        server.Refuse("POST /api/ambiances");
        await PressAsync("Global_Save");
        await SeeAsync("PopupComposeAmbiance_Error");
        server.Mend();
        await PressAsync("Global_Save", 2);
        await SeeAsync("Ambiances (4)");

        // The heading counts four but this list holds two: the built-in ambiances, such as Bord de
        // mer, are shown without being part of it.
        Assert.Equal(["Fin de journée", "Dormir"], app.userManager.ambiances.ambianceList.Select(ambiance => ambiance.title));
        Assert.Equal(2, server.Calls("POST /api/ambiance-assets").Count);
        Assert.True(Sees("Sons (6)") && Sees("Images (5)"));
        await PlayAsync(tool, "Dormir");
        PressKey(PhysicalKey.Escape);
        // With the server cut, the new ambiance has to play from what is already on this computer.
        server.Cut();
        await app.menuManager.StartOverAsync(MenuId.MenuHome);
        await app.menuManager.OpenAsync<MenuWidgetMyAmbiances>();
        await PlayAsync(await SeeAsync<MenuWidgetMyAmbiances>(), "Dormir");
    }

    [AvaloniaFact]
    public async Task A_file_can_be_deleted_once_no_ambiance_uses_it()
    {
        await OpenToolAsync();
        // The sound is still used by an ambiance, so this deletion must fail and leave the player
        // open.
        await DeleteSoundAsync();
        await SeeAsync("MenuWidgetMyAmbiances_DeleteAsset_InUse");
        await PressAsync("Global_Ok");
        await SeeAsync<PopupPlayAmbiance>();
        PressKey(PhysicalKey.Escape);

        server.Refuse("DELETE /api/ambiances");
        await DeleteAsync();
        await SeeAsync("MenuWidgetMyAmbiances_DeleteAsset_Error");
        await PressAsync("Global_Ok");
        server.Mend();
        await DeleteAsync();
        await SeeAsync("Ambiances (2)");
        // The ambiance is gone by now, so the same deletion succeeds and must also remove the
        // local file.
        var cached = await DeleteSoundAsync();
        await SeeAsync("Sons (5)");
        Assert.False(File.Exists(cached));

        // The button and its confirmation bear the same label. Waiting for the popup in between
        // makes the second press confirm.
        async Task DeleteAsync()
        {
            await PressAsync("AmbianceView_Delete");
            await SeeAsync<PopupConfirm>();
            await PressAsync("AmbianceView_Delete");
        }

        async Task<string> DeleteSoundAsync()
        {
            (await FindAsync<Button>("Accord lent")).Focus();
            PressKey(PhysicalKey.Enter);
            var source = (await SeeAsync<PopupPlayAmbiance>())._audioPlayer.audioSource;
            await UntilAsync(() => source.isPlaying);
            // A sound opened by itself plays once, unlike the sound of an ambiance, which loops.
            Assert.False(source.loop);
            // The path is read before the deletion, after which the asset is no longer in the
            // list.
            var path = app.userManager.ambianceAssets.GetByKind(Kind.Sound)[0].localPath!;
            await DeleteAsync();
            return path;
        }
    }

    [AvaloniaFact]
    public async Task Uploads_say_how_they_went_and_a_damaged_picture_gives_the_placeholder()
    {
        var tool = await OpenToolAsync();
        var gif = PackagedFiles.Read("Ambiances/night.gif");
        await UploadAsync("Pluie.mp3", PackagedFiles.Read("Sounds/calm-rain.mp3"), Kind.Sound, "a été ajouté");
        await UploadAsync("Plage.png", Picture(2000, 1000, SKEncodedImageFormat.Png), Kind.ImageStatic, "Images (6)");
        await UploadAsync("Voix.m4a", File.ReadAllBytes(Path.Combine(FilesFolder(), "tone.m4a")), Kind.Sound, string.Format(L.Get("MenuWidgetMyAmbiances_Upload_Done"), "Voix"));
        // The ID3 opening is enough to be accepted as sound, so the file is added although it
        // cannot be played; the next one lacks it and is refused.
        await UploadAsync("Vide.mp3", "ID3 and no sound"u8.ToArray(), Kind.Sound, "cet ordinateur ne peut pas le lire");
        await UploadAsync("Notes.mp3", "no sound at all"u8.ToArray(), Kind.Sound, "pas un fichier du bon type");
        // No bytes means that no file is written, so the path leads nowhere.
        await UploadAsync("Parti.mp3", null, Kind.Sound, "n’a pas pu être lu");
        await UploadAsync("Énorme.wav", new byte[AssetFile.MostBytes + 1], Kind.Sound, "trop gros");
        // Half a GIF still passes as one and is uploaded; the damage shows only when it is opened.
        await UploadAsync("Cassé.gif", gif[..(gif.Length / 2)], Kind.ImageAnimated, "Images (7)");
        server.Refuse("POST");
        await UploadAsync("Nuit.gif", gif, Kind.ImageAnimated, "n’a pas pu être envoyé");

        // The two assets from before are skipped. Notes, Parti, Énorme and Nuit are missing
        // because they were refused or failed.
        Assert.Equal(["Pluie", "Plage", "Voix", "Vide", "Cassé"], assetTitles.Skip(2));
        Assert.Equal(1024, app.userManager.ambianceAssets.assetList[3].width);
        await PressAsync("Cassé");
        await SeeAsync("PopupPlayAmbiance_BadImage");

        async Task UploadAsync(string name, byte[]? bytes, Kind kind, string expected)
        {
            var path = AppPaths.GetFile(AppPaths.cache, name);
            if (bytes != null)
                File.WriteAllBytes(path, bytes);
            await tool.UploadAssetAsync(path, kind);
            await SeeAsync(expected);
        }
    }

    [AvaloniaFact]
    public async Task Lists_are_merged_by_id_and_an_answer_without_its_list_changes_nothing()
    {
        await OpenAsAsync();
        var (assets, changes) = (app.userManager.ambianceAssets, 0);
        // The list is loaded before the listener is added, so this first change is not counted.
        await assets.FetchAmbianceAssetsAsync();
        var kept = assets.assetList[1];
        assets.onListChangedAction.Listen(app.lifetime, () => changes++);
        server.Answer("GET /api/ambiance-assets", "{}");
        Assert.False(await assets.FetchAmbianceAssetsAsync());
        server.Mend();
        // The number and the empty object must be skipped. The known id must update the object
        // already held, and an asset the answer leaves out is dropped.
        server.Answer("GET /api/ambiance-assets", $$"""
            {"assets": [3, {}, {"id": "../x", "title": "Neuf", "url": "/a.b?c=/../d", "updated_at": "2024-01-01T01:00:00+01:00"}, {"id": {{kept.id}}, "title": "Autre"}]}
            """);
        await assets.FetchAmbianceAssetsAsync();
        await assets.FetchAmbianceAssetsAsync();

        Assert.Equal(["Autre", "Neuf"], assetTitles);
        Assert.Same(kept, assets.assetList[0]);
        // Two fetches brought the same answer, and only the first changed anything.
        Assert.Equal(1, changes);
        // An id with path characters is replaced by h and 16 hex digits. 01:00 at +01:00 is
        // midnight UTC, 1704067200 in Unix seconds, and the extension comes from the path without
        // its query.
        Assert.Matches(@"^h[0-9a-f]{16}_1704067200\.b$", Path.GetRelativePath(AmbianceAssetCache.CacheDir, AmbianceAssetCache.LocalPath(assets.assetList[1])));
    }

    /// <summary>
    /// The longer side is brought down to 1024 and the other follows: 1500 * 1024 / 2000 = 768.
    /// Halves go to the even number, so 2.5 gives 2 and 3.5 gives 4, and no side falls below 1. A
    /// scaled webp becomes a png, while one that fits keeps its name and type.
    /// </summary>
    [Theory]
    [InlineData(2000, 1500, "a.jpeg", "a.jpg image/jpeg 1024x768")]
    [InlineData(1024, 600, "a.webp", "a.webp image/webp 1024x600")]
    [InlineData(600, 1200, "a.webp", "a.png image/png 512x1024")]
    [InlineData(2048, 5, "a.png", "a.png image/png 1024x2")]
    [InlineData(2048, 7, "a.png", "a.png image/png 1024x4")]
    [InlineData(5000, 2, "a.png", "a.png image/png 1024x1")]
    public void Large_photos_are_scaled_down(int width, int height, string name, string expected)
    {
        // The bytes are JPEG whatever the name says, so the expected type follows from the name
        // alone.
        var picked = new AssetFile(FileContent.Of(Picture(width, height, SKEncodedImageFormat.Jpeg)), name, AssetFile.ResolveMime(name, Kind.ImageStatic));
        var sent = picked.ClampImageToMaxDimension(1024);
        var size = SKBitmap.DecodeBounds(sent.content.open());
        Assert.Equal(expected, $"{sent.name} {sent.mime} {size.Width}x{size.Height}");
    }

    private static byte[] Picture(int width, int height, SKEncodedImageFormat format)
    {
        using var picture = new SKBitmap(width, height);
        picture.Erase(SKColors.Teal);
        return picture.Encode(format, 80).ToArray();
    }

    private async Task<MenuWidgetMyAmbiances> OpenToolAsync()
    {
        await OpenAsAsync();
        MenuHomeViewAssets.Open(MenuHomeViewAssets.EViewType.MyAmbiances);
        // This ambiance comes from the server, so seeing it means that the list has arrived.
        await SeeAsync("Fin de journée");
        return await SeeAsync<MenuWidgetMyAmbiances>();
    }

    private async Task<PopupPlayAmbiance> PlayAsync(MenuWidgetMyAmbiances tool, string title)
    {
        // Focus tells whether it succeeded, so it is tried until the button can take it. Single
        // requires exactly one view with this title.
        await UntilAsync(() => tool._viewsParent.Children.Cast<AmbianceView>().Single(view => view.title == title)._playButton.Focus());
        PressKey(PhysicalKey.Enter);
        var player = await SeeAsync<PopupPlayAmbiance>();
        await UntilAsync(() => player._audioPlayer.audioSource.isPlaying && player._picture.Source != null);
        return player;
    }

    /// <summary>
    /// The compiler fills in the path of this source file, so the source tree must be present where
    /// the tests run.
    /// </summary>
    private static string FilesFolder([CallerFilePath] string self = "") => Path.Combine(Path.GetDirectoryName(self)!, "../Guides/Help/Files");

    private sealed class NoLoudspeaker : ISoundOutput
    {
        public void Open(SoundFill fill) => throw new InvalidOperationException("None");

        public void Close()
        {
        }
    }
}
