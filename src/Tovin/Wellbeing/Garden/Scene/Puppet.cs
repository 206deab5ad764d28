using System.Numerics;
using Avalonia;
using Avalonia.Media;

namespace Tovin.Wellbeing;

/// <summary>A packaged picture in the scene, cut into its named groups so that each can move.</summary>
public sealed class Puppet
{
    private readonly Dictionary<string, SceneNode> _parts = [];

    /// <param name="origin">The point of the picture that lies on the parent's position.</param>
    /// <param name="joints">The points that groups turn around, where the file names none.</param>
    public Puppet(SceneNode parent, string picture, Point origin, float scale = 1, params (string group, Point at)[] joints)
    {
        node = parent.Add();
        node.scale = new Vector2(scale);
        var drawing = parent.world.GetDrawing(picture);
        foreach (var shape in drawing.Root.Children)
        {
            var (name, group) = drawing.Groups.FirstOrDefault(named => named.Value.Drawing == shape);
            var joint = joints.Where(one => one.group == name).Select(one => (Point?)one.at).FirstOrDefault() ?? group?.Pivot ?? origin;
            var part = node.Add(Art.Offset(joint, origin), new Art(new Drawing[] { shape }, joint));
            if (name != null)
                _parts[name] = part;
        }
    }

    public SceneNode node { get; }

    public SceneNode this[string group] => _parts[group];
}
