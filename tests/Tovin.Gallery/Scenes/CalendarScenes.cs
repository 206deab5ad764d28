using Avalonia;
using Avalonia.Controls;
using Avalonia.Input;
using Avalonia.Markup.Xaml.MarkupExtensions;
using Tovin.Calendar;
using static Tovin.Calendar.CalendarManager;

namespace Tovin.Gallery;

/// <summary>The agenda's pages, filled with a student's events.</summary>
static class CalendarScenes
{
    internal static DateTime Monday => GetFirstDayOfWeek(Clock.Now).Date;

    public static readonly Scene[] All =
    [
        .. Pages(""),
        .. Pages(" wide", isWide: true),
        .. Pages(" large text", textScale: 2),
        .. Pages(" zoomed", zoom: 2),
        Page("Calendar/AgendaContainer full day", Period.Day, 7),
        Page("Calendar/AgendaContainer full week", Period.Week, 7, isWide: true),
        Page("Calendar/AgendaContainer empty day", Period.Day, -365, set: page => page._hourScroll.Focus(NavigationMethod.Tab)),
    ];

    private static IEnumerable<Scene> Pages(string kind, bool isWide = false, double textScale = 1, float zoom = 1) =>
        Enum.GetValues<Period>().Select(period => Page($"Calendar/AgendaContainer {period}{kind}", period, 1, isWide, textScale, zoom));

    /// <param name="day">Counted from this week's Monday.</param>
    private static Scene Page(
        string name, Period period, int day, bool isWide = false, double textScale = 1, float zoom = 1, Action<AgendaContainer>? set = null) => new(name, async stage =>
    {
        if (isWide)
            (stage.window.Width, stage.window.Height) = (1280, 800);
        UITextStyleManager.scale = textScale;
        FillCalendar(stage);
        var page = new AgendaContainer { hoursAtTop = 7.75 };
        page.SetHourZoom(zoom);
        page.SetGridZoom(zoom);
        page.ShowDate(Monday.AddDays(day), period);
        Layout.SetCovered(page, isWide ? 0 : 96);
        stage.ShowAlone(new Border
        {
            [!Border.BackgroundProperty] = new DynamicResourceExtension("AgendaBkg"),
            CornerRadius = new CornerRadius(28, 28, 0, 0),
            Margin = isWide ? new Thickness(104, 84, 0, 0) : new Thickness(0, 172, 0, 0),
            ClipToBounds = true,
            Child = page,
        });
        await stage.SettleAsync();
        set?.Invoke(page);
    });

    internal static void FillCalendar(Stage stage)
    {
        AddEvents(stage.app.calendarManager);
        stage.app.userManager.energySettings.displayInAgenda = true;
        var tags = stage.app.userManager.tags;
        var others = tags.tagList.Where(tag => tag.id is not ("1" or "2")); // the scenes that follow need them
        tags.Refresh([Tag("1", "Cours", "#2E6BB0"), Tag("2", "Examen", "#C2497A"), .. others], null);
    }

    private static UserTags.Tag Tag(string id, string label, string color) => new(new() { ["id"] = id, ["label"] = label, ["color"] = color });

