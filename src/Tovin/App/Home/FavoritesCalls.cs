using static Tovin.Ui.MenuHomeViewAssets;

namespace Tovin.App;

/// <summary>Reads which tools the user keeps on the home screen.</summary>
public sealed class WebServiceApiFavoritesGet(string? token) : WebServiceApiBase(token, RequestType.GET, $"/me/favorites");

/// <summary>Replaces the tools that the user keeps on the home screen.</summary>
public sealed class WebServiceApiFavoritesSet(string? token, IEnumerable<EViewType> widgets)
    : WebServiceApiBase(token, RequestType.PUT, $"/me/favorites", new() { ["widgets"] = widgets });
