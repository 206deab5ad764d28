/*
 * Saves a transform's local position, Euler angles and scale as lists of three floats, with null
 * for a part that is neutral. ExportData writes only the parts that are set, and Deserialize puts
 * the neutral value wherever a part is null, so what was left out comes back. Both JSON forms are
 * read through Read.
 */
using System.Numerics;
using Tovin.Foundation;
using Tovin.Scenes.Model;

namespace Tovin.Scenes.Serialisation;

/// <summary>An object's placement within its parent. What is neutral is left out.</summary>
public sealed class SerializableTransform : SerializableComponent
{
    internal static readonly string TypeName = typeof(Transform).FullName!;

    /// <summary>
    /// This is compared with a squared length, so it stands for a distance of about 0.00001. An
    /// offset of (0.000003, 0.000004, 0) gives 2.5e-11 and counts as neutral.
    /// </summary>
    private const float NeutralSquaredDistance = 9.9999994e-11f;
    /// <summary>
    /// W is the cosine of half the angle, so turns below roughly 0.16 degrees are left out.
    /// </summary>
    private const float NeutralRotationDot = 0.999999f;

    public SerializableTransform(Transform transform)
    {
        position = UnlessNear(transform.localPosition, Vector3.Zero);
        eulerAngles = transform.localRotation.W > NeutralRotationDot ? null : ToArray(transform.localEulerAngles);
        scale = UnlessNear(transform.localScale, Vector3.One);
    }

    public SerializableTransform(Dictionary<string, object?> dic)
    {
        position = Read(dic, "pos", "p");
        eulerAngles = Read(dic, "rot", "r");
        scale = Read(dic, "scale", "s");
    }

    /// <summary>The neutral placement.</summary>
    internal SerializableTransform() { }

    public float[]? position { get; init; }

    public float[]? eulerAngles { get; init; }

    public float[]? scale { get; init; }

    /// <summary>
    /// A neutral placement holds only its type, and GetExportedData then gives null instead of a
    /// map.
    /// </summary>
    public override bool IsTypeAloneEnough => false;

    public override Type GetSerializedType() => typeof(Transform);

    public override Dictionary<string, object?> ExportData()
    {
        var map = new Dictionary<string, object?> { ["type"] = TypeName };
        foreach (var (key, values) in new[] { ("p", position), ("r", eulerAngles), ("s", scale) })
        {
            if (values is not null)
                map[key] = values.ToObjectsList();
        }
        return map;
    }

    /// <summary>
    /// All three parts are set, so values that the transform had before do not survive.
    /// </summary>
    public void Deserialize(SceneObject go)
    {
        go.transform.localPosition = ToVector(position, Vector3.Zero);
        go.transform.localEulerAngles = ToVector(eulerAngles, Vector3.Zero);
        go.transform.localScale = ToVector(scale, Vector3.One);
    }

    /// <summary>The long form, with a key for each axis, wins over the list.</summary>
    private static float[]? Read(Dictionary<string, object?> dic, string longKey, string shortKey) => dic.ContainsKey(longKey + 'X')
        ? [.. "XYZ".Select(axis => DicTools.GetValueFloat(dic, longKey + axis))]
        : DicTools.GetValueListAsFloatArray(dic, shortKey);

    private static float[]? UnlessNear(Vector3 value, Vector3 neutral) =>
        Vector3.DistanceSquared(value, neutral) < NeutralSquaredDistance ? null : ToArray(value);

    private static float[] ToArray(Vector3 value) => [value.X, value.Y, value.Z];

    /// <summary>
    /// A missing list, or one of any length but 3, gives the neutral value.
    /// </summary>
    private static Vector3 ToVector(float[]? values, Vector3 neutral) => values is { Length: 3 } ? new Vector3(values) : neutral;
}
