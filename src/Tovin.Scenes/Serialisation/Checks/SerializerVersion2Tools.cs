/*
 * Walks the JSON tree of a saved scene and repairs it in place, reporting what it finds.
 * SanitizeData builds the tables of tests and hands the root to TestSceneObject, which runs the
 * node tests; CheckChildren calls it again for the nodes below. CheckComponents picks the tests
 * for a component by its type and drops those that fail. Tests mend what they can through Repair
 * and report through Report or Reject. An exception in a node test is reported and the walk goes
 * on, while one in a component test removes that component.
 */
using Tovin.Foundation;

namespace Tovin.Scenes.Serialisation;

/// <summary>The checks of version 2: of the node, of its placement, of its mesh and of a building's path-finding data.</summary>
public partial class SerializerVersion2Tools : SerializerVersionTools
{
    /// <summary>Checks one JSON object and repairs it in place.</summary>
    public delegate void Test(Dictionary<string, object?> dic);

    private const string BuildingTypeName = "ExternalTools.Common.Building3D.DesignerIFCInfos";
    /// <summary>
    /// Handed to GetValueString as the fallback and compared with its answer, so a stored text of
    /// the same value counts as unreadable too.
    /// </summary>
    private const string Unreadable = "ERROR";

    /// <summary>
    /// These arrays are shared and are read, not changed: CheckTransformValues copies numbers out
    /// of them. Their length is also the number of values that it demands.
    /// </summary>
    private static readonly float[] default_position = [0, 0, 0];
    private static readonly float[] default_rotation = [0, 0, 0];
    private static readonly float[] default_scale = [1, 1, 1];

    // By the type of the component. The node's own tests stand apart, so that no component can ask for them by name.
    private readonly Dictionary<string, Test[]> _testsToRun = [];
    /// <summary>
    /// Empty until BuildTestsToRun has run.
    /// </summary>
    private Test[] _nodeTests = [];

    /// <summary>Version 1 has the same form.</summary>
    public override void UpdateFromPreviousVersion() { }

    public override void SanitizeData()
    {
        // Has to come first: without the tables the walk would run no test at all.
        BuildTestsToRun();
        TestSceneObject(jsonData);
    }

    public virtual void TestSceneObject(Dictionary<string, object?> node)
    {
        foreach (var test in _nodeTests)
        {
            if (FailureOf(test, node) is { } exception)
                Report(null, node, DataError.Unknown, exception);
        }
    }

    /// <summary>
    /// Calls the virtual Build methods, so a subclass can change the tests of one kind by
    /// overriding its method. A type without an entry here loses its components in CheckComponent.
    /// </summary>
    public virtual void BuildTestsToRun()
    {
        _nodeTests = BuildSceneObjectTests();
        _testsToRun[SerializableMeshFilter.TypeName] = BuildMeshFilterTests();
        _testsToRun[SerializableTransform.TypeName] = BuildTransformTests();
        _testsToRun[BuildingTypeName] = BuildDesignerIFCInfosTests();
    }

    /// <summary>
    /// The flag is read when the tests are built, so setting it later has no effect until they are
    /// built again.
    /// </summary>
    public virtual Test[] BuildSceneObjectTests() => ignoreChildren ? [CheckName, CheckComponents] : [CheckName, CheckComponents, CheckChildren];

    /// <summary>
    /// The tests run in this order, and one that throws keeps the later ones from running, because
    /// the component is then dropped.
    /// </summary>
    public virtual Test[] BuildMeshFilterTests() => [CheckVertices, CheckTriangles, CheckNormals, CheckColors];

    public virtual Test[] BuildTransformTests() => [CheckTransform];

    public virtual Test[] BuildDesignerIFCInfosTests() => [CheckAStar];

    public virtual void CheckName(Dictionary<string, object?> dic)
    {
        // A name that cannot be read is replaced without a finding.
        if (DicTools.GetValueString(dic, "name", Unreadable) == Unreadable)
            dic["name"] = "DefaultName";
    }

    /// <summary>Removes the components that cannot be read, and those of a type that has no tests.</summary>
    public virtual void CheckComponents(Dictionary<string, object?> dic) =>
        KeepOnly(DicTools.GetValueList(dic, "components"), entry => CheckComponent(dic, entry));

