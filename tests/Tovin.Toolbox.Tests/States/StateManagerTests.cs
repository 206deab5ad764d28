/*
 * Checks the order in which StateManager leaves, enters and updates states, using states that
 * write their calls to a shared list.
 */
using Tovin.Toolbox.States;

namespace Tovin.Toolbox.Tests.States;

public class StateManagerTests
{
    [Fact]
    public void AStateIsLeftBeforeTheNextIsEnteredEvenWhenLeavingFails()
    {
        using var errors = new ErrorRecorder();
        List<string> calls = [];
        var (manager, calm, failing) = (new StateManager(), new Traced("calm", calls), new Traced("failing", calls));

        manager.Enter(failing);
        manager.Enter(calm);
        // Entering the current state again leaves it first and then enters it anew.
        manager.Enter(calm);
        manager.UpdateCurrentState();
        // A state that was left loses its manager, even though its OnExit threw.
        Assert.Equal((calm, manager, null), (manager.Current, calm.Manager, failing.Manager));
        // Entering null just leaves the current state, and the update and exit that follow find
        // nothing to call.
        manager.Enter(null);
        manager.UpdateCurrentState();
        manager.Exit();

        Assert.Equal(["enter failing", "exit failing", "enter calm", "exit calm", "enter calm", "update calm", "exit calm"], calls);
        Assert.Contains("stuck", Assert.Single(errors));
    }

    private sealed class Traced(string name, List<string> calls) : State
    {
        public StateManager? Manager => m_stateManager;

        public override void OnEnter() => calls.Add("enter " + name);

        public override void OnUpdate() => calls.Add("update " + name);

        public override void OnExit()
        {
            // Recorded before the throw, so the list shows that leaving was tried.
            calls.Add("exit " + name);
            if (name == "failing")
                throw new InvalidOperationException("stuck");
        }
    }
}
