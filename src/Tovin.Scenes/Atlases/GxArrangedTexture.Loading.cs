using Tovin.Toolbox.Binary;
using Tovin.Toolbox.Global;

namespace Tovin.Scenes.Atlases;

public sealed partial class GxArrangedTexture
{
    /// <summary>The tags of a file's chunks: four letters each, stored in reverse.</summary>
    public enum TextureChunk : uint
    {
        FILE = 0x46494C45,
        VERSION = 0x5645522E,
        HEADER = 0x54455848,
        TEXELS = 0x5445584C,
        PALETTE = 0x50414C54,
        SPRITES = 0x53505254,
        SPRITEIDS = 0x53504944,
        INDEXES = 0x49445853,
    }

    /// <summary>Of these, <see cref="PLTT256"/>, <see cref="R8G8B8"/> and <see cref="A8R8G8B8"/> are decoded; the others leave the bitmap blank.</summary>
    public enum TexFormat : byte
    {
        NONE, A3I5, PLTT4, PLTT16, PLTT256, COMP4x4, A5I3, DIRECT, R5G6B5, R8G8B8, A1R5G5B5, A4R4G4B4, A8R8G8B8,
        DXT1, DXT2, DXT3, DXT4, DXT5, PVRTC2, PVRTC4, PNG, JPG,
    }

    // 8 shifted further does not fit into the size.
    private const int MaxSizeShift = 28;

    // A bitmap that stays blank may be this large, whatever the file holds.
    private const long MaxBlankPixels = 2048 * 2048;

    /// <summary>Loads a packaged file.</summary>
    public bool Load(string sPath) => Load(GlobalTools.LoadBinaryFile(sPath, ""));

    /// <summary>False without data, for an unknown chunk before the version, and for a size that the texels cannot fill.</summary>
    /// <exception cref="InvalidDataException">A sprite's slot or a texel's colour does not exist.</exception>
    public bool Load(byte[]? pData)
    {
        Destroy();
        if (pData is null || ReadChunks(new BinaryStream(pData)) is not { } payloads)
            return false;

        if (payloads.TryGetValue(TextureChunk.PALETTE, out var palette))
            m_colorArray = ReadPalette(new BinaryStream(palette));
        if (!TryReadBitmap(payloads.GetValueOrDefault(TextureChunk.TEXELS)))
            return false;
        if (payloads.TryGetValue(TextureChunk.SPRITES, out var sprites))
            m_spriteArray = ReadSprites(sprites, payloads.GetValueOrDefault(TextureChunk.SPRITEIDS));
        return m_bIsLoaded = true;
    }

    private static GxColor[] ReadPalette(BinaryStream palette)
    {
        var colors = new GxColor[palette.GetSize() / 2];
        for (var i = 0; i < colors.Length; i++)
            (colors[i] = new GxColor()).InBGR555(palette.ReadU16());
        return colors;
    }

    /// <summary>Fills a short payload up at once, with one line in the log and not one for each byte.</summary>
    private static BinaryStream Padded(byte[] payload, uint length) => new(new BinaryStream(payload).ReadBytes(length));

    private Dictionary<TextureChunk, byte[]>? ReadChunks(BinaryStream file)
    {
        var payloads = new Dictionary<TextureChunk, byte[]>();
        var hasVersion = false;
        while (!file.IsEof())
        {
            var tag = (TextureChunk)file.ReadU32();
            var length = file.IsEof() ? 0 : (uint)Math.Min(file.ReadU32() + 3L, uint.MaxValue) & ~3u;
            hasVersion |= tag == TextureChunk.VERSION;
            switch (tag)
            {
                case TextureChunk.HEADER:
                    if (!TryReadHeader(file))
                        return null;
                    break;
                case TextureChunk.PALETTE or TextureChunk.SPRITES or TextureChunk.SPRITEIDS:
                    payloads[tag] = file.ReadBytes(length);
                    break;
                case TextureChunk.TEXELS:
                    payloads[tag] = file.ReadBytes(Present(length));
                    break;
                case var _ when hasVersion || Enum.IsDefined(tag):
                    file.Seek((int)Present(length), BinaryStream.SeekMode.CURRENT);
                    break;
                default:
                    return null;
            }
        }
        return payloads;

        uint Present(uint length) => Math.Min(length, file.GetSize() - file.GetOffset());
    }

    private bool TryReadHeader(BinaryStream file)
    {
        var (widthShift, heightShift) = (file.ReadU8(), file.ReadU8());
        if (widthShift > MaxSizeShift || heightShift > MaxSizeShift)
            return false;
        (m_nTexWidth, m_nTexHeight) = (8u << widthShift, 8u << heightShift);
        m_nTexFormat = (TexFormat)file.ReadU8();
        file.ReadU8();
        (m_nTexUsedLines, m_nTexNbrSprites) = (file.ReadU16(), file.ReadU16());
        return true;
    }

    private bool TryReadBitmap(byte[]? texels)
    {
        var pixels = (long)m_nTexWidth * m_nTexUsedLines;
        var present = texels?.LongLength ?? 0;
        if (texels is null || GetDecoder() is not var (texelSize, decode))
        {
            // The densest of the formats that are not decoded hold four texels a byte.
            m_pBitmapData = pixels <= Math.Max(MaxBlankPixels, 4 * present) ? new uint[pixels] : null;
        }
        else if (pixels * texelSize <= present)
        {
            var stream = new BinaryStream(texels);
            m_pBitmapData = new uint[pixels];
            for (var i = 0; i < pixels; i++)
                m_pBitmapData[i] = decode(stream);
        }
        return m_pBitmapData is not null;
    }

    private (int texelSize, Func<BinaryStream, uint> decode)? GetDecoder()
    {
        var color = new GxColor();
        return m_nTexFormat switch
        {
            TexFormat.PLTT256 when m_colorArray is { } palette => (1, texels => palette[Checked(texels.ReadU8(), palette.Length, "colour")].ToBGRA8888()),
            TexFormat.R8G8B8 => (3, ReadRgb),
            TexFormat.A8R8G8B8 => (4, texels => texels.ReadU32()),
            _ => null,
        };

        uint ReadRgb(BinaryStream texels)
        {
            color.InRGB888(texels.ReadU16() | (uint)texels.ReadU8() << 16);
            return color.ToBGRA8888();
        }
    }

    private GxSprite?[] ReadSprites(byte[] payload, byte[]? slotPayload)
    {
        var sprites = new GxSprite?[m_nTexNbrSprites];
        var values = Padded(payload, 12 * m_nTexNbrSprites);
        var slots = slotPayload is null ? null : Padded(slotPayload, 2 * m_nTexNbrSprites);
        for (var i = 0u; i < sprites.Length; i++)
        {
            sprites[Checked(slots?.ReadU16() ?? i, sprites.Length, "sprite")] =
                new GxSprite(values.ReadU16() & 0x7FFF, values.ReadU16(), Corner(), Corner(), Corner(), Corner());
        }
        return sprites;

        int Corner() => (int)values.ReadU16();
    }

    private static uint Checked(uint index, int count, string what) =>
        index < count ? index : throw new InvalidDataException($"The atlas names {what} {index}, but has only {count}.");
}
