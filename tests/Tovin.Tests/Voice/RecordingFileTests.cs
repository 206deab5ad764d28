/*
 * Checks the numeric work on clips: writing and reading WAV bytes, trimming silence, measuring
 * waveforms and spectra, and the level of the predefined sounds. Expected values are worked out by
 * hand, so a changed rounding, scale or header field shows up directly. The tests on files share
 * one temporary path, which xUnit's new instance for each test case keeps separate.
 */
using System.Runtime.InteropServices;
using Tovin.Voice;

namespace Tovin.Tests;

/// <summary>Clips as numbers: their files, their shaping and their pictures.</summary>
public sealed class RecordingFileTests : IDisposable
{
    private readonly string _file = Path.GetTempFileName();

    public static TheoryData<string> CalmSounds => [.. MenuWidgetMySounds.PredefinedSounds];

    public void Dispose() => File.Delete(_file);

    [Fact]
    public void Both_writers_make_the_same_plain_file_and_differ_only_in_rounding()
    {
        // Two frames of two channels make 8 data bytes, so the RIFF size is 36 + 8 = 44 (2C) and
        // the byte rate 8000 * 4 = 32000 (7D00). Scaling 0.5 by 32767 gives 16383.5, which one
        // writer rounds to 16384 and the other cuts to 16383; 1.5 and -1.5 are clamped to the
        // 16-bit limits. Reading divides by 32768, hence exactly 0.5 again.
        var clip = new Clip([0.5f, -1, 1.5f, -1.5f], 2, 8000);
        WavSerializer.Write(clip, _file);
        var (cached, recorded) = (File.ReadAllBytes(_file), RecordMic.AudioClipToWav(clip));

        Assert.Equal("524946462C00000057415645666D74201000000001000200401F0000007D0000040010006461746108000000", Convert.ToHexString(cached[..44]));
        Assert.Equal(cached[..44], recorded[..44]);
        Assert.Equal([16384, -32767, 32767, -32768], MemoryMarshal.Cast<byte, short>(cached.AsSpan(44)).ToArray());
        Assert.Equal([16383, -32767, 32767, -32768], MemoryMarshal.Cast<byte, short>(recorded.AsSpan(44)).ToArray());
        var read = WavSerializer.Read(_file);
        Assert.Equal((2, 8000, 2, 0.5f), (read.channels, read.rate, read.frames, read.samples[0]));
    }

    /// <summary>
    /// The whole file has 44 + 4 bytes: 43 breaks the header, 46 leaves half of the promised data,
    /// and 48 is complete but has its channel count at byte 22 set to 0.
    /// </summary>
    [Theory]
    [InlineData(43, 1)]
    [InlineData(46, 1)]
    [InlineData(48, 0)]
    public void A_file_that_is_cut_short_or_has_no_channel_is_refused(int length, byte channels)
    {
        var bytes = RecordMic.AudioClipToWav(new Clip([0, 0], 1, 8000));
        bytes[22] = channels;
        File.WriteAllBytes(_file, bytes[..length]);
        Assert.Throws<InvalidDataException>(() => WavSerializer.Read(_file));
    }

    /// <summary>
    /// Silence inside a clip stays. With two channels a frame is kept if either channel is audible,
    /// and a clip with nothing audible comes back whole.
    /// </summary>
    [Theory]
    [InlineData(1, new[] { 0, 0.5f, 0, -0.5f, 0 }, new[] { 0.5f, 0, -0.5f })]
    [InlineData(2, new[] { 0, 0, 0, 0.5f, 0.5f, 0, 0, 0 }, new[] { 0, 0.5f, 0.5f, 0 })]
    [InlineData(1, new[] { 0, 0.0001f }, new[] { 0, 0.0001f })]
    public void Silence_is_trimmed_by_whole_frames(int channels, float[] samples, float[] kept) =>
        Assert.Equal(kept, RecordMic.TrimSilence(new Clip(samples, channels, 8000), RecordMic.Audible).samples);

    /// <summary>
    /// The frames average to 0.5 and -0.25; each pair is a low and a high that include zero.
    /// </summary>
    [Fact]
    public void A_waveform_averages_the_channels_and_is_flat_after_a_short_clip() =>
        Assert.Equal([(0, 0.5f), (-0.25f, 0), (0, 0)], Waveform.Measure(new Clip([1, 0, -1, 0.5f], 2, 8000))[..3]);

    [Fact]
    public void The_spectrum_finds_a_tone()
    {
        var tone = new Clip([.. Enumerable.Range(0, 8192).Select(i => MathF.Sin(MathF.Tau * 1000 * i / 8192))], 1, 8192);
        var spectrum = Spectrum.Measure(tone, 0.5, 1024);
        // Index 250 for 1000 Hz means steps of 4 Hz, 1024 of which reach half the rate.
        Assert.Equal(250, Array.IndexOf(spectrum, spectrum.Max()));
        Assert.True(spectrum[260..].Concat(spectrum[..240]).Max() < spectrum[250] / 1000);
    }

    [Theory]
    [MemberData(nameof(CalmSounds))]
    public void A_calm_sound_comes_and_goes_softly_and_is_as_loud_as_the_others(string name)
    {
        var clip = MenuWidgetMySounds.Load(name);
        var edge = clip.rate / 20;
        Assert.InRange(clip.samples[..edge].Concat(clip.samples[^edge..]).Max(Math.Abs), 0, 0.002);
        Assert.InRange(RecordMic.MeasurePeak(clip), 0.1, 0.6);
        // Ten times the logarithm of the mean square is the loudness in decibels; -23 is a mean
        // square of about 0.005.
        Assert.InRange(10 * Math.Log10(clip.samples.Average(sample => sample * sample)), -24, -22);
    }
}
