/*
 * Offers double arithmetic with angles in degrees, float and vector comparisons with a tolerance,
 * an average and a modulo. The methods share no state; the vector comparisons come down to the
 * float one, and rounding passes through WithoutNegativeZero. Within this namespace the name Math
 * means this class and hides System.Math.
 */
using System.Numerics;

namespace Tovin.Toolbox.Expressions;

/// <summary>Arithmetic with angles in degrees, a true modulo and comparisons that forgive.</summary>
public static class Math
{
    /// <summary>0 for no values.</summary>
    public static float Average(float[] val) => val.Length == 0 ? 0 : val.Aggregate((sum, value) => sum + value) / val.Length;

    /// <summary>The remainder with the sign of <paramref name="m"/>; <paramref name="x"/> itself when that is 0.</summary>
    public static int mod(int x, int m) => m == 0 ? x : (int)(((long)x % m + m) % m);

    /// <summary>
    /// Both bounds count as equal, and NaN equals nothing. The default tolerance is lost in
    /// rounding except close to zero, so 1f then equals just 1f.
    /// </summary>
    public static bool AreValuesEqual(float val1, float val2, float tolerance = float.Epsilon) =>
        val2 - tolerance <= val1 && val1 <= val2 + tolerance;

    /// <summary>
    /// Compares axis by axis, not by distance: with a tolerance of 1, (0, 0) equals (1, 1).
    /// </summary>
    public static bool AreValuesEqual(Vector2 val1, Vector2 val2, float tolerance = float.Epsilon) =>
        AreValuesEqual(val1.X, val2.X, tolerance) && AreValuesEqual(val1.Y, val2.Y, tolerance);

    public static bool AreValuesEqual(Vector3 val1, Vector3 val2, float tolerance = float.Epsilon) =>
        AreValuesEqual(val1.AsVector2(), val2.AsVector2(), tolerance) && AreValuesEqual(val1.Z, val2.Z, tolerance);

    /// <summary>
    /// Starts from the first value, so an empty array raises an IndexOutOfRangeException.
    /// </summary>
    public static double Min(double[] values) => values.Aggregate(values[0], (min, value) => value < min ? value : min);

    public static double Max(double[] values) => values.Aggregate(values[0], (max, value) => value > max ? value : max);

    public static double Abs(double value) => double.Abs(value);

    public static double Cos(double angleInDegree) => double.Cos(double.DegreesToRadians(angleInDegree));

    public static double Sin(double angleInDegree) => double.Sin(double.DegreesToRadians(angleInDegree));

    public static double Tan(double angleInDegree) => double.Tan(double.DegreesToRadians(angleInDegree));

    public static double Pow(double value, double power) => double.Pow(value, power);

    public static double Sqrt(double value) => double.Sqrt(value);

    public static double Floor(double value) => WithoutNegativeZero(double.Floor(value));

    public static double Ceil(double value) => WithoutNegativeZero(double.Ceiling(value));

    /// <summary>
    /// Rounds down, not towards zero: -7 by 2 gives -4. A zero divisor gives an infinity or NaN.
    /// </summary>
    public static double IntegerDivision(double dividend, double divisor) => Floor(dividend / divisor);

    /// <summary>For unsigned numbers of every width.</summary>
    public static bool IsPowerOfTwo(ulong n) => BitOperations.IsPow2(n);

    /// <summary>
    /// -0.0 == 0 holds, so Ceil(-0.5) gives a plain 0 instead of a negative one.
    /// </summary>
    private static double WithoutNegativeZero(double value) => value == 0 ? 0 : value;
}
