/*
 * Checks that scene trees come back whole from the serializer, in both formats, at once or sliced
 * over frames, and that damaged input fails in a foreseen way. Most tests build a tree with
 * RandomTree, write it with Saved, load it with Deserialize or LoadSliced and compare with
 * AssertSame. Note, NoteRecord and NoteReader play the part of a project's own component. Their
 * work moves a fake clock, so time budgets can be checked exactly. The constructor sets
 * process-wide hooks that Dispose has to put back.
 */
using System.Collections;
using System.IO.Compression;
using System.Numerics;
using System.Runtime.Serialization;
using System.Text;
using Microsoft.Extensions.Time.Testing;
using Tovin.Foundation;
using Tovin.Scenes.Model;
using Tovin.Scenes.Raycasting;
using Tovin.Scenes.Serialisation;
using static Tovin.Scenes.Serialisation.Serializer;

namespace Tovin.Scenes.Tests.Serialisation;

public sealed class SerializerTests : SceneTest
{
    /// <summary>
    /// Static because the static Slowly advances it; the constructor makes a new one for each test
    /// and gives the same one to Clock.
    /// </summary>
    private static FakeTimeProvider s_time = new();

    /// <summary>
    /// Its folder does not exist yet, so the first save has to create it.
    /// </summary>
    private readonly string _file = NewPath("tree.bin");

    public SerializerTests() => (Clock.provider, projectDeserializer) = (s_time = new(), new NoteReader());

    /// <summary>
    /// These settings are static and would otherwise carry over into later tests, which may expect
    /// the real clock or unlimited use of their own texts.
    /// </summary>
    public override void Dispose()
    {
        (Clock.provider, projectDeserializer, SerializerTexts.translate, SerializableMeshFilter.vertexLimit) = (TimeProvider.System, null, null, 0);
        base.Dispose();
    }

    [Theory]
    [InlineData(Format.Json)]
    [InlineData(Format.Binary)]
    public void ATreeSurvivesEveryWayOfSavingAndLoading(Format format)
    {
        var tree = RandomTree(40, withNotes: true);
        var saved = Saved(tree, format);
        AssertSame(tree, Deserialize(_file, format));
        foreach (var (method, amount) in new[] { (AsyncMethod.Cycles, 7), (AsyncMethod.TaskRegulator, 3) })
        {
            // Without this a sliced save that wrote nothing would pass on the bytes of the earlier
            // one.
            File.Delete(_file);
            // A count other than 0 proves that the work was really spread over frames; the bytes
            // must still equal those of the save in one go.
            Assert.NotEqual(0, RunToEnd(SerializeAsync(_file, tree, method, amount, format, null, _file + ".zip")));
            Assert.Equal(saved, File.ReadAllBytes(_file));
            AssertSame(tree, LoadSliced(saved, format, Unchanged, method, amount)!);
        }
        using var zip = ZipFile.OpenRead(_file + ".zip");
        Assert.Equal(("tree.bin", saved.Length), (zip.Entries.Single().Name, zip.Entries.Single().Length));
        Assert.Empty(errors);
    }

    [Fact]
    public void ACheckedLoadBuildsASoundTreeAsItIsAndSpoilsOnlyTheDamagedNode()
    {
        var tree = RandomTree(40, withNotes: false);
        AssertSame(tree, LoadSliced(Saved(tree, Format.Json), Format.Json, Checked)!);

        // Two meshes lack what a mesh needs, one by missing keys and one by empty arrays; the 7 is
        // no node at all, and the last scale has only two numbers.
        var damaged = $$"""
            {"name":"root","go":1,"jsonVersion":2,"children":[
              {"name":"no triangles","go":1,"components":[{"type":"{{typeof(MeshFilter)}}"}],"children":[{"name":"kept","go":1}]},
              {"name":"no points","go":1,"components":[{"type":"{{typeof(MeshFilter)}}","v":[],"vK":[0],"t":[],"n":[],"nK":[0]}]},
              7,
              {"name":"mended","go":1,"components":[{"type":"{{typeof(Transform)}}","s":[2,2]}]}]}
            """;
        var root = LoadSliced(Encoding.UTF8.GetBytes(damaged), Format.Json, Checked)!;
        // A damaged node stays as a marked object and keeps its sound children, whereas the 7
        // leaves no object behind.
        Assert.Equal(["root", "error loading", "kept", "error loading", "mended"], root.GetComponentsInChildren<Transform>().Select(below => below.name));
        // "mended" is child 2 because the 7 took no place; the missing third number of its scale
        // became 1.
        Assert.Equal(new Vector3(2, 2, 1), root.transform.GetChild(2).localScale);
    }

