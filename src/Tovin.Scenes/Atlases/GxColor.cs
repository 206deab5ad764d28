/*
 * Holds one mutable colour as four bytes and translates it to and from packed integers. The
 * readers cut a value into channels and replace all four bytes through Set; the writers pack the
 * current bytes and leave them alone. Only the two writers with eight bits of alpha turn the key
 * colour into 0.
 */
namespace Tovin.Scenes.Atlases;

/// <summary>
/// A colour of four bytes and its packed forms. The names of the readers list the channels from the highest bits down,
/// those of the writers from the lowest up.
/// </summary>
public sealed class GxColor(byte nRed = 0, byte nGreen = 0, byte nBlue = 0, byte nAlpha = 255)
{
    private byte m_nR = nRed;
    private byte m_nG = nGreen;
    private byte m_nB = nBlue;
    private byte m_nA = nAlpha;

    /// <summary>Magenta stands for "transparent".</summary>
    private bool isKeyColor => m_nR >= 248 && m_nG == 0 && m_nB >= 248;

    public void Set(byte nRed, byte nGreen, byte nBlue, byte nAlpha = 255) => (m_nR, m_nG, m_nB, m_nA) = (nRed, nGreen, nBlue, nAlpha);

    public GxColor Clone() => new(m_nR, m_nG, m_nB, m_nA);

    public byte GetRed() => m_nR;

    public byte GetGreen() => m_nG;

    public byte GetBlue() => m_nB;

    public byte GetAlpha() => m_nA;

    public float GetLuminance() => (0.299f * m_nR + 0.587f * m_nG + 0.114f * m_nB) / 255;

    public Color32 GetColor32() => new(m_nR, m_nG, m_nB, m_nA);

    public void InBGR555(uint nVal) => InABGR1555(nVal | 0x8000);

    /// <summary>
    /// Bit 15 is the whole alpha: 255 when set, 0 when clear. InBGR555 sets it first, so its
    /// colours come out opaque.
    /// </summary>
    public void InABGR1555(uint nVal) => Set(Widen(nVal), Widen(nVal >> 5), Widen(nVal >> 10), (nVal & 0x8000) == 0 ? (byte)0 : (byte)255);

    public void InRGB888(uint nVal) => InARGB8888(nVal | 0xFF000000);

    public void InARGB8888(uint nVal) => Set((byte)(nVal >> 16), (byte)(nVal >> 8), (byte)nVal, (byte)(nVal >> 24));

    public void InABGR8888(uint nVal) => Set((byte)nVal, (byte)(nVal >> 8), (byte)(nVal >> 16), (byte)(nVal >> 24));

    public uint ToRGB888() => (uint)(m_nR | m_nG << 8 | m_nB << 16);

    public uint ToBGR888() => (uint)(m_nB | m_nG << 8 | m_nR << 16);

    public uint ToRGBA8888() => isKeyColor ? 0 : ToRGB888() | (uint)m_nA << 24;

    /// <summary>
    /// Puts alpha highest and blue lowest, the layout InARGB8888 reads and the atlas compares its
    /// pixels with.
    /// </summary>
    public uint ToBGRA8888() => isKeyColor ? 0 : ToBGR888() | (uint)m_nA << 24;

    public uint ToRGB555() => (uint)(m_nR >> 3 | m_nG >> 3 << 5 | m_nB >> 3 << 10);

    /// <summary>
    /// Full intensity, 31, becomes 248 and not 255, which is why isKeyColor starts at 248.
    /// </summary>
    private static byte Widen(uint fiveBits) => (byte)((fiveBits & 31) << 3);
}
