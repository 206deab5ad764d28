namespace Tovin.Reflective;

/// <summary>Talks with the companion about a period, and the syntheses that the user writes of them.</summary>
public static class ReflectiveFeature
{
    public static void AddTo(AppManager app)
    {
        app.menuManager.Add<MenuWidgetReflexiveTime>();
        app.menuManager.Add<MenuReflectiveChat>();
        app.menuManager.Add<MenuReflectiveSynthesisEditor>();
        app.menuManager.Add<MenuReflectivePrefs>();
        app.menuManager.Add<MenuReflectiveSynthesesAll>();
        app.userManager.Add(account => new ReflectiveDrafts(account, app.authManager));
    }
}
