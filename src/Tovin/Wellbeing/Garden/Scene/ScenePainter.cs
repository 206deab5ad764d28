/*
 * Draws in two passes: Collect walks the tree and flattens it into pieces with their final
 * transform, opacity, depth and mask, then Draw sorts these and copies a cached bitmap for each.
 * Bitmaps are kept per Art object until Dispose, which GardenView also calls to have everything
 * painted afresh.
 */
using System.Numerics;
using Avalonia;
using Avalonia.Media;
using Avalonia.Media.Imaging;

namespace Tovin.Wellbeing;

/// <summary>
/// Draws a scene at one size. Each piece of art is painted once into a bitmap, and a frame only copies these: the fullest
/// garden has more than a thousand shapes, too many to fill sixty times a second without a graphics card.
/// </summary>
/// <param name="pixels">The size of the picture.</param>
/// <param name="toPixels">From the scene to the picture.</param>
public sealed class ScenePainter(PixelSize pixels, Matrix3x2 toPixels) : IDisposable
{
    /// <summary>What moves is painted finer than it is shown, to stay sharp between two pixels.</summary>
    private const float Fineness = 2;

    private readonly Rect _picture = new(pixels.ToSize(1));
    private readonly Dictionary<Art, Sprite> _sprites = [];
    /// <summary>
    /// Refilled by each Draw, and kept as a field only to reuse its memory.
    /// </summary>
    private readonly List<Piece> _pieces = [];

    public PixelSize pixels { get; } = pixels;

    /// <summary>Draws in pixels.</summary>
    public void Draw(DrawingContext context, SceneNode root)
    {
        _pieces.Clear();
        Collect(root, toPixels, 1, 0, null);
        // Greater depth is farther away and goes first. The sort is not stable, so equal depths
        // fall back on tree order: depths 300, 120, 300 are drawn as first, third, second.
        _pieces.Sort((a, b) => a.depth == b.depth ? a.order - b.order : b.depth.CompareTo(a.depth));
        foreach (var piece in _pieces)
        {
            using DrawingContext.PushedState? masked = piece.mask is { } mask ? context.PushClip(mask) : null;
            using DrawingContext.PushedState? faded = piece.opacity < 1 ? context.PushOpacity(piece.opacity) : null;
            if (piece.art.isStill)
                DrawStill(context, piece);
            else
                DrawMoving(context, piece);
        }
    }

    public void Dispose()
    {
        foreach (var sprite in _sprites.Values)
            sprite.bitmap.Dispose();
        // Once emptied, the painter can go on drawing, and paints each sprite again when it is
        // next needed.
        _sprites.Clear();
    }

    private void Collect(SceneNode node, Matrix3x2 above, float opacity, float depth, Rect? mask)
    {
        // Opacities multiply down the tree, 0.5 within 0.5 giving 0.25, and at 0 the whole branch
        // is skipped.
        opacity *= node.opacity;
        if (!node.active || opacity <= 0)
            return;
        // Row vectors: the node's own transform comes first, then its parent's.
        var place = node.toParent * above;
        depth = node.depth ?? depth;
        if (node.art is { } art)
        {
            // Moves the origin to zero and turns y upwards, so a point 10 above the origin in the
            // drawing lands at (0, 10).
            var fromDrawing = new Matrix(1, 0, 0, -1, -art.origin.X, art.origin.Y) * ToMatrix(place);
            if (art.bounds.TransformToAABB(fromDrawing).Intersects(mask ?? _picture))
                _pieces.Add(new Piece(art, fromDrawing, opacity, mask, depth, _pieces.Count));
        }
        // Set after the node's own art was added, so it clips only the children. It replaces a
        // mask from above, and becomes an upright box if the node is turned.
        mask = node.mask?.TransformToAABB(ToMatrix(place)) ?? mask;
        for (var i = 0; i < node.children.Count; i++)
            Collect(node.children[i], place, opacity, depth, mask);
    }

    private void DrawStill(DrawingContext context, Piece piece)
    {
        // The first place is painted into the bitmap and later ones are ignored, so still art must
        // keep its place and not be shared between nodes.
        if (!_sprites.TryGetValue(piece.art, out var sprite))
            sprite = Paint(piece.art, piece.place, piece.art.bounds.TransformToAABB(piece.place).Inflate(1).Intersect(_picture), 1);
        context.DrawImage(sprite.bitmap, sprite.area);
    }

    private void DrawMoving(DrawingContext context, Piece piece)
    {
        var place = piece.place;
        // The lengths of the transformed axes give the larger scale, whatever the rotation.
        var shown = Math.Max(double.Hypot(place.M11, place.M12), double.Hypot(place.M21, place.M22));
        if (!_sprites.TryGetValue(piece.art, out var sprite) || sprite.scale < shown)
        {
            sprite?.bitmap.Dispose();
            // Leaves room to grow: art shown at 0.5 is painted at 1, and painted again only once
            // it is shown larger than that.
            var scale = shown * Fineness;
            sprite = Paint(piece.art, Matrix.CreateScale(scale, scale), (piece.art.bounds * scale).Inflate(Fineness), scale);
        }
        using (context.PushTransform(Matrix.CreateScale(1 / sprite.scale, 1 / sprite.scale) * place))
            context.DrawImage(sprite.bitmap, sprite.area);
    }

    private Sprite Paint(Art art, Matrix place, Rect area, double scale)
    {
        // Rounded outwards to whole pixels, so 10.3 to 20.1 becomes 10 to 21 and no edge is cut.
        var whole = new Rect(new Point(Math.Floor(area.X), Math.Floor(area.Y)), new Point(Math.Ceiling(area.Right), Math.Ceiling(area.Bottom)));
        var bitmap = new RenderTargetBitmap(new PixelSize((int)whole.Width, (int)whole.Height));
        using (var context = bitmap.CreateDrawingContext())
        using (context.PushTransform(place * Matrix.CreateTranslation(-whole.X, -whole.Y)))
            art.Draw(context);
        return _sprites[art] = new Sprite(bitmap, whole, scale);
    }

    private static Matrix ToMatrix(Matrix3x2 m) => new(m.M11, m.M12, m.M21, m.M22, m.M31, m.M32);

    private readonly record struct Piece(Art art, Matrix place, float opacity, Rect? mask, float depth, int order);

    /// <summary>
    /// The area is in picture pixels for still art, and in scaled drawing units for moving art.
    /// </summary>
    private sealed record Sprite(Bitmap bitmap, Rect area, double scale);
}
