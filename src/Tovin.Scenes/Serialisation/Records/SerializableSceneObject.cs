/*
 * Holds a tree of saved objects and moves it between live objects and JSON in four walks:
 * CaptureSteps fills the nodes from a live tree, ReadSteps fills them from JSON, ExportSteps turns
 * them into JSON and BuildSteps makes live objects of them. The walks are lazy iterators that work
 * only as they are stepped, yielding Node on entering a node and Components when it is done.
 * Children are handled between the two, so a node's components come after those of its whole
 * subtree. Capture or reading comes first, since export and building use what the nodes hold.
 */
using System.Runtime.Serialization;
using Tovin.Foundation;
using Tovin.Scenes.Model;
using Tovin.Scenes.Raycasting;
using Tovin.Toolbox.Objects;

namespace Tovin.Scenes.Serialisation;

/// <summary>
/// What is saved of one object: its name, its children and its components. Each walk through the tree is written once, as steps:
/// here they run at once, in the sliced forms a <see cref="Pace"/> spreads them over frames.
/// </summary>
public sealed partial class SerializableSceneObject : CommonToolsBase
{
    /// <summary>The levels that a tree may have: walking a deeper one could overflow the stack, and its JSON would not be read.</summary>
    public const int MaxDepth = 200;

    public SerializableSceneObject() { }

    public SerializableSceneObject(SceneObject go) => Pace.RunAtOnce(CaptureSteps(go, 1));

    /// <exception cref="SerializationException">There is no object to read.</exception>
    public SerializableSceneObject(Dictionary<string, object?>? dic) => Pace.RunAtOnce(ReadSteps(dic, 1));

    public string name { get; set; } = SceneObject.DefaultName;

    /// <summary>An empty node stands for a child that could not be read.</summary>
    public SerializableSceneObject[] childrens { get; set; } = [];

    /// <summary>A slot is empty where a record could not be read.</summary>
    public SerializableComponent?[] serializedComponents { get; set; } = [];

    /// <summary>What the last <see cref="ExportData"/> made.</summary>
    public Dictionary<string, object?>? exportedResult { get; private set; }

    /// <summary>The records of a JSON array, with a neutral placement at the end when there is no other.</summary>
    public static SerializableComponent?[] CreateSerializableComponents(List<object?>? componentList)
    {
        SerializableComponent?[] records = [.. componentList?.Select(ReadRecord) ?? []];
        // A null list ends up as just the neutral placement. That one sets the object to neutral
        // on building, and is not written on export, as it holds only its type.
        return records.Any(record => record is SerializableTransform) ? records : [.. records, new SerializableTransform()];
    }

    public static void DeserializeComponents(SceneObject go, IEnumerable<SerializableComponent?> serializedComponents)
    {
        foreach (var record in serializedComponents.OfType<SerializableComponent>())
        {
            // The object has its transform already, so a placement is written into it, while the
            // other records add components.
            if (record is SerializableTransform placement)
                placement.Deserialize(go);
            else if (record is SerializableMeshFilter mesh)
                AddMesh(go, mesh);
            else if (record.GetSerializedType().IsAssignableTo(typeof(Serializer.ISerializable)))
                ((Serializer.ISerializable)go.AddComponent(record.GetSerializedType())).Deserialize(record);
            else
                throw new InvalidCastException($"{record.GetSerializedType()} cannot be given its record.");
        }
    }

    public void DeserializeComponents(SceneObject go) => DeserializeComponents(go, serializedComponents);

    public void SerializeComponents(SceneObject go) =>
        serializedComponents = [.. go.GetComponents<Component>().Select(RecordOf).OfType<SerializableComponent>()];

    /// <summary>Builds the tree. When that fails, nothing of it stays in the scene.</summary>
    public SceneObject DeserializeSceneObject()
    {
        var go = new SceneObject(name);
        try
        {
            Pace.RunAtOnce(BuildSteps(go, 1));
            return go;
        }
        catch
        {
            // The children are created below go, so destroying it takes along whatever was built
            // before the failure.
            SceneElement.DestroyImmediate(go);
            throw;
        }
    }

    internal static SerializableComponent? ReadRecord(object? entry)
    {
        // One damaged record costs only its own slot: the exception is logged and null returned,
        // so the other components are still read. Without a project deserializer, a record of
        // another type gives null with no log entry.
        try
        {
            var map = entry as Dictionary<string, object?> ?? throw new SerializationException("A component is not a JSON object.");
            var type = DicTools.GetValueString(map, "type");
            if (type == SerializableTransform.TypeName)
                return new SerializableTransform(map);
            if (type == SerializableMeshFilter.TypeName)
                return new SerializableMeshFilter(map);
            return Serializer.projectDeserializer?.DeserializeComponentJSON(type, map);
        }
        catch (Exception exception)
        {
            AppLog.Error("A component could not be read and is left out.", exception);
            return null;
        }
    }

    internal static void CheckDepth(int depth)
    {
        // The root is level 1, so 200 levels pass and the 201st throws. Each walk calls this on
        // its first step into a node, before it goes deeper.
        if (depth > MaxDepth)
            throw new SerializationException($"The tree has more than {MaxDepth} levels.");
    }

