using FluentIcons.Common;
using Tovin.Notifications;
using Type = Tovin.Notifications.NotificationsManager.Type;

namespace Tovin.Calendar;

/// <summary>What the server tells of events and of calendars from elsewhere.</summary>
internal static class CalendarPushes
{
    private static AppManager app => AppManager.instance!;

    public static void AddTo(PushKinds kinds)
    {
        kinds.Add("agenda_reminder", new PushKind { type = Type.AgendaReminder, body = DescribeEvent });
        kinds.Add("calendar_source", new PushKind
        {
            type = Type.CalendarSource,
            icon = Symbol.Calendar,
            title = _ => L.Get("NotificationType_CalendarSource"),
            open = _ => app.Run(OpenSourcesAsync),
        });
    }

    /// <summary>When and where the event is, by the clock that the agenda shows.</summary>
    private static string? DescribeEvent(Push push)
    {
        string when;
        if (CalendarTime.TryParse(push.Get("day"), out var day))
            when = UtilsDateFormat.GetLocalizedDateTime(UtilsDateFormat.DatePattern.SHORTDATE_WITHOUT_YEAR, CalendarTime.ToDay(day));
        else if (CalendarTime.TryParse(push.Get("start"), out var moment) && CalendarTime.ToLocal(moment) is var start)
            when = start.Date == Clock.Now.Date ? UtilsDateFormat.GetTimeToString(start) : UtilsDateFormat.GetShortDayAndTime(start);
        else
            return null;
        return push.Get("place") is { Length: > 0 } place ? $"{when} · {place}" : when;
    }

    private static async Task OpenSourcesAsync()
    {
        await app.menuManager.OpenAsync<MenuAgenda>();
        if (app.menuManager.currentMenu is MenuAgenda { lifetime.hasEnded: false })
            app.popupManager.OpenPopup<PopupAgendaSources>();
    }
}