    [Fact]
    public void TheDocumentHasItsFixedForm()
    {
        var root = new SceneObject("root");
        // The document of a lone object without children or components gives no version.
        Assert.Equal(-1, GetJSONVersion(Encoding.UTF8.GetString(Saved(root, Format.Json))));
        // So small an offset counts as none: the expected text has no Transform for the root, but
        // one for the child's 0.001.
        root.transform.localPosition = new(0, 0, 0.000001f);
        var child = Child(root).transform;
        child.localPosition = new(0, 0, 0.001f);
        child.sceneObject.AddComponent<MeshFilter>().sharedMesh = new Mesh
        {
            name = "(Clone)",
            vertices = [Vector3.One, Vector3.Zero, Vector3.One],
            triangles = [0, 1, 2],
            normals = [Vector3.UnitY, Vector3.UnitY, Vector3.UnitX],
            colors = [ColorF.white, ColorF.white, ColorF.white],
        };
        var text = Encoding.UTF8.GetString(Saved(root, Format.Json));
        Assert.Equal(2, GetJSONVersion(text));
        // Equal values are stored once and then named by index: points 0 and 2 are the same, so
        // "v" holds two points and "vK" is 0,1,0. With "nKSeq" the normal keys are pairs of count
        // and index: 2,0,1,1 means twice normal 0, then once normal 1. One colour for all points
        // needs no keys. A mesh named just "(Clone)" is written without a name.
        Assert.Equal("""
            {"name":"root","go":1,"jsonVersion":2,"children":[{"name":"child","go":1,"components":[
            {"type":"Tovin.Scenes.Model.Transform","p":[0,0,0.001]},
            {"type":"Tovin.Scenes.Model.MeshFilter","v":[1,1,1,0,0,0],"vK":[0,1,0],"t":[0,1,2],"n":[0,1,0,1,0,0],"c":[1,1,1,1],"nK":[2,0,1,1],"nKSeq":1}]}]}
            """.ReplaceLineEndings(""), text);
    }

    [Fact]
    public void LongKeysAreReadAndWhatCannotBeReadIsLeftOut()
    {
        var document = Encoding.UTF8.GetBytes($$"""
            {"children":[3],"components":[{"type":"System.Diagnostics.Process"},{"type":"{{typeof(MeshFilter)}}","nKSeq":1,"nK":[1]},
              {"type":"{{typeof(Transform)}}","posX":1,"p":[5,5,5]},
              {"type":"{{typeof(MeshFilter)}}","name":"a","meshname":"b","vertices":[1E-05,2,3,4,5,6,7],"normals":[0,1,0],"nK":[2000000000,0],"nKSeq":1}]}
            """);
        // The two billion in "nK" is a count of repeats; the load must not reserve memory for it.
        Damage.AssertModest(() => Deserialize(document, Format.Json));
        var root = scene.roots.Single();
        var mesh = root.sceneObject.GetComponents<MeshFilter>().Single().sharedMesh!;
        // "posX" wins over "p" and "meshname" over "name". The type that is no scene component is
        // left out, two errors are logged, and the child that is only a 3 still becomes an object.
        Assert.Equal((Vector3.UnitX, 1, "b", 2), (root.localPosition, root.childCount, mesh.name, errors.Count));
        // The seventh number does not fill a point and is dropped.
        Assert.Equal([new(0.00001f, 2, 3), new(4, 5, 6)], mesh.vertices);

        SerializableMeshFilter.vertexLimit = 1;
        // Two points exceed the limit of 1, so the mesh comes back empty rather than cut to size.
        Assert.Empty(Deserialize(document, Format.Json).GetComponent<MeshFilter>()!.sharedMesh!.vertices);
    }

