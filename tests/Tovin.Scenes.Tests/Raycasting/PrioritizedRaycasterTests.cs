/*
 * Checks how PrioritizedRaycaster turns the pointer's state into events and hands them to
 * listeners. A test sets the position and buttons of the pointer, and scene.Step then lets the
 * raycaster make its pass. Each Listener writes its own name and that of the object hit into the
 * shared list _events, and its return value tells whether it consumed the event. Take reads one
 * type of event from that list and removes it, so each assertion sees only what came since the
 * last one.
 */
using System.Drawing;
using System.Numerics;
using Tovin.Scenes.Model;
using Tovin.Scenes.Raycasting;
using Tovin.Scenes.Viewing;
using static Tovin.Scenes.Raycasting.PrioritizedRaycaster;
using static Tovin.Scenes.Raycasting.PrioritizedRaycaster.PrioritizedRayCasterEventType;

namespace Tovin.Scenes.Tests.Raycasting;

/// <summary>The view's diagonal is 1000 pixels. The objects 1, 2 and 3 are stacked in its middle; 4, on another layer, lies before them.</summary>
public class PrioritizedRaycasterTests : SceneTest
{
    private readonly PrioritizedRaycaster _raycaster;
    private readonly Pointer _pointer;
    private readonly SceneObject[] _objects;
    private readonly List<(PrioritizedRayCasterEventType type, string text)> _events = [];

    public PrioritizedRaycasterTests()
    {
        scene.layers.SetName(4, "Second");
        var eye = new SceneObject("eye");
        eye.AddComponent(new Camera { pixelRect = new RectangleF(0, 0, 800, 600) });
        // The second number orders the groups, not their place in the array: layer 0 comes first,
        // although box 4 of the other group is nearer to the eye.
        _raycaster = eye.AddComponent(new PrioritizedRaycaster { layers = [new([4, 5], 2), new([0], 1)] });
        // Layer 5 is in a group but has no name, so the last box must never turn up in an event.
        _objects = [Box("1", 3, 0), Box("2", 4, 0), Box("3", 5, 0), Box("4", 2, 4), Box("on a layer without a name", 2, 5)];
        _pointer = Pointer.Of(scene);
        MoveTo(0);
    }

    public override void Dispose()
    {
        // Makes each test fail as well if an error was logged during it.
        Assert.Empty(errors);
        base.Dispose();
        GC.SuppressFinalize(this);
    }

    [Theory]
    [InlineData(0.17f, 19, true)]
    [InlineData(0.2f, 0, false)]
    [InlineData(0.1f, 21, false)]
    public void AClickIsShortAndStaysInPlace(float seconds, float pixels, bool isClick)
    {
        Listen("a", 0, click);
        _pointer.Press(PointerButton.Primary);
        // This long frame comes with the press and does not count; only the time from here to the
        // release decides, so the limit lies between 0.17 and 0.2 seconds.
        scene.Step(1);
        MoveTo(pixels);
        _pointer.Release(PointerButton.Primary);
        scene.Step(seconds);
        // Press and release go to the front target of each group even if nobody consumes them. The
        // click is consumed at box 1 and therefore reaches neither the rest of the stack nor box
        // 4.
        Assert.Equal(("a1 a4", "a1 a4", isClick ? "a1" : ""), (Take(clickDown), Take(clickUp), Take(click)));
    }

    [Fact]
    public void AHoverGoesDownTheStackUntilItIsConsumedAndEndsOnceForAllWhoHadIt()
    {
        Listen("c", 1);
        scene.Step(0.02f);
        Assert.Equal("c1 c2 c3 c4", Take(mouseHover));

        Listen("a", 0, mouseHover);
        Listen("b", 0);
        scene.Step(0.02f);
        // Listeners of one order all hear of an object, so b still gets box 1 after a has consumed
        // it. Later orders and the boxes behind it get nothing, which ends the hover for c on all
        // four; the other group starts afresh with box 4.
        Assert.Equal(("a1 b1 a4 b4", "c1 c2 c3 c4"), (Take(mouseHover), Take(mouseHoverEnded)));

        MoveTo(10);
        scene.Step(0.02f);
        Assert.Equal("", Take(mouseHoverEnded));

        SceneElement.DestroyImmediate(_objects[3]);
        MoveTo(390);
        scene.Step(0.02f);
        scene.Step(0.02f);
        // The pointer is now beside the boxes but still within the view. The destroyed box 4 gets
        // no end, and the second step must not report the end again.
        Assert.Equal("a1 b1", Take(mouseHoverEnded));
    }

