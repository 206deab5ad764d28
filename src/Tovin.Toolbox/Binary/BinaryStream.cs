using System.Text;
using Tovin.Foundation;

namespace Tovin.Toolbox.Binary;

/// <summary>
/// A growing buffer with one cursor, for little-endian numbers, blocks and UTF-8 texts.
/// Reading past its end gives zeros and a line in the log: ask <see cref="IsEof"/>.
/// </summary>
public class BinaryStream
{
    public enum SeekMode { BEGIN, END, CURRENT }

    /// <summary>The width of the length that stands before a block.</summary>
    public enum LenMode { SIZE8, SIZE16, SIZE32 }

    /// <summary>The most zeros that fill up a short block: a damaged length must not be able to ask for gigabytes.</summary>
    public const uint MaxPadding = 1 << 20;

    private byte[] m_pBuffer = [];
    private uint m_nOffset;
    private uint m_nSize;

    public BinaryStream(uint nSize = 2048) => Init(nSize);

    /// <summary>Works on the array itself, not on a copy.</summary>
    public BinaryStream(byte[] pData) => (m_pBuffer, m_nSize) = (pData, (uint)pData.Length);

    /// <summary>The whole buffer, with the part not yet written.</summary>
    public byte[] GetData() => m_pBuffer;

    public uint GetOffset() => m_nOffset;

    public uint GetSize() => m_nSize;

    public uint GetAllocated() => (uint)m_pBuffer.Length;

    public bool IsEof() => m_nOffset >= GetAllocated();

    /// <summary>Gives the old cursor less the new one. From the end, the offset counts backwards.</summary>
    public int Seek(int nOffset, SeekMode nMode)
    {
        var before = m_nOffset;
        m_nOffset = nMode switch
        {
            SeekMode.BEGIN => (uint)nOffset,
            SeekMode.END => m_nSize - (uint)nOffset,
            SeekMode.CURRENT => m_nOffset + (uint)nOffset,
            _ => 0,
        };
        return (int)(before - m_nOffset);
    }

    public bool ReadBool() => ReadU8() != 0;

    public byte ReadU8()
    {
        if (!IsEof())
            return m_pBuffer[m_nOffset++];
        LogOverflow();
        return 0;
    }

    public uint ReadU16() => ReadU8() | (uint)ReadU8() << 8;

    public uint ReadU32() => ReadU16() | ReadU16() << 16;

    public ulong ReadU64() => ReadU32() | (ulong)ReadU32() << 32;

    /// <summary>What the buffer lacks is filled with zeros, up to <see cref="MaxPadding"/>.</summary>
    public byte[] ReadBytes(uint nLen)
    {
        if (nLen == 0)
            return [];
        ArgumentOutOfRangeException.ThrowIfGreaterThan(m_nOffset, GetAllocated());
        var present = Math.Min(nLen, GetAllocated() - m_nOffset);
        if (present < nLen)
            LogOverflow();
        var bytes = new byte[present + Math.Min(nLen - present, MaxPadding)];
        Array.Copy(m_pBuffer, m_nOffset, bytes, 0, present);
        m_nOffset += present;
        return bytes;
    }

    public byte[] ReadBuffer(LenMode nLenMode) => ReadBytes(nLenMode switch
    {
        LenMode.SIZE8 => ReadU8(),
        LenMode.SIZE32 => ReadU32(),
        _ => ReadU16(),
    });

    public string ReadString(LenMode nLenMode = LenMode.SIZE16) => Encoding.UTF8.GetString(ReadBuffer(nLenMode));

    public string ReadString8() => ReadString(LenMode.SIZE8);

    public void WriteBool(bool bValue) => WriteU8(bValue ? (byte)1 : (byte)0);

    public void WriteU8(byte nValue)
    {
        if (IsEof())
            Grow();
        m_pBuffer[m_nOffset++] = nValue;
        m_nSize = Math.Max(m_nSize, m_nOffset);
    }

    public void WriteU16(uint nValue) => WriteLowBytes(nValue, 2);

    public void WriteU32(uint nValue) => WriteLowBytes(nValue, 4);

    public void WriteU64(ulong nValue) => WriteLowBytes(nValue, 8);

    public void WriteBytes(byte[] pBuffer) => Array.ForEach(pBuffer, WriteU8);

    /// <exception cref="ArgumentException">The length does not fit its prefix; nothing was written.</exception>
    public void WriteBuffer(byte[] pBuffer, LenMode nLenMode)
    {
        var width = nLenMode switch { LenMode.SIZE8 => 1, LenMode.SIZE32 => 4, _ => 2 };
        if (pBuffer.LongLength >> 8 * width != 0)
            throw new ArgumentException($"A length of {pBuffer.Length} does not fit into {8 * width} bits.", nameof(pBuffer));
        WriteLowBytes((ulong)pBuffer.Length, width);
        WriteBytes(pBuffer);
    }

    public void WriteString(string sText, LenMode nLenMode = LenMode.SIZE16) => WriteBuffer(Encoding.UTF8.GetBytes(sText), nLenMode);

    public void WriteString8(string sText) => WriteString(sText, LenMode.SIZE8);

    protected void Init(uint nSize) => (m_pBuffer, m_nOffset, m_nSize) = (new byte[nSize], 0, 0);

    private void WriteLowBytes(ulong value, int count)
    {
        for (var i = 0; i < count; i++)
            WriteU8((byte)(value >> 8 * i));
    }

    private void Grow()
    {
        // A cursor that was moved before the beginning has wrapped round to here.
        ArgumentOutOfRangeException.ThrowIfGreaterThanOrEqual(m_nOffset, (uint)Array.MaxLength);
        var capacity = (int)Math.Clamp(2L * m_pBuffer.Length, m_nOffset + 1, Array.MaxLength);
        AppLog.Info($"[BinaryStream] Realloc from {m_pBuffer.Length} to {capacity}");
        Array.Resize(ref m_pBuffer, capacity);
    }

    private void LogOverflow() => AppLog.Info($"[BinaryStream] Size overflow : {m_nSize}/{m_pBuffer.Length}");
}
