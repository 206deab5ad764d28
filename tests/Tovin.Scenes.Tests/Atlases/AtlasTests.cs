/*
 * Checks how GxArrangedTexture loads, cuts up and refuses atlas files, most of them built in
 * memory. Words turns numbers into 16-bit values, Header puts size and format into an HXET chunk,
 * and Chunk adds tag, length and padding. The tests pass the joined bytes to Load and then look at
 * pixels, palette or sprites. Sheet is the well-formed sample that the cutting test and the damage
 * test share. The test runner makes a new instance for each test case, so _atlas carries nothing
 * from one to the next.
 */
using System.Text;
using Tovin.Scenes.Atlases;
using static Tovin.Scenes.Atlases.GxArrangedTexture;

namespace Tovin.Scenes.Tests.Atlases;

public class AtlasTests : SceneTest
{
    // 8 by 4 texels, each a shade of red that tells its place; sprite 1 stands upright, sprite 0 is turned.
    private static readonly byte[] Sheet =
    [
        .. Chunk(".REV", 1), .. Chunk("????", 1, 2, 3, 4, 5), .. Header(TexFormat.PLTT256, rows: 4, sprites: 2),
        .. Chunk("TLAP", Words([.. Enumerable.Range(0, 32)])),
        .. Chunk("LXET", [.. Enumerable.Range(0, 32).Select(index => (byte)index)]),
        .. Chunk("TRPS", Words(0x8002, 2, 1, 1, 3, 3, 3, 2, 8, 0, 6, 3)), .. Chunk("DIPS", Words(1, 0)),
    ];

    private readonly GxArrangedTexture _atlas = new();

    [Fact]
    public void SpritesAreCutOutUprightWithTheirBottomRowFirst()
    {
        Assert.True(_atlas.Load(Sheet));
        // The 32 texels are 8 columns by the header's 4 rows; the reported height of 16 does not
        // follow that row count.
        Assert.Equal((8u, 16u, 32), (_atlas.GetWidth(), _atlas.GetHeight(), _atlas.GetBitmapData()!.Length));
        // Palette word n has red n * 8, so r / 8 gives the texel's number back. The DIPS words 1,
        // 0 swap the records, which makes the rectangle from 1,1 to 3,3 sprite 1: its lower row
        // 17, 18 comes before 9, 10.
        Assert.Equal([17, 18, 9, 10], _atlas.BuildTexture(1, bReadable: true).GetPixels().Select(pixel => pixel.r / 8));
        // The turned sprite covers columns 6 and 7 of rows 0 to 2, and column 6 becomes its bottom
        // row: 6, 14, 22.
        Assert.Equal([6, 14, 22, 7, 15, 23], _atlas.BuildTexture(0, bReadable: true).GetPixels().Select(pixel => pixel.r / 8));
        Assert.Equal(new Color32(80, 0, 0), _atlas.BuildTextureArray()[1].Sample(new(0.9f, 0.9f)));
        Assert.Equal(10, _atlas.FindPaletteColor(_atlas.GetPixel(2, 1)));
        Assert.Throws<ArgumentOutOfRangeException>(() => _atlas.GetPixel(8, 0));
    }

    [Fact]
    public void APackagedFileIsLoadedByItsWholeName()
    {
        Assert.True(_atlas.Load("Atlases/one row.gx"));
        Assert.Equal(Enumerable.Range(0, 8).Select(blue => 0xFF000000 + (uint)blue), _atlas.GetBitmapData());
        Assert.False(_atlas.Load("Atlases/one row"));
    }

    /// <summary>
    /// Magenta turns to 0 in the paletted and the 24-bit case but stays in A8R8G8B8, which has its
    /// own alpha. The A3I5 byte 01 picks entry 1, which is not magenta, and is still transparent
    /// because its alpha bits are 0.
    /// </summary>
    [Theory]
    [InlineData(TexFormat.PLTT256, "0001", 0u, 0xFFF000F8u)]
    [InlineData(TexFormat.R8G8B8, "F800F8F700F8", 0u, 0xFFF800F7u)]
    [InlineData(TexFormat.A8R8G8B8, "F800F8FF01020304", 0xFFF800F8u, 0x04030201u)]
    [InlineData(TexFormat.A3I5, "0101", 0u, 0u)]
    public void TexelsAreDecodedAndMagentaIsTransparent(TexFormat format, string texels, uint first, uint second)
    {
        // 64 hex digits are 32 bytes, enough for one row of 8 texels at 4 bytes each, the widest
        // format tried.
        Assert.True(_atlas.Load([.. Header(format, rows: 1), .. Chunk("TLAP", Words(0x7C1F, 0x7C1E, 0)),
            .. Chunk("LXET", Convert.FromHexString(texels.PadRight(64, '0')))]));
        Assert.Equal((first, second, 4), (_atlas.GetPixel(0, 0), _atlas.GetPixel(1, 0), _atlas.GetPaletteColors()));
    }

