using Tovin.Accounts;
using Tovin.Notifications;

namespace Tovin.Calendar;

/// <summary>The agenda, with its events and their tags.</summary>
public static class CalendarFeature
{
    extension(AppManager app)
    {
        public CalendarManager calendarManager => app.account.Get<CalendarManager>();
    }

    extension(UserManager user)
    {
        public UserTags tags => user.account.Get<UserTags>();
    }

    public static void AddTo(AppManager app)
    {
        app.menuManager.Add<MenuAgenda>();
        app.userManager.Add(account => new CalendarManager(account));
        app.userManager.Add(_ => new UserTags());
        CalendarPushes.AddTo(app.pushKinds);
        EveningReview.AddTo(app);
        PopupColorPicker.namedColors = () => AppManager.instance!.userManager.tags.tagList.Select(tag => (tag.color, tag.label));
        MonthCache.DeleteSharedLegacyCache();
    }
}
