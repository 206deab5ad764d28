using System.Collections;
using Tovin.Foundation;
using Tovin.Scenes.Model;
using Tovin.Toolbox.Slicing;
using static Tovin.Scenes.Serialisation.Serializer;

namespace Tovin.Scenes.Serialisation;

// In these routines "counter" is the number of nodes done before: 0 for the outermost one, which alone gives frames back.
public sealed partial class SerializableSceneObject
{
    /// <summary>Checks one node whose children are objects already, and makes an inactive object of it: the step of a sliced JSON load.</summary>
    public static SceneObject CreateSceneObject(Dictionary<string, object?> dic, Transform? trParent, int? jsonVersion)
    {
        var node = SerializerVersionTools.SanitizedUpgradeToCurrentVersion(dic, out var errors, jsonVersion, ignoreChildren: true);
        var isUsable = !errors.HasUnfixedError() || errors[0].errorType == SerializerVersionTools.DataError.NoVersionNumber;
        var go = (isUsable ? TryCreateWithComponents(node) : null) ?? new SceneObject("error loading");
        go.SetActive(false);
        foreach (var entry in DicTools.GetValueList(node, "children") ?? [])
        {
            if (entry is not SceneObject child)
            {
                AppLog.Error($"A child of \"{go.name}\" is not an object and is left out.");
                continue;
            }
            child.transform.SetParent(go.transform, worldPositionStays: false);
            child.SetActive(true);
        }
        go.transform.SetParent(trParent, worldPositionStays: false);
        return go;
    }

    /// <summary>Fills this node from a live object.</summary>
    public IEnumerator SerializableSceneObjectASync(SceneObject go, AsyncMethod asyncMethod, int asyncParameter, TaskRegulator? taskRegulator,
        int totalChildCount, int counter, ReportProgress? reportProgressCallback) =>
        new Pace(asyncMethod, asyncParameter, taskRegulator).Spread(CaptureSteps(go, 1), counter, done => reportProgressCallback?.Invoke(
            $"{SerializerTexts.Get("SerializingObjects")}({done} / {totalChildCount})", HalfShare(done, totalChildCount)));

    /// <summary>Fills <see cref="exportedResult"/>.</summary>
    public IEnumerator ExportData(bool async, AsyncMethod asyncMethod, TaskRegulator? taskRegulator, int totalChildCount, int asyncParam,
        int counter, ReportProgress? reportProgressCallback) =>
        (async ? new Pace(asyncMethod, asyncParam, taskRegulator) : Pace.AtOnce).Spread(ExportSteps(isRoot: counter == 0, 1), counter,
            done => reportProgressCallback?.Invoke(
                $"{SerializerTexts.Get("ToDictionaryProgress")} ({done}/{totalChildCount})", 0.5f + HalfShare(done, totalChildCount)));

    /// <summary>Fills this node from a JSON object.</summary>
    public IEnumerator Create(Dictionary<string, object?>? dic, bool async, AsyncMethod asyncMethod, TaskRegulator? taskRegulator,
        int counter, int cycles) =>
        (async ? new Pace(asyncMethod, cycles, taskRegulator) : Pace.AtOnce).Spread(ReadSteps(dic, 1), counter);

    public IEnumerator SerializableFromDicASync(Dictionary<string, object?>? dic, AsyncMethod asyncMethod, int asyncParam, int counter)
    {
        yield return Create(dic, async: true, asyncMethod, Pace.StartRegulator(asyncMethod, asyncParam), counter, asyncParam);
    }

    /// <summary>Builds the tree, which stays inactive until it is whole.</summary>
    public IEnumerator DeserializeSceneObjectASync(AsyncMethod asyncMethod, int asyncParameter, TaskRegulator? regulator, int counter,
        Transform? parent, Action<SceneObject?>? goResult)
    {
        var go = CreateUnder(parent);
        go.SetActive(counter != 0);
        var steps = new Pace(asyncMethod, asyncParameter, regulator ?? Pace.StartRegulator(asyncMethod, asyncParameter)).Spread(BuildSteps(go, 1), counter);
        while (steps.MoveNext())
            yield return steps.Current;
        if (counter != 0)
            yield break;
        go.SetActive(true);
        goResult?.Invoke(go);
    }

    internal Dictionary<string, object?>? ExportAtOnce()
    {
        Pace.RunAtOnce(ExportSteps(isRoot: true, 1));
        return exportedResult;
    }

    /// <summary>What the checks let through but cannot be built spoils this node only.</summary>
    private static SceneObject? TryCreateWithComponents(Dictionary<string, object?> node)
    {
        var go = new SceneObject(DicTools.GetValueString(node, "name", SceneObject.DefaultName));
        try
        {
            DeserializeComponents(go, CreateSerializableComponents(DicTools.GetValueList(node, "components")));
            return go;
        }
        catch (Exception exception) when (exception is InvalidDataException or ArgumentException)
        {
            AppLog.Error($"\"{go.name}\" could not be built.", exception);
            SceneElement.DestroyImmediate(go);
            return null;
        }
    }

    // The root is among the nodes that are done, but not among the total.
    private static float HalfShare(int done, int total) => Math.Min(1, (float)done / total) * 0.5f;
}
