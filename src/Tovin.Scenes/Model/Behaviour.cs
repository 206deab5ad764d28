using System.Collections;

namespace Tovin.Scenes.Model;

/// <summary>A component that the scene calls through its life and in every frame, and that can run routines.</summary>
public abstract class Behaviour : Component
{
    private readonly List<Routine> _routines = [];
    private bool _isCreated;
    private bool _isEnabled;
    private bool _isStarted;
    private bool _isEnding;

    /// <summary>Runs the routine up to its first wait. Null when the object is inactive; deactivating it later stops the routine.</summary>
    public Routine? StartRoutine(IEnumerator steps)
    {
        if (!isOnActiveObject || _isEnding)
            return null;
        var routine = new Routine(this, steps);
        _routines.Add(routine);
        scene.routines.Add(routine);
        routine.Resume();
        return routine;
    }

    /// <summary>A routine may stop itself.</summary>
    public void StopRoutine(Routine? routine)
    {
        if (routine is not null && _routines.Contains(routine))
            routine.Stop();
    }

    public void StopAllRoutines()
    {
        foreach (var routine in _routines.ToArray())
            routine.Stop();
    }

    /// <summary>Once, as soon as the component is on an active object, enabled or not.</summary>
    protected virtual void OnCreated() { }

    protected virtual void OnEnabled() { }

    /// <summary>Once, before the first update.</summary>
    protected virtual void OnStart() { }

    protected virtual void OnUpdate() { }

    /// <summary>After all updates and routines of the frame.</summary>
    protected virtual void OnLateUpdate() { }

    protected virtual void OnDisabled() { }

    /// <summary>Once, and only after <see cref="OnCreated"/>. The component still counts as alive during this call.</summary>
    protected virtual void OnDestroyed() { }

    internal override void RefreshActivity()
    {
        if (isOnActiveObject && !_isCreated && !_isEnding)
        {
            _isCreated = true;
            Scene.Guard(this, OnCreated);
        }
        if (!isOnActiveObject || _isEnding)
            StopAllRoutines();

        if (_isEnabled == (isActiveAndEnabled && !_isEnding))
            return;
        _isEnabled = !_isEnabled;
        if (_isEnabled)
            scene.enabledBehaviours.Add(this);
        else
            scene.enabledBehaviours.Remove(this);
        Scene.Guard(this, _isEnabled ? OnEnabled : OnDisabled);
    }

    internal void StartOnce()
    {
        if (_isStarted)
            return;
        _isStarted = true;
        Scene.Guard(this, OnStart);
    }

    internal void RunUpdate() => RunWhenStarted(OnUpdate);

    internal void RunLateUpdate() => RunWhenStarted(OnLateUpdate);

    internal void Forget(Routine routine)
    {
        _routines.Remove(routine);
        scene.routines.Remove(routine);
    }

    private protected override void End()
    {
        if (_isEnding)
            return;
        _isEnding = true;
        RefreshActivity();
        if (_isCreated)
            Scene.Guard(this, OnDestroyed);
        base.End();
    }

    /// <summary>A component that came in the middle of the frame starts just before its first call.</summary>
    private void RunWhenStarted(Action call)
    {
        StartOnce();
        if (isActiveAndEnabled)
            Scene.Guard(this, call);
    }
}
