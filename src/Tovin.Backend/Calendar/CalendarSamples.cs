/*
 * Fills the calendar of two sample accounts with dates counted from today, so the data never looks
 * old. Events go through EventEditor and the timetable through FeedSync, while marks, ratings and
 * the reminder are written straight to the database context. AddAsync runs the steps in order:
 * weekly series and single dates come first, then the feeds, and the ratings last for Léa, because
 * they need the events made before. The small helpers at the end build the requests and
 * annotations that the steps share.
 */
using System.Globalization;
using Microsoft.EntityFrameworkCore;

namespace Tovin.Backend;

/// <summary>A year and a half of Léa's calendar, counted from today, and two weeks for the demo account.</summary>
static class CalendarSamples
{
    /// <summary>
    /// Counted from this week's Monday. Being even, it puts the fortnightly work group, which
    /// starts in the first of these weeks, into the current week as well.
    /// </summary>
    private const int WeeksBack = 52;
    private const int WeeksAhead = 26;
    private const int RatedDays = 60;
    /// <summary>
    /// For events without a tag, or with one that has no entry in Colors.
    /// </summary>
    private const string PlainColor = "#F3E0A6";

    /// <summary>The events of each tag: light, so that a full week stays calm and the tag's own strong colour shows on them.</summary>
    private static readonly Dictionary<string, string> Colors = new()
    {
        ["Cours"] = "#F6CFA8",
        ["Révisions"] = "#C9BFEC",
        ["Examen"] = "#F1C6C3",
        ["Courses"] = "#EBD9B4",
        ["Ménage"] = "#DCDCC0",
        ["Rendez-vous"] = "#BFC6EE",
        ["Sport"] = "#B2D9D6",
        ["Nature"] = "#B9DFC0",
        ["Amis"] = "#F3E0A6",
        ["Famille"] = "#F1C6DA",
    };

    /// <summary>
    /// RatePastAsync only finds what the earlier steps created, so it must follow them. The tags
    /// have to be tracked by the context beforehand, as Annotation looks nowhere else.
    /// </summary>
    public static async Task AddAsync(Samples samples)
    {
        await AddWeekAsync(samples);
        await AddDatesAsync(samples);
        await AddFeedsAsync(samples);
        await RatePastAsync(samples);
        await AddDemoAsync(samples);
    }

    /// <summary>
    /// Each series starts in the week 52 weeks ago, on the day given as an offset from Monday: 0 is
    /// Monday, 6 is Sunday. All of them end 26 weeks from today.
    /// </summary>
    private static async Task AddWeekAsync(Samples samples)
    {
        var monday = Days.Monday(samples.Today).AddDays(-7 * WeeksBack);
        var end = Days.Start(samples.Today.AddDays(7 * WeeksAhead));
        await AddAsync("Cours de psychologie sociale", 0, "09:00", 120, -3, "Cours", "Amphi B, campus Centre");
        await AddAsync("TD de statistiques", 1, "10:00", 120, -4, "Cours", "Salle 204, campus Centre");
        await AddAsync("Groupe de travail", 2, "14:00", 120, -2, "Cours", "Bibliothèque, salle de groupe", interval: 2);
        await AddAsync("Piscine", 4, "17:00", 60, 1, "Sport", "Piscine du Val");
        await AddAsync("Marché", 5, "10:00", 90, -3, "Courses", "Place du Marché");
        await AddAsync("Ménage", 6, "10:30", 60, -2, "Ménage", "");
        // One series with five days a week, so its offset 0 only sets where it begins.
        await AddAsync("Promenade", 0, "12:45", 30, 1, "Nature", "Parc du campus", weekDays: ["MO", "TU", "WE", "TH", "FR"]);
        await AddAsync("Appel avec Papa", 6, "18:00", 30, 1, "Famille", "");
        await AddAsync("Révisions à la bibliothèque", 3, "15:00", 180, -3, "Révisions", "Bibliothèque, 2e étage");

        // Next week's revision is on Saturday.
        var nextThursday = Days.Monday(samples.Today).AddDays(10);
        // Occurrences get their rows only when their days are asked for. Without this call the
        // query below could find no row for that Thursday, and FirstAsync would throw.
        await samples.Get<SeriesRows>().AddMissingAsync(samples.Account("lea").Id, nextThursday, nextThursday);
        var revision = await samples.Db.CalendarEvents.FirstAsync(row => row.Series!.Title.StartsWith("Révisions") && row.RuleStart >= Days.Start(nextThursday));
        // The null title keeps the wording of the series. The occurrence moves from Thursday 15:00
        // to Saturday 10:00, while RuleStart still names the Thursday that the rule gave it.
        await samples.Get<EventEditor>().ChangeAsync(revision, Request(null, nextThursday.AddDays(2), "10:00", 180));

        Task AddAsync(string title, int day, string time, int minutes, int energy, string tag, string location, int interval = 1, List<string>? weekDays = null) =>
            samples.Get<EventEditor>().CreateAsync(samples.Account("lea").Id, Request(title, monday.AddDays(day), time, minutes) with
            {
                Location = location,
                Annotation = Annotation(samples, energy, tag),
                Recurrence = new("WEEKLY", interval, weekDays, Until: end),
            });
    }

