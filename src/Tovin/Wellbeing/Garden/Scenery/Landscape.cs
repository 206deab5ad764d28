using System.Numerics;
using Avalonia;
using Avalonia.Media;

namespace Tovin.Wellbeing;

/// <summary>The drawing of a stage, cut into the layers between which things move: sky, land, bench and each plant.</summary>
public static class Landscape
{
    public const float SkyDepth = 5000;
    public const float CloudDepth = 4000;
    public const float LandDepth = 3000;

    /// <summary>Where the legs of the bench stand.</summary>
    public const float BenchDepth = -1000;

    /// <summary>In front of everything that stands.</summary>
    public const float AirDepth = -3000;

    /// <summary>The point of the drawings that is the centre of the scene.</summary>
    public static readonly Point Centre = new(SceneWorld.Size.X / 2, SceneWorld.Size.Y / 2);

    private static readonly string[] Pictures = ["garden-1-dry", "garden-2-young", "garden-3-normal", "garden-4-lush"];

    /// <param name="stage">From 1 to 4.</param>
    public static void AddTo(SceneNode root, int stage)
    {
        var drawing = root.world.GetDrawing(Pictures[stage - 1]);
        var (sky, bench, plants) = (drawing.Groups["sky"].Drawing, drawing.Groups["bench"].Drawing, drawing.Groups["plants"].Drawing);
        AddStill(root, [sky], SkyDepth);
        var bushes = drawing.Groups.GetValueOrDefault("bushes-near")?.Drawing;
        AddStill(root, drawing.Root.Children.Where(layer => layer != sky && layer != bench && layer != plants && layer != bushes), LandDepth);
        AddStill(root, [bench], BenchDepth);

        // The cat comes home behind the bush at the left.
        foreach (var bush in ShapesOf(bushes).GroupBy(shape => shape.GetBounds().Center.X < Centre.X))
            AddStill(root, bush, bush.Key ? BenchDepth + 1 : LandDepth);

        var flowers = drawing.Groups.Where(group => group.Key.StartsWith("flower-")).Select(group => group.Value).ToList();
        foreach (var (index, flower) in flowers.Index())
            AddFlower(root, flower, turns: index % 3 == 0);

        // The blades of one tuft of grass have their foot at one height.
        foreach (var tuft in ShapesOf(plants).GroupBy(blade => Math.Round(blade.GetBounds().Bottom, 1)))
            AddStill(root, tuft, (float)(Centre.Y - tuft.Key));
    }

    /// <summary>What a group holds beside further groups.</summary>
    private static IEnumerable<GeometryDrawing> ShapesOf(DrawingGroup? group) =>
        (group?.Children[0] as DrawingGroup)?.Children.OfType<GeometryDrawing>() ?? [];

    private static void AddStill(SceneNode root, IEnumerable<Drawing> shapes, float depth) =>
        root.Add(Vector2.Zero, new Art([.. shapes], Centre) { isStill = true }, depth);

    private static void AddFlower(SceneNode root, SvgDrawing.Group flower, bool turns)
    {
        var foot = Art.Offset(flower.Pivot!.Value, Centre);
        var node = root.Add(foot, new Art([flower.Drawing], flower.Pivot.Value), foot.Y);
        node.Attach(new FlowerSway());
        if (turns)
            node.Attach(new FlowerMove());
    }
}
