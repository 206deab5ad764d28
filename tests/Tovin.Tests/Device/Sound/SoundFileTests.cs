/*
 * Compares sounds that are decoded piece by piece from a file with the same sounds decoded whole
 * in memory, and checks the outlines that are kept for them. The tests write their bytes into a
 * temporary folder, open them as a SoundFile and read them through its frames or, with Hear,
 * through a Run. Decoding goes on beside the reader, so a piece that is not there yet is waited
 * for and not taken for the end.
 */
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Tovin.Voice;
using Run = Tovin.Device.Voice;

namespace Tovin.Tests.Device;

/// <summary>Files that are decoded while they play.</summary>
public sealed class SoundFileTests : IDisposable
{
    /// <summary>
    /// The longest wait for the decoder. After it SpinUntil returns false and the assertion around
    /// it fails.
    /// </summary>
    private static readonly TimeSpan Patience = TimeSpan.FromSeconds(20);

    private readonly string _folder = Directory.CreateTempSubdirectory().FullName;

    public void Dispose() => Directory.Delete(_folder, recursive: true);

    [Theory]
    [InlineData("Sounds/alert.wav", 0)]
    [InlineData("Sounds/alert.wav", 0.2)]
    [InlineData("Sounds/calm-bowl.mp3", 0)]
    public void A_file_sounds_as_it_does_in_memory_in_every_round_of_a_loop(string name, double start)
    {
        var (clip, file) = (new Clip(PackagedFiles.Read(name)), new SoundFile(Write("sound", PackagedFiles.Read(name))));

        foreach (var loop in new[] { true, false })
        {
            // Two and a half rounds are asked for. With a loop the wanted length ends the hearing,
            // without one the end of the sound does.
            var (expected, heard) = (Hear(clip, start, 2.5 * clip.length, loop), Hear(file, start, 2.5 * clip.length, loop));
            // The lengths are compared first because Zip stops at the shorter of the two without a
            // word.
            Assert.Equal(expected.Length, heard.Length);
            Assert.InRange(expected.Zip(heard, (one, other) => Math.Abs(one - other)).Max(), 0, 0.001);
            Assert.Equal(clip.length, file.length, 3);
        }
    }

    [Fact]
    public void An_MP3_of_three_quarters_of_an_hour_plays_from_any_place_to_its_end()
    {
        // 37500 frames of 0.072 s make 2700 s, the length expected below.
        byte[] frame = [0xFF, 0xE3, 0x18, 0xC0, .. new byte[68]]; // 72 ms of silence
        var file = new SoundFile(Write("long.mp3", [.. Enumerable.Repeat(frame, 37500).SelectMany(bytes => bytes)]));

        var frames = ((ISound)file).Open(0, loop: false);
        // The length is waited for, as it need not be known at once after opening.
        Assert.True(SpinWait.SpinUntil(() => file.length == 2700, Patience));
        frames.Close();
        // Ten seconds are asked for, but only 2700 - 2698.5 = 1.5 are left. Two samples belong to
        // each moment, hence the division by 2.
        Assert.Equal(1.5, Hear(file, 2698.5, 10, loop: false).Length / 2.0 / ISoundOutput.Rate, 0.1);
    }

    [Theory]
    [InlineData("Sounds/alert.wav")]
    [InlineData("Sounds/calm-bowl.mp3")]
    [InlineData("tone.m4a")]
    public void A_loop_goes_on_from_its_very_end_and_without_its_file(string name)
    {
        var file = new SoundFile(Write("sound", name.StartsWith("Sounds") ? PackagedFiles.Read(name) : File.ReadAllBytes(PathOf(name))));
        using var decoder = SoundFile.Decode(file.path);
        var all = decoder.frames;
        // Opening one frame behind the end means that even the first piece comes from the second
        // round.
        var frames = ((ISound)file).Open(all + 1, loop: true);
        // Places count on through the rounds and do not return to 0, so 4 * all lies four rounds
        // from the start.
        for (var at = all + 1; at < 4 * all; at += 1000)
        {
            Assert.True(SpinWait.SpinUntil(() => frames.Has(at, at + 1000), Patience));
            Assert.False(frames.IsOver(at));
            // From the second piece on the file is gone from its folder. Deleting it again does
            // nothing.
            File.Delete(file.path);
        }
        frames.Close();
    }

    [Fact]
    public void A_damaged_file_is_never_louder_than_a_sound_can_be()
    {
        float[] samples = [float.NaN, 0.5f, 1e30f, float.NegativeInfinity];
        // Floats of 32 bits, one channel, 8000 a second. The 16 at the end is the length of the
        // four samples in bytes.
        byte[] header = [.. "RIFF    WAVEfmt "u8, 16, 0, 0, 0, 3, 0, 1, 0, 64, 31, 0, 0, 0, 125, 0, 0, 4, 0, 32, 0, .. "data"u8, 16, 0, 0, 0];
        Assert.Equal([0, 0.5f, 1, -1], new Clip([.. header, .. MemoryMarshal.AsBytes<float>(samples)]).samples);
    }

