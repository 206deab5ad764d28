/*
 * Turns the source's offset into a share of its scrollable range, per axis, and applies it to the
 * targets whenever one of the views scrolls.
 */
using Avalonia;
using Avalonia.Controls;

namespace Tovin.Ui;

/// <summary>Keeps scroll views at the same share of their way as another one, whatever their lengths.</summary>
public sealed class SyncScrollRects
{
    private readonly ScrollViewer _source;
    private readonly ScrollViewer[] _targets;

    public SyncScrollRects(ScrollViewer source, params ScrollViewer[] targets)
    {
        (_source, _targets) = (source, targets);
        // Targets are watched too, so one scrolled by itself returns to the source's share.
        foreach (var view in targets.Append(source))
            view.ScrollChanged += (_, _) => Sync();
        Sync();
    }

    public bool isSyncEnabled
    {
        get;
        set
        {
            field = value;
            Sync();
        }
    } = true;

    /// <summary>
    /// Zero when nothing can scroll, as 0 / 0 would give NaN.
    /// </summary>
    private static double Share(double offset, double most) => most > 0 ? offset / most : 0;

    private void Sync()
    {
        if (!isSyncEnabled)
            return;
        // A source at 50 of 200 gives 0.25, which puts a target with 400 at 100.
        var (x, y) = (Share(_source.Offset.X, _source.ScrollBarMaximum.X), Share(_source.Offset.Y, _source.ScrollBarMaximum.Y));
        foreach (var target in _targets)
            target.Offset = new Vector(x * target.ScrollBarMaximum.X, y * target.ScrollBarMaximum.Y);
    }
}
