using Tovin.Scenes.Model;

namespace Tovin.Scenes.Routines;

/// <summary>Gives each <see cref="DirtyRunner"/> its turn once a frame, in the order in which they registered.</summary>
public sealed class DirtyRunnerManager : Behaviour
{
    private readonly List<DirtyRunner> _runners = [];

    /// <summary>The one created last.</summary>
    public static DirtyRunnerManager? instance { get; private set; }

    public void Register(DirtyRunner runner)
    {
        if (!_runners.Contains(runner))
            _runners.Add(runner);
    }

    public void Unregister(DirtyRunner runner) => _runners.Remove(runner);

    /// <summary>A call may add and remove runners: one that was added waits for the next frame, one that was removed is left out.</summary>
    public void CheckAllDirtyRunners()
    {
        foreach (var runner in _runners.ToArray().Where(_runners.Contains))
            runner.CheckDirty();
    }

    protected override void OnCreated() => instance = this;

    protected override void OnUpdate() => CheckAllDirtyRunners();
}
