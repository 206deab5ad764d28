/*
 * Checks what EditorHooks does for a scene under edit: drawing gizmos, resetting a component and
 * validating a changed setting. The constructor hooks _lines and _solids to the static events of
 * DebugDrawer, and Dispose unhooks them, so each test sees only its own drawings. Several tests
 * set scene.isPlaying to false, because path gizmos and material changes depend on it.
 */
using System.Numerics;
using Tovin.Scenes.Drawing;
using Tovin.Scenes.Editing;
using Tovin.Scenes.Materials;
using Tovin.Scenes.Model;
using Tovin.Scenes.Placement;
using Tovin.Scenes.Raycasting;
using Tovin.Scenes.Splines;
using Tovin.Scenes.Viewing;

namespace Tovin.Scenes.Tests.Editing;

public class EditorHookTests : SceneTest
{
    private readonly List<DebugLine> _lines = [];
    private readonly List<DebugSolid> _solids = [];

    public EditorHookTests()
    {
        DebugDrawer.onLine += _lines.Add;
        DebugDrawer.onSolid += _solids.Add;
    }

    public override void Dispose()
    {
        // The events outlive the test instance; lists left on them would be kept alive and filled
        // by other tests.
        DebugDrawer.onLine -= _lines.Add;
        DebugDrawer.onSolid -= _solids.Add;
        base.Dispose();
        GC.SuppressFinalize(this);
    }

    [Fact]
    public void APathIsDrawnOnlyWhileItsSceneIsEdited()
    {
        var root = new SceneObject();
        foreach (var x in new[] { 0, 10, 20 })
            Child(root, $"{x:00}").transform.localPosition = new Vector3(x, 0, 0);
        root.AddComponent<SplineInterpolator>();
        var path = root.AddComponent(new SplineController { SplineRoot = root, AutoClose = false, ForceDirectionWithNode = false });
        (path.SegmentCount, path.ColorSegment, path.SimulatePosition) = (4, 1, 2.5f);

        // The scene is still playing here, so the path must stay undrawn.
        EditorHooks.DrawGizmos(scene);
        Assert.Empty(_lines);

        scene.isPlaying = false;
        EditorHooks.DrawGizmos(scene);
        // Four segments cut the path at equal steps of time, not of length. Half-way in time
        // between the nodes at 0 and 10 lies 4.375 instead of 5, and the second half mirrors the
        // first: 20 - 4.375 = 15.625.
        Assert.Equal([(0, 4.375f), (4.375f, 10), (10, 15.625f), (15.625f, 20)], _lines.Select(line => (line.start.X, line.end.X)));
        Assert.Equal(new ColorF(0, 8.75f, 0), _lines[0].color);
        Assert.Equal(
            [(0, ColorF.black), (10, ColorF.white), (20, ColorF.black), (4.375f, ColorF.magenta)],
            _solids.Select(solid => (solid.center.X, solid.color)));
        // The simulated position 2.5 falls on the end of the first of the four segments, and the
        // magenta solid above marks the same point.
        AssertNear(new Vector3(4.375f, 0, 0), path.SimulatedPoint);
        Assert.Empty(errors);
    }

    [Theory]
    [InlineData(true, true, 2)]
    [InlineData(true, false, 0)]
    [InlineData(false, true, 0)]
    public void ThePointersSamplesShowOnRequestWhileTheirObjectIsSelected(bool isWanted, bool isSelected, int cubes)
    {
        var meter = new SceneObject().AddComponent(new InputVelocity { bDebug = isWanted });
        Pointer.Of(scene).position = new Vector3(3, 4, 0);
        // Each step takes one sample of the pointer, so two steps give the two cubes, both at the
        // same place because the pointer rests.
        scene.Step(0.02f);
        scene.Step(0.02f);
        // When the meter is not selected, some other object is, so the case differs from having no
        // selection at all.
        EditorHooks.DrawGizmos(scene, isSelected ? meter.sceneObject : new SceneObject());
        Assert.Equal(Enumerable.Repeat(new DebugSolid(DebugSolidKind.Cube, new Vector3(3, 4, 0), 5, ColorF.white), cubes), _solids);
    }

    [Fact]
    public void AResetGathersTheCollidersBelowActiveOrNot()
    {
        var group = new SceneObject().AddComponent<RaycastedCollidersContainer>();
        var inside = Child(group.sceneObject).AddComponent<BoxCollider>();
        inside.sceneObject.SetActive(false);
        var outside = new SceneObject().AddComponent<BoxCollider>();
        // The collider was added and switched off beforehand, since the reset gathers what lies
        // below the group at the moment of the call.
        EditorHooks.Reset(group);
        Assert.Equal((true, false), (group.PocessCollider(inside), group.PocessCollider(outside)));
    }

    [Fact]
    public void InAnEditedSceneTheSharedMaterialItselfIsColoured()
    {
        var wood = new Material(new Shader("plain", "_Color")) { name = "wood" };
        var table = new SceneObject().AddComponent(new MeshRenderer { sharedMaterial = wood });
        // While the scene plays, a colour change goes to the renderer's own copy and the shared
        // material keeps its colour. In an edited scene it must reach wood itself.
        scene.isPlaying = false;
        MaterialModifier.ChangeColorMaterial(table.sceneObject, "wood", ColorF.green);
        Assert.Equal(ColorF.green, wood.GetColor("_Color"));
    }

    [Fact]
    public void AnEditedPlaceAmongSiblingsIsTakenAtOnce()
    {
        var parent = new SceneObject();
        var keeper = Child(parent).AddComponent<SetSiblingIndex>();
        Child(parent);
        keeper.alwaysLast = true;
        // No step follows: the keeper has to move from index 0 to 1 within this call.
        EditorHooks.Validate(keeper);
        Assert.Equal(1, keeper.transform.GetSiblingIndex());
    }
}
