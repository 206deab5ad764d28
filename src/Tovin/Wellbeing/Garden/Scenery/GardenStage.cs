using System.Numerics;
using Avalonia;

namespace Tovin.Wellbeing;

/// <summary>One of the garden's four stages of growth: what stands and who lives in it.</summary>
public sealed class GardenStage
{
    public const int Last = 4;

    private static readonly Vector2 Pond = new(390, -518);

    // No perch is on two lists, so that no bird lands on another.
    private static readonly Perch[] TreePerches = [new(new(-462, 8), 0.7f), new(new(-387, -660), 0.95f)];
    private static readonly Perch[] PondPerches = [new(new(472, -398), 0.6f), new(new(46, -512), 0.65f)];
    private static readonly Perch[] MeadowPerches = [new(new(733, -506), 0.65f), new(new(-60, -250), 0.5f), new(new(60, -800), 0.85f)];
    private static readonly Perch[] FarPerches = [new(new(-262, -58), 0.42f), new(new(228, -52), 0.42f), new(new(-300, -440), 0.6f)];

    private bool _hasLandscape;

    /// <summary>It is hidden at first.</summary>
    /// <param name="number">From 1 to <see cref="Last"/>.</param>
    public GardenStage(SceneWorld world, int number)
    {
        this.number = number;
        root = world.root.AddLayer(Landscape.AirDepth);
        root.active = false;
        sun = AddSun();
        fountain = GardenFountain.AddTo(root, Pond);
        var cat = number == Last ? GardenCat.AddTo(root.AddLayer()) : null;
        if (number >= 2)
            BirdFlight.AddTo(root, TreePerches, cat?.node);
        if (number >= 3)
        {
            BirdFlight.AddTo(root, PondPerches, cat?.node);
            GardenButterfly.AddTo(root, new Vector2(640, -880), 100);
            AddCloud(1120, 420, 0.9f);
            AddCloud(900, 320, 0.75f);
            AddCloud(660, 300, 0.7f);
        }
        if (cat == null)
            return;
        pond = GardenFishPond.AddTo(root, Pond);
        animals = AddAnimals(cat.node);
    }

    public int number { get; }

    public SceneNode root { get; }

    public SunArc sun { get; }

    public GardenFountain fountain { get; }

    /// <summary>Only the last stage has fish.</summary>
    public GardenFishPond? pond { get; }

    /// <summary>Those that come one by one while the garden stays in its last stage.</summary>
    public GardenAnimals? animals { get; }

    public static int OfScore(int scorePercent) => Math.Clamp(scorePercent / 25 + 1, 1, Last);

    /// <summary>Its large drawing is read when it is first shown.</summary>
    public void Show(bool isShown)
    {
        if (isShown && !_hasLandscape)
        {
            Landscape.AddTo(root, number);
            _hasLandscape = true;
        }
        root.active = isShown;
    }

    /// <summary>Each animal also brings a kind of fish, while there are any left.</summary>
    public void SetAnimals(int count)
    {
        animals?.SetVisibleCount(count);
        pond?.SetVariantCount(count);
    }

    private GardenAnimals AddAnimals(SceneNode cat) => new(
    [
        cat.parent!,
        Slot(slot => GardenButterfly.AddTo(slot, new Vector2(0, -400), 80)),
        Slot(slot => BirdFlight.AddTo(slot, MeadowPerches, cat)),
        Slot(slot => GardenButterfly.AddTo(slot, new Vector2(-520, -1240), 110, new Rect(-860, -1480, 1100, 560))),
        Slot(slot => FishJump.AddTo(slot, Pond + new Vector2(-130, 30))),
        Slot(slot => GardenButterfly.AddTo(slot, new Vector2(300, -130), 60)),
        Slot(slot => BirdFlight.AddTo(slot, FarPerches, cat)),
        Slot(slot => GardenCat.AddKittenTo(slot, new Vector2(230, -960))),
    ]);

    private SceneNode Slot(Action<SceneNode> fill)
    {
        var slot = root.AddLayer();
        fill(slot);
        return slot;
    }

    private SunArc AddSun()
    {
        var node = root.Add(depth: Landscape.CloudDepth);
        new Puppet(node, "sun", new Point(150, 150), 1.1f)["halo"].Attach(new HaloPulse());
        return node.Attach(new SunArc());
    }

    private void AddCloud(float height, float width, float opacity)
    {
        var drawing = root.world.GetDrawing("cloud");
        var cloud = root.Add(new Vector2(0, height), new Art([drawing.Root], drawing.ViewBox.Center), Landscape.CloudDepth);
        cloud.size = new Vector2((float)drawing.ViewBox.Width, (float)drawing.ViewBox.Height);
        (cloud.scale, cloud.opacity) = (new Vector2(width / cloud.size.X), opacity);
        cloud.Attach(new CloudDrifter());
    }
}
