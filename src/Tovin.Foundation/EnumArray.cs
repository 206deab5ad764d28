using System.Collections;

namespace Tovin.Foundation;

/// <summary>A table with one slot for each member of an enumeration.</summary>
public class EnumArray<TEnum, TContent> : IEnumerable<TContent?> where TEnum : struct, Enum
{
    private static readonly TEnum[] Members = Enum.GetValues<TEnum>();

    private readonly TContent?[] _slots = new TContent?[Members.Length];

    public int nLength => _slots.Length;

    public TContent? this[TEnum enumValue]
    {
        get => _slots[Array.IndexOf(Members, enumValue)];
        set => _slots[Array.IndexOf(Members, enumValue)] = value;
    }

    public IEnumerator<TContent?> GetEnumerator() => _slots.AsEnumerable().GetEnumerator();

    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();
}
