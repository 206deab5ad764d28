/*
 * Loads the still picture of one asset while the control is attached, and frees it on detaching.
 * The asset and the attachment can come in either order, so both call LoadMissing, which starts
 * only when both are there and no picture is shown.
 */
using Avalonia.Controls;

namespace Tovin.Ambiances;

/// <summary>The picture of a tile, always still. A sign stands in for one that cannot be had.</summary>
public partial class AmbiancePicture : UserControl
{
    private const int LargestSide = 480;

    private Latest? _load;
    private Lifetime? _shown;

    public AmbiancePicture()
    {
        InitializeComponent();
        this.WhileAttached(lifetime =>
        {
            (_shown, _load) = (lifetime, new Latest(lifetime));
            LoadMissing();
        });
    }

    /// <summary>Given once.</summary>
    public AmbianceAsset? asset
    {
        get;
        set
        {
            field = value;
            LoadMissing();
        }
    }

    private bool hasPicture => _picture.Source != null;

    /// <summary>Tries again where the picture has not come.</summary>
    public void LoadMissing()
    {
        // _load is set together with _shown, so it is not null here.
        if (asset is { } wanted && !hasPicture && _shown is { hasEnded: false } shown)
            _load!.Run(cancellation => LoadAsync(wanted, shown, cancellation));
    }

    private async Task LoadAsync(AmbianceAsset wanted, Lifetime shown, CancellationToken cancellation)
    {
        (_loadingSpinner.IsVisible, _placeholder.IsVisible) = (true, false);
        var path = await AmbianceAssetCache.EnsureLocalAsync(wanted, cancellation);
        var picture = path == null ? null : await AmbianceMedia.ReadStillAsync(path, wanted.kind, LargestSide, cancellation);
        (_picture.Source, _loadingSpinner.IsVisible, _placeholder.IsVisible) = (picture, false, picture == null);
        // The picture is taken off the control before it is disposed, so that a disposed one is
        // not drawn. With Source empty again, the next attachment loads it anew.
        shown.OnEnd(() =>
        {
            _picture.Source = null;
            picture?.Dispose();
        });
    }
}
