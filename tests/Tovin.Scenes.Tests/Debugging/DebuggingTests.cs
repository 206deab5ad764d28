/*
 * Checks the object census of MemoryTracker and the full-screen notices of FullscreenCallback. The
 * census test takes a snapshot, changes what exists and reads the two reports back from the
 * current directory. The notice test registers this class itself as the listener and counts the
 * calls in _changes.
 */
using Tovin.Scenes.Debugging;
using Tovin.Scenes.Model;

namespace Tovin.Scenes.Tests.Debugging;

public class DebuggingTests : SceneTest, IFullscreenCallback
{
    private int _changes;

    [Fact]
    public void TheCensusListsWhatHasComeAndGone()
    {
        var former = Environment.CurrentDirectory;
        // The reports are written under relative names, so the test moves to a directory of its
        // own and must move back even when an assertion fails.
        Environment.CurrentDirectory = Directory.CreateDirectory(NewPath("census")).FullName;
        try
        {
            var (gone, kept) = (new SceneObject("gone"), new Mesh { name = "kept" });
            MemoryTracker.SnapshotReferenceMemoryState();
            SceneElement.DestroyImmediate(gone);
            // The twin has a new ID but a known name, so it counts as 1 by ID and 0 by name. Its
            // single vertex of three floats makes the 12 bytes.
            var twin = new Mesh { name = kept.name, vertices = [default] };
            MemoryTracker.CompareMemoryStateToSnapshot(bFindObjectsLost: true, bFormatCSV: false);
            MemoryTracker.CompareMemoryStateToSnapshot(bFindObjectsLost: false, bFormatCSV: true);

            // Destroying the one object loses 2 entries, so the delta is 1 - 2 = -1. Without the
            // search for lost objects, the second report gives 1.
            Assert.Matches($@"(?s)Added 3 objects.*\(by ID\) : 1.*\+ Mesh \[{twin.instanceId}\] --> kept generation : \d mem : 12.*\(by name\) : 0"
                + $@".*Objects lost : 2.* - SceneObject \[{gone.instanceId}\] --> gone.*Delta objects : -1", File.ReadAllText("MemStats_00.txt"));
            Assert.Matches($@"(?s)Memory\nMesh;{twin.instanceId};kept;\d;12(?!.*lost).*Delta objects : 1", File.ReadAllText("MemStats_01.txt"));
        }
        finally
        {
            Environment.CurrentDirectory = former;
        }
    }

    [Fact]
    public void ListenersHearOfEachChangeOfTheFullScreenOnce()
    {
        // The callback is created while the screen is already full, so the first true is no
        // change; only the second and the fourth state count. Each state needs a step of its own
        // to be noticed.
        scene.isFullscreen = true;
        new SceneObject().AddComponent<FullscreenCallback>();
        FullscreenCallback.onFullscreenChanged.AddListener(this);
        foreach (var state in new[] { true, false, false, true })
        {
            scene.isFullscreen = state;
            scene.Step(1);
        }
        Assert.Equal(2, _changes);
    }

    void IFullscreenCallback.OnFullscreenChanged() => _changes++;
}
