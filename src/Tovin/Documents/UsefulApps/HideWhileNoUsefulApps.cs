namespace Tovin.Documents;

/// <summary>Tells the home screen whether the tile of a theme has anything to show.</summary>
public sealed class HideWhileNoUsefulApps
{
    private readonly AppManager _app = AppManager.instance!;
    private readonly string _widgetKey;

    /// <param name="onChanged">The tile is to come or to go.</param>
    public HideWhileNoUsefulApps(string widgetKey, Lifetime lifetime, Action onChanged)
    {
        _widgetKey = widgetKey;
        var hadApps = hasApps;
        _app.usefulApps.onChanged.Listen(lifetime, () =>
        {
            if (hadApps == hasApps)
                return;
            hadApps = hasApps;
            onChanged();
        });
    }

    private bool hasApps => _app.usefulApps.TryGet(_widgetKey, out var items) && items.Count > 0;

    /// <summary>By what is known now; the server is asked when that is due.</summary>
    public bool MayShow()
    {
        _app.Run(_app.usefulApps.RefreshAsync);
        return hasApps;
    }
}
