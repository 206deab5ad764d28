using System.Numerics;
using Avalonia;

namespace Tovin.Wellbeing;

/// <summary>The fountain in the pond. Its water shows one of four levels, or none.</summary>
public sealed class GardenFountain : Behaviour
{
    private const float Scale = 350f / 420;
    private const float Swell = 0.035f;

    private static readonly Point Foot = new(210, 472);
    private static readonly Point Spout = new(210, 330);

    /// <summary>The jets of the drawing that make up each level.</summary>
    private static readonly int[][] Levels = [[1], [1, 2], [2, 3], [2, 3, 4]];

    private readonly SceneNode[] _jets;

    private GardenFountain(SceneNode[] jets)
    {
        _jets = jets;
        SetFlow(0);
    }

    public int LevelCount => _jets.Length;

    public static GardenFountain AddTo(SceneNode stage, Vector2 foot)
    {
        var groups = stage.world.GetDrawing("fountain").Groups;
        var fountain = stage.Add(foot, new Art([groups["stone"].Drawing], Foot), foot.Y);
        fountain.scale = new Vector2(Scale);
        return fountain.Attach(new GardenFountain([.. Levels.Select(AddWater)]));

        SceneNode AddWater(int[] jets)
        {
            var water = fountain.Add(Art.Offset(Spout, Foot));
            foreach (var jet in jets)
                water.Add(art: new Art([groups[$"jet-{jet}"].Drawing], Spout));
            return water;
        }
    }

    /// <summary>Any other level than 1 to <see cref="LevelCount"/> leaves it dry.</summary>
    public void SetFlow(int level)
    {
        for (var i = 0; i < _jets.Length; i++)
            _jets[i].active = i == level - 1;
    }

    /// <summary>Each jet rises and sinks a little, out of step with the others.</summary>
    protected override void Update()
    {
        foreach (var water in _jets)
        {
            for (var i = 0; i < water.children.Count; i++)
                water.children[i].scale = new Vector2(1, 1 + Swell * (Wave(0.7f, 2 * i) + 0.4f * Wave(1.9f, i)));
        }
    }
}