    private static async Task AddDatesAsync(Samples samples)
    {
        var today = samples.Today;
        // This week's Saturday if it is still ahead, otherwise next week's: on a Saturday or
        // Sunday, seven days are added.
        var saturday = Days.Monday(samples.Today).AddDays(5) is var day && day > today ? day : day.AddDays(7);
        // On 17 March this gives 1 March of last year, so the rent below falls on the 5th of each
        // month.
        var firstOfMonth = today.AddDays(1 - today.Day).AddYears(-1);
        await AddAsync(Request("Loyer", firstOfMonth.AddDays(4), days: 1) with { Recurrence = new("MONTHLY") }, 0, null);
        // Starts a year back, so that its second occurrence lies about 20 days ahead.
        await AddAsync(Request("Anniversaire d’Inès", today.AddDays(20).AddYears(-1), days: 1) with { Recurrence = new("YEARLY") }, 0, null);
        await AddAsync(Request("Déjeuner avec Hugo", today, "12:30", 60) with { Location = "Cafétéria du campus Centre" }, 1, "Amis");
        var doctor = await AddAsync(Request("Rendez-vous médecin", today.AddDays(1), "11:00", 30) with { Location = "Service de santé étudiante" }, -2, "Rendez-vous");
        // Needs the id that the created event already has. Nothing is saved here: a later save on
        // the same context writes it, at the latest the first one in AddFeedsAsync.
        samples.Db.Reminders.Add(new() { AccountId = doctor.AccountId, EventId = doctor.Id, OffsetMinutes = 60 });
        await AddAsync(Request("Examen de statistiques", today.AddDays(9), "09:00", 180) with { Location = "Amphi A, campus Centre", Description = "Calculatrice et carte d’étudiante." }, -6, "Examen");
        // 270 minutes from 20:00 end at 00:30, so this event runs past midnight.
        await AddAsync(Request("Soirée chez Inès", saturday, "20:00", 270), -2, "Amis");
        // 25 days after Monday is the Friday three weeks on, and three days reach through Sunday.
        await AddAsync(Request("Week-end à la mer", Days.Monday(samples.Today).AddDays(25), days: 3), -2, "Nature");

        Task<CalendarEvent> AddAsync(EventRequest request, int energy, string? tag) =>
            samples.Get<EventEditor>().CreateAsync(samples.Account("lea").Id, request with { Annotation = Annotation(samples, energy, tag) });
    }

    private static async Task AddFeedsAsync(Samples samples)
    {
        var (db, lea, today) = (samples.Db, samples.Account("lea"), samples.Today);
        // The latest 1 August that has begun by this month. In March 2025 it is 1 August 2024, and
        // the address then asks for days up to 1 September 2025.
        var august = new DateOnly(today.Month >= 8 ? today.Year : today.Year - 1, 8, 1);
        var timetable = new CalendarSource
        {
            AccountId = lea.Id,
            DisplayName = "Emploi du temps",
            Color = "#ACD2EC",
            Url = $"{samples.Settings.Address}{SampleTimetable.Path}?resources=21904518&firstDate={august:yyyy-MM-dd}&lastDate={august.AddYears(1).AddMonths(1):yyyy-MM-dd}",
        };
        var association = new CalendarSource
        {
            AccountId = lea.Id,
            DisplayName = "Association",
            Url = "https://example.org/association/agenda.ics",
            Enabled = false,
            DisabledReason = DisabledReason.User,
        };
        db.CalendarSources.AddRange(timetable, association);
        // Gives the timetable its id, which fetching and storing its events below depend on.
        await db.SaveChangesAsync();
        var feeds = samples.Get<FeedSync>();
        await feeds.StoreAsync(lea.Id, timetable.Id, await feeds.FetchAsync(lea.Id, timetable.Url, timetable.ZoneId));
        var courses = await db.CalendarEvents.Where(row => row.SourceId == timetable.Id).OrderBy(row => row.Start).ToListAsync();
        // Marks set on the rows themselves, past the editor, so IsAnnotated must be set by hand
        // too.
        foreach (var course in courses)
            (course.IsAnnotated, course.PlannedEnergy) = (true, -3);
        // The rows are ordered by start, so this is the next course to begin; if none is left,
        // nothing is reworded. Only the title is overridden, and the times stay those of the feed.
        if (courses.Find(course => course.Start > samples.Now) is { } next)
            next.Override = new(Title: next.Title + " (avec Hugo)");
        await db.SaveChangesAsync();
    }

