using System.Numerics;
using Tovin.Scenes.Model;

namespace Tovin.Scenes.Placement;

/// <summary>Turns its object with another one, about the chosen axes.</summary>
public sealed class CopyRotation : Behaviour
{
    public Transform? target { get; set; }

    public bool copyX { get; set; }

    public bool copyY { get; set; }

    public bool copyZ { get; set; }

    /// <summary>Degrees that are added to the copied angles.</summary>
    public Vector3 offset { get; set; }

    protected override void OnLateUpdate()
    {
        if (!target.IsAlive())
            return;
        var (copied, own) = (target.eulerAngles + offset, transform.eulerAngles);
        transform.eulerAngles = new Vector3(copyX ? copied.X : own.X, copyY ? copied.Y : own.Y, copyZ ? copied.Z : own.Z);
    }
}
