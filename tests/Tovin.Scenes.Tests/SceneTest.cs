using System.Collections;
using System.Numerics;
using Tovin.Foundation;
using Tovin.Foundation.Tests;
using Tovin.Scenes.Model;

namespace Tovin.Scenes.Tests;

/// <summary>Gives each test a scene of its own, and the errors that were logged in it.</summary>
public abstract class SceneTest : IDisposable
{
    protected SceneTest()
    {
        Scene.current = scene;
        AppLog.onError += errors.Add;
    }

    protected Scene scene { get; } = new();

    protected List<string> errors { get; } = [];

    public virtual void Dispose()
    {
        scene.Dispose();
        AppLog.onError -= errors.Add;
        GC.SuppressFinalize(this);
    }

    /// <summary>The path of a file in a folder that does not exist yet.</summary>
    protected static string NewPath(string name) => Path.Combine(TestFolder.Path, Path.GetRandomFileName(), name);

    protected static SceneObject Child(SceneObject parent, string name = "child")
    {
        var child = new SceneObject(name);
        child.transform.SetParent(parent.transform, worldPositionStays: false);
        return child;
    }

    protected static void AssertNear(Vector3 expected, Vector3 actual) =>
        Assert.True(Vector3.Distance(expected, actual) < 1e-3f, $"Expected {expected}, found {actual}.");

    /// <summary>Steps the scene until the routine has ended; gives the number of frames that it waited and raises its failure.</summary>
    protected int RunToEnd(IEnumerator steps)
    {
        var host = new SceneObject("host").AddComponent<Host>();
        var routine = host.StartRoutine(steps)!;
        var frames = 0;
        for (; !routine.isDone; frames++)
            scene.Step(0.02f);
        SceneElement.DestroyImmediate(host.sceneObject);
        return routine.error is null ? frames : throw routine.error;
    }

    protected sealed class Host : Behaviour;
}