    /// <summary>What the events before today really cost, and how most of them went. The last two days wait for the evening's question.</summary>
    private static async Task RatePastAsync(Samples samples)
    {
        var (lea, from) = (samples.Account("lea"), samples.Today.AddDays(-RatedDays));
        // Makes the rows of the series for these days first, as the query below only sees
        // occurrences that have one.
        await samples.Get<SeriesRows>().AddMissingAsync(lea.Id, from, samples.Today);
        var random = Samples.Random("ratings");
        // The layers are loaded because MarksAt reads the planned energy from them. Events with a
        // name from a feed are left out, as are those not over by the start of today.
        var rows = await samples.Db.CalendarEvents.Include(row => row.Series!.Layers)
            .Where(row => row.AccountId == lea.Id && row.ExternalId == null && row.Start >= Days.Start(from) && row.End <= Days.Start(samples.Today))
            .OrderBy(row => row.Start).ToListAsync();
        foreach (var (index, row) in rows.Index())
        {
            // An occurrence keeps only what differs from its series, so null here sends the search
            // on to the layers.
            var planned = row.PlannedEnergy ?? row.Series?.MarksAt(row.RuleStart).PlannedEnergy ?? 0;
            // The upper bound of Next is exclusive, so the change is -1, 0 or 1: a planned -3
            // becomes -4, -3 or -2. A planned 0 stays 0.
            row.ActualEnergy = planned == 0 ? 0 : planned + random.Next(-1, 2);
            // Two of three events get a thumb (indexes 1, 2, 4, 5 but not 0 or 3), and about three
            // in four of those point up. Events that began yesterday get none.
            if (index % 3 > 0 && Days.Of(row.Start) < samples.Today.AddDays(-1))
                row.Thumb = random.Next(4) > 0 ? "up" : "down";
        }
        await samples.Db.SaveChangesAsync();
    }

    private static async Task AddDemoAsync(Samples samples)
    {
        // Days are offsets from this week's Monday, and each series has two occurrences, this week
        // and next.
        var (editor, demo, monday) = (samples.Get<EventEditor>(), samples.Account("demo"), Days.Monday(samples.Today));
        (string Title, int Day, string Time, int Minutes, int Energy)[] events =
        [
            ("Cours de sociologie", 0, "10:00", 120, -3), ("Bibliothèque", 1, "14:00", 120, -2), ("Yoga", 2, "18:00", 60, 2), ("TD d’anglais", 3, "09:00", 90, -2), ("Marché", 5, "10:30", 60, -1),
        ];
        foreach (var (title, day, time, minutes, energy) in events)
        {
            // The colour follows the sign of the energy: Yoga with 2 takes that of "Nature", the
            // others that of "Cours". No tags are given.
            await editor.CreateAsync(demo.Id, Request(title, monday.AddDays(day), time, minutes) with
            {
                Annotation = new(Colors[energy > 0 ? "Nature" : "Cours"], EnergyPlannedPoints: energy),
                Recurrence = new("WEEKLY", Count: 2),
            });
        }
    }

    /// <summary>
    /// Searches only tags the context already tracks, without a query. An unknown or null label
    /// gives an empty list, which means no tags, where null would mean unchanged.
    /// </summary>
    private static AnnotationRequest Annotation(Samples samples, int energy, string? tag)
    {
        var known = samples.Db.Tags.Local.FirstOrDefault(one => one.Label == tag);
        return new(Colors.GetValueOrDefault(tag ?? "", PlainColor), EnergyPlannedPoints: energy, Tags: known is null ? [] : [$"{known.Id}"]);
    }

    /// <summary>
    /// The time is read by the invariant culture, so the server's language does not matter. The
    /// title may be null in a change, where it stays as it is.
    /// </summary>
    private static EventRequest Request(string? title, DateOnly day, string time, int minutes)
    {
        var times = EventTimes.At(day.ToDateTime(TimeOnly.Parse(time, CultureInfo.InvariantCulture)), TimeSpan.FromMinutes(minutes), allDay: false);
        return new(title, Start: times.Start, End: times.End);
    }

    /// <summary>
    /// The end is the start of the day after the last one: one day on the 5th ends as the 6th
    /// begins.
    /// </summary>
    private static EventRequest Request(string title, DateOnly day, int days) =>
        new(title, Start: Days.Start(day), End: Days.Start(day.AddDays(days)), AllDay: true);
}
