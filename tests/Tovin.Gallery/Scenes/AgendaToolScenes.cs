using Avalonia.Controls;
using Avalonia.VisualTree;
using Tovin.Calendar;

namespace Tovin.Gallery;

/// <summary>What opens from the agenda's settings, and the evening's question.</summary>
static class AgendaToolScenes
{
    public static readonly Scene[] All =
    [
        Scene.Popup<PopupAgendaParam>("Calendar/PopupAgendaParam"),
        Scene.Popup<PopupAgendaSources>("Calendar/PopupAgendaSources"),
        Scene.Of("Calendar/CalendarSourceView failing", () => Source("""
            {"provider": "ics", "display_name": "Club de théâtre", "url": "https://example.org/a.ics", "enabled": true, "first_failed_at": "2025-03-01T10:00:00Z"}
            """)),
        Scene.Popup<PopupAddAgendaSource>("Calendar/PopupAddAgendaSource"),
        Scene.Popup<PopupAddAgendaSource>("Calendar/PopupAddAgendaSource edit", form => form.InitSource(calendar.sources[1])),
        Scene.Popup<PopupAgendaSubscription>("Calendar/PopupAgendaSubscription"),
        Scene.Popup<PopupAgendaEventSearch>("Calendar/PopupAgendaEventSearch"),
        Scene.Popup<PopupAgendaEventGroup>("Calendar/PopupAgendaEventGroup", group =>
        {
            group.Init(comingEvents);
            group.UpdateLayout();
            group.GetVisualDescendants().OfType<CheckBox>().Take(3).Last().IsChecked = true;
        }),
        Scene.Popup<PopupAgendaEventGroup>("Calendar/PopupAgendaEventGroup picker", group => group.Init(comingEvents, _ => { })),
        Scene.Popup<PopupAgendaEventGroup>("Calendar/PopupAgendaEventGroup empty", group => group.Init([])),
        Scene.Popup<PopupDayMoodCheck>("Calendar/PopupDayMoodCheck", check => check.Init(
            calendar.GetItems(Clock.Now.AddDays(-14), Clock.Now.AddDays(-1)).Last(item => item.annotation?.extra?.thumb == null).startDateWithOverride)),
    ];

    private static CalendarManager calendar => AppManager.instance!.calendarManager;

    private static List<CalendarItem> comingEvents => calendar.GetItems(Clock.Now, Clock.Now.AddDays(20));

    private static CalendarSourceView Source(string json)
    {
        var view = new CalendarSourceView { VerticalAlignment = Avalonia.Layout.VerticalAlignment.Top };
        view.Init(new CalendarSource((Dictionary<string, object?>)JSON.Deserialize(json)!));
        return view;
    }
}
