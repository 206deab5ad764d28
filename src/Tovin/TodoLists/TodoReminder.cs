/*
 * Adds a daily notice about open tasks to the app. It waits until the lists are loaded, gives no
 * text when the count is 0, and refreshes on changes of lists and of calendar events, since both
 * alter the count.
 */
using Tovin.Calendar;
using Tovin.Notifications;
using Type = Tovin.Notifications.NotificationsManager.Type;

namespace Tovin.TodoLists;

/// <summary>The notice that counts in the morning what is still to be done for the day's events.</summary>
internal static class TodoReminder
{
    public static void AddTo(AppManager app)
    {
        app.dailyNotices.Add(new DailyNotice(Type.TodoReminder)
        {
            isReady = () => app.userManager.todoLists.isLoaded,
            describe = moment => CountFor(moment.Date) is > 0 and var count ? L.Get("Notification_TodoReminder_Body").Replace("%COUNT%", $"{count}") : null,
            follow = (lifetime, refresh) =>
            {
                app.userManager.todoLists.onChanged.Listen(lifetime, refresh);
                app.calendarManager.onCalendarEventAction.Listen(lifetime, refresh);
            },
        });

        // A day without items (null) counts as 0; an event whose lists have 2 and 1 open tasks
        // adds 3.
        int CountFor(DateTime day) => (app.calendarManager.GetItemsForDay(day) ?? [])
            .SelectMany(item => app.userManager.todoLists.GetTodoListsFromEvent(item.id)).Sum(list => list.CountItems(done: false));
    }
}
