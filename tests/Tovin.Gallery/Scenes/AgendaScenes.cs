using Avalonia.Controls;
using Avalonia.Input;
using Avalonia.VisualTree;
using Tovin.Calendar;
using static Tovin.Calendar.CalendarManager;

namespace Tovin.Gallery;

/// <summary>The agenda with a student's events, what opens from it, and the signs of tags and thumbs.</summary>
static class AgendaScenes
{
    public static readonly Scene[] All =
    [
        Agenda("day", Period.Day),
        Agenda("week", Period.Week),
        Agenda("month", Period.Month),
        Agenda("year", Period.Year),
        Agenda("day wide", Period.Day, 1280, 800),
        Agenda("week wide", Period.Week, 1280, 800),
        Agenda("year wide", Period.Year, 1280, 800),
        Agenda("week between", Period.Week, 900, 700),
        Agenda("day small", Period.Day, 360, 640),
        Agenda("week large text", Period.Week, textScale: 2),
        Agenda("month small large text", Period.Month, 360, 640, textScale: 2),
        Agenda("year small", Period.Year, 360, 640),
        new("Calendar/MenuAgenda carried", CarryAsync),
        new("Calendar/MenuAgenda samples", async stage =>
        {
            await stage.app.menuManager.StartOverAsync(MenuId.MenuAgenda);
            ((MenuAgenda)stage.app.menuManager.currentMenu!).ShowDate(Clock.Now.AddMonths(1), Period.Week);
            await stage.app.calendarManager.LoadAsync();
        }),
        Card("past", -1, """
            {
                "location": "Salle 204, bâtiment C", "description": "Apporter la calculatrice et le cours imprimé.",
                "recurrence": {"frequency": "WEEKLY", "interval": 1, "by_week_day": ["TU"]}, "reminders": [{"offset_minutes": 30}],
                "annotation": {"color": "#F3DFA6", "energy_points": -4, "tags": ["1", "2"], "extra": {"thumb": "up"}}
            }
            """),
        Card("coming", 1, """{"all_day": true, "annotation": {"color": "#2E6BB0", "energy_planned_points": 2}}"""),
        new("Calendar/Tags and thumbs", ShowSignsAsync),
    ];

    private static Scene Agenda(string name, Period period, double width = 430, double height = 900, double textScale = 1) => new("Calendar/MenuAgenda " + name, async stage =>
    {
        (stage.window.Width, stage.window.Height) = (width, height);
        UITextStyleManager.scale = textScale;
        await OpenAgendaAsync(stage, period);
    });

    private static Scene Card(string name, int day, string more) => new("Calendar/PopupAgendaShowEvent " + name, async stage =>
    {
        await OpenAgendaAsync(stage, Period.Day);
        var start = Clock.Now.Date.AddDays(day).AddHours(10.75);
        var record = (Dictionary<string, object?>)JSON.Deserialize(more)!;
        (record["title"], record["start"]) = ("TD Statistiques", CalendarTime.ToText(start));
        record.TryAdd("end", CalendarTime.ToText(start.AddMinutes(75)));
        stage.app.popupManager.OpenPopup<PopupAgendaShowEvent>().Init(new CalendarItem(record));
        await stage.SettleAsync();
    });

    private static async Task OpenAgendaAsync(Stage stage, Period period)
    {
        CalendarScenes.FillCalendar(stage);
        await stage.app.menuManager.StartOverAsync(MenuId.MenuAgenda);
        var agenda = (MenuAgenda)stage.app.menuManager.currentMenu!;
        agenda.ShowDate(CalendarScenes.Monday.AddDays(1), period);
        await stage.SettleAsync();
    }

    private static async Task CarryAsync(Stage stage)
    {
        await OpenAgendaAsync(stage, Period.Week);
        var bloc = stage.window.GetVisualDescendants().OfType<AgendaBloc>().First(one => one is { IsEffectivelyVisible: true, day: 2, place: not null });
        bloc.RaiseEvent(new KeyEventArgs { RoutedEvent = InputElement.KeyDownEvent, Key = Key.Right, KeyModifiers = KeyModifiers.Alt });
    }

    private static Task ShowSignsAsync(Stage stage)
    {
        CalendarScenes.FillCalendar(stage);
        var tag = stage.app.userManager.tags.GetTagFromId("1")!;
        var category = new UserTags.Category(new() { ["id"] = "1", ["name"] = "Études" });
        var signs = new StackPanel { Spacing = 16, Margin = new(20) };
        foreach (var thumb in new[] { null, CalendarExtra.THUMB_UP, CalendarExtra.THUMB_DOWN })
            Add(new ThumbsDisplay()).Init(thumb, _ => { }, false);
        Add(new TagBulletListView()).Init(["1", "2"]);
        Add(new TagListButton()).Init(["1", "2"], () => { });
        Add(new TagListButton()).Init([], () => { });
        Add(new TagViewToggle()).Init(tag, category, true);
        Add(new TagViewTogglePartial()).Init(tag, category, false, true);
        stage.ShowAlone(signs);
        return Task.CompletedTask;

        T Add<T>(T sign) where T : Control
        {
            signs.Children.Add(sign);
            return sign;
        }
    }
}
