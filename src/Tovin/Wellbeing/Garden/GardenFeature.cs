/*
 * Hooks the garden into the app: AddTo registers its menus, its home view tile and a LastGarden
 * for each account, which lastGarden then looks up in the app's current account.
 */
namespace Tovin.Wellbeing;

/// <summary>The garden, which grows with how the user has been lately.</summary>
public static class GardenFeature
{
    extension(AppManager app)
    {
        public LastGarden lastGarden => app.account.Get<LastGarden>();
    }

    public static void AddTo(AppManager app)
    {
        app.menuManager.Add<MenuWidgetMyGarden>();
        app.menuManager.Add<MenuGardenSettings>();
        app.userManager.Add(account => new LastGarden(account));
        app.userManager.Add(_ => new GardenTile.Kept());
        MenuHomeViewAssets.ViewPictures[MenuHomeViewAssets.EViewType.MyGarden] = () => new GardenTile();
    }
}
