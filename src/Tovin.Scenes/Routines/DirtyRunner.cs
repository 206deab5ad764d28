using Tovin.Scenes.Model;

namespace Tovin.Scenes.Routines;

/// <summary>Turns any number of changes into one call in the next frame.</summary>
public sealed class DirtyRunner
{
    private readonly Action? _onDirty;
    private bool _isDirty;

    /// <param name="autoRegister">Also creates the manager when there is none.</param>
    public DirtyRunner(Action? onDirtyCallback, bool autoRegister)
    {
        _onDirty = onDirtyCallback;
        if (!autoRegister)
            return;
        if (!DirtyRunnerManager.instance.IsAlive())
            new SceneObject(nameof(DirtyRunnerManager)).AddComponent<DirtyRunnerManager>();
        Register();
    }

    private static DirtyRunnerManager manager =>
        DirtyRunnerManager.instance.IsAlive() ? DirtyRunnerManager.instance : throw new InvalidOperationException("There is no DirtyRunnerManager.");

    public void Register() => manager.Register(this);

    public void Unregister() => manager.Unregister(this);

    public void SetDirty() => _isDirty = true;

    /// <summary>A change that the call itself makes asks for no further call; a call that fails is made again.</summary>
    public void CheckDirty()
    {
        if (!_isDirty)
            return;
        _onDirty?.Invoke();
        _isDirty = false;
    }
}
