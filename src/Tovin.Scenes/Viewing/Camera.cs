using System.Drawing;
using System.Numerics;
using Tovin.Scenes.Model;

namespace Tovin.Scenes.Viewing;

/// <summary>Looks along its object's forward direction, in perspective.</summary>
public sealed class Camera : Component
{
    /// <summary>The angle from the lower to the upper edge, in degrees.</summary>
    public float fieldOfView { get; set; } = 60;

    public float nearClipPlane { get; set; } = 0.3f;

    public float farClipPlane { get; set; } = 1000;

    /// <summary>Where on the screen it draws, in pixels from the lower left corner.</summary>
    public RectangleF pixelRect { get; set; } = new(0, 0, 1920, 1080);

    /// <summary>Half the width and height of what is seen at a distance of 1.</summary>
    private Vector2 halfView => new Vector2(pixelRect.Width / pixelRect.Height, 1) * MathF.Tan(float.DegreesToRadians(fieldOfView / 2));

    /// <summary>The ray through a pixel. It starts on the near plane.</summary>
    public Ray ScreenPointToRay(Vector2 pixel)
    {
        var fromCentre = (pixel - pixelRect.Location.ToVector2()) / pixelRect.Size.ToVector2() * 2 - Vector2.One;
        var direction = Vector3.Transform(new Vector3(fromCentre * halfView, 1), transform.rotation);
        return new Ray(transform.position + direction * nearClipPlane, direction);
    }

    /// <summary>True unless the box lies wholly beyond one of the six sides of the view.</summary>
    public bool Sees(Bounds box)
    {
        var (eye, rotation, half) = (transform.position, transform.rotation, halfView);
        return Reaches(Vector3.UnitZ, nearClipPlane) && Reaches(-Vector3.UnitZ, -farClipPlane)
            && Reaches(new Vector3(1, 0, half.X), 0) && Reaches(new Vector3(-1, 0, half.X), 0)
            && Reaches(new Vector3(0, 1, half.Y), 0) && Reaches(new Vector3(0, -1, half.Y), 0);

        bool Reaches(Vector3 inward, float distance)
        {
            var normal = Vector3.Transform(inward, rotation);
            return Vector3.Dot(normal, box.center - eye) + Vector3.Dot(Vector3.Abs(normal), box.extents) >= distance;
        }
    }
}
