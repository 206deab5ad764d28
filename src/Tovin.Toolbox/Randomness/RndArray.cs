using System.Numerics;

namespace Tovin.Toolbox.Randomness;

/// <summary>Draws the values 0 to n − 1 without repetition, cycle after cycle.</summary>
public sealed class RndArray
{
    private byte[] m_buffer = [];
    private uint m_nByteCount;
    private uint m_nNbrValues;
    private uint m_nNbrLeft;
    private uint m_nFirstFreeByte;
    private bool m_bEnsureNoRepeat;
    private int m_nLastValue = -1;

    /// <param name="nNbrValues">With 0 the object waits for <see cref="Init"/>.</param>
    /// <param name="bEnsureNoRepeat">A cycle never begins with the value that was drawn last.</param>
    public RndArray(uint nNbrValues, bool bEnsureNoRepeat = false) => InitRndArray(nNbrValues, bEnsureNoRepeat);

    public void InitRndArray(uint nNbrValues, bool bEnsureNoRepeat)
    {
        if (nNbrValues == 0)
            return;
        m_bEnsureNoRepeat = bEnsureNoRepeat;
        Init(nNbrValues);
    }

    public void Init(uint nNbrValues)
    {
        m_nByteCount = (uint)((nNbrValues + 7L) / 8);
        m_buffer = new byte[m_nByteCount];
        m_nNbrValues = nNbrValues;
        Reset();
    }

    /// <summary>Starts a new cycle.</summary>
    public void Reset()
    {
        Array.Clear(m_buffer, 0, (int)m_nByteCount);
        m_nNbrLeft = m_nNbrValues;
        m_nFirstFreeByte = 0;
    }

    public uint ChooseValue()
    {
        if (m_nNbrLeft == 0)
            Reset();
        var value = FindFreeValue(DrawRank());
        SetValueAsChoosen(value);
        m_nLastValue = (int)value;
        return value;
    }

    /// <summary>Takes a value out of this cycle; false when it is out already.</summary>
    public bool SetValueAsChoosen(uint nValue)
    {
        if (HasValueBeenChoosen(nValue))
            return false;
        m_buffer[nValue / 8] |= BitOf(nValue);
        m_nNbrLeft--;
        while (m_nFirstFreeByte < m_nByteCount && m_buffer[m_nFirstFreeByte] == byte.MaxValue)
            m_nFirstFreeByte++;
        return true;
    }

    /// <summary>Puts a value back into this cycle; false when it is still in.</summary>
    public bool SetValueAsAvailable(uint nValue)
    {
        if (!HasValueBeenChoosen(nValue))
            return false;
        m_buffer[nValue / 8] ^= BitOf(nValue);
        m_nNbrLeft++;
        m_nFirstFreeByte = Math.Min(m_nFirstFreeByte, nValue / 8);
        return true;
    }

    public bool HasValueBeenChoosen(uint nValue) => (m_buffer[nValue / 8] & BitOf(nValue)) != 0;

    public uint GetNbrValues() => m_nNbrValues;

    public uint GetNbrLeft() => m_nNbrLeft;

    /// <summary>Gives the memory back; nothing can be drawn afterwards.</summary>
    public void Delete() => m_buffer = [];

    /// <inheritdoc cref="Delete"/>
    public void Destroy() => Delete();

    private static byte BitOf(uint value) => (byte)(1 << (int)(value % 8));

    /// <summary>How many free values lie below the one to choose.</summary>
    private int DrawRank()
    {
        if (m_nNbrLeft < 2)
            return 0;

        var highest = (int)(m_nNbrLeft - 1);
        var rank = Rnd.Max(highest);
        // At the start of a cycle a rank is its value. A generator that was never seeded would give 0 for ever.
        while (m_bEnsureNoRepeat && m_nNbrLeft == m_nNbrValues && rank == m_nLastValue)
            rank = RndHandler.IsSeeded ? Rnd.Max(highest) : rank + 1;
        return rank;
    }

    private uint FindFreeValue(int rank)
    {
        var index = m_nFirstFreeByte;
        for (; rank >= FreeValuesIn(index); index++)
            rank -= FreeValuesIn(index);

        for (var value = index * 8; ; value++)
        {
            if (!HasValueBeenChoosen(value) && rank-- == 0)
                return value;
        }
    }

    private int FreeValuesIn(uint byteIndex) => 8 - BitOperations.PopCount(m_buffer[byteIndex]);
}
