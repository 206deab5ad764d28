using static Tovin.Ui.MenuHomeViewAssets;

namespace Tovin.App;

/// <summary>Reads which tools the user keeps on the home screen.</summary>
public sealed class WebServiceApiFavoritesGet() : WebServiceApiBase<List<EViewType>>(RequestType.GET, $"/me/favorites", Answer.Object(data =>
    FavoritesManager.ToTypes(DicTools.GetValueList(data, "widgets") ?? throw new FormatException("There is no list of tools")).ToList()));

/// <summary>Replaces the tools that the user keeps on the home screen.</summary>
public sealed class WebServiceApiFavoritesSet(IEnumerable<EViewType> widgets)
    : WebServiceApiBase(RequestType.PUT, $"/me/favorites", new() { ["widgets"] = widgets });
