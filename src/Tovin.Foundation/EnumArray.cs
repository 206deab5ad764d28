using System.Collections;

namespace Tovin.Foundation;

/// <summary>By this a tool knows a table of any enumeration and content.</summary>
public class EnumArrayBaseClass;

/// <summary>A table with one slot for each member of an enumeration.</summary>
public class EnumArray<TEnum, TContent> : EnumArrayBaseClass, IEnumerable<TContent?> where TEnum : struct, Enum
{
    private static readonly TEnum[] Members = Enum.GetValues<TEnum>();

    private readonly TContent?[] _slots = new TContent?[Members.Length];

    public EnumArray() { }

    public EnumArray(EnumArray<TEnum, TContent> source) => source._slots.CopyTo(_slots, 0);

    public int nLength => _slots.Length;

    /// <summary>The slots stand in the order of the members' values, without gaps; negative ones come last.</summary>
    public TContent? this[int nIndex]
    {
        get => _slots[nIndex];
        set => _slots[nIndex] = value;
    }

    public TContent? this[TEnum enumValue]
    {
        get => _slots[Array.IndexOf(Members, enumValue)];
        set => _slots[Array.IndexOf(Members, enumValue)] = value;
    }

    public TContent?[] ToArray() => [.. _slots];

    public IEnumerator<TContent?> GetEnumerator() => _slots.AsEnumerable().GetEnumerator();

    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();
}