    [Theory]
    [InlineData(Format.Json)]
    [InlineData(Format.Binary)]
    public void ASlicedLoadKeepsItsBudgetAndShowsNothingUntilItIsWhole(Format format)
    {
        // One long branch: all its components are due after the last node is reached.
        var root = new SceneObject("root");
        for (var (last, i) = (root, 0); i < 60; i++)
            (last = Child(last)).AddComponent<Note>();
        var saved = Saved(root, format);
        // The original has to go, or the search for a Note below would find it instead of a
        // half-loaded one.
        SceneElement.DestroyImmediate(root);

        SceneObject? loaded = null;
        var host = new SceneObject().AddComponent<Host>();
        // Taken before the start, since the first slice may already run inside StartRoutine.
        var before = s_time.GetUtcNow();
        var routine = host.StartRoutine(DeserializeASync(saved, AsyncMethod.TaskRegulator, 5, format, result => loaded = result, Unchanged))!;
        for (; !routine.isDone; scene.Step(0.02f))
        {
            // The budget is 5 milliseconds and each piece of work takes 1, so a slice may overrun
            // by one piece at most.
            Assert.InRange((s_time.GetUtcNow() - before).TotalMilliseconds, 0, 6);
            // No part of the tree may be found in the scene while the routine is still running.
            Assert.Null(scene.FindComponent<Note>());
            before = s_time.GetUtcNow();
        }
        Assert.Equal(60, loaded!.GetComponentsInChildren<Note>().Length);
    }

    [Theory]
    [InlineData(0, 0)]
    [InlineData(1, 40)]
    [InlineData(-1, 40)]
    [InlineData(7, 5)]
    public void CyclesCountTheNodesOfTheWholeTree(int cycles, int frames) =>
        Assert.Equal(frames, RunToEnd(SerializeAsync(_file, RandomTree(40, withNotes: false), AsyncMethod.Cycles, cycles, Format.Binary)));

    [Fact]
    public void ASaveReportsItsStagesInOrderAndNeverGoesBack()
    {
        // Makes each message its own id without the prefix, so the pattern below can name the
        // stages whatever their wording.
        SerializerTexts.translate = id => id.Replace("Serializer_SerializeAsync_", "");
        var reports = new List<(string text, float progress)>();
        RunToEnd(SerializeAsync(_file, RandomTree(40, withNotes: true), AsyncMethod.TaskRegulator, 3, Format.Json, Report));
        Assert.Matches(@"^CountObject,39 ObjectToSerialize,(SerializingObjects\(\d+ / 39\),)+SerializeSucessfull,"
            + @"(ToDictionaryProgress \(\d+/39\),)+ToJson,WriteFile,WriteFileSucess$", string.Join(',', reports.Select(report => report.text)));
        // OrderBy keeps equal items in place, so the lists match only if progress never falls.
        Assert.Equal(reports.OrderBy(report => report.progress), reports);

        // Without a text store every message is the packaged English one.
        (SerializerTexts.translate, reports) = (null, []);
        foreach (var format in Enum.GetValues<Format>())
            RunToEnd(SerializeAsync(_file, RandomTree(40, withNotes: true), AsyncMethod.TaskRegulator, 3, format, Report));
        Assert.Equal("The file is saved", reports[^1].text);
        Assert.DoesNotContain(reports, report => report.text.Contains("[["));

        IEnumerator Report(string text, float progress)
        {
            reports.Add((text, progress));
            yield return null;
        }
    }

    [Theory]
    [InlineData(Format.Json)]
    [InlineData(Format.Binary)]
    public void TheDeepestTreeThatIsSavedCanBeLoaded(Format format)
    {
        var root = new SceneObject();
        // Together with the root this makes a branch of exactly MaxDepth levels.
        var last = Enumerable.Range(1, SerializableSceneObject.MaxDepth - 1).Aggregate(root, (parent, _) => Child(parent));
        last.transform.localPosition = Vector3.One;
        var saved = Saved(root, format);
        AssertSame(root, LoadSliced(saved, format, Checked)!);

        Child(last);
        // One level more is refused, and the refusal must leave the earlier file as it was, which
        // the next line reads back.
        Assert.Throws<SerializationException>(() => Serialize(_file, root, format));
        AssertSame(Deserialize(saved, format), Deserialize(_file, format));
        byte[] endless = [.. "TVS1"u8, .. Enumerable.Repeat(new byte[] { 0, 255, 255, 255, 127 }, 100_000).SelectMany(node => node)];
        // Half a million bytes of repeated nodes must end in the foreseen exception without using
        // up memory or stack.
        Damage.AssertModest(() => Assert.Throws<SerializationException>(() => Deserialize(endless, format)));
    }

