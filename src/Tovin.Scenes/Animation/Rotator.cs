using System.Numerics;
using Tovin.Scenes.Model;

namespace Tovin.Scenes.Animation;

/// <summary>Turns its object at a steady speed, about the axis that was set when it started.</summary>
public sealed class Rotator : Behaviour
{
    public enum Axis { Axis_X, Axis_Y, Axis_Z, Custom }

    private Vector3 _usedAxis;

    /// <summary>Degrees a second.</summary>
    public float fSpeed { get; set; }

    public Axis axis { get; set; } = Axis.Axis_Z;

    public Vector3 customAxis { get; set; }

    public Space spaceRotation { get; set; } = Space.Self;

    protected override void OnStart() => _usedAxis = axis switch
    {
        Axis.Axis_X => Vector3.UnitX,
        Axis.Axis_Y => Vector3.UnitY,
        Axis.Axis_Z => Vector3.UnitZ,
        Axis.Custom => customAxis,
        _ => _usedAxis,
    };

    protected override void OnUpdate() => transform.Rotate(_usedAxis * fSpeed * scene.deltaTime, spaceRotation);
}
