/*
 * Carries a mesh between a live MeshFilter, JSON and a Mesh, as flat lists of numbers. One
 * constructor packs a filter's mesh through Pack, the other reads a JSON object with short or long
 * key names, and ExportData writes the short ones. Deserialize fills a Mesh and looks the keys up
 * through Unpack. Reading does not compare keys with values, so a key without a value comes to
 * light only in Deserialize, as an exception.
 */
using System.Numerics;
using System.Runtime.InteropServices;
using Tovin.Foundation;
using Tovin.Scenes.Model;
using Tovin.Toolbox.Values;

namespace Tovin.Scenes.Serialisation;

/// <summary>A mesh, packed: each position, normal and colour is stored once, and keys say which one a vertex uses.</summary>
public sealed class SerializableMeshFilter : SerializableComponent
{
    internal static readonly string TypeName = typeof(MeshFilter).FullName!;

    // Keys beyond the vertices serve nothing: runs are unpacked only this far past them, however long they claim to be.
    private const int MaxSurplusKeys = 64;

    public SerializableMeshFilter(MeshFilter filter)
    {
        var mesh = filter.sharedMesh ?? throw new ArgumentException($"{filter} has no mesh.", nameof(filter));
        name = mesh.name;
        (vertices, verticesKeys) = Pack(mesh.vertices);
        (normals, normalsKeys) = Pack(mesh.normals);
        triangles = [.. mesh.triangles];
        (uv, uv2) = (Flatten(mesh.uv), Flatten(mesh.uv2));

        // Colours beyond the vertex count are dropped. The palette's length counts floats, four to
        // a colour: more than 4 means several distinct colours, which need keys, and exactly 4
        // means a single one, which goes to colors without keys.
        var (palette, keys) = Pack([.. mesh.colors.Take(mesh.vertexCount)]);
        if (palette.Length > 4)
            (colorPalette, colorKeys) = (palette, keys);
        else if (palette.Length == 4)
            colors = palette;
    }

    public SerializableMeshFilter(Dictionary<string, object?> dic)
    {
        name = DicTools.GetValueString(dic, "meshname") is { Length: > 0 } longName ? longName : DicTools.GetValueString(dic, "name", "");
        // The short key wins over the long one. Vertex keys and vertices are read before the runs
        // further down, because Unpacked takes its limit from vertexCount, which is 0 until then.
        verticesKeys = Integers("vK") ?? Integers("verticesKeys");
        vertices = Floats("v") ?? Floats("vertices");
        triangles = Integers("t") ?? Integers("triangles");
        (uv, uv2) = (Floats("uv") ?? [], Floats("uv2") ?? []);
        normals = Floats("n") ?? Floats("normals") ?? [];
        normalsKeys = Unpacked(Integers("nK") ?? Integers("normalsKeys"), "nKSeq");
        colorPalette = Floats("cp");
        // With a palette and no direct list this stays null, because Deserialize turns to the
        // palette only when colors is null; an empty list would give a mesh without colours.
        colors = Floats("c") ?? Floats("colors") ?? (colorPalette is null ? [] : null);
        colorKeys = Unpacked(Integers("cK"), "cKSeq");

        int[]? Integers(string key) => DicTools.GetValueListAsIntArray(dic, key);
        float[]? Floats(string key) => DicTools.GetValueListAsFloatArray(dic, key);
        int[]? Unpacked(int[]? keys, string flag) => DicTools.GetValueInt32(dic, flag) == 1 ? UnpackRuns(keys, vertexCount) : keys;
    }

    internal SerializableMeshFilter() { }

    /// <summary>A mesh with more vertices is loaded as nothing but its name; 0 for no limit.</summary>
    public static int vertexLimit { get; set; }

    public int[]? verticesKeys { get; init; }

    public float[]? vertices { get; init; }

    public int[]? triangles { get; init; }

    public float[]? uv { get; init; }

    public float[]? uv2 { get; init; }

    public int[]? normalsKeys { get; init; }

    public float[]? normals { get; init; }

    /// <summary>One colour for all vertices, or one for each.</summary>
    public float[]? colors { get; init; }

    public float[]? colorPalette { get; init; }

    public int[]? colorKeys { get; init; }

    public string name { get; init; } = "";

    private int vertexCount => verticesKeys?.Length ?? vertices?.Length / 3 ?? 0;

    public static List<object?> ExportListData<T>(T[]? listVal) where T : struct =>
        (listVal ?? throw new InvalidOperationException("The mesh record lacks a list that must be written.")).ToObjectsList();

