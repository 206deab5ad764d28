using Tovin.Toolbox.Objects;

namespace Tovin.Toolbox.Values;

/// <summary>Searches in arrays, and packs runs of equal numbers.</summary>
public static class UtilsArray
{
    // Two numbers from a damaged file must not be able to ask for gigabytes.
    private const int MaxUnpackedLength = 1 << 25;

    public static bool Contains<T>(T[]? array, T element) => array is not null && Array.IndexOf(array, element) >= 0;

    /// <summary>Whether both hold the same objects, or ones with the same ids, in the same order.</summary>
    public static bool AreSameElements(IIdentifiable[]? aArray, object?[]? bArray)
    {
        if (aArray is null || bArray is null)
            return ReferenceEquals(aArray, bArray);
        return aArray.Length == bArray.Length
            && aArray.Zip(bArray, (a, b) => ReferenceEquals(a, b) || b is IIdentifiable other && other.Id == a.Id).All(same => same);
    }

    /// <summary>The first element of exactly this type: one of a derived type does not count.</summary>
    public static T? GetElementByType<T>(object?[]? array, T? defaultValue = default) =>
        array?.FirstOrDefault(element => element?.GetType() == typeof(T)) is T found ? found : defaultValue;

    /// <summary>All elements of this type or of one derived from it.</summary>
    public static T[]? GetElementsByType<T>(object?[]? array) => array?.OfType<T>().ToArray();

    public static T? GetElementFromId<T>(IEnumerable<T> list, string id) where T : IIdentifiable => list.FirstOrDefault(element => element.Id == id);

    /// <summary>Writes each run of equal values as its length and the value: 7, 7, 7, 4 becomes 3, 7, 1, 4.</summary>
    public static int[] Sequentialize(int[] array)
    {
        if (array.Length == 0)
            return array;
        var pairs = new List<int>();
        foreach (var value in array)
        {
            if (pairs.Count > 0 && pairs[^1] == value)
                pairs[^2]++;
            else
                pairs.AddRange(1, value);
        }
        return [.. pairs];
    }

    /// <summary>Undoes <see cref="Sequentialize"/>.</summary>
    /// <exception cref="FormatException">A length without its value, or far too many values.</exception>
    public static int[] Desequentialize(int[] array)
    {
        if (array.Length % 2 != 0)
            throw new FormatException("The last run has no value.");
        var runs = array.Chunk(2).Where(run => run[0] > 0).ToList();
        if (runs.Sum(run => (long)run[0]) > MaxUnpackedLength)
            throw new FormatException("The runs are too long.");
        return [.. runs.SelectMany(run => Enumerable.Repeat(run[1], run[0]))];
    }
}