    public virtual void CheckChildren(Dictionary<string, object?> dic)
    {
        foreach (var child in DicTools.GetValueList(dic, "children") ?? [])
        {
            // Goes through TestSceneObject, which catches what a test throws, so a failure inside
            // one child does not keep its siblings from being checked.
            if (child is Dictionary<string, object?> node)
                TestSceneObject(node);
            else
                Report("Couldn't read child", dic, DataError.CorruptedChild);
        }
    }

    public virtual void CheckTransform(Dictionary<string, object?> dic)
    {
        CheckTransformValues(dic, "p", default_position);
        CheckTransformValues(dic, "r", default_rotation);
        CheckTransformValues(dic, "s", default_scale);
    }

    public virtual void CheckTransformValues(Dictionary<string, object?> dic, string key, float[] defaultValues)
    {
        // A missing key is left missing and is not reported.
        if (!dic.ContainsKey(key))
            return;
        var values = DicTools.GetValueListAsFloatArray(dic, key) ?? [];
        if (values.Length != defaultValues.Length)
        {
            Report($"transform's {key} doesn't have {defaultValues.Length} values", dic, DataError.CorruptedTransform);
            // Keeps what is there and takes the rest from the defaults by position: a scale of [2]
            // becomes [2, 1, 1], and [1, 2, 3, 4] is cut to [1, 2, 3]. The variable must follow,
            // or the next step would index the old array.
            Store(dic, key, values = [.. values.Take(defaultValues.Length), .. defaultValues.Skip(values.Length)]);
        }
        if (RepairNumbers(dic, values, "transform value is NaN or Infinity", i => defaultValues[i]))
            Store(dic, key, values);
    }

    /// <summary>
    /// Returns the exception instead of handling it, because the callers differ: TestSceneObject
    /// reports it and goes on, CheckComponent refuses the component.
    /// </summary>
    private static Exception? FailureOf(Test test, Dictionary<string, object?> dic)
    {
        try
        {
            test(dic);
            return null;
        }
        catch (Exception exception)
        {
            return exception;
        }
    }

    /// <summary>The list changes only at the end, so that each finding's copy shows it whole.</summary>
    private static void KeepOnly(List<object?>? entries, Predicate<object?> isSound)
    {
        var kept = entries?.FindAll(isSound) ?? [];
        // Refills the same list object, which the JSON tree still holds, so nothing has to be
        // stored back. A null list is passed over.
        entries?.Clear();
        entries?.AddRange(kept);
    }

    private bool CheckComponent(Dictionary<string, object?> node, object? entry)
    {
        if (entry is not Dictionary<string, object?> component)
            return Reject("Couldn't read component", node, DataError.CorruptedComponent);
        var type = DicTools.GetValueString(component, "type", Unreadable);
        // The table doubles as the list of permitted types, so a new component type needs an
        // entry, if only an empty one, to survive.
        if (!_testsToRun.TryGetValue(type, out var tests))
            return Reject("Couldn't read type", node, DataError.CorruptedComponent);
        foreach (var test in tests)
        {
            if (FailureOf(test, component) is { } exception)
                return Reject($"Unhandled error in component {type} at function {test.Method.Name}", node, DataError.CorruptedComponent, exception);
        }
        return true;
    }

    /// <summary>
    /// Its constant false allows the form "condition || Reject(...)", where the report is made just
    /// when the condition fails.
    /// </summary>
    private bool Reject(string text, Dictionary<string, object?> about, DataError type, Exception? cause = null)
    {
        Report(text, about, type, cause);
        return false;
    }

    /// <summary>Replaces the numbers that are not finite; true when there were any.</summary>
    private bool RepairNumbers(Dictionary<string, object?> dic, float[] values, string text, Func<int, float> replacement) =>
        Repair(values, float.IsFinite, i =>
        {
            Report(text, dic, DataError.FloatNaNOrInfinity);
            return replacement(i);
        });

    /// <summary>
    /// Goes from left to right and writes in place, so a replacement can build on the entry before
    /// it, already mended, and still read the bad one at i. The array is apart from the JSON data
    /// until the caller stores it, for which the result is the signal.
    /// </summary>
    private static bool Repair<T>(T[] values, Predicate<T> isSound, Func<int, T> replacement)
    {
        var repaired = false;
        for (var i = 0; i < values.Length; i++)
        {
            if (!isSound(values[i]))
                (values[i], repaired) = (replacement(i), true);
        }
        return repaired;
    }
}
