namespace Tovin.Toolbox.States;

/// <summary>One state of a <see cref="StateManager"/>.</summary>
public abstract class State
{
    /// <summary>Null while the state is not the current one.</summary>
    protected StateManager? m_stateManager;

    public void SetStateManager(StateManager? stateManager) => m_stateManager = stateManager;

    public virtual void OnEnter()
    {
    }

    public virtual void OnUpdate()
    {
    }

    /// <summary>For the owner of the states to call; the manager does not.</summary>
    public virtual void OnLateUpdate()
    {
    }

    public virtual void OnExit() => m_stateManager = null;
}
