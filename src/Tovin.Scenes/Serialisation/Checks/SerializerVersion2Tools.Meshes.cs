/*
 * Repairs the mesh part of a saved component in place: positions, triangles, normals and colours,
 * kept as flat number lists, some with keys that point into them. The checks read a list into an
 * array, report what is wrong, mend the array and store it back if it changed. The length of "vK"
 * is the number of vertices, against which triangles and the keys of normals and palette colours
 * are measured. Normals whose keys cannot be unpacked are removed, and unsound colours give way to
 * white. ReadKeys and StoreKeys hide whether keys are packed as runs.
 */
using Tovin.Foundation;
using Tovin.Toolbox.Values;

namespace Tovin.Scenes.Serialisation;

public partial class SerializerVersion2Tools
{
    /// <summary>
    /// Leaves a single colour of four numbers, which passes IsColorPaletteValid. The palette goes
    /// together with its keys and their packing flag, since keys without a palette would point at
    /// nothing.
    /// </summary>
    public static void DefaultColorToWhite(Dictionary<string, object?> dic)
    {
        dic["c"] = new List<object?> { 1L, 1L, 1L, 1L };
        if (dic.ContainsKey("cp"))
            RemoveKeys(dic, "cp", "cK", "cKSeq");
    }

    /// <summary>
    /// Counts keys, not positions: 12 numbers in "v" are 4 positions, but with 6 keys in "vK" the
    /// mesh has 6 vertices. A missing list counts as 0.
    /// </summary>
    public virtual int GetVerticesCount(Dictionary<string, object?> dic) => DicTools.GetValueList(dic, "vK")?.Count ?? 0;

    public virtual void CheckVertices(Dictionary<string, object?> dic)
    {
        if (DicTools.GetValueListAsFloatArray(dic, "v") is not { } values || DicTools.GetValueListAsIntArray(dic, "vK") is not { } keys)
        {
            Report("No vertices data", dic, DataError.NoVertices);
            return;
        }
        if (values.Length % 3 != 0)
        {
            Report("corrupted vertices position : not multiple of 3", dic, DataError.CorruptedVertices);
            // Fills up the last position with zeros: 7 numbers leave a remainder of 1, so 2 zeros
            // make 9, or 3 positions. The variable is replaced too, because the steps below must
            // see the longer array.
            Store(dic, "v", values = [.. values, .. new float[3 - values.Length % 3]]);
        }
        // A bad number takes the one just before it in the flat list, itself mended by then: [1,
        // NaN, NaN] becomes [1, 1, 1]. At index 0 the last number steps in, as in [NaN, 2, 3],
        // which becomes [3, 2, 3].
        if (RepairNumbers(dic, values, "Corrupted vertex", i => ValueBefore(values, i, float.IsFinite)))
            Store(dic, "v", values);
        if (!CheckPointerKeysValidity(dic, values.Length / 3, keys))
            Store(dic, "vK", keys);
    }

    public virtual void CheckTriangles(Dictionary<string, object?> dic)
    {
        if (DicTools.GetValueListAsIntArray(dic, "t") is not { } indices)
        {
            Report(dic.ContainsKey("t") ? "triangles array is corrupted" : "No triangles", dic, DataError.NoMeshTriangles);
            return;
        }
        if (indices.Length % 3 != 0)
        {
            Report("triangles array isn't a multiple of 3", dic, DataError.CorruptedTriangles);
            // Completes the last triangle: 4 indices get 1 and 0, 5 get a 0. This comes before the
            // range check, so the added indices are checked as well; with a single vertex the 1
            // becomes 0.
            Store(dic, "t", indices = indices.Length % 3 == 1 ? [.. indices, 1, 0] : [.. indices, 0]);
        }
        var count = GetVerticesCount(dic);
        if (Repair(indices, index => index >= 0 && index < count, FirstVertex))
            Store(dic, "t", indices);

        // Runs before Repair overwrites the entry, so the message can still show the bad index.
        int FirstVertex(int i)
        {
            Report(FormattableString.Invariant($"triangle points to vertice #{indices[i]} but we only have {count} vertices"),
                dic, DataError.CorruptedTriangles);
            return 0;
        }
    }

