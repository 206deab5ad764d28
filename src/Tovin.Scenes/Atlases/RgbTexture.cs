using System.Numerics;
using Tovin.Scenes.Model;

namespace Tovin.Scenes.Atlases;

/// <summary>A colour of one byte a channel.</summary>
public readonly record struct Color32(byte r, byte g, byte b, byte a = 255);

/// <summary>An opaque picture of three bytes a pixel, without smaller levels and never smoothed. Its rows count from the bottom.</summary>
public sealed class RgbTexture : Texture
{
    private readonly byte[] _pixels;

    /// <param name="paint">Gives the pixel of a column and a row.</param>
    public RgbTexture(int width, int height, bool isReadable, Func<int, int, Color32> paint)
    {
        (this.width, this.height, this.isReadable) = (width, height, isReadable);
        _pixels = new byte[checked(3 * width * height)];
        for (var i = 0; i < width * height; i++)
            (_pixels[3 * i], _pixels[3 * i + 1], _pixels[3 * i + 2], _) = paint(i % width, i / width);
    }

    public int width { get; }

    public int height { get; }

    /// <summary>One that is not readable can only be drawn.</summary>
    public bool isReadable { get; }

    /// <summary>A copy, row by row.</summary>
    public Color32[] GetPixels() =>
        isReadable ? [.. Enumerable.Range(0, width * height).Select(PixelAt)] : throw new InvalidOperationException($"{this} is not readable.");

    /// <summary>What is drawn at texture coordinates from 0 to 1: the nearest pixel.</summary>
    public Color32 Sample(Vector2 uv) => PixelAt(Math.Clamp((int)(uv.X * width), 0, width - 1) + Math.Clamp((int)(uv.Y * height), 0, height - 1) * width);

    private Color32 PixelAt(int index) => new(_pixels[3 * index], _pixels[3 * index + 1], _pixels[3 * index + 2]);
}
