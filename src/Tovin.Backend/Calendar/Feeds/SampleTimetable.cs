/*
 * Makes up a weekly timetable from a fixed table of courses, so the same student number and days
 * give the same events each time. It is reached over HTTP by the mapped route, or through Find
 * with an address, which needs no request when the address points at this back-end. Both read the
 * query in the same way, and null there means no timetable, which the route turns into a not-found
 * failure.
 */
using System.Globalization;
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Http;
using Microsoft.AspNetCore.Routing;
using Microsoft.AspNetCore.WebUtilities;

namespace Tovin.Backend;

/// <summary>
/// Stands in for the timetable server of a university: every student number has its courses. Feeds with its address are
/// read inside the back-end, because their users may not reach into this computer otherwise.
/// </summary>
sealed class SampleTimetable(BackendSettings settings)
{
    public const string Path = "/samples/timetable.ics";

    /// <summary>
    /// The place of a course in this list goes into the identifiers and rooms of its events, so
    /// another order changes both.
    /// </summary>
    private static readonly (DayOfWeek Day, string Start, int Minutes, string Title, string Teacher)[] Courses =
    [
        (DayOfWeek.Monday, "14:00", 120, "CM Psychologie du développement", "Mme Roux"),
        (DayOfWeek.Tuesday, "14:00", 90, "TD Anglais", "M. Collins"),
        (DayOfWeek.Wednesday, "09:00", 120, "CM Neurosciences", "Mme Haas"),
        (DayOfWeek.Thursday, "09:00", 120, "TD Méthodologie", "M. Perret"),
        (DayOfWeek.Friday, "10:00", 120, "CM Psychologie cognitive", "Mme Diallo"),
    ];

    public static void Map(IEndpointRouteBuilder routes) => routes.MapGet(Path, (HttpRequest request, SampleTimetable timetable) =>
        new FeedAnswer("Emploi du temps", timetable.Find(request.QueryString.Value) ?? throw Failure.NotFound()));

    /// <summary>The timetable behind an address of this back-end, whatever port it had when the address was made; null for any other.</summary>
    public List<FeedEvent>? Find(Uri address) =>
        (address.IsLoopback || address.Host == new Uri(settings.Address).Host) && address.AbsolutePath == Path ? Find(address.Query) : null;

    private List<FeedEvent>? Find(string? queryText)
    {
        var query = QueryHelpers.ParseQuery(queryText);
        // NumberStyles.None takes digits alone, so the number is never negative and the remainders
        // taken from it stay in range.
        if (!settings.SampleData || !long.TryParse(query.GetValueOrDefault("resources"), NumberStyles.None, CultureInfo.InvariantCulture, out var student)
            || ReadDay(query.GetValueOrDefault("firstDate")) is not { } first || ReadDay(query.GetValueOrDefault("lastDate")) is not { } last)
            return null;
        // Both ends count: Monday to the next Sunday gives 6 + 1 = 7 days. A last day before the
        // first gives an empty list, not null.
        var days = Enumerable.Range(0, Math.Clamp(last.DayNumber - first.DayNumber + 1, 0, 400)).Select(first.AddDays);
        return [.. days.SelectMany(day => CoursesOn(day, student))];
    }

    private static IEnumerable<FeedEvent> CoursesOn(DateOnly day, long student)
    {
        foreach (var (index, course) in Courses.Index())
        {
            if (course.Day == day.DayOfWeek)
            {
                // Student 47 at index 2 gets building C, room 101 + (17 + 14) % 30 = 102 and group
                // 1 + 47 % 4 = 4.
                yield return new(
                    $"{student}-{day:yyyyMMdd}-{index}@val-clair.example.org",
                    RuleStart: null,
                    EventTimes.At(day.ToDateTime(TimeOnly.Parse(course.Start, CultureInfo.InvariantCulture)), TimeSpan.FromMinutes(course.Minutes), allDay: false),
                    new(
                        course.Title,
                        $"Bâtiment {"ABC"[index % 3]}, salle {101 + (((student % 30) + (index * 7)) % 30)}",
                        $"Groupe {1 + (student % 4)}\n{course.Teacher}"));
            }
        }
    }

    /// <summary>
    /// The calendar's first and last day are themselves refused.
    /// </summary>
    private static DateOnly? ReadDay(string? text) =>
        DateOnly.TryParseExact(text, "yyyy-MM-dd", CultureInfo.InvariantCulture, DateTimeStyles.None, out var day)
        && day > EventTimes.FirstDay && day < EventTimes.LastDay ? day : null;
}
