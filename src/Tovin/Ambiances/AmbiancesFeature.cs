using Tovin.Accounts;

namespace Tovin.Ambiances;

/// <summary>A picture and a sound to rest with: built in, or composed of the user's own files.</summary>
public static class AmbiancesFeature
{
    extension(UserManager userManager)
    {
        public AmbianceAssets ambianceAssets => userManager.account.Get<AmbianceAssets>();

        public Ambiances ambiances => userManager.account.Get<Ambiances>();
    }

    public static void AddTo(AppManager app)
    {
        app.userManager.Add(account => new AmbianceAssets(account));
        app.userManager.Add(account => new Ambiances(account));
        app.menuManager.Add<MenuWidgetMyAmbiances>();
    }
}
