/*
 * Stores a vector as three whole numbers of centimetres and does its arithmetic in metres. Values
 * given in metres pass through ToCentimeters, which rounds them to the grid; the getters and
 * inMeters divide by 100 to come back. The operators that return this type compute on plain
 * vectors and round the result, so a chain of them rounds at each step. Equality between two of
 * these vectors compares the whole numbers and needs no tolerance.
 */
using System.Numerics;

namespace Tovin.Scenes.Geometry;

/// <summary>A vector on a grid of whole centimetres, read and written in metres. Halves go to the even centimetre.</summary>
public struct PlanVector3 : IEquatable<PlanVector3>
{
    private const float CentimetersPerMeter = 100;

    private (int x, int y, int z) _valueInCentimeters;

    /// <summary>From centimetres.</summary>
    public PlanVector3(int x, int y, int z) => _valueInCentimeters = (x, y, z);

    /// <summary>From metres.</summary>
    public PlanVector3(float x, float y, float z = 0) : this(ToCentimeters(x), ToCentimeters(y), ToCentimeters(z))
    {
    }

    public PlanVector3(Vector3 meters) : this(meters.X, meters.Y, meters.Z)
    {
    }

    // One centimetre long on each of their axes, not one metre.
    public static PlanVector3 zero => default;
    /// <summary>
    /// The whole-number literals pick the constructor that takes centimetres; new(1f, 1f, 1f) would
    /// be a hundred times as long. With only two arguments, even whole numbers count as metres.
    /// </summary>
    public static PlanVector3 one => new(1, 1, 1);
    public static PlanVector3 up => new(0, 1, 0);
    public static PlanVector3 down => new(0, -1, 0);
    public static PlanVector3 left => new(-1, 0, 0);
    public static PlanVector3 right => new(1, 0, 0);
    public static PlanVector3 forward => new(0, 0, 1);
    public static PlanVector3 back => new(0, 0, -1);

    /// <summary>
    /// Setting rounds, so the value read back may differ: 0.014 is stored as 1 and read as 0.01.
    /// </summary>
    public float x
    {
        readonly get => _valueInCentimeters.x / CentimetersPerMeter;
        set => _valueInCentimeters.x = ToCentimeters(value);
    }

    public float y
    {
        readonly get => _valueInCentimeters.y / CentimetersPerMeter;
        set => _valueInCentimeters.y = ToCentimeters(value);
    }

    public float z
    {
        readonly get => _valueInCentimeters.z / CentimetersPerMeter;
        set => _valueInCentimeters.z = ToCentimeters(value);
    }

    public readonly (int x, int y, int z) valueInCentimeters => _valueInCentimeters;

    public readonly float magnitude => inMeters.Length();

    public readonly float sqrMagnitude => inMeters.LengthSquared();

    /// <summary>Exact, and so no longer on the grid.</summary>
    public readonly Vector3 normalized => MathUtils.Direction(inMeters);

    /// <summary>
    /// A float holds every whole number only up to 16,777,216, so beyond about 167 km single
    /// centimetres can get lost here, and in any arithmetic that passes through.
    /// </summary>
    private readonly Vector3 inMeters => new(x, y, z);

    public static explicit operator PlanVector3(Vector3 meters) => new(meters);

    public static implicit operator Vector3(PlanVector3 vector) => vector.inMeters;

    /// <summary>
    /// Drops z; GetXZVector2 drops y instead.
    /// </summary>
    public static implicit operator Vector2(PlanVector3 vector) => new(vector.x, vector.y);

    /// <summary>
    /// Small results can vanish: one centimetre times 0.5 rounds to 0, and doubling that does not
    /// bring it back.
    /// </summary>
    public static PlanVector3 operator *(PlanVector3 vector, float factor) => new(vector.inMeters * factor);

    public static PlanVector3 operator *(float factor, PlanVector3 vector) => vector * factor;

    public static PlanVector3 operator /(PlanVector3 vector, float divisor) => new(vector.inMeters / divisor);

    /// <summary>
    /// Only the sum is rounded, so adding 0.004 to a coordinate of 0.01 leaves it at 0.01, however
    /// often it is repeated. With the plain vector on the left, Vector3's own operator applies and
    /// the result stays off the grid.
    /// </summary>
    public static PlanVector3 operator +(PlanVector3 vector, Vector3 meters) => new(vector.inMeters + meters);

    public static PlanVector3 operator +(PlanVector3 a, PlanVector3 b) => a + b.inMeters;

    public static PlanVector3 operator -(PlanVector3 a, PlanVector3 b) => a + -b.inMeters;

    public static PlanVector3 operator -(PlanVector3 vector) => new(-vector.inMeters);

    public static bool operator ==(PlanVector3 a, PlanVector3 b) => a.Equals(b);

    public static bool operator !=(PlanVector3 a, PlanVector3 b) => !a.Equals(b);

    /// <summary>From the first three values, in centimetres.</summary>
    public static PlanVector3 FromIntArray(int[] values) => new(values[0], values[1], values[2]);

    /// <summary>
    /// The exact counterpart of FromIntArray, with no rounding either way.
    /// </summary>
    public readonly int[] ToIntArray() => [_valueInCentimeters.x, _valueInCentimeters.y, _valueInCentimeters.z];

    /// <summary>Becomes one metre long, as nearly as the grid allows.</summary>
    public void Normalize() => this = new PlanVector3(normalized);

    public readonly Vector2 GetXZVector2() => new(x, z);

    public readonly bool Equals(PlanVector3 other) => _valueInCentimeters == other._valueInCentimeters;

    /// <summary>A plain vector and three whole numbers are taken as metres.</summary>
    public override readonly bool Equals(object? obj) => obj switch
    {
        PlanVector3 other => Equals(other),
        Vector3 meters => inMeters == meters,
        ValueTuple<int, int, int> meters => inMeters == new Vector3(meters.Item1, meters.Item2, meters.Item3),
        _ => false,
    };

    public override readonly int GetHashCode() => _valueInCentimeters.GetHashCode();

    public override readonly string ToString() => FormattableString.Invariant($"({x:F2}, {y:F2}, {z:F2})");

    /// <summary>
    /// Round takes a half to the even neighbour: 0.125 gives 12.5 and then 12, 0.375 gives 37.5 and
    /// then 38. The result must fit an int, which allows about 21 million metres either way.
    /// </summary>
    private static int ToCentimeters(float meters) => (int)MathF.Round(meters * CentimetersPerMeter);
}
