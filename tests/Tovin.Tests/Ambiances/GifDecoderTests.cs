/*
 * Checks the GIF decoder from three sides: its pixels against those of ImageMagick, its behaviour
 * on damaged data, and its limits on size and number of frames. Convert runs ImageMagick's command
 * to make the test files and the expected pixels, and GetPixels turns decoded frames into
 * comparable bytes. A last test decodes the packaged animations and loads the packaged sounds to
 * check that they loop smoothly. The command "convert" must be installed.
 */
using System.Diagnostics;
using Avalonia;
using Avalonia.Headless.XUnit;
using Avalonia.Media.Imaging;
using Tovin.Ambiances;

namespace Tovin.Tests;

/// <summary>The decoder agrees with ImageMagick, and no file takes it beyond its limits.</summary>
public sealed class GifDecoderTests
{
    /// <summary>
    /// Three small pictures at different places on a canvas of 40 by 30, so each frame covers only
    /// part of it and the decoder must keep or restore the rest.
    /// </summary>
    private const string Patches = "( -size 12x9 plasma: -repage 40x30+5+4 ) ( -size 9x12 plasma: -repage 40x30+12+8 ) ( -size 4x4 xc:red -repage 40x30+30+2 )";
    /// <summary>
    /// Circles on transparent ground, which show whether earlier frames shine through as the
    /// disposal method demands.
    /// </summary>
    private const string Dots = "-size 40x30 ( xc:none -fill red -draw circle_9,9_9,16 ) ( xc:none -fill lime -draw circle_16,14_16,22 ) ( xc:none -fill blue -draw circle_30,20_30,26 )";

    [AvaloniaTheory]
    [InlineData("-size 300x211 xc: +noise Random -colors 256")] // fills the table of codes many times
    [InlineData("-size 400x400 xc:teal")] // each code is the newest
    [InlineData("-size 33x37 plasma: -size 33x2 plasma: -size 33x5 plasma: -interlace GIF")]
    [InlineData("-dispose None " + Dots)]
    [InlineData("-dispose Background " + Dots + " -trim")]
    [InlineData("-size 40x30 xc:navy " + Patches)]
    [InlineData("-size 40x30 -dispose None xc:navy -dispose Previous " + Patches)]
    [InlineData("-size 40x30 xc:navy " + Patches + " -remap netscape: -duplicate 100,1-3")]
    public void The_frames_are_those_of_ImageMagick(string recipe)
    {
        var file = Convert([], $"-seed 1 {recipe} gif:-");
        // ImageMagick merges the partial frames into whole ones, puts them on opaque black and
        // writes plain bytes, four for each pixel. The decoder's frames, one after the other, must
        // give the same bytes.
        var expected = Convert(file, "gif:- -coalesce -background black -alpha background -depth 8 bgra:-");

        // Guards against a conversion that yields nothing, since two empty results would agree.
        Assert.NotEmpty(expected);
        Assert.Equal(expected, GifDecoder.Decode(file).SelectMany(frame => GetPixels(frame.texture)).ToArray());
    }

    [AvaloniaFact]
    public void A_damaged_file_is_read_or_refused_and_nothing_else()
    {
        var (file, luck) = (Convert([], $"-seed 1 -size 40x30 -dispose Previous xc:navy {Patches} -colors 8 -interlace GIF gif:-"), new Random(3));
        var refused = 0;
        // The first rounds cut the file to 0, 1, 2 and so on bytes. Once each shorter length has
        // been tried, the rounds keep the full length and overwrite three bytes at random. The
        // fixed seed makes a failure repeatable.
        for (var round = 0; round < 900; round++)
        {
            // The range makes a new array, so damage does not add up from round to round.
            var damaged = file[..(round < file.Length ? round : file.Length)];
            // Starts at byte 10, behind the signature and the size of the canvas, so that the
            // damage reaches the contents instead of ending at the first check.
            for (var count = 0; round >= file.Length && count < 3; count++)
                damaged[luck.Next(10, file.Length)] = (byte)luck.Next(256);
            var error = Record.Exception(() => GifDecoder.Decode(damaged).ForEach(frame => frame.texture.Dispose()));
            Assert.True(error is null or FormatException, error?.ToString());
            refused += error == null ? 0 : 1;
        }
        // A decoder that refused everything or accepted everything would pass the loop above, so
        // both must happen often enough.
        Assert.InRange(refused, 100, 890);
    }

