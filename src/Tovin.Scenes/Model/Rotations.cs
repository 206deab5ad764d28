using System.Numerics;

namespace Tovin.Scenes.Model;

/// <summary>Rotations from and to angles in degrees. Euler angles turn about Z first, then about X, then about Y.</summary>
public static class Rotations
{
    public static Quaternion FromEuler(Vector3 degrees)
    {
        var radians = Vector3.DegreesToRadians(degrees);
        return Quaternion.CreateFromYawPitchRoll(radians.Y, radians.X, radians.Z);
    }

    /// <summary>Each angle from 0 up to 360.</summary>
    public static Vector3 ToEuler(Quaternion rotation)
    {
        // From half sums and differences, which stay exact when looking straight up or down; an arc sine does not.
        double x = rotation.X, y = rotation.Y, z = rotation.Z, w = rotation.W;
        var (rising, falling) = (double.Hypot(w + x, y - z), double.Hypot(w - x, y + z));
        var (halfDifference, halfSum) = (Math.Atan2(y - z, w + x), Math.Atan2(y + z, w - x));
        if (falling < 1e-6)
            halfSum = halfDifference;
        else if (rising < 1e-6)
            halfDifference = halfSum;
        var pitch = 2 * Math.Atan2(rising, falling) - Math.PI / 2;
        return new Vector3(ToDegrees(pitch), ToDegrees(halfSum + halfDifference), ToDegrees(halfSum - halfDifference));
    }

    /// <summary>No rotation for an axis without length.</summary>
    public static Quaternion AngleAxis(float degrees, Vector3 axis) =>
        axis.LengthSquared() > 0 ? Quaternion.CreateFromAxisAngle(Vector3.Normalize(axis), float.DegreesToRadians(degrees)) : Quaternion.Identity;

    /// <summary>Turns Z into the direction and Y as near to up as it can be. No rotation for a direction without length.</summary>
    public static Quaternion LookRotation(Vector3 direction, Vector3 up)
    {
        if (direction.LengthSquared() == 0)
            return Quaternion.Identity;
        var z = Vector3.Normalize(direction);
        var x = Vector3.Cross(up, z);
        if (x.LengthSquared() < 1e-12f)
            x = Vector3.Cross(Math.Abs(z.Y) < 0.9f ? Vector3.UnitY : -Vector3.UnitZ * Math.Sign(z.Y), z);
        x = Vector3.Normalize(x);
        var y = Vector3.Cross(z, x);
        return Quaternion.CreateFromRotationMatrix(new Matrix4x4(x.X, x.Y, x.Z, 0, y.X, y.Y, y.Z, 0, z.X, z.Y, z.Z, 0, 0, 0, 0, 1));
    }

    private static float ToDegrees(double radians)
    {
        // Rounded to what a float quaternion can tell, so that a hair below 0 does not come out as 360.
        var degrees = Math.Round(double.RadiansToDegrees(radians), 4);
        return (float)((degrees + 720) % 360);
    }
}
