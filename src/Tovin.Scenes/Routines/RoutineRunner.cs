using System.Collections;
using Tovin.Scenes.Model;

namespace Tovin.Scenes.Routines;

/// <summary>Runs routines for code that has no component, on one that the host supplies.</summary>
public static class RoutineRunner
{
    public static Behaviour? instance { get; set; }

    private static Behaviour host => instance.IsAlive() ? instance : throw new InvalidOperationException("No component was set to run routines.");

    /// <param name="arg2">A name for the reader of the call; it is not used.</param>
    public static Routine? StartRoutine(IEnumerator arg1, string arg2 = "") => host.StartRoutine(arg1);

    public static void StopRoutine(Routine? arg1) => host.StopRoutine(arg1);
}
