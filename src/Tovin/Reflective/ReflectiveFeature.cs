namespace Tovin.Reflective;

/// <summary>Talks with the companion about a period, and the syntheses that the user writes of them.</summary>
public static class ReflectiveFeature
{
    public static void AddTo(AppManager app)
    {
        app.menuManager.Add<MenuWidgetReflexiveTime>(MenuId.MenuWidgetReflexiveTime);
        app.menuManager.Add<MenuReflectiveChat>(MenuId.MenuReflectiveChat);
        app.menuManager.Add<MenuReflectiveSynthesisEditor>(MenuId.MenuReflectiveSynthesisEditor);
        app.menuManager.Add<MenuReflectivePrefs>(MenuId.MenuReflectivePrefs);
        app.menuManager.Add<MenuReflectiveSynthesesAll>(MenuId.MenuReflectiveSynthesesAll);
        app.userManager.Add(account => new ReflectiveDrafts(account, app.authManager));
    }
}