    [Fact]
    public void AFileThatIsNoAtlasOrCannotFillItsSizeIsRefused()
    {
        byte[]?[] refused =
        [
            null, Chunk("????", 1), Header(TexFormat.NONE, rows: 1, width: 200), Header(TexFormat.DXT1, rows: 60_000, width: 12),
            [.. Header(TexFormat.A8R8G8B8, rows: 2), .. Chunk("LXET", new byte[32])],
        ];
        foreach (var file in refused)
        {
            // The atlas is filled anew before each load, so the check also shows that a refused
            // file leaves no earlier content valid.
            _atlas.Create(2, 2);
            Assert.False(_atlas.Load(file) || _atlas.IsValid());
        }
        Assert.False(_atlas.Load("Atlases/missing"));
        // A header without a texel chunk is accepted, and its 256 by 100 bitmap is all zero.
        Assert.True(_atlas.Load(Header(TexFormat.PLTT256, rows: 100, width: 5)));
        Assert.Equal(new uint[256 * 100], _atlas.GetBitmapData());
    }

    [Fact]
    public void ASmallFileCannotMultiplyItsBitmapIntoGigabytes()
    {
        // Each of the 100 records claims the whole 2048 by 2048 sheet. That is 16 MiB a sprite at
        // 4 bytes a texel, or about 1.6 GiB from some 1200 bytes of records, so the limit must
        // apply to the sum.
        var wholeAtlas = Words(2048, 2048, 0, 0, 2048, 2048);
        Assert.True(_atlas.Load([.. Header(TexFormat.NONE, rows: 2048, width: 8, sprites: 100),
            .. Chunk("TRPS", [.. Enumerable.Repeat(wholeAtlas, 100).SelectMany(sprite => sprite)])]));
        Assert.Throws<InvalidDataException>(_atlas.BuildTextureArray);
    }

    [Fact]
    public void DamagedFilesTakeLittleMemoryAndFailAsForeseen()
    {
        foreach (var file in Damage.Of(Sheet, 1500))
        {
            Damage.AssertModest(() =>
            {
                // Sprites are built only if Load accepts the file; a refusal and an
                // InvalidDataException both pass, other exceptions do not.
                var failure = Record.Exception(() => _ = _atlas.Load(file) && _atlas.BuildTextureArray().Length > 0);
                Assert.True(failure is null or InvalidDataException, failure?.ToString());
            });
        }
    }

    [Fact]
    public void ColoursArePackedInTheOrderOfTheirNames()
    {
        var color = new GxColor();
        // The bytes are alpha 40, blue 30, green 20, red 10. In the To names the first letter is
        // the lowest byte, so ToRGB888 gives 0x302010. For ToRGB555 each channel loses 3 bits: 2 +
        // (4 << 5) + (6 << 10) = 0x1882.
        color.InABGR8888(0x40302010);
        Assert.Equal((0x302010u, 0x102030u, 0x40302010u, 0x40102030u, 0x1882u),
            (color.ToRGB888(), color.ToBGR888(), color.ToRGBA8888(), color.ToBGRA8888(), color.ToRGB555()));
        color.InABGR1555(0x1882);
        Assert.Equal(new Color32(0x10, 0x20, 0x30, 0), color.GetColor32());
    }

    private static byte[] Words(params int[] values) => [.. values.SelectMany(value => BitConverter.GetBytes((ushort)value))];

    private static byte[] Header(TexFormat format, int rows, int sprites = 0, byte width = 0) =>
        Chunk("HXET", [width, 1, (byte)format, 0, .. Words(rows, sprites)]);

    /// <summary>
    /// The length counts the payload without its padding; -length &amp; 3 adds what is missing to a
    /// multiple of four, such as 2 bytes after 6.
    /// </summary>
    private static byte[] Chunk(string tag, params byte[] payload) =>
        [.. Encoding.ASCII.GetBytes(tag), .. BitConverter.GetBytes(payload.Length), .. payload, .. new byte[-payload.Length & 3]];
}
