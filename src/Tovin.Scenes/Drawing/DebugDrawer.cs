using System.Drawing;
using System.Numerics;
using Tovin.Scenes.Model;

namespace Tovin.Scenes.Drawing;

/// <summary>A line for the developer's eyes, to be shown for so many seconds.</summary>
public readonly record struct DebugLine(Vector3 start, Vector3 end, ColorF color, float duration);

public enum DebugSolidKind { Sphere, Cube }

/// <summary>A marker for the developer's eyes, to be shown for one frame. The size is a sphere's radius or a cube's edge.</summary>
public readonly record struct DebugSolid(DebugSolidKind kind, Vector3 center, float size, ColorF color);

/// <summary>Draws shapes as debug lines. A flat shape lies in the plane across one axis, at a height on that axis.</summary>
public static class DebugDrawer
{
    private const float ShapeSeconds = 20;
    private const float CircleSeconds = 5;
    private const int CircleChords = 16;
    private const float ArrowHeadShare = 0.1f;
    private const float ArrowHeadDegrees = 33;

    /// <summary>A tool that shows the lines listens here; without one they go nowhere.</summary>
    public static event Action<DebugLine>? onLine;

    /// <summary>The same for markers.</summary>
    public static event Action<DebugSolid>? onSolid;

    /// <summary>The axis that stands upright on a flat drawing.</summary>
    public enum Plan { X, Y, Z }

    public static void DrawLine(Vector3 start, Vector3 end, ColorF color, float duration) => onLine?.Invoke(new DebugLine(start, end, color, duration));

    public static void DrawSphere(Vector3 center, float radius, ColorF color) =>
        onSolid?.Invoke(new DebugSolid(DebugSolidKind.Sphere, center, radius, color));

    public static void DrawCube(Vector3 center, float edge, ColorF color) => onSolid?.Invoke(new DebugSolid(DebugSolidKind.Cube, center, edge, color));

    /// <summary>A cross that reaches <paramref name="size"/> along each axis.</summary>
    public static void DrawPoint(Vector3 point, ColorF color, float size, float duration)
    {
        foreach (var axis in new[] { Vector3.UnitX, Vector3.UnitY, Vector3.UnitZ })
            DrawLine(point - axis * size, point + axis * size, color, duration);
    }

    public static void DrawPoint(Plan plan, float height, ColorF color, Vector2 point, float size, float duration)
    {
        if (Enum.IsDefined(plan))
            DrawPoint(OnPlan(plan, height, point), color, size, duration);
    }

    public static void DrawCircle(Plan plan, Vector3 center, float radius, ColorF color)
    {
        var angles = Enumerable.Range(0, CircleChords).Select(step => step * MathF.Tau / CircleChords);
        if (Enum.IsDefined(plan))
            DrawShape(color, CircleSeconds, [.. angles.Select(angle => center + GetVector3OnPlanFromSinCos(plan, angle, radius))]);
    }

    public static void DrawCircle(Plan plan, float height, Vector2 center, float radius, ColorF color) =>
        DrawCircle(plan, OnPlan(plan, height, center), radius, color);

    /// <summary>The point of a circle around the origin, at an angle in radians.</summary>
    public static Vector3 GetVector3OnPlanFromSinCos(Plan plan, float angle, float radius)
    {
        var (sin, cos) = MathF.SinCos(angle);
        return OnPlan(plan, 0, plan == Plan.X ? new Vector2(sin, cos) : new Vector2(cos, sin)) * radius;
    }

    public static void DrawRect(Plan plan, RectangleF rect, float height, ColorF color, float duration) => DrawShape(
        plan, height, color, duration, new(rect.Left, rect.Top), new(rect.Right, rect.Top), new(rect.Right, rect.Bottom), new(rect.Left, rect.Bottom));

    /// <summary>A closed polygon.</summary>
    public static void DrawShape(ColorF color, float duration, params Vector3[] points)
    {
        for (var i = 0; i < points.Length; i++)
            DrawLine(points[i], points[(i + 1) % points.Length], color, duration);
    }

    public static void DrawShape(ColorF color, params Vector3[] points) => DrawShape(color, ShapeSeconds, points);

    public static void DrawShape(Plan plan, float height, ColorF color, float duration, params Vector2[] points)
    {
        if (Enum.IsDefined(plan))
            DrawShape(color, duration, Array.ConvertAll(points, point => OnPlan(plan, height, point)));
    }

    public static void DrawShape(Plan plan, float height, ColorF color, params Vector2[] points) => DrawShape(plan, height, color, ShapeSeconds, points);

    /// <summary>An arrow.</summary>
    public static void DrawVector3(ColorF color, float duration, Vector3 start, Vector3 vector)
    {
        var (tip, back) = (start + vector, -ArrowHeadShare * vector);
        DrawLine(start, tip, color, duration);
        for (var quarter = 1; quarter <= 4; quarter++)
        {
            var axis = Vector3.Transform(Vector3.UnitY, Rotations.AngleAxis(quarter * 90, back));
            DrawLine(tip, tip + Vector3.Transform(back, Rotations.AngleAxis(ArrowHeadDegrees, axis)), color, duration);
        }
    }

    public static void DrawVector2(Plan plan, float height, ColorF color, float duration, Vector2 start, Vector2 vector)
    {
        if (Enum.IsDefined(plan))
            DrawVector3(color, duration, OnPlan(plan, height, start), OnPlan(plan, 0, vector));
    }

    public static void DrawBounds(Bounds box, ColorF color, float duration)
    {
        var (min, max) = (box.min, box.max);
        Vector2[] corners = [new(min.X, min.Z), new(max.X, min.Z), new(max.X, max.Z), new(min.X, max.Z)];
        DrawShape(Plan.Y, min.Y, color, duration, corners);
        DrawShape(Plan.Y, max.Y, color, duration, corners);
        foreach (var corner in corners)
            DrawLine(OnPlan(Plan.Y, min.Y, corner), OnPlan(Plan.Y, max.Y, corner), color, duration);
    }

    private static Vector3 OnPlan(Plan plan, float height, Vector2 point) => plan switch
    {
        Plan.X => new Vector3(height, point.X, point.Y),
        Plan.Y => new Vector3(point.X, height, point.Y),
        Plan.Z => new Vector3(point, height),
        _ => Vector3.Zero,
    };
}
