/*
 * Tests the help video popup and the decoder behind it with real files and real decoding.
 * OpenVideoAsync signs in, starts a looping ambiance and opens the video of the home screen's
 * article; the tests then watch the sound, the picture and the microphone hold. IVideo.open is a
 * static hook that some tests replace to feed in other or shortened files, and it is put back
 * after each test. The last tests decode files directly, without the popup.
 */
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Avalonia;
using Avalonia.Controls;
using Avalonia.Headless.XUnit;
using Avalonia.Input;
using Avalonia.Media.Imaging;
using Tovin.Guides;

namespace Tovin.Tests;

/// <summary>Videos play through the system's real video library, which keeps real time.</summary>
public sealed class HelpVideoTests : ProgramTest
{
    /// <summary>
    /// Kept from before a test replaces the hook; the replacements call it to do the real opening.
    /// </summary>
    private readonly Func<byte[], CancellationToken, Task<IVideo>> _open = IVideo.open;
    private readonly Source _ambiance = new() { clip = new Clip(new float[1000], 1, 1000), loop = true };

    /// <summary>
    /// Looked up anew at each use: null while the video is paused, at rest or closed.
    /// </summary>
    private static Source? videoSound => SoundService.instance.playing.FirstOrDefault(source => source.channel == AudioVolumes.Channel.Voice);

    public override ValueTask DisposeAsync()
    {
        IVideo.open = _open;
        return base.DisposeAsync();
    }

    /// <summary>
    /// Larger pictures shrink in proportion: 3840 by 2160 divided by 2.4 gives 1600 by 900. Smaller
    /// ones keep their size, and an unknown size of 0 by 0 gets 740 by 1600.
    /// </summary>
    [Theory]
    [InlineData(0, 0, 740, 1600)]
    [InlineData(3840, 2160, 1600, 900)]
    [InlineData(480, 800, 480, 800)]
    public void A_picture_is_never_larger_than_a_window_needs(int width, int height, int shownWidth, int shownHeight) =>
        Assert.Equal(new PixelSize(shownWidth, shownHeight), IVideo.PictureSize(width, height));

    [AvaloniaFact]
    public async Task It_plays_with_sound_and_rests_with_the_window_while_the_ambiance_waits()
    {
        await OpenVideoAsync();
        await UntilAsync(() => videoSound != null);
        Assert.Equal(30, videoSound!.clip!.length, 0.5);
        // A sample above 0.05 shows that sound was decoded, and not just a silent clip of the
        // right length.
        Assert.Contains(((Clip)videoSound.clip).samples, sample => sample > 0.05);
        Assert.False(_ambiance.isPlaying);

        window.WindowState = WindowState.Minimized;
        Assert.Null(videoSound);
        window.WindowState = WindowState.Normal;
        Assert.NotNull(videoSound);

        await PressAsync("PopupHelpVideo_Pause");
        window.WindowState = WindowState.Minimized;
        window.WindowState = WindowState.Normal;
        // A video paused by its user stays paused when the window returns, unlike one that only
        // rested with it. The microphone stays held even without sound.
        Assert.Equal((null, true), (videoSound, MicrophoneHold.isHeld));
        await PressAsync("PopupHelpVideo_Restart");
        await UntilAsync(() => videoSound != null);

        PressKey(PhysicalKey.Escape);
        Assert.Equal((null, true), (videoSound, _ambiance.isPlaying));
        // Closing the video gives the ambiance back, which holds the microphone in its turn, so it
        // must stop before the hold can end.
        _ambiance.Stop();
        Assert.False(MicrophoneHold.isHeld);
    }

    [AvaloniaFact]
    public async Task A_silent_one_plays_too_and_again_after_its_end()
    {
        var ends = 0;
        // Set before the popup opens, as the hook is called while it loads. The downloaded bytes
        // are ignored in favour of a local file without sound.
        IVideo.open = async (_, cancellation) =>
        {
            var video = await _open(File.ReadAllBytes(PathOf("red.mp4")), cancellation);
            video.onEnded += () => ends++;
            return video;
        };
        var popup = await OpenVideoAsync();
        await UntilAsync(() => ends == 1);
        using (var picture = ((WriteableBitmap)popup._videoImage.Source!).Lock())
        {
            // Row 49, column 65 is the last pixel of a 66 by 50 picture, at 4 bytes each. RowBytes
            // is used because rows may be padded. Byte 2 is red and byte 0 blue.
            var lastPixel = picture.Address + 49 * picture.RowBytes + 65 * 4;
            Assert.Equal(new PixelSize(66, 50), picture.Size);
            Assert.True(Marshal.ReadByte(lastPixel, 2) > 200 && Marshal.ReadByte(lastPixel) < 50, "It is red up to its corner");
        }
        await PressAsync("PopupHelpVideo_Play");
        await UntilAsync(() => ends == 2);
    }

