using Tovin.Foundation;
using Tovin.Toolbox.Objects;

namespace Tovin.Toolbox.Slicing;

/// <summary>
/// The time that long work may take in one frame: ask <see cref="ShouldYield"/> after each unit, give the frame back on a yes,
/// and <see cref="Restart"/> when the work goes on.
/// </summary>
public sealed class TaskRegulator : CommonToolsBase
{
    private const float NeverYield = -1;

    private static readonly List<WeakReference<TaskRegulator>> _taskRegulators = [];

    private readonly bool _isRegistered;
    private Watch? _watch;

    public TaskRegulator(bool autoStart, bool autoAdaptTime) : this(NeverYield, autoStart, autoAdaptTime) { }

    /// <param name="autoAdaptTime">Lets <see cref="UpdateTasksYieldTime"/> change the budget.</param>
    public TaskRegulator(float yieldTime, bool autoStart, bool autoAdaptTime)
    {
        this.yieldTime = yieldTime;
        if (autoStart)
            Start();
        _isRegistered = autoAdaptTime;
        if (autoAdaptTime)
            RegisterTask(this);
    }

    /// <summary>The budget in seconds; 0 or less never yields.</summary>
    public float yieldTime { get; private set; }

    private Watch watch => _watch ?? throw new InvalidOperationException("The regulator was not started, or was destroyed.");

    /// <summary>Adapts the budget of every regulator that asked for it to the time the last frame took.</summary>
    public static void UpdateTasksYieldTime(float deltaTime, float targetDeltaTime, float minDeltaTime, float maxDeltaTime)
    {
        foreach (var entry in _taskRegulators)
        {
            if (entry.TryGetTarget(out var regulator))
                regulator.CheckFrameDeltaTime(deltaTime, targetDeltaTime, minDeltaTime, maxDeltaTime);
        }
    }

    /// <summary>Adds a quarter of the time that the frame had to spare, or takes a quarter of its excess away.</summary>
    public void CheckFrameDeltaTime(float deltaTime, float targetDeltaTime, float minDeltaTime, float maxDeltaTime)
    {
        var adapted = yieldTime + 0.25f * (targetDeltaTime - deltaTime);
        yieldTime = adapted < minDeltaTime ? minDeltaTime : Math.Min(adapted, maxDeltaTime);
    }

    /// <summary>Seconds counted, in whole milliseconds.</summary>
    public float GetTime() => (float)(Math.Floor(watch.elapsed.TotalMilliseconds) * 0.001);

    public bool ShouldYield() => yieldTime > 0 && GetTime() > yieldTime;

    /// <summary>Goes on from the time already counted.</summary>
    public void Start() => _watch = new Watch(_watch?.elapsed ?? TimeSpan.Zero, Clock.provider.GetTimestamp());

    public void Stop() => _watch = new Watch(watch.elapsed, null);

    public void Reset() => _watch = watch with { counted = TimeSpan.Zero, runningSince = null };

    public void Restart()
    {
        Reset();
        Start();
    }

    public void Destroy()
    {
        Stop();
        (_watch, yieldTime) = (null, NeverYield);
        if (_isRegistered)
            UnregisterTask(this);
    }

    private static void RegisterTask(TaskRegulator task) => _taskRegulators.Add(new WeakReference<TaskRegulator>(task));

    private static void UnregisterTask(TaskRegulator task) => _taskRegulators.RemoveAll(entry => !entry.TryGetTarget(out var other) || other == task);

    /// <summary>A stopwatch on the program's clock.</summary>
    private readonly record struct Watch(TimeSpan counted, long? runningSince)
    {
        public TimeSpan elapsed => runningSince is { } start ? counted + Clock.provider.GetElapsedTime(start) : counted;
    }
}
