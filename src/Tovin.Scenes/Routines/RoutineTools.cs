using System.Collections;
using Tovin.Foundation;
using Tovin.Scenes.Model;

namespace Tovin.Scenes.Routines;

/// <summary>Owns the global routines that name no owner of their own.</summary>
public sealed class GlobalRoutineHandler : Behaviour;

/// <summary>What is known of a global routine. It keeps neither the steps nor their owner alive.</summary>
public readonly struct GlobalRoutineData(IEnumerator routine, string? key, Behaviour owner)
{
    public WeakReference<IEnumerator> enumerator { get; } = new(routine);

    public string? routineKey { get; } = key;

    public WeakReference<Behaviour> owner { get; } = new(owner);
}

/// <summary>Routines that can be found and stopped from anywhere: by their steps, their key or their handle.</summary>
public static class RoutineTools
{
    private const int LogLimit = 20;

    private static readonly List<string> s_logs = [];
    private static GlobalRoutineHandler? s_owner;
    private static OrderedDictionary<Routine, GlobalRoutineData>? s_routines;

    /// <summary>Null until the first routine was started.</summary>
    public static IReadOnlyDictionary<Routine, GlobalRoutineData>? routines => s_routines;

    /// <summary>The latest starts and stops, oldest first.</summary>
    public static IReadOnlyList<string> logs => s_logs;

    /// <summary>Null when the owner cannot run routines.</summary>
    /// <param name="timeOut">Scaled seconds after which the routine is stopped; 0 for never.</param>
    /// <param name="actionOnTimeOut">Called in place of that stop.</param>
    public static Routine? StartGlobalRoutine(IEnumerator target, Behaviour? owner = null, string? routineKey = "", float timeOut = 0,
        Action<GlobalRoutineData>? actionOnTimeOut = null)
    {
        if (!s_owner.IsAlive())
            s_owner = new SceneObject(nameof(GlobalRoutineHandler)) { survivesSceneLoads = true }.AddComponent<GlobalRoutineHandler>();
        if (!owner.IsAlive())
            owner = s_owner;

        var routine = owner.StartRoutine(RunGlobalRoutine(target));
        if (timeOut > 0)
            owner.StartRoutine(RunTimeOutOnGlobalRoutine(target, timeOut, actionOnTimeOut));
        if (routine is null)
            return null;

        (s_routines ??= [])[routine] = new GlobalRoutineData(target, routineKey, owner);
        AddLog("+ " + routineKey);

        // One that ended in its first step was not yet listed when it tried to leave the list.
        if (routine.isDone)
            StopGlobalRoutine(routine);
        return routine;
    }

    public static Routine? FindGlobalRoutine(IEnumerator target) =>
        s_routines?.FirstOrDefault(entry => entry.Value.enumerator.TryGetTarget(out var steps) && steps == target).Key;

    public static List<Routine> FindGlobalRoutines(string? routineKey) =>
        s_routines?.Where(entry => entry.Value.routineKey == routineKey).Select(entry => entry.Key).ToList() ?? [];

    public static void StopGlobalRoutine(IEnumerator target) => StopGlobalRoutine(FindGlobalRoutine(target));

    public static void StopGlobalRoutine(string? routineKey)
    {
        foreach (var routine in Enumerable.Reverse(FindGlobalRoutines(routineKey)))
            StopGlobalRoutine(routine);
    }

    public static void StopGlobalRoutine(Routine? routine)
    {
        if (routine is null || s_routines is null || !s_routines.Remove(routine, out var data))
            return;
        if (data.owner.TryGetTarget(out var owner))
            owner.StopRoutine(routine);
        AddLog("- " + data.routineKey);
    }

    /// <summary>Steps a routine without a frame loop: its innermost steps that still run. False when it has ended.</summary>
    public static bool ContinueRoutine(IEnumerator? oEnumerator) =>
        oEnumerator is not null && (ContinueRoutine(oEnumerator.Current as IEnumerator) || oEnumerator.MoveNext());

    private static IEnumerator RunGlobalRoutine(IEnumerator target)
    {
        // A stop must reach the clean-up of the wrapped steps.
        using var cleanUp = target as IDisposable;
        while (target.MoveNext())
            yield return target.Current;
        StopGlobalRoutine(target);
    }

    private static IEnumerator RunTimeOutOnGlobalRoutine(IEnumerator target, float timeOut, Action<GlobalRoutineData>? actionOnTimeOut)
    {
        yield return new WaitForSeconds(timeOut);
        if (FindGlobalRoutine(target) is not { } routine)
            yield break;
        if (actionOnTimeOut is null)
            StopGlobalRoutine(routine);
        else
            actionOnTimeOut(s_routines![routine]);
    }

    private static void AddLog(string msg)
    {
        s_logs.Add($"[GLOBAL_ROUTINE][{Clock.Now:G}] {msg}");
        if (s_logs.Count > LogLimit)
            s_logs.RemoveAt(0);
    }
}