    /// <summary>
    /// SerializeComponents filters the nulls out. A class derived from MeshFilter does not match
    /// the second arm, and is saved only when it is ISerializable itself.
    /// </summary>
    private static SerializableComponent? RecordOf(Component component) => component switch
    {
        Transform transform => new SerializableTransform(transform),
        MeshFilter filter when filter.GetType() == typeof(MeshFilter) => filter.sharedMesh is null ? null : new SerializableMeshFilter(filter),
        Serializer.ISerializable own => own.Serialize(),
        _ => null,
    };

    /// <summary>The meshes of objects named as spaces are there to be hit, not to be seen.</summary>
    private static void AddMesh(SceneObject go, SerializableMeshFilter record)
    {
        var mesh = new Mesh();
        // The mesh is filled before anything is added, so a bad key or triangle leaves the object
        // without a half-made filter.
        record.Deserialize(mesh);
        go.AddComponent(new MeshFilter { sharedMesh = mesh });
        if (go.name.Contains("space-", StringComparison.OrdinalIgnoreCase))
            go.AddComponent(new MeshCollider { sharedMesh = mesh });
        else
            go.AddComponent<MeshRenderer>();
    }

    private IEnumerable<Step> CaptureSteps(SceneObject go, int depth)
    {
        CheckDepth(depth);
        // The copied array keeps live children and nodes matched by index, even when the walk is
        // spread over frames and the object gains a child meanwhile.
        Transform[] children = [.. go.transform.children];
        (name, childrens) = (go.name, EmptyNodes(children.Length));
        yield return Step.Node;
        foreach (var step in childrens.SelectMany((child, i) => child.CaptureSteps(children[i].sceneObject, depth + 1)))
            yield return step;
        SerializeComponents(go);
        yield return Step.Components;
    }

    private IEnumerable<Step> ExportSteps(bool isRoot, int depth)
    {
        CheckDepth(depth);
        // The result stays null until the map is whole, so a walk that is broken off leaves no old
        // one behind.
        exportedResult = null;
        yield return Step.Node;
        foreach (var step in childrens.SelectMany(child => child.ExportSteps(isRoot: false, depth + 1)))
            yield return step;

        var map = new Dictionary<string, object?> { ["name"] = name, ["go"] = 1 };
        if (isRoot)
            map["jsonVersion"] = SerializerVersionTools.CURRENT_JSON_VERSION;
        if (childrens.Length > 0)
            map["children"] = childrens.Select(object? (child) => child.exportedResult).ToList();
        // Records without content, such as a neutral placement, give null and are dropped; when
        // none is left the key is not written.
        if (serializedComponents.Select(record => record?.GetExportedData()).Where(data => data is not null).ToList() is { Count: > 0 } records)
            map["components"] = records;
        exportedResult = map;
        yield return Step.Components;
    }

    private IEnumerable<Step> ReadSteps(Dictionary<string, object?>? dic, int depth)
    {
        CheckDepth(depth);
        if (dic is null)
            throw new SerializationException("The text holds no object, or is damaged.");
        // There is one empty node for each entry, readable or not, so that index i means the same
        // child in both lists.
        var children = DicTools.GetValueList(dic, "children") ?? [];
        (name, childrens) = (DicTools.GetValueString(dic, "name", SceneObject.DefaultName), EmptyNodes(children.Count));
        yield return Step.Node;
        foreach (var step in childrens.SelectMany((child, i) => child.ReadChildSteps(children[i], depth + 1)))
            yield return step;
        serializedComponents = CreateSerializableComponents(DicTools.GetValueList(dic, "components"));
        yield return Step.Components;
    }

    private IEnumerable<Step> ReadChildSteps(object? value, int depth)
    {
        if (value is Dictionary<string, object?> dic)
            return ReadSteps(dic, depth);
        // A bad child still yields a Node step, so it is counted, and its empty node keeps its
        // place among the siblings.
        AppLog.Error("A child could not be read: an empty object takes its place.");
        return [Step.Node];
    }

    private IEnumerable<Step> BuildSteps(SceneObject go, int depth)
    {
        CheckDepth(depth);
        yield return Step.Node;
        // SelectMany is lazy: a child object is created only when the walk reaches it, after the
        // siblings before it are whole.
        foreach (var step in childrens.SelectMany(child => child.BuildSteps(child.CreateUnder(go.transform), depth + 1)))
            yield return step;
        // The components come last, so one that is given its record finds the child objects in
        // place.
        DeserializeComponents(go);
        yield return Step.Components;
    }

    private SceneObject CreateUnder(Transform? parent)
    {
        var go = new SceneObject(name);
        go.transform.SetParent(parent, worldPositionStays: false);
        return go;
    }

    /// <summary>
    /// Each slot needs an instance of its own, because the walks fill the nodes in place.
    /// </summary>
    private static SerializableSceneObject[] EmptyNodes(int count) => [.. Enumerable.Range(0, count).Select(_ => new SerializableSceneObject())];
}
