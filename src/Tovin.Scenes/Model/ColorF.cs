/*
 * Channels are stored unclamped and compared exactly, so callers that allow for rounding measure
 * the difference themselves.
 */
using System.Numerics;

namespace Tovin.Scenes.Model;

/// <summary>A colour whose channels run from 0 to 1.</summary>
public readonly record struct ColorF(float r, float g, float b, float a = 1)
{
    public static readonly ColorF white = new(1, 1, 1);
    public static readonly ColorF black = new(0, 0, 0);
    public static readonly ColorF red = new(1, 0, 0);
    public static readonly ColorF green = new(0, 1, 0);
    public static readonly ColorF blue = new(0, 0, 1);
    /// <summary>
    /// As a new colour, MaterialModifier takes this to mean that copies keep their own.
    /// </summary>
    public static readonly ColorF magenta = new(1, 0, 1);

    public Vector4 ToVector4() => new(r, g, b, a);
}