    public virtual void CheckNormals(Dictionary<string, object?> dic)
    {
        if (DicTools.GetValueListAsFloatArray(dic, "n") is not { } normals || DicTools.GetValueList(dic, "nK") is null)
        {
            Report("Missing normals data", dic, DataError.missingNormals);
            return;
        }
        // Null means that ReadKeys has already reported the failure, so the normals are dropped
        // without a second finding.
        if (ReadKeys(dic, "nK", "normalKeys") is not { } keys)
        {
            RemoveKeys(dic, "n", "nK", "nKSeq");
            return;
        }
        if (!CheckPointerKeysValidity(dic, normals.Length / 3, keys))
            StoreKeys(dic, "nK", keys);
        if (RepairNumbers(dic, normals, "Nan or infinity normal", _ => 0))
            Store(dic, "n", normals);
        if (keys.Length != GetVerticesCount(dic))
        {
            Report("Normals count doesn't match vertices count", dic, DataError.NormalsCount);
            // Cuts surplus keys or adds zeros: 4 keys for 6 vertices get two more that point at
            // the first normal.
            Array.Resize(ref keys, GetVerticesCount(dic));
            StoreKeys(dic, "nK", keys);
        }
    }

    /// <summary>
    /// A direct "c" takes precedence over a palette, which is then not looked at. A mesh with
    /// neither counts as sound and stays without colours.
    /// </summary>
    public virtual void CheckColors(Dictionary<string, object?> dic)
    {
        var isSound = dic.ContainsKey("c")
            ? IsColorPaletteValid(DicTools.GetValueListAsFloatArray(dic, "c") ?? [], dic)
            : !dic.ContainsKey("cp") || CheckPalette(dic);
        if (!isSound)
            DefaultColorToWhite(dic);
    }

    public bool IsColorPaletteValid(float[] color, Dictionary<string, object?> JSON)
    {
        // Zero needs its own test, because 0 % 4 is 0 and an empty list would pass as whole
        // colours.
        if (color.Length == 0 || color.Length % 4 != 0)
            return Reject("Color Palette size is wrong", JSON, DataError.CorruptedPalette);
        return color.All(float.IsFinite) || Reject("Color Palette contents is wrong", JSON, DataError.CorruptedPalette);
    }

    /// <summary>Gives each key that points at nothing the value of the key before it; true when there was none.</summary>
    /// <param name="valuesCount">The number of positions, normals or colours, not of the numbers that they are made of.</param>
    public bool CheckPointerKeysValidity(Dictionary<string, object?> dic, int valuesCount, int[] keys)
    {
        // With 3 values, the keys [0, 7, 2] become [0, 0, 2], and [9, 1, 2] becomes [2, 1, 2]. The
        // array is changed in place, so on false the caller has to store it.
        return !Repair(keys, Exists, i =>
        {
            Report("Key points to a non-existing value", dic, DataError.MissingPointerKey);
            return ValueBefore(keys, i, Exists);
        });

        bool Exists(int key) => key >= 0 && key < valuesCount;
    }

    /// <summary>Before the first stands the last, which may be damaged too: then 0.</summary>
    private static T ValueBefore<T>(T[] values, int index, Predicate<T> isSound) where T : struct =>
        (index == 0 ? values[^1] : values[index - 1]) is var before && isSound(before) ? before : default;

    private static void RemoveKeys(Dictionary<string, object?> dic, params string[] keys) => Array.ForEach(keys, key => dic.Remove(key));

    private bool CheckPalette(Dictionary<string, object?> dic)
    {
        var palette = DicTools.GetValueListAsFloatArray(dic, "cp") ?? [];
        if (!IsColorPaletteValid(palette, dic) || ReadKeys(dic, "cK", "colorKeys") is not { } keys)
            return false;
        if (!CheckPointerKeysValidity(dic, palette.Length / 4, keys))
            StoreKeys(dic, "cK", keys);
        // A wrong number of keys is refused here, not evened out as for normals, and CheckColors
        // then falls back to white.
        return keys.Length == GetVerticesCount(dic) || Reject("Color count doesn't match vertices count", dic, DataError.ColorCount);
    }

    /// <summary>One key a vertex; null when their runs cannot be unpacked.</summary>
    private int[]? ReadKeys(Dictionary<string, object?> dic, string key, string what)
    {
        // Missing unpacked keys become an empty array, which leaves it to the caller's count check
        // to notice them.
        var keys = DicTools.GetValueListAsIntArray(dic, key);
        if (!DicTools.GetValueBool(dic, key + "Seq"))
            return keys ?? [];
        try
        {
            return SerializableMeshFilter.UnpackRuns(keys, GetVerticesCount(dic));
        }
        catch (FormatException exception)
        {
            Report($"Can't desequentialize sequence of {what}", dic, DataError.CantDesequentialize, exception);
            return null;
        }
    }

    /// <summary>
    /// The packing flag stays as it was, so the keys must go back in the form that it announces.
    /// </summary>
    private void StoreKeys(Dictionary<string, object?> dic, string key, int[] keys) =>
        Store(dic, key, DicTools.GetValueBool(dic, key + "Seq") ? UtilsArray.Sequentialize(keys) : keys);
}
