namespace Tovin.Notifications;

/// <summary>The notices that follow from the user's day.</summary>
public sealed partial class NotificationsManager
{
    private const int PlannedDays = 7;

    /// <summary>Plans the daily notices of today and the next six days anew, from what the features know now.</summary>
    public void RefreshRecurring7Days()
    {
        if (!isSignedIn)
            return;
        var days = Enumerable.Range(0, PlannedDays).Select(day => Clock.Now.Date.AddDays(day)).ToList();
        foreach (var notice in _app.dailyNotices.Where(notice => notice.isReady()))
            _schedule.Replace(notice.type, days.Select(day => Plan(notice, day)));
    }

    private void FollowTheDay()
    {
        var lifetime = _account.lifetime;
        _app.onMinute.Listen(lifetime, RefreshRecurring7Days);
        preferences.onChanged.Listen(lifetime, RefreshRecurring7Days);
        _app.dailyNotices.ForEach(notice => notice.follow(lifetime, RefreshRecurring7Days));
        RefreshRecurring7Days();
    }

    private NotificationSchedule.Entry? Plan(DailyNotice notice, DateTime day)
    {
        var (type, moment) = (notice.type, day + preferences.GetTime(notice.type));
        if (!IsEnabled(type) || notice.describe(moment) is not { } body)
            return null;
        var id = -(DateOnly.FromDateTime(day).DayNumber * 100 + (int)type); // the same in every plan, and never that of a single notice
        return new(id, type, Clock.ToUtc(moment), L.Get($"Notification_{type}_Title"), body, notice.tap?.name);
    }
}
