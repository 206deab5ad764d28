namespace Tovin.Accounts;

/// <summary>Signing in, registering, and the user's own profile.</summary>
public static class AccountsFeature
{
    public static void AddTo(AppManager app)
    {
        app.menuManager.Add<MenuLogin>();
        app.menuManager.Add<MenuRegister>();
        app.menuManager.Add<MenuActivation>();
        app.userManager.Add(_ => new ServerTexts());
        app.userManager.Add(account => new UnfinishedWords(account, app.authManager));
        app.authManager.onSessionRevoked.Listen(app.lifetime, app.userManager.OnSessionRevoked);
        MenuWidgetBase.onUsed.Listen(app.lifetime, use => app.eventsManager.SendEvent(
            use.isOpen ? EventsManager.EventType.WIDGET_OPENED : EventsManager.EventType.WIDGET_CLOSED, new() { ["feature"] = use.tool.ToString() }));
    }
}