    [Theory]
    [InlineData(Format.Json)]
    [InlineData(Format.Binary)]
    public void ADamagedFileFailsAsForeseenAndLeavesNothingBehind(Format format)
    {
        var tree = RandomTree(3, withNotes: true);
        tree.name = "root"; // cut within a character escape, a text fails in the JSON reader
        var saved = Saved(tree, format);
        // From here on the scene is empty, so any root found later was left by a failed load.
        SceneElement.DestroyImmediate(tree);
        foreach (var cut in Damage.Cuts(saved))
        {
            Assert.Throws<SerializationException>(() => Deserialize(cut, format));
            // The sliced load does not raise its failure here; it reports null to its callback,
            // exactly once.
            if (format == Format.Json)
                Assert.Null(LoadSliced(cut, format, Checked));
        }
        Assert.Empty(scene.roots);

        foreach (var file in Damage.Of(saved, 1000).Skip(saved.Length))
        {
            Damage.AssertModest(() =>
            {
                // Some damage still leaves a readable file, so success is allowed too; the tree is
                // then destroyed to keep the scene empty.
                var failure = Record.Exception(() => SceneElement.DestroyImmediate(Deserialize(file, format)));
                Assert.True(failure is null or SerializationException, failure?.ToString());
            });
            Assert.Empty(scene.roots);
            if (format == Format.Json)
                Damage.AssertModest(() => AssertForeseen(() => RunToEnd(DeserializeASync(file, AsyncMethod.Cycles, 9, format, null, CheckedAlways))));
            // Clears away what a sliced load has built or left half done, so the next check for
            // roots starts from nothing.
            scene.Unload();
        }

        // Passes version 2 whatever the damaged file says, so the checked path is taken even if
        // its version was lost.
        static object? CheckedAlways(object? value, int version) => Checked(value, 2);

        static void AssertForeseen(Action load)
        {
            var failure = Record.Exception(load);
            Assert.True(failure is null or SerializationException or InvalidDataException or FormatException or ArgumentException, failure?.ToString());
        }
    }

    private static object? Unchanged(object? value, int version) => value;

    /// <summary>
    /// The key "go" marks a dictionary as a node, which is replaced by the finished object; other
    /// values go back as they came.
    /// </summary>
    private static object? Checked(object? value, int version) =>
        value is Dictionary<string, object?> node && node.ContainsKey("go") ? SerializableSceneObject.CreateSceneObject(node, null, version) : value;

    /// <summary>
    /// The fixed seed gives the same tree for the same count, and as notes draw no random numbers
    /// they do not change its shape. Count varies the content: some objects have no mesh, some
    /// meshes have no second uv set or no colours.
    /// </summary>
    private static SceneObject RandomTree(int count, bool withNotes)
    {
        var random = new Random(4);
        // Quotes and a letter beyond ASCII make the name pass through the escapes of the format.
        List<SceneObject> objects = [new("\"root\" é")];
        while (objects.Count < count)
        {
            var go = Child(objects[random.Next(objects.Count)], objects.Count % 4 == 0 ? "SPACE-room" : $"part {objects.Count}");
            objects.Add(go);
            (go.transform.localPosition, go.transform.localEulerAngles, go.transform.localScale) = (Point(), Point() * 360, Point() + Vector3.One);
            if (withNotes)
                go.AddComponent<Note>().text = go.name + '!';
            // The object is already added, so the count is one higher than in its name: "part 5"
            // is tested with 6 and gets no mesh.
            if (objects.Count % 3 == 0)
                continue;
            // The coordinates of c are below a millionth; AssertSame compares meshes exactly, so
            // rounding them away would show.
            var (a, b, c) = (Point(), Point(), Point() * 1e-6f);
            go.AddComponent<MeshFilter>().sharedMesh = new Mesh
            {
                name = "quad",
                vertices = [a, b, c, a],
                triangles = [0, 1, 2, 3, 2, 1],
                uv = [a.AsVector2(), b.AsVector2(), default, default],
                uv2 = objects.Count % 2 == 0 ? [] : [default, default, b.AsVector2(), a.AsVector2()],
                normals = [b, b, b, a],
                colors = objects.Count % 5 == 0 ? [] : [ColorF.red, ColorF.red, objects.Count % 2 == 0 ? ColorF.blue : ColorF.red, ColorF.red],
            };
        }
        return objects[0];

        Vector3 Point() => new(random.NextSingle(), random.NextSingle(), random.NextSingle());
    }

