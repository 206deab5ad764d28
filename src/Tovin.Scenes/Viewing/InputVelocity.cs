using System.Numerics;
using Tovin.Scenes.Drawing;
using Tovin.Scenes.Model;

namespace Tovin.Scenes.Viewing;

/// <summary>Measures how the pointer has moved lately. A new one takes the place of the one before.</summary>
public sealed class InputVelocity : Behaviour
{
    private const float MarkerSize = 5;

    private readonly List<TimedInput> timedInputs = [];

    public static InputVelocity? instance { get; private set; }

    /// <summary>Zero without an instance.</summary>
    public static Vector3 velocity => instance?.GetVelocity() ?? Vector3.Zero;

    /// <summary>How many seconds it looks back.</summary>
    public float averageVelocityTime { get; set; } = 0.25f;

    /// <summary>Whether a development tool shows the samples while the object is selected.</summary>
    public bool bDebug { get; set; }

    /// <inheritdoc cref="velocity"/>
    public static Vector3 GetInputVelocity() => velocity;

    /// <summary>The way from the first sample to the last, by sample and by second looked back.</summary>
    public Vector3 GetVelocity() =>
        timedInputs is [var first, .., var last] ? (last.position - first.position) / timedInputs.Count / averageVelocityTime : Vector3.Zero;

    protected override void OnCreated()
    {
        Destroy(instance);
        instance = this;
    }

    protected override void OnUpdate()
    {
        var position = Pointer.Of(scene).position;
        if (!float.IsNaN(position.X))
            timedInputs.Add(new TimedInput(scene.time, position));
        timedInputs.RemoveAll(input => input.time < scene.time - averageVelocityTime);
    }

    protected override void OnDestroyed()
    {
        if (instance == this)
            instance = null;
    }

    protected internal override void OnDrawGizmos(bool isSelected)
    {
        if (isSelected && bDebug)
            timedInputs.ForEach(input => DebugDrawer.DrawCube(input.position, MarkerSize, ColorF.white));
    }

    private readonly record struct TimedInput(float time, Vector3 position);
}
