/*
 * Registers the home feature's screens with the menu manager, and its per-account services as
 * factories that receive the account.
 */
namespace Tovin.App;

/// <summary>The way to the home screen, and the tools on it.</summary>
public static class HomeFeature
{
    extension(AppManager app)
    {
        // Looked up in the current account at each call, so a kept result may belong to an earlier
        // account.
        public FavoritesManager favoritesManager => app.account.Get<FavoritesManager>();
    }

    public static void AddTo(AppManager app)
    {
        app.menuManager.Add<MenuIntro>();
        app.menuManager.Add<MenuQuestions>();
        app.menuManager.Add<MenuHome>();
        app.menuManager.Add<MenuWidgets>();
        app.userManager.Add(account => new FavoritesManager(account));
        app.userManager.Add(account => new PendingAnswers(account));
    }
}
