/*
 * Checks the byte layout, the reading past the end and the growth of BinaryStream. Writing and
 * reading share one position, so each test seeks before it reads back.
 */
using Tovin.Toolbox.Binary;
using static Tovin.Toolbox.Binary.BinaryStream;

namespace Tovin.Toolbox.Tests.Binary;

public class BinaryStreamTests
{
    [Theory]
    [InlineData(0u)]
    [InlineData(3u)]
    [InlineData(2048u)]
    public void ValuesAreLittleEndianAndComeBackWhateverRoomThereWas(uint capacity)
    {
        // Capacities 0 and 3 force the buffer to grow in the middle of writing; the bytes must be
        // the same.
        var stream = new BinaryStream(capacity);
        stream.WriteU32(0x12345678);
        stream.WriteU64(0x0102030405060708);
        stream.WriteString("abc");
        stream.WriteString8("é");
        stream.WriteBuffer([9], LenMode.SIZE32);
        stream.WriteBool(true);
        // The length before "abc" takes two bytes, the one before "é" a single byte that counts
        // UTF-8 bytes, not characters.
        Assert.Equal("78563412" + "0807060504030201" + "0300616263" + "02C3A9" + "0100000009" + "01",
            Convert.ToHexString(stream.GetData(), 0, (int)stream.GetSize()));

        // Seek returns the old position minus the new one: 26 - 0 here, and 20 - 24 = -4 below.
        // From END it counts backwards.
        Assert.Equal(26, stream.Seek(0, SeekMode.BEGIN));
        Assert.Equal((0x12345678u, 0x0102030405060708ul, "abc", "é"), (stream.ReadU32(), stream.ReadU64(), stream.ReadString(), stream.ReadString8()));
        Assert.Equal(-4, stream.Seek(4, SeekMode.CURRENT));
        Assert.Equal(9, stream.ReadU8());
        stream.Seek(1, SeekMode.END);
        Assert.True(stream.ReadBool());
    }

    [Fact]
    public void WhatIsMissingReadsAsZerosButNeverAsGigabytes()
    {
        var stream = new BinaryStream([1, 2, 3]);
        Assert.Equal(0x030201u, stream.ReadU32());
        Assert.True(stream.IsEof());
        stream.Seek(2, SeekMode.END);
        Assert.Equal([2, 3, 0, 0], stream.ReadBytes(4));
        stream.Seek(1, SeekMode.CURRENT);
        Assert.ThrowsAny<ArgumentException>(() => stream.ReadBytes(1));
        // The prefix claims over four billion bytes, but the result is the one byte present plus
        // at most MaxPadding zeros.
        Assert.Equal(1 + (int)MaxPadding, new BinaryStream([255, 255, 255, 255, 7]).ReadBuffer(LenMode.SIZE32).Length);
    }

    [Fact]
    public void AWriteGrowsTheBufferOrIsRefusedWhole()
    {
        var stream = new BinaryStream();
        stream.WriteBytes(new byte[2049]);
        Assert.Equal((2049u, 4096u), (stream.GetSize(), stream.GetAllocated()));
        // One length byte reaches only to 255. The refusal comes before the prefix is written, so
        // the size stays 2049.
        Assert.Throws<ArgumentException>(() => stream.WriteBuffer(new byte[256], LenMode.SIZE8));
        Assert.Equal(2049u, stream.GetSize());
        stream.Seek(10_000, SeekMode.BEGIN);
        stream.WriteU8(1);
        Assert.Equal(10_001u, stream.GetSize());
        // Seeking before the start is accepted; only the write there throws.
        stream.Seek(-1, SeekMode.BEGIN);
        Assert.ThrowsAny<ArgumentException>(() => stream.WriteU8(1));
    }
}
