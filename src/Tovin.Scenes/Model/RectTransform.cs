using System.Numerics;

namespace Tovin.Scenes.Model;

/// <summary>The transform of a flat element: a rectangle that hangs on anchors in its parent's rectangle.</summary>
public sealed class RectTransform : Transform
{
    public Vector2 anchorMin { get; set; } = new(0.5f);

    public Vector2 anchorMax { get; set; } = new(0.5f);

    public Vector2 pivot { get; set; } = new(0.5f);

    /// <summary>By how much the rectangle is larger than the space between its anchors.</summary>
    public Vector2 sizeDelta { get; set; } = new(100);

    public Vector2 size => sizeDelta + (anchorMax - anchorMin) * ((parent as RectTransform)?.size ?? Vector2.Zero);

    /// <summary>The pivot's distance from the anchors. It is the local position that is stored: set anchors and pivot first.</summary>
    public Vector2 anchoredPosition
    {
        get => anchoredPosition3D.AsVector2();
        set => anchoredPosition3D = new Vector3(value, localPosition.Z);
    }

    public Vector3 anchoredPosition3D
    {
        get => localPosition - anchorPoint;
        set => localPosition = value + anchorPoint;
    }

    private Vector3 anchorPoint => parent is RectTransform frame
        ? new Vector3((anchorMin + (anchorMax - anchorMin) * pivot - frame.pivot) * frame.size, 0)
        : Vector3.Zero;
}
