using System.Numerics;

namespace Tovin.Wellbeing;

/// <summary>Bends a flower in the wind, each at its own pace.</summary>
public sealed class FlowerSway : Behaviour
{
    private (float maxAngle, float frequencyHz, float phase)? _sway;

    protected override void Update()
    {
        var (maxAngle, frequencyHz, phase) = _sway ??= (Rand((4, 9)), Rand((0.25f, 0.6f)), Rand((0, MathF.Tau)));
        node.rotation = maxAngle * Wave(frequencyHz, phase);
    }
}

/// <summary>Turns a flower's face a little to the left and right, which from the front makes it narrower.</summary>
public sealed class FlowerMove : Behaviour
{
    private const float MaxAngle = 10;

    private (float offset, float speed)? _turn;

    protected override void Update()
    {
        var (offset, speed) = _turn ??= (Rand((0, 100)), Rand((6, 10)));
        var angle = MaxAngle * Wave(speed * 0.1f / MathF.Tau, offset);
        node.scale = new Vector2(MathF.Cos(float.DegreesToRadians(angle)), 1);
    }
}

/// <summary>Lets a halo swell and shrink.</summary>
public sealed class HaloPulse : Behaviour
{
    private const float ScaleAmplitude = 0.05f;
    private const float FrequencyHz = 0.4f;

    private float? _phase;

    protected override void Update() => node.scale = new Vector2(1 + ScaleAmplitude * Wave(FrequencyHz, _phase ??= Rand((0, MathF.Tau))));
}