    /// <summary>
    /// Too many images are cut off without an error: 40 of 2048 by 2048 end at 16 frames, which at
    /// four bytes a pixel are 256 MiB. A canvas wider by one pixel is refused, and a file without
    /// images gives an empty list.
    /// </summary>
    [AvaloniaTheory]
    [InlineData(1, 1, 0, 0)]
    [InlineData(2048, 2048, 40, 16)]
    [InlineData(1, 1, 30_000, GifDecoder.MAX_FRAMES)]
    [InlineData(2049, 2048, 1, null)]
    [InlineData(65535, 65535, 1, null)]
    public void An_enormous_file_ends_at_the_limits(int width, int height, int images, int? expected)
    {
        byte[] image = [0x2C, 0, 0, 0, 0, 1, 0, 1, 0, 0, 2, 2, 0x44, 1, 0];
        byte[] file =
        [
            .. "GIF89a"u8, (byte)width, (byte)(width >> 8), (byte)height, (byte)(height >> 8), 0x80, 0, 0, 9, 9, 9, 0, 0, 0,
            0x21, 0xF9, 4, 0, 7, 0, 0, 0, .. Enumerable.Repeat(image, images).SelectMany(bytes => bytes),
        ];
        if (expected == null)
        {
            Assert.Contains("Unsupported size", Assert.Throws<FormatException>(() => GifDecoder.Decode(file)).Message);
            return;
        }
        var frames = GifDecoder.Decode(file);
        frames.ForEach(frame => frame.texture.Dispose());
        // The one control block gives a delay of 7 hundredths and counts for the first image
        // alone; the later ones have none and get 0.1 seconds.
        Assert.Equal(Enumerable.Range(0, expected.Value).Select(place => place == 0 ? 0.07f : 0.1f), frames.Select(frame => frame.delaySec));
    }

    [AvaloniaFact]
    public void What_is_built_in_loops_without_a_seam_and_never_flashes()
    {
        foreach (var asset in AmbianceCatalog.packaged.libraryAssets)
        {
            var file = PackagedFiles.Read("Ambiances/" + asset.file);
            if (asset.kind == AmbianceAsset.Kind.Sound)
            {
                var clip = new Clip(file);
                Assert.Equal(30, clip.length, 0.03);
                Assert.InRange(clip.samples.Max(Math.Abs), 0.1, 0.8);
                // The first and last 50 samples are nearly silent, so the jump from end to start
                // cannot click.
                Assert.InRange(clip.samples[..50].Concat(clip.samples[^50..]).Max(Math.Abs), 0, 0.005);
                continue;
            }
            var frames = GifDecoder.Decode(file);
            Assert.Equal(10, frames.Sum(frame => frame.delaySec), 0.01);
            // Looks at one byte in 61 to save time. As 61 leaves a remainder of 1 when divided by
            // 4, the samples pass through all four channels.
            var pixels = frames.ConvertAll(frame => GetPixels(frame.texture)).ConvertAll(all => Enumerable.Range(0, all.Length / 61).Select(i => all[i * 61]).ToArray());
            // The average change from each frame to the next; the modulo pairs the last frame with
            // the first, so the final entry is the seam.
            var steps = pixels.Select((frame, place) => frame.Zip(pixels[(place + 1) % pixels.Count], (one, next) => Math.Abs(one - next)).Average()).ToList();
            // Something has to move, but on average by no more than 1 of 255 from one frame to the
            // next, which rules out flashes.
            Assert.InRange(steps.Max(), 0.001, 1);
            // The seam may be at most a fifth larger than the largest step elsewhere.
            Assert.InRange(steps[^1], 0, steps[..^1].Max() * 1.2);
        }
    }

    /// <summary>
    /// Disposes the picture, so it can be called only once for each frame.
    /// </summary>
    private static byte[] GetPixels(Bitmap picture)
    {
        using var owned = picture;
        var size = picture.PixelSize;
        // The array is pinned because its bare address is passed on, and the garbage collector
        // must not move it meanwhile.
        var pixels = GC.AllocateArray<byte>(size.Width * size.Height * 4, pinned: true);
        picture.CopyPixels(new PixelRect(size), System.Runtime.InteropServices.Marshal.UnsafeAddrOfPinnedArrayElement(pixels, 0), pixels.Length, size.Width * 4);
        return pixels;
    }

    /// <summary>In the arguments "_" stands for a space.</summary>
    private static byte[] Convert(byte[] input, string arguments)
    {
        using var process = Process.Start(new ProcessStartInfo("convert", arguments.Split(' ').Select(argument => argument.Replace('_', ' ')))
        {
            RedirectStandardInput = true,
            RedirectStandardOutput = true,
            Environment = { ["MAGICK_THREAD_LIMIT"] = "1" },
        })!;
        process.StandardInput.BaseStream.Write(input);
        // Closing the input tells the command that the file is complete; without it, the command
        // would wait for more and the reading below would never end.
        process.StandardInput.Close();
        using var output = new MemoryStream();
        process.StandardOutput.BaseStream.CopyTo(output);
        return output.ToArray();
    }
}