    private static void AddEvents(CalendarManager calendar)
    {
        (int Day, string Start, string End, string Title, string Place, int Energy, string More)[] events =
        [
            (0, "09:00", "11:00", "Cours de biologie", "Amphi A", -4, ""),
            (0, "13:00", "15:00", "Bibliothèque", "Salle silence", -3, ""),
            (0, "17:00", "18:00", "Piscine", "", 2, ""),
            (1, "", "", "Dossier de stage à rendre", "", 0, "tasks"),
            (1, "09:00", "10:30", "Psychologie sociale", "Amphi B", -3, "tags"),
            (1, "10:45", "12:00", "TD Statistiques", "Salle 204", -4, "tasks tags"),
            (1, "12:15", "13:15", "Pause au calme", "Jardin du campus", 3, ""),
            (1, "14:00", "16:00", "Révisions à la bibliothèque", "Salle silence", -3, "tasks tags"),
            (1, "16:30", "17:30", "Tutorat avec Marc", "Visio", -1, ""),
            (2, "10:00", "12:00", "TP Labo", "Bâtiment C", -5, ""),
            (2, "14:00", "15:30", "Anglais", "Salle 112", -2, ""),
            (3, "09:00", "12:00", "Méthodologie", "Salle 301", -3, ""),
            (3, "13:00", "14:00", "Pause", "", 2, ""),
            (3, "15:00", "17:00", "Projet de groupe", "Salle 207", -4, "tasks"),
            (4, "10:00", "11:30", "Psychologie du travail", "Amphi B", -3, ""),
            (4, "14:00", "15:00", "Achats", "", -2, "tasks"),
            (5, "11:00", "13:00", "Marché avec Inès", "Place du marché", -1, ""),
            (5, "16:00", "18:00", "Repos", "", 4, ""),
            (6, "15:00", "17:00", "Repas en famille", "", 1, ""),
        ];
        foreach (var item in calendar.allItems)
            calendar.RemoveItem(item, false);
        (int, string, string, string, string, int, string)[] full =
        [
            (7, "", "", "Semaine d’accueil", "", 0, ""),
            (7, "", "", "Rendre les livres", "", 0, "tasks"),
            (7, "08:30", "10:30", "Psychologie sociale", "Amphi B", -3, "tags alert"),
            (7, "09:00", "10:00", "Appeler la mission handicap", "Maison de l’étudiant", -2, "tasks red"),
            (7, "09:45", "11:00", "TD Statistiques", "Salle 204", -4, "blue"),
            (7, "11:00", "11:15", "Pause", "", 1, ""),
            (7, "11:15", "11:30", "Prendre le traitement", "", 0, "white"),
            (7, "11:45", "12:30", "Repas", "", 1, ""),
            (7, "13:00", "13:50", "Rendez-vous avec la conseillère", "Visio", -1, "tasks yellow alert"),
            (7, "14:00", "18:00", "Journée portes ouvertes", "Hall", -5, "black alert"),
            (7, "14:00", "15:00", "Stand 1", "", -1, ""),
            (7, "14:30", "16:00", "Stand 2", "", -1, "red"),
            (7, "15:00", "17:00", "Stand 3", "", -1, "blue"),
            .. Enumerable.Range(0, 60).Select(i => (8, $"{7 + i / 4:00}:{i % 4 * 15:00}", $"{7 + (i + 3) / 4:00}:{(i + 3) % 4 * 15:00}", $"Cours {i + 1}", "", -1, "")),
        ];
        var colors = new Dictionary<string, string> { ["red"] = "#E53935", ["blue"] = "#2E6BB0", ["white"] = "#FFFFFF", ["yellow"] = "#FFEB3B", ["black"] = "#101030" };
        foreach (var week in Enumerable.Range(-20, 30))
        {
            foreach (var (i, (day, start, end, title, place, energy, more)) in (week == 0 ? events.Concat(full) : week == 1 ? [] : events).Index())
            {
                var date = Monday.AddDays(7 * week + day);
                var item = new CalendarItem(new()
                {
                    ["id"] = 1_000_000L + (week + 100) * 100 + i,
                    ["title"] = title,
                    ["location"] = place,
                    ["start"] = CalendarTime.ToText(date + (start == "" ? default : TimeSpan.Parse(start))),
                    ["end"] = CalendarTime.ToText(date + (end == "" ? TimeSpan.FromDays(1) : TimeSpan.Parse(end))),
                    ["all_day"] = start == "",
                    ["has_todo_lists"] = more.Contains("tasks"),
                    ["annotation"] = new Dictionary<string, object?>
                    {
                        ["color"] = colors.FirstOrDefault(color => more.Contains(color.Key)).Value,
                        ["energy_planned_points"] = (long)energy,
                        ["tags"] = more.Contains("tags") ? new List<object?> { "1", "2" } : [],
                    },
                });
                item.energyAlert = more.Contains("alert");
                calendar.AddItem(item, false);
            }
        }
    }
}
