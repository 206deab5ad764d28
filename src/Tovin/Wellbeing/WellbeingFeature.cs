using Tovin.Accounts;

namespace Tovin.Wellbeing;

/// <summary>The energy budget, the report with what it may count, and the breathing guide.</summary>
public static class WellbeingFeature
{
    extension(UserManager user)
    {
        /// <summary>None as long as the server has not told it.</summary>
        public WellnessConsent? wellnessConsent => user.account.Get<UserWellnessConsent>().consent;

        public Signal<WellnessConsent> onWellnessConsentChanged => user.account.Get<UserWellnessConsent>().onChanged;

        public void UpdateWellnessConsent(WellnessConsent consent) => user.account.Get<UserWellnessConsent>().Update(consent);
    }

    public static void AddTo(AppManager app)
    {
        app.menuManager.Add<MenuWidgetMyEnergy>();
        app.menuManager.Add<MenuWidgetActivityReport>();
        app.menuManager.Add<MenuWellnessConsent>();
        app.menuManager.Add<MenuWidgetCalmMeDown>();
        app.userManager.Add(_ => new UserWellnessConsent());
        app.userManager.Add(account => new PauseSuggestion(account));
    }
}
