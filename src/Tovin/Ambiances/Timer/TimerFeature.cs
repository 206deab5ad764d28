namespace Tovin.Ambiances;

/// <summary>A countdown of up to an hour that can be seen running out.</summary>
public static class TimerFeature
{
    extension(AppManager app)
    {
        public Countdown countdown => app.account.Get<Countdown>();
    }

    public static void AddTo(AppManager app)
    {
        app.menuManager.Add<MenuWidgetTimeTimer>();
        app.menuManager.Add<MenuTimeTimerSettings>();
        app.userManager.Add(account => new Countdown(account));
    }
}
