/*
 * Brings its tiles in line with a list of assets: it drops those that no longer match, retries
 * pictures of those that do, and inserts the rest in batches.
 */
using Avalonia.Threading;

namespace Tovin.Ambiances;

/// <summary>The tiles of some assets. Those that stay keep their picture and the keyboard; new ones come a few at a time.</summary>
public sealed class AssetShelf : TilePanel
{
    private const int kInstantiateBatch = 4;

    private Latest? _build;

    public event Action<AmbianceAssetTile>? onClicked;

    public IEnumerable<AmbianceAssetTile> tiles => Children.Cast<AmbianceAssetTile>();

    public void Show(IReadOnlyList<AmbianceAsset> assets, Lifetime owner) => (_build ??= new Latest(owner)).Run(async cancellation =>
    {
        // The list is made first, because tiles reads Children, which the removal changes.
        Children.RemoveAll(tiles.Where(tile => !assets.Any(tile.Shows)).ToList());
        var made = 0;
        foreach (var (place, asset) in assets.Index())
        {
            if (tiles.FirstOrDefault(tile => tile.Shows(asset)) is { } known)
            {
                known.LoadMissing();
                continue;
            }
            var tile = new AmbianceAssetTile(asset);
            tile.onClicked += clicked => onClicked?.Invoke(clicked);
            Children.Insert(place, tile);
            if (++made % kInstantiateBatch == 0)
                await Dispatcher.Yield(DispatcherPriority.Background);
            // A newer Show can have taken over during the yield, and this run must then add no
            // more tiles.
            cancellation.ThrowIfCancellationRequested();
        }
    });
}
