/*
 * Runs the garden scene without a window, by stepping its world by hand and checking it after each
 * frame. Grow plants a stage in the shared world and Watch moves that world's time forward, so
 * Grow has to come first. The random numbers start from a fixed seed and the frames have a fixed
 * length, which keeps a run repeatable.
 */
using System.Numerics;
using Avalonia;
using Avalonia.Headless.XUnit;
using Tovin.Wellbeing;
using static Tovin.Wellbeing.CatAnimations;

namespace Tovin.Tests.Wellbeing;

/// <summary>Watches the fullest garden for some minutes, frame by frame.</summary>
public sealed class GardenLifeTests : ProgramTest
{
    private const float Frame = 1 / 30f;

    /// <summary>
    /// The patterns and counts below come from this seed's course of events; another seed or frame
    /// length gives another course.
    /// </summary>
    private readonly SceneWorld _world = new(new Random(5));

    [AvaloniaFact]
    public void NothingJumpsWhileItIsInSight()
    {
        var garden = Grow();
        SceneNode[] movers = [.. garden.root.Find<Behaviour>().Where(one => one is Animator or CloudDrifter).Select(one => one.node)];
        var cats = garden.root.Find<GardenCat>().ToDictionary(cat => cat.node, cat => cat.figure);
        var before = new Dictionary<SceneNode, Vector2>();
        Watch(600, () =>
        {
            foreach (var node in movers)
            {
                // A cat is followed by its feet, other movers by their place in the scene.
                var at = cats.GetValueOrDefault(node)?.feet ?? ToScene(node).Translation;
                // A jump counts if either end lies within 1000 of the middle, so a mover may only
                // be put elsewhere when both ends are farther out. 45 a frame is 1350 a second.
                if (node.isActiveInScene && before.TryGetValue(node, out var former) && Math.Min(Math.Abs(at.X), Math.Abs(former.X)) < 1000)
                    Assert.True(Vector2.Distance(at, former) < 45, $"From {former} to {at} at {_world.now:0.0} s");
                if (node.isActiveInScene)
                    before[node] = at;
                else
                    before.Remove(node);
            }
            foreach (var butterfly in garden.root.Find<GardenButterfly>())
                Assert.True(butterfly.AreaLocal.Contains(new Point(butterfly.node.position.X, butterfly.node.position.Y)));
        });
    }

    [AvaloniaFact]
    public void TheCatMakesItsWholeRoundAndNoBirdStaysNearIt()
    {
        var garden = Grow();
        var (cat, states, fled) = (garden.root.Find<GardenCat>().First(), new List<string>(), 0);
        var birds = garden.root.Find<BirdFlight>().ToDictionary(bird => bird, _ => 0);
        Watch(1500, () =>
        {
            // Notes a state only when it changes, which turns the frames into a list of steps.
            if (states.LastOrDefault() != cat.animator.state.name)
                states.Add(cat.animator.state.name);
            foreach (var bird in birds.Keys)
            {
                var isNear = Vector2.Distance(bird.node.position, cat.node.position) < BirdFlight.AvoidRadius;
                fled += isNear && bird.figure.animator.state.name == BirdFigure.STATE_TAKEOFF ? 1 : 0;
                // Counts the frames in a row that a bird sits idle near the cat. One is allowed,
                // as it needs a frame to notice; the second fails.
                birds[bird] = isNear && bird.figure.animator.state.name == BirdFigure.STATE_IDLE ? birds[bird] + 1 : 0;
                Assert.InRange(birds[bird], 0, 1);
            }
        });
        // Eight full rounds from bench to bench, each with one to three stops where the cat sleeps
        // or sits, perhaps raising a paw in between.
        Assert.Matches("^(Bench JumpDown Landed (WalkCycle (Sleep|Sit|Sit PawRaise Sit) ){1,3}WalkCycle Arrive ){8}", string.Join(' ', states));
        Assert.Superset(new HashSet<string> { STATE_PAW_RAISE, STATE_SLEEP }, states.ToHashSet());
        Assert.NotEqual(0, fled);
    }

    /// <summary>
    /// Each digit is the kind of one leap. One animal repeats kind 0, two take turns, and with
    /// eight all three kinds occur and none comes twice running.
    /// </summary>
    [AvaloniaTheory]
    [InlineData(0, "^$")]
    [InlineData(1, "^0{9,}$")]
    [InlineData(2, "^1?(01){5,}0?$")]
    [InlineData(8, @"^(?=.*0)(?=.*1)(?=.*2)(?!.*(.)\1)")]
    public void TheKindsOfFishTakeTurns(int animals, string pattern)
    {
        var (pond, leaps, former) = (Grow(animals).pond!, "", -1);
        Watch(120, () =>
        {
            // The value is below zero between leaps and is remembered too, so the same kind
            // leaping again is counted again.
            if (pond.current != former && (former = pond.current) >= 0)
                leaps += former;
        });
        Assert.Matches(pattern, leaps);
    }

    [AvaloniaFact]
    public void WithReducedMotionTheAnimalsStayWhereTheyAre()
    {
        MotionSettings.reduceMotion = true;
        var garden = Grow();
        var animals = garden.root.Find<Behaviour>().Where(one => one is BirdFlight or GardenButterfly or FishJump).ToList();
        var (places, cat) = (animals.ConvertAll(one => one.node.position), garden.root.Find<GardenCat>().First());
        Watch(120, () =>
        {
            Assert.Equal(places, animals.Select(one => one.node.position));
            Assert.Equal((STATE_BENCH, -1), (cat.animator.state.name, garden.pond!.current));
        });
    }

    [AvaloniaTheory]
    [InlineData(3, 0.58, 0.72)]
    [InlineData(12, 0.72, 0.697)]
    [InlineData(23, 1, 0.55)]
    public void TheSunFollowsTheHour(int hour, double across, double up)
    {
        var sun = Grow().sun.node;
        // Goes to the hour on the next day, so the clock moves forward whatever the time is now.
        time.Advance(Clock.Now.Date.AddDays(1).AddHours(hour) - Clock.Now);
        _world.Step(Frame);
        // Positions count from the middle of the scene; adding a half turns them into shares of
        // its size.
        var place = sun.position / SceneWorld.Size + new Vector2(0.5f);
        Assert.Equal((across, up), (Math.Round(place.X, 3), Math.Round(place.Y, 3)));
    }

    /// <summary>
    /// Applies the node's own transform first and then those of its parents up to the root.
    /// </summary>
    private static Matrix3x2 ToScene(SceneNode node) => node.parent == null ? node.toParent : node.toParent * ToScene(node.parent);

    private GardenStage Grow(int animals = 8)
    {
        var garden = new GardenStage(_world, GardenStage.Last);
        garden.root.active = true; // the landscape plays no part here
        garden.SetAnimals(animals);
        // A step of no length sets the new garden up while its time stays at zero.
        _world.Step(0);
        return garden;
    }

    private void Watch(int seconds, Action check)
    {
        // The limit is the world's own time, not a span from now: a second call with the same
        // number would check nothing.
        while (_world.now < seconds)
        {
            _world.Step(Frame);
            check();
        }
    }
}
