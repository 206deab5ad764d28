/*
 * Wraps a dictionary reference that may be null and reads through it, with a shared empty
 * dictionary in place of null. Each member asks for the current reference anew, so UpdateDatas
 * shows from the next call on, while an enumeration already begun stays with the old dictionary.
 * The lists by hardware type are separate, and UpdateDatas leaves them alone.
 */
using System.Collections;
using System.Diagnostics.CodeAnalysis;

namespace Tovin.Toolbox.Collections;

/// <summary>A live, read-only view of a dictionary that someone else owns. Without a dictionary it reads as empty.</summary>
public class DictionaryContainer<TKey, TValue>(Dictionary<TKey, TValue>? dictionary) : IReadOnlyDictionary<TKey, TValue> where TKey : notnull
{
    /// <summary>
    /// Shared by all containers with the same type arguments, so nothing may ever be added to it.
    /// </summary>
    private static readonly Dictionary<TKey, TValue> Empty = [];

    /// <summary>For derived containers to fill.</summary>
    protected readonly Dictionary<string, List<string>> _factorListFromHardwareTypeID = [];

    private Dictionary<TKey, TValue>? _dictionary = dictionary;

    public bool isNull => _dictionary is null;

    public bool isNullOrEmpty => Count == 0;

    public int Count => Entries.Count;

    public IEnumerable<TKey> Keys => Entries.Keys;

    public IEnumerable<TValue> Values => Entries.Values;

    private Dictionary<TKey, TValue> Entries => _dictionary ?? Empty;

    /// <summary>
    /// Throws KeyNotFoundException for a missing key, and so for every key without a dictionary.
    /// </summary>
    public TValue this[TKey key] => Entries[key];

    /// <summary>Shows another dictionary from now on.</summary>
    public void UpdateDatas(Dictionary<TKey, TValue>? dictionary) => _dictionary = dictionary;

    public bool ContainsKey(TKey key) => Entries.ContainsKey(key);

    public bool ContainsValue(TValue value) => Entries.ContainsValue(value);

    public bool TryGetValue(TKey key, [MaybeNullWhen(false)] out TValue value) => Entries.TryGetValue(key, out value);

    /// <summary>
    /// Keeps the comparer, so keys match as before. Values that are references still point to the
    /// same objects.
    /// </summary>
    public Dictionary<TKey, TValue> CreateAndGetDictionaryCloneOfData() => new(Entries, Entries.Comparer);

    public bool FactorListFromHardwareTypeIDContains(string hardwareTypeID) => _factorListFromHardwareTypeID.ContainsKey(hardwareTypeID);

    /// <summary>
    /// Hands out the stored list itself; an unknown ID throws.
    /// </summary>
    public List<string> GetFactorListFromHardwareTypeID(string hardwareTypeID) => _factorListFromHardwareTypeID[hardwareTypeID];

    public IEnumerator<KeyValuePair<TKey, TValue>> GetEnumerator() => Entries.GetEnumerator();

    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();
}