    [Fact]
    public void An_MP3_that_was_cut_short_has_nothing_behind_its_end()
    {
        byte[] frame = [0xFF, 0xE3, 0x18, 0xC0, .. new byte[68]];
        // The first frame promises 500 frames, so 500 × 0.072 = 36 s, but only 100 silent ones
        // follow, about 7 s. It keeps the length of 72 bytes that the others have.
        byte[] promise = [.. frame[..13], .. "Xing"u8, 0, 0, 0, 1, 0, 0, 1, 0xF4, .. new byte[47]]; // 500 frames
        var path = Write("short.mp3", [.. promise, .. Enumerable.Repeat(frame, 100).SelectMany(bytes => bytes)]);

        using var whole = SoundFile.Decode(path);
        // The start at 25 s lies within the promised length but behind the sound that is there, so
        // the first Read must give 0.
        using var rest = SoundFile.Decode(path, 25);
        Assert.Equal(36, (double)whole.frames / whole.rate, 0.1);
        Assert.Equal(0, rest.Read(rest.MakePiece()));
    }

    [Fact]
    public async Task An_outline_that_cannot_be_kept_is_shown_all_the_same()
    {
        var path = Write("sound", PackagedFiles.Read("Sounds/alert.wav"));
        // A folder in the place of the outline's file makes it impossible to write there.
        Directory.CreateDirectory(Waveform.PathOf(path));
        Assert.NotNull(await Waveform.OfFileAsync(path, TestContext.Current.CancellationToken));
    }

    [Fact]
    public async Task The_outline_of_a_file_is_made_once_and_again_when_it_is_damaged_or_older()
    {
        var (sound, path) = (PackagedFiles.Read("Sounds/alert.wav"), Write("sound", PackagedFiles.Read("Sounds/alert.wav")));
        var outline = Waveform.Measure(new Clip(sound));

        Assert.Equal(outline, await Waveform.OfFileAsync(path, TestContext.Current.CancellationToken));
        File.WriteAllBytes(path, [1]);
        // The sound is now unreadable but dated before its outline, so the kept outline must still
        // be given.
        File.SetLastWriteTimeUtc(path, DateTime.UtcNow.AddMinutes(-1));
        AssertAlike(await Waveform.OfFileAsync(path, TestContext.Current.CancellationToken));
        // Now the sound is newer than the outline and has to be measured again, which gives null
        // for its single byte.
        File.SetLastWriteTimeUtc(path, DateTime.UtcNow.AddMinutes(1));
        Assert.Null(await Waveform.OfFileAsync(path, TestContext.Current.CancellationToken));
        Write("sound", sound);
        File.WriteAllBytes(Waveform.PathOf(path), [1]);
        AssertAlike(await Waveform.OfFileAsync(path, TestContext.Current.CancellationToken));

        // A kept outline may differ a little from the measured one, by 0.01 for low and high
        // together.
        void AssertAlike((float Low, float High)[]? kept) =>
            Assert.All(outline.Zip(kept!), pair => Assert.InRange(Math.Abs(pair.First.Low - pair.Second.Low) + Math.Abs(pair.First.High - pair.Second.High), 0, 0.01));
    }

    /// <summary>
    /// The compiler fills in the path of this source file. The first ".." takes away its name and
    /// the other two lead up to the test project, so moving this file to another depth breaks the
    /// path.
    /// </summary>
    private static string PathOf(string name, [CallerFilePath] string thisFile = "") =>
        Path.GetFullPath(Path.Combine(thisFile, "../../../Guides/Help/Files", name));

    /// <summary>
    /// Collects what a Run mixes, in stereo blocks of 480 frames. A block during which the time
    /// stood still is dropped, since nothing was decoded for it. The block in which the sound ends
    /// is kept whole, so the result can close with some silence or be up to a block longer than
    /// asked.
    /// </summary>
    private static float[] Hear(ISound sound, double start, double seconds, bool loop)
    {
        var (run, heard, block, isOver) = (new Run(sound, start, loop, _ => { }) { gain = 1 }, new List<float>(), new float[960], false);
        while (!isOver && heard.Count < seconds * 2 * ISoundOutput.Rate)
        {
            var before = run.time;
            // The run mixes into what is already there, so the former block must be wiped first.
            Array.Clear(block);
            isOver = !run.MixInto(block, paused: false);
            if (isOver || run.time != before)
                heard.AddRange(block);
            else
                Thread.Yield(); // the next piece is still being decoded
        }
        run.Leave();
        return [.. heard];
    }

    private string Write(string name, byte[] bytes)
    {
        var path = Path.Combine(_folder, name);
        File.WriteAllBytes(path, bytes);
        return path;
    }
}
