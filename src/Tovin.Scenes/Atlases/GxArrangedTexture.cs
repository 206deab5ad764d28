namespace Tovin.Scenes.Atlases;

/// <summary>A texture atlas: a bitmap of ARGB pixels, top row first, with its palette and the sprites on it.</summary>
public sealed partial class GxArrangedTexture
{
    // Sprites may overlap, so a file of a kilobyte could ask for its whole bitmap a hundred times.
    private const long MaxRepeatedPixels = 1 << 25;

    private uint m_nTexWidth;
    private uint m_nTexHeight;
    private TexFormat m_nTexFormat;
    private uint m_nTexUsedLines;
    private uint m_nTexNbrSprites;
    private GxColor[]? m_colorArray;
    private uint[]? m_pBitmapData;
    private GxSprite?[]? m_spriteArray;
    private bool m_bIsLoaded;

    private uint[] bitmap => m_pBitmapData ?? throw new InvalidOperationException("The atlas is not loaded.");

    /// <summary>Makes this a transparent atlas that is one sprite.</summary>
    public void Create(uint nWidth, uint nHeight)
    {
        m_pBitmapData = new uint[checked(nWidth * nHeight)];
        (m_nTexWidth, m_nTexHeight, m_nTexUsedLines, m_nTexNbrSprites) = (nWidth, nHeight, nHeight, 1);
        m_spriteArray = [new GxSprite(nWidth, nHeight, 0, 0, (int)nWidth, (int)nHeight)];
        m_colorArray = null;
        m_bIsLoaded = true;
    }

    public void Destroy() => (m_pBitmapData, m_colorArray, m_spriteArray, m_bIsLoaded) = (null, null, null, false);

    public void Delete() => Destroy();

    public bool IsValid() => m_bIsLoaded;

    public uint GetWidth() => m_nTexWidth;

    /// <summary>The full height, of which the bitmap holds only the rows in use.</summary>
    public uint GetHeight() => m_nTexHeight;

    public uint GetNbrSprites() => m_nTexNbrSprites;

    public GxSprite? GetSprite(int nSprite) => m_spriteArray?[nSprite];

    public int GetPaletteColors() => m_colorArray?.Length ?? 0;

    public GxColor GetPaletteColor(int nIndex) => (m_colorArray ?? [])[nIndex];

    public GxColor[]? GetPaletteColorArray() => m_colorArray;

    /// <summary>The first colour that gives this pixel, or -1.</summary>
    public int FindPaletteColor(uint nTexel) => Array.FindIndex(m_colorArray ?? [], color => color.ToBGRA8888() == nTexel);

    public uint GetPixel(int nX, int nY) => bitmap[IndexOf(nX, nY)];

    public void SetPixel(int nX, int nY, uint nColor) => bitmap[IndexOf(nX, nY)] = nColor;

    public uint[]? GetBitmapData() => m_pBitmapData;

    /// <summary>The sprite, upright and without its transparency.</summary>
    public RgbTexture BuildTexture(int nSprite, bool bReadable)
    {
        var sprite = GetSprite(nSprite) ?? throw new InvalidOperationException($"The atlas has no sprite {nSprite}.");
        var (width, height) = ((int)sprite.GetWidth(), (int)sprite.GetHeight());

        // A damaged size fails at the far corner, before any memory is taken for it.
        if (width > 0 && height > 0)
        {
            PixelOf(0, 0);
            PixelOf(width - 1, height - 1);
        }
        return new RgbTexture(width, height, bReadable, (column, row) => PixelOf(column, height - 1 - row));

        Color32 PixelOf(int column, int row)
        {
            var (x, y) = sprite.Locate(column, row);
            var pixel = GetPixel(x, y);
            return new Color32((byte)(pixel >> 16), (byte)(pixel >> 8), (byte)pixel);
        }
    }

    /// <exception cref="InvalidDataException">A sprite is missing or lies outside the bitmap, or they repeat it far too often.</exception>
    public RgbTexture[] BuildTextureArray()
    {
        var pixels = m_spriteArray?.Sum(sprite => (long?)sprite?.GetWidth() * sprite?.GetHeight());
        if (pixels > m_pBitmapData?.LongLength + MaxRepeatedPixels)
            throw new InvalidDataException("The sprites are far larger than their atlas.");
        var sprites = Enumerable.Range(0, (int)m_nTexNbrSprites);
        if (m_bIsLoaded && !sprites.All(sprite => LiesOnBitmap(GetSprite(sprite))))
            throw new InvalidDataException("A sprite is missing, or lies outside its atlas.");
        return [.. sprites.Select(sprite => BuildTexture(sprite, bReadable: false))];
    }

    private bool LiesOnBitmap(GxSprite? sprite)
    {
        if (sprite is null)
            return false;
        var (width, height) = ((int)sprite.GetWidth(), (int)sprite.GetHeight());
        return width == 0 || height == 0 || Holds(sprite.Locate(0, 0)) && Holds(sprite.Locate(width - 1, height - 1));

        bool Holds((int x, int y) pixel) => (uint)pixel.x < m_nTexWidth && (uint)pixel.y < m_nTexUsedLines;
    }

    private long IndexOf(int nX, int nY)
    {
        ArgumentOutOfRangeException.ThrowIfGreaterThanOrEqual((uint)nX, m_nTexWidth, nameof(nX));
        ArgumentOutOfRangeException.ThrowIfGreaterThanOrEqual((uint)nY, m_nTexUsedLines, nameof(nY));
        return nX + nY * m_nTexWidth;
    }
}