    [AvaloniaTheory]
    [InlineData("no answer")]
    [InlineData("refused")]
    [InlineData("cut short")]
    [InlineData("cut in the middle")]
    [InlineData("playlist")]
    public async Task A_video_that_cannot_be_played_offers_the_browser(string fault)
    {
        // The fault must be in place before the video is opened. The cast to object only gives the
        // arms of the switch a common type.
        _ = fault switch
        {
            "no answer" => server.Hold("GET /aide"),
            "refused" => server.Refuse("GET /aide"),
            "playlist" => server.Answer("GET /aide", $"#EXTM3U\n{PathOf("red.mp4")}\n"),
            "cut in the middle" => IVideo.open = (file, cancellation) => _open(file[..(file.Length / 2)], cancellation),
            _ => (object)(IVideo.open = (file, cancellation) => _open(file[..12_000], cancellation)),
        };
        await OpenVideoAsync();
        // A server that never answers shows the error only after a time limit, which 25 seconds
        // exceed.
        if (fault == "no answer")
            await PassAsync(TimeSpan.FromSeconds(25));
        await UntilAsync(() => Sees("PopupHelpVideo_Error"));
        // A video that fails must not leave the ambiance silent.
        Assert.True(_ambiance.isPlaying);
        PressKey(PhysicalKey.Enter);
        Assert.Equal("/aide/accueil/decouvrir-tovin", Assert.Single(opened).AbsolutePath);
    }

    [AvaloniaTheory]
    [InlineData("pattern.webm")]
    [InlineData("live.webm")] // does not tell its length
    public async Task A_WebM_video_opens_only_when_it_is_whole(string name)
    {
        var file = File.ReadAllBytes(PathOf(name));
        using (var whole = await _open(file, default))
            Assert.Equal(new PixelSize(66, 50), whole.picture.PixelSize);
        // Cut after 42 bytes, in the middle and one byte before the end: even the smallest loss
        // must be refused, also in the file that does not tell its length.
        foreach (var kept in new[] { 42, file.Length / 2, file.Length - 1 })
            await Assert.ThrowsAsync<FormatException>(() => _open(file[..kept], default));
    }

    [AvaloniaTheory]
    [InlineData("tone.m4a")]
    [InlineData("tone.aac")]
    public void The_same_library_decodes_an_ambiance_in_AAC_from_any_place(string name)
    {
        // The second argument is where decoding begins or ends in this one-second file; either way
        // half a second is left.
        using var second = SoundFile.Decode(PathOf(name), 0.5);
        Assert.Equal(0.5, new Clip(second).length, 0.1);
        using var decoder = SoundFile.Decode(PathOf(name));
        Assert.Equal(1, (double)decoder.frames / decoder.rate, 0.2);
        var clip = new Clip(decoder);
        Assert.Equal(1, clip.length, 0.1);
        // Counts how often the first channel rises through 0.05, comparing each sample with the
        // one a frame earlier. A tone does so once per wave, so a wrong rate or mixed channels
        // would change the count.
        var rises = clip.samples.Where((sample, i) => i >= clip.channels && i % clip.channels == 0 && sample >= 0.05 && clip.samples[i - clip.channels] < 0.05);
        Assert.InRange(rises.Count(), 420, 450); // 440 a second
    }

    /// <summary>
    /// The compiler fills in the path of this source file; ".." takes off its name, which leads to
    /// the Files folder beside it.
    /// </summary>
    private static string PathOf(string name, [CallerFilePath] string thisFile = "") => Path.GetFullPath(Path.Combine(thisFile, "../Files", name));

    private async Task<PopupHelpVideo> OpenVideoAsync()
    {
        await OpenAsAsync();
        // The ambiance must already play, or the tests could not see it wait and come back.
        _ambiance.Play();
        (await app.helpTopics.FetchAsync("MenuHome", default))!.Open();
        return await SeeAsync<PopupHelpVideo>();
    }
}
