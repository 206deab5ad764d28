/*
 * Feeds the daily notices with an evening prompt. Its text exists only while some event of the day
 * is over and has no thumb; calendar event actions refresh it, and a tap opens the rating popup
 * for that day.
 */
using Tovin.Notifications;
using Type = Tovin.Notifications.NotificationsManager.Type;

namespace Tovin.Calendar;

/// <summary>The notice that asks in the evening how the day's events went.</summary>
internal static class EveningReview
{
    public static void AddTo(AppManager app) => app.dailyNotices.Add(new DailyNotice(Type.EveningMoodCheck)
    {
        describe = moment => HasEventToRate(app.calendarManager, moment) ? L.Get("Notification_EveningMoodCheck_Body") : null,
        follow = (lifetime, refresh) => app.calendarManager.onCalendarEventAction.Listen(lifetime, refresh),
        tap = ("popup=day_mood_check", day => app.popupManager.OpenPopup<PopupDayMoodCheck>().Init(day)),
    });

    /// <summary>
    /// An event that ends exactly at the moment counts as over; a null list counts as nothing to
    /// rate.
    /// </summary>
    private static bool HasEventToRate(CalendarManager calendar, DateTime moment) =>
        calendar.GetItemsForDay(moment.Date)?.Any(item => item.endDateWithOverride <= moment && string.IsNullOrEmpty(calendar.GetThumb(item))) == true;
}