    [Fact]
    public void RepeatedClicksGoThroughTheStackUntilThePointerLeavesOrTheStackChanges()
    {
        Listen("", 0);
        // Each click moves the front target of a group to its back, so the fourth starts over; box
        // 4 is alone in its group and stays last.
        Assert.Equal(["1 2 3 4", "2 3 1 4", "3 1 2 4", "1 2 3 4"], [Click(), Click(), Click(), Click()]);
        MoveTo(49);
        Assert.Equal("2 3 1 4", Click());
        MoveTo(-2);
        // -2 is 51 pixels from the last click but only 2 from the first ones, so the distance
        // counts from the last: 49 pixels keep the turn, 51 restart it.
        Assert.Equal(["1 2 3 4", "2 3 1 4"], [Click(), Click()]);
        SceneElement.DestroyImmediate(_objects[0]);
        // Continuing the turn would begin with box 3; the changed stack begins again at its front.
        Assert.Equal("2 3 4", Click());
    }

    [Fact]
    public void CollidersUnderOneContainerAreOneTarget()
    {
        var group = new SceneObject("group").AddComponent<RaycastedCollidersContainer>();
        _objects[0].transform.SetParent(group.transform);
        // Box 3 reaches the container only through box 1, which is enough: both count as one
        // target, named by the nearer hit.
        _objects[2].transform.SetParent(_objects[0].transform);
        Listen("", 0);
        Assert.Equal("1 2 4", Click());
    }

    [Fact]
    public void AConsumedPressStopsLaterGroupsButARightOrDoubleClickDoesNot()
    {
        Listen("a", 0, clickDown | rightClick | doubleClick);
        Listen("b", 1);
        _pointer.Press(PointerButton.Primary);
        _pointer.Press(PointerButton.Secondary);
        _pointer.Release(PointerButton.Secondary);
        scene.Step(0.02f);
        // The consumed press keeps the whole second group out of this pass, even for the hover
        // that nobody consumed. The right click still gets to box 4, although its press and
        // release fell into a single frame.
        Assert.Equal(("a1 b1 a2 b2 a3 b3", "a1", "a1 a4"), (Take(mouseHover), Take(clickDown), Take(rightClick)));

        // Neither click lies on the stack, but the point halfway between 0 and 800 does, and that
        // is where the double click lands.
        _raycaster.RayCastMouse(new ClickData(new ClickData(new(0, 300), 1), new ClickData(new(800, 300), 2)), null, false, false);
        Assert.Equal(("a1 a4", ""), (Take(doubleClick), Take(click)));
    }

    [Fact]
    public void NothingHappensOverTheInterfaceAndOutsideTheViewOnlyThePassBegins()
    {
        var listener = Listen("a", 0);
        _raycaster.IDOnBeginRaycast.AddListener(listener);
        _pointer.isOverInterface = true;
        _pointer.Press(PointerButton.Primary);
        scene.Step(0.02f);
        Assert.Equal((0, 0), (_events.Count, listener.Passes));

        _pointer.isOverInterface = false;
        _pointer.Release(PointerButton.Primary);
        scene.Step(0.02f);
        // The release is heard, but as the press was made over the interface the two do not add up
        // to a click.
        Assert.Equal(("a1 a4", ""), (Take(clickUp), Take(click)));

        _events.Clear();
        MoveTo(400);
        scene.Step(0.02f);
        // At x = 800 the pointer is just outside the view: the pass begins, but not even the end
        // of the hover is sent.
        Assert.Equal((0, 2), (_events.Count, listener.Passes));
    }

    private static SceneObject Box(string name, float z, int layer) =>
        new SceneObject(name) { layer = layer, transform = { position = new(0, 0, z) } }.AddComponent<BoxCollider>().sceneObject;

    private void MoveTo(float rightOfMiddle) => _pointer.position = new Vector3(400 + rightOfMiddle, 300, 0);

    private Listener Listen(string name, int order, PrioritizedRayCasterEventType consumes = None)
    {
        var listener = new Listener(name, consumes, _events);
        _raycaster.AddListener(listener, order);
        return listener;
    }

    private string Click()
    {
        _pointer.Press(PointerButton.Primary);
        scene.Step(0.02f);
        _pointer.Release(PointerButton.Primary);
        scene.Step(0.02f);
        return Take(click);
    }

    /// <summary>Listener and object of each event of that type since the last time.</summary>
    private string Take(PrioritizedRayCasterEventType type)
    {
        var taken = string.Join(' ', _events.Where(entry => entry.type == type).Select(entry => entry.text));
        _events.RemoveAll(entry => entry.type == type);
        return taken;
    }

    private sealed class Listener(string name, PrioritizedRayCasterEventType consumes, List<(PrioritizedRayCasterEventType, string)> events)
        : IPrioritizedRaycastListener, IBeginRaycastListener
    {
        public int Passes { get; private set; }

        public void OnBeginRaycast(ClickData? leftClick, ClickData? rightClick, bool mouseDown, bool mouseUp, Vector3 mousePosition) => Passes++;

        public bool OnPrioritizedRaycast(int[] layers, RaycastHit hit, PrioritizedRayCasterEventType eventType, IReadOnlyList<RaycastHit> raycastsList)
        {
            events.Add((eventType, name + hit.sceneObject.name));
            return consumes.HasFlag(eventType);
        }
    }
}
