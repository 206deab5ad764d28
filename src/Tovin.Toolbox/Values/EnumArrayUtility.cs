using Tovin.Foundation;

namespace Tovin.Toolbox.Values;

/// <summary>Tables of flags as bit masks: slot i is bit i. Slots beyond the 32nd share the bits of the first ones.</summary>
public static class EnumArrayUtility
{
    public static int ToInt<T>(this EnumArray<T, bool> sourceArray) where T : struct, Enum =>
        sourceArray.Select((isSet, slot) => isSet ? 1 << slot : 0).Aggregate(0, (mask, bit) => mask | bit);

    public static uint ToUInt<T>(this EnumArray<T, bool> sourceArray) where T : struct, Enum => (uint)ToInt(sourceArray);

    public static void FromInt<T>(this EnumArray<T, bool> array, int source) where T : struct, Enum
    {
        for (var slot = 0; slot < array.nLength; slot++)
            array[slot] = (source & (1 << slot)) != 0;
    }

    public static void FromUInt<T>(this EnumArray<T, bool> array, uint source) where T : struct, Enum => FromInt(array, (int)source);
}
