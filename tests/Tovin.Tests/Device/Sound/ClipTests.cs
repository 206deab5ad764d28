/*
 * Builds small WAV files in memory and checks that Clip turns them into samples between -1 and 1
 * or refuses them with a FormatException. Wave lays out the chunks for both tests, so a change to
 * their order or length also moves the places where the second test cuts the file.
 */
using System.Buffers.Binary;
using System.Text;

namespace Tovin.Tests.Device;

public class ClipTests
{
    /// <summary>
    /// Bytes are little-endian: "00 40" in 16 bits is 16384, and 16384 / 32768 = 0.5. Samples of 8
    /// bits have no sign and their middle is 80, so FF gives 127 / 128 = 0.99. Kind 3 holds floats.
    /// </summary>
    [Theory]
    [InlineData(1, 8, "00 80 FF", "-1 0 0.99")]
    [InlineData(1, 16, "00 80 00 00 00 40", "-1 0 0.5")]
    [InlineData(1, 24, "00 00 80 00 00 00 00 00 40", "-1 0 0.5")]
    [InlineData(1, 32, "00 00 00 80 00 00 00 40", "-1 0.5")]
    [InlineData(3, 32, "00 00 80 BF 00 00 00 3F", "-1 0.5")]
    [InlineData(0xFFFE, 16, "00 80 00 40", "-1 0.5")]
    [InlineData(1, 16, "00 80 00 40 00", "-1 0.5")] // cut in the middle of a sample
    public void Every_usual_way_to_store_a_sound_is_read(int kind, int bits, string data, string samples)
    {
        var clip = new Clip(Wave(kind, bits, data));

        Assert.Equal(samples, string.Join(' ', clip.samples.Select(sample => FormattableString.Invariant($"{sample:0.##}"))));
        Assert.Equal((1, 22050), (clip.channels, clip.rate));
    }

    [Fact]
    public void A_damaged_or_foreign_file_is_refused_and_a_recording_cut_short_is_played()
    {
        var whole = Wave(1, 16, "00 80 00 40");
        // The cut at 30 bytes falls inside the format chunk, whose content starts at byte 20.
        byte[][] refused = [[], "ID3 a song of another kind"u8.ToArray(), whole[..30], Wave(1, 12, "00 80"), Wave(2, 16, "00 80"), Wave(1, 16, "00 80", channels: 0)];
        Assert.All(refused, file => Assert.Throws<FormatException>(() => new Clip(file)));

        // The file ends with four bytes of length and four of sound. Without the last two bytes
        // one sample is left; without the last eight only the name of the chunk is, which gives an
        // empty clip and no exception.
        Assert.Equal([-1], new Clip(whole[..^2]).samples);
        Assert.Empty(new Clip(whole[..^8]).samples);
    }

    /// <summary>A file with a chunk of an odd length before the sound, as music programs write them.</summary>
    private static byte[] Wave(int kind, int bits, string data, int channels = 1)
    {
        var sound = Convert.FromHexString(data.Replace(" ", ""));
        var format = new byte[40];
        BinaryPrimitives.WriteUInt16LittleEndian(format, (ushort)kind);
        BinaryPrimitives.WriteUInt16LittleEndian(format.AsSpan(2), (ushort)channels);
        BinaryPrimitives.WriteInt32LittleEndian(format.AsSpan(4), 22050);
        BinaryPrimitives.WriteUInt16LittleEndian(format.AsSpan(14), (ushort)bits);
        format[24] = 1; // what an extensible format stands for
        // The 0 after LIST evens out its three bytes and is not counted in its length, so a reader
        // must skip it to find "data". The length behind RIFF stays 0, so Clip cannot rely on it.
        return [.. "RIFF\0\0\0\0WAVE"u8, .. Chunk("fmt ", format), .. Chunk("LIST", [1, 2, 3]), 0, .. Chunk("data", sound)];

        static byte[] Chunk(string name, byte[] content) => [.. Encoding.ASCII.GetBytes(name), .. BitConverter.GetBytes(content.Length), .. content];
    }
}
