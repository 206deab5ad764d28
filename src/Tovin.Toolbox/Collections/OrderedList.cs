namespace Tovin.Toolbox.Collections;

/// <summary>The search and the range checks that the ordered collections share.</summary>
internal static class OrderedList
{
    /// <summary>
    /// The position of the entry that ties with the item and <paramref name="matches"/> it. Without one, the complement of
    /// the position where the item belongs: after the entries it ties with, or before them with <paramref name="prepend"/>.
    /// </summary>
    public static int Search<T>(List<T> list, T item, Comparison<T> compare, Func<T, T, bool> matches, bool prepend = false)
    {
        int low = 0, high = list.Count;
        while (low < high)
        {
            var middle = low + (high - low) / 2;
            var order = compare(item, list[middle]);
            if (order < 0)
                high = middle;
            else if (order > 0)
                low = middle + 1;
            else
                return SearchRun(middle);
        }
        return ~low;

        int SearchRun(int tie)
        {
            if (matches(item, list[tie]))
                return tie;

            int before = tie - 1, after = tie + 1;
            for (; before >= low && compare(item, list[before]) == 0; before--)
            {
                if (matches(item, list[before]))
                    return before;
            }
            for (; after < high && compare(item, list[after]) == 0; after++)
            {
                if (matches(item, list[after]))
                    return after;
            }
            return ~(prepend ? before + 1 : after);
        }
    }

    /// <summary>Inserts where a search has found nothing.</summary>
    public static bool InsertMissing<T>(List<T> list, int searchResult, T item)
    {
        if (searchResult < 0)
            list.Insert(~searchResult, item);
        return searchResult < 0;
    }

    /// <summary>Removes what a search has found.</summary>
    public static bool RemoveFound<T>(List<T> list, int searchResult)
    {
        if (searchResult >= 0)
            list.RemoveAt(searchResult);
        return searchResult >= 0;
    }

    /// <summary>Tries every item; true when one was taken.</summary>
    public static bool AddEach<T>(IEnumerable<T>? items, Func<T, bool> add)
    {
        var added = false;
        foreach (var item in items ?? [])
            added |= add(item);
        return added;
    }

    public static void Copy<T>(List<T> list, int listIndex, T[] array, int arrayIndex, int count)
    {
        CheckRange(listIndex, count, list.Count);
        CheckRange(arrayIndex, count, array.Length);
        list.CopyTo(listIndex, array, arrayIndex, count);
    }

    public static void CheckRange(int index, int count, int length)
    {
        ArgumentOutOfRangeException.ThrowIfNegative(index);
        ArgumentOutOfRangeException.ThrowIfNegative(count);
        ArgumentOutOfRangeException.ThrowIfGreaterThan(count, length - index);
    }
}
