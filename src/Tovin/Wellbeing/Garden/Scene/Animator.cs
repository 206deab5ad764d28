namespace Tovin.Wellbeing;

/// <summary>Plays one of several named animations, the first one unless told otherwise.</summary>
public sealed class Animator(params Animator.State[] states) : Behaviour
{
    /// <param name="length">Seconds of one pass.</param>
    /// <param name="pose">Sets the parts for a time, which is counted in passes and goes on beyond 1.</param>
    public sealed record State(string name, float length, Action<float> pose);

    public State state { get; private set; } = states[0];

    public float speed { get; set; } = 1;

    /// <summary>The passes played since the state began.</summary>
    public double normalizedTime { get; private set; }

    /// <summary>Plays a state from its beginning.</summary>
    public void Play(string name)
    {
        state = states.First(one => one.name == name);
        normalizedTime = 0;
        state.pose(0);
    }

    protected internal override void Animate()
    {
        normalizedTime += frameTime * speed / state.length;
        state.pose((float)normalizedTime);
    }

    protected override void OnEnable() => Play(states[0].name);
}
