namespace Tovin.Wellbeing;

/// <summary>What an element of the garden does while it is active: something in every frame, or a routine that goes on over many.</summary>
public abstract class Behaviour
{
    private readonly Stack<IEnumerator<Wait>> _routine = [];
    private double _resumeAt;

    public SceneNode node { get; internal set; } = null!;

    public bool isEnabled { get; private set; }

    protected double now => node.world.now;

    protected float frameTime => node.world.frameTime;

    protected Random random => node.world.random;

    internal void FollowNode()
    {
        if (isEnabled == node.isActiveInScene)
            return;
        isEnabled = !isEnabled;
        _routine.Clear();
        if (isEnabled)
            OnEnable();
        else
            OnDisable();
    }

    internal void Act()
    {
        Update();
        if (now >= _resumeAt)
            Resume();
    }

    protected internal virtual void Animate()
    {
    }

    protected internal virtual void LateUpdate()
    {
    }

    protected virtual void Update()
    {
    }

    protected virtual void OnEnable()
    {
    }

    protected virtual void OnDisable()
    {
    }

    /// <summary>Takes the place of the routine that runs. It ends when the element is switched off.</summary>
    protected void Start(IEnumerable<Wait> routine)
    {
        _routine.Clear();
        _routine.Push(routine.GetEnumerator());
        _resumeAt = 0;
    }

    protected float Rand((float min, float max) range) => float.Lerp(range.min, range.max, random.NextSingle());

    protected bool Happens(float chance) => random.NextSingle() < chance;

    /// <summary>A sine wave along the scene's clock.</summary>
    protected float Wave(float frequencyHz, float phase) => (float)Math.Sin(Math.Tau * frequencyHz * now + phase);

    private void Resume()
    {
        while (_routine.TryPeek(out var current))
        {
            if (!current.MoveNext())
            {
                _routine.Pop();
            }
            else if (current.Current.routine is { } inner)
            {
                _routine.Push(inner.GetEnumerator());
            }
            else
            {
                _resumeAt = now + current.Current.seconds;
                return;
            }
        }
    }
}

/// <summary>What a routine waits for: the next frame, some seconds, or the end of another routine.</summary>
public readonly record struct Wait(float seconds, IEnumerable<Wait>? routine)
{
    public static Wait Frame => default;

    public static Wait For(float seconds) => new(seconds, null);

    public static Wait For(IEnumerable<Wait> routine) => new(0, routine);
}