    /// <summary>The list to write for keys: always their runs.</summary>
    public static List<object?> GetBestIntListData(int[] array, out bool isSequential)
    {
        isSequential = true;
        return UtilsArray.Sequentialize(array).ToObjectsList();
    }

    public override Type GetSerializedType() => typeof(MeshFilter);

    public override Dictionary<string, object?> ExportData()
    {
        var map = new Dictionary<string, object?> { ["type"] = TypeName };
        if (name is not ("" or "(Clone)"))
            map["name"] = name;
        // These three lists are required: a null one throws, an empty one is written as an empty
        // array. The lists below are left out when null or empty.
        map["v"] = ExportListData(vertices);
        map["vK"] = ExportListData(verticesKeys);
        map["t"] = ExportListData(triangles);
        foreach (var (key, values) in new[] { ("uv", uv), ("uv2", uv2), ("n", normals), ("c", colors), ("cp", colorPalette) })
        {
            if (values is { Length: > 0 })
                map[key] = ExportListData(values);
        }
        foreach (var (key, keys) in new[] { ("nK", normalsKeys), ("cK", colorKeys) })
        {
            if (keys is not { Length: > 0 })
                continue;
            map[key] = GetBestIntListData(keys, out var isSequential);
            // The constructor looks for this flag, as in nKSeq; without it the runs would pass for
            // plain keys.
            map[key + "Seq"] = isSequential ? 1 : 0;
        }
        return map;
    }

    /// <exception cref="InvalidDataException">A key points at no value.</exception>
    /// <exception cref="ArgumentException">A triangle points at no vertex.</exception>
    public void Deserialize(Mesh m)
    {
        m.name = name;
        if (vertexLimit > 0 && vertexCount > vertexLimit)
            return;
        // The vertices go first, because triangles must point at existing ones and the colours
        // below are spread over m.vertexCount.
        m.vertices = Unpack<Vector3>(vertices, verticesKeys);
        m.triangles = [.. triangles ?? []];
        m.uv = Unpack<Vector2>(uv, null);
        m.uv2 = Unpack<Vector2>(uv2, null);
        m.normals = Unpack<Vector3>(normals, normalsKeys);
        // Four floats are one colour. For 3 vertices the new array holds the keys 0, 0, 0, so each
        // vertex gets that colour; with a single vertex the list already fits. A palette without
        // keys gives no colours.
        m.colors = colors switch
        {
            { Length: 4 } when m.vertexCount > 1 => Unpack<ColorF>(colors, new int[m.vertexCount]),
            not null => Unpack<ColorF>(colors, null),
            null => colorPalette is null ? [] : Unpack<ColorF>(colorPalette, colorKeys ?? []),
        };
    }

    /// <exception cref="FormatException">There are no runs, or the last one lacks its value.</exception>
    internal static int[] UnpackRuns(int[]? runs, int vertexCount)
    {
        int[] bounded = [.. runs ?? throw new FormatException("The runs of keys are missing.")];
        var room = vertexCount + MaxSurplusKeys;
        // Even places hold the lengths of the runs, odd ones the values. Each length is cut to the
        // room left, and a negative one becomes 0: with 10 vertices the room is 74, so the lengths
        // 1000 and 5 become 74 and 0.
        for (var i = 0; i < bounded.Length; i += 2)
            room -= bounded[i] = Math.Clamp(bounded[i], 0, room);
        return UtilsArray.Desequentialize(bounded);
    }

    private static float[] Flatten<T>(T[] values) where T : struct => [.. MemoryMarshal.Cast<T, float>(new ReadOnlySpan<T>(values))];

    private static (float[] distinct, int[] keys) Pack<T>(T[] values) where T : struct
    {
        var distinct = new OrderedDictionary<T, int>();
        // TryAdd gets the count before the addition, so a new value's key is its place in the
        // list. The values A, B, A give the distinct list A, B and the keys 0, 1, 0.
        var keys = Array.ConvertAll(values, value => distinct.TryAdd(value, distinct.Count) ? distinct.Count - 1 : distinct[value]);
        return (Flatten([.. distinct.Keys]), keys);
    }

    private static T[] Unpack<T>(float[]? numbers, int[]? keys) where T : struct
    {
        // Null numbers give no values, and floats that do not fill a whole T at the end are
        // dropped: 7 floats make 2 Vector3.
        T[] values = [.. MemoryMarshal.Cast<float, T>(new ReadOnlySpan<float>(numbers))];
        return keys is null ? values : Array.ConvertAll(keys, key => key >= 0 && key < values.Length
            ? values[key]
            : throw new InvalidDataException($"The mesh names value {key}, but has only {values.Length}."));
    }
}
