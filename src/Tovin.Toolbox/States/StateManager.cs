using Tovin.Foundation;

namespace Tovin.Toolbox.States;

/// <summary>Is in one state at most, and leaves it before it enters the next.</summary>
public class StateManager
{
    public State? Current { get; private set; }

    public void Enter(State? state)
    {
        Exit();
        Current = state;
        state?.SetStateManager(this);
        state?.OnEnter();
    }

    /// <summary>A state that fails on its way out is left all the same.</summary>
    public void Exit()
    {
        if (Current is not { } state)
            return;
        try
        {
            state.OnExit();
        }
        catch (Exception exception)
        {
            AppLog.Error($"State {state.GetType().Name} failed to exit", exception);
        }
        state.SetStateManager(null);
        Current = null;
    }

    public void UpdateCurrentState() => Current?.OnUpdate();
}
