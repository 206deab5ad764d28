using System.Globalization;
using Tovin.Calendar;
using Tovin.Guides;
using Tovin.TodoLists;

namespace Tovin.Notifications;

/// <summary>What follows from the user's day: the tasks of the morning, pauses, the review in the evening.</summary>
public sealed partial class NotificationsManager
{
    private const string DayMoodCheckTap = "popup=day_mood_check";
    private const int PlannedDays = 7;

    private string pausesKey => _account.KeyOf("Notif_PauseSuggestion_Shown");

    /// <summary>Plans the reminders of today and the next six days anew, from the events and tasks as they are now.</summary>
    public void RefreshRecurring7Days()
    {
        if (!isSignedIn)
            return;
        var days = Enumerable.Range(0, PlannedDays).Select(day => Clock.Now.Date.AddDays(day)).ToList();
        _schedule.Replace(Type.EveningMoodCheck, days.Select(PlanEveningMoodCheck));
        if (_app.userManager.todoLists.isLoaded) // else the last plan is the best there is
            _schedule.Replace(Type.TodoReminder, days.Select(PlanTodoReminder));
    }

    /// <summary>Suggests a pause each time another share of the day's energy is spent. It can wait a minute for a guide or a popup to end.</summary>
    public void CheckPauseSuggestion()
    {
        var settings = _app.userManager.energySettings;
        var (wanted, max) = (settings.pauseRemindersPerDay, settings.maxPerDay);
        if (!isSignedIn || wanted <= 0 || max <= 0 || !_app.shell.mayInterrupt)
            return;
        if (!notices.isReady || _app.guideRunner.hasTheFloor || _app.popupManager.topPopup != null)
            return;
        var spent = -EventsOf(Clock.Now).Where(item => item.startDateWithOverride <= Clock.Now).Sum(item => Math.Min(0, item.effectiveEnergy));
        var due = Math.Min(wanted, spent * (wanted + 1) / max);
        var today = Clock.Now.ToString("yyyy-MM-dd", CultureInfo.InvariantCulture);
        var shown = PlayerPrefs.GetString(pausesKey).Split(':') is [var day, var count] && day == today ? ParseTools.ParseIntSafe(count) : 0;
        if (due <= shown)
            return;
        PlayerPrefs.SetString(pausesKey, $"{today}:{due}");
        PlayerPrefsExt.SetDirty();
        Fire(Type.PauseSuggestion, L.Get("Notification_PauseSuggestion_Title"), L.Get("Notification_PauseSuggestion_Body"));
    }

    private void FollowTheDay()
    {
        var lifetime = _account.lifetime;
        _app.calendarManager.onCalendarEventAction.Listen(lifetime, Review);
        _app.onMinute.Listen(lifetime, Review);
        _app.userManager.todoLists.onChanged.Listen(lifetime, RefreshRecurring7Days);
        preferences.onChanged.Listen(lifetime, RefreshRecurring7Days);
        Review();

        void Review()
        {
            RefreshRecurring7Days();
            CheckPauseSuggestion();
        }
    }

    private NotificationSchedule.Entry? PlanTodoReminder(DateTime day)
    {
        var count = EventsOf(day).SelectMany(item => _app.userManager.todoLists.GetTodoListsFromEvent(item.id)).Sum(list => list.CountItems(done: false));
        return count > 0 ? Plan(Type.TodoReminder, day, L.Get("Notification_TodoReminder_Body").Replace("%COUNT%", $"{count}"), null) : null;
    }

    private NotificationSchedule.Entry? PlanEveningMoodCheck(DateTime day)
    {
        var moment = day + preferences.GetTime(Type.EveningMoodCheck);
        return EventsOf(day).Any(item => item.endDateWithOverride <= moment && string.IsNullOrEmpty(item.annotation?.extra?.thumb))
            ? Plan(Type.EveningMoodCheck, day, L.Get("Notification_EveningMoodCheck_Body"), DayMoodCheckTap)
            : null;
    }

    private NotificationSchedule.Entry? Plan(Type type, DateTime day, string body, string? tap)
    {
        var utc = CalendarTime.ToUtc(CalendarTime.ToTimestamp(day + preferences.GetTime(type)));
        var id = -(DateOnly.FromDateTime(day).DayNumber * 100 + (int)type); // the same in every plan, and never that of a single notice
        return IsEnabled(type) ? new(id, type, utc, L.Get($"Notification_{type}_Title"), body, tap) : null;
    }

    private IReadOnlyList<CalendarItem> EventsOf(DateTime day) => _app.calendarManager.GetItemsForDay(day) ?? [];
}