    private static void AssertSame(SceneObject expected, SceneObject actual)
    {
        // Comparing the child counts first matters, because Zip below stops silently at the
        // shorter list.
        Assert.Equal((expected.name, expected.transform.childCount, true), (actual.name, actual.transform.childCount, actual.activeInHierarchy));
        Assert.Equal(expected.GetComponent<Note>()?.text, actual.GetComponent<Note>()?.text);
        // One point taken to world space tests position, rotation and scale together, including
        // those of all parents.
        AssertNear(expected.transform.TransformPoint(new(1, 2, 3)), actual.transform.TransformPoint(new(1, 2, 3)));
        if (expected.GetComponent<MeshFilter>()?.sharedMesh is { } mesh)
        {
            var copy = actual.GetComponent<MeshFilter>()!.sharedMesh!;
            Assert.Equal<object>([mesh.name, mesh.vertices, mesh.triangles, mesh.uv, mesh.uv2, mesh.normals, mesh.colors],
                [copy.name, copy.vertices, copy.triangles, copy.uv, copy.uv2, copy.normals, copy.colors]);
            var isSpace = expected.name == "SPACE-room";
            // The loader gives a "SPACE-room" a collider with the same mesh and no renderer, and
            // any other object a renderer and no such collider.
            Assert.Equal((isSpace, !isSpace), (actual.GetComponent<MeshCollider>()?.sharedMesh == copy, actual.GetComponent<MeshRenderer>() is not null));
        }
        foreach (var (child, twin) in expected.transform.children.Zip(actual.transform.children))
            AssertSame(child.sceneObject, twin.sceneObject);
    }

    private byte[] Saved(SceneObject tree, Format format)
    {
        Serialize(_file, tree, format);
        return File.ReadAllBytes(_file);
    }

    private SceneObject? LoadSliced(byte[] bytes, Format format, Func<object?, int, object?> step, AsyncMethod method = AsyncMethod.Cycles, int amount = 50)
    {
        var results = new List<SceneObject?>();
        RunToEnd(DeserializeASync(bytes, method, amount, format, results.Add, step));
        // Fails unless the callback came exactly once; the result itself may be null.
        return Assert.Single(results);
    }

    /// <summary>Each piece of work on a note takes a millisecond.</summary>
    private static T Slowly<T>(T result)
    {
        // Moves only the fake clock, so no real time is spent and the budget tests do not depend
        // on the machine.
        s_time.Advance(TimeSpan.FromMilliseconds(1));
        return result;
    }

    /// <summary>
    /// Saving turns a note into a NoteRecord and loading fills a new note from one; the cast relies
    /// on getting back its own kind of record.
    /// </summary>
    private sealed class Note : Component, Serializer.ISerializable
    {
        public string? text { get; set; }

        public SerializableComponent Serialize() => Slowly(new NoteRecord(text));

        public void Deserialize(SerializableComponent obj) => text = Slowly(((NoteRecord)obj).text);
    }

    private sealed class NoteRecord(string? text) : SerializableComponent
    {
        public string? text { get; } = text;

        /// <summary>
        /// Names the component that the record belongs to, by which NoteReader recognises it in a
        /// JSON document.
        /// </summary>
        public override Type GetSerializedType() => typeof(Note);

        public override object ExportData() => Slowly(new Dictionary<string, object?> { ["text"] = text });
    }

    private sealed class NoteReader : ProjectDeserializer
    {
        /// <summary>
        /// Answers only for notes and gives null for any other type, which it thereby declines.
        /// </summary>
        public override SerializableComponent? DeserializeComponentJSON(string? type, Dictionary<string, object?> dic) =>
            type == typeof(Note).FullName ? Slowly(new NoteRecord(DicTools.GetValueString(dic, "text"))) : null;
    }
}
