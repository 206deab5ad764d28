/*
 * Starts a backend on a temporary database, fills it with ten years of data for account 1, and
 * times two ways through one of those years: a plain SQLite read of its rows, and the server's
 * summary over HTTP. RunAsync signs in, adds tags and series through the server, loads the bulk by
 * SQL, has the repeated events made, and only then measures. Run serves both the filling and the
 * timed read, on the same file that the server has open. The ratio is only printed; judging it
 * against the limit is left to the reader.
 */
using System.Diagnostics;
using System.Net.Http.Json;
using System.Text.Json;
using Microsoft.Data.Sqlite;
using Tovin.Backend;

namespace Tovin.Bench;

/// <summary>
/// How long the report of a year takes over ten years of history, against the time that SQLite needs to read that year's
/// events, uses and tasks. Twice that time is the most that may be.
/// </summary>
static class ReportBench
{
    private const int Rounds = 200;
    private const string Report = "/api/wellness/summary?date=2022-06-15&period=year";

    /// <summary>
    /// Must cover the same year as Report, or the two sides would be timed over different data. The
    /// bounds lie one hour before midnight UTC, which makes them the year 2022 in a zone an hour
    /// ahead of UTC, with the end excluded. A query that takes this in has to name CalendarEvents
    /// e.
    /// </summary>
    private const string EventsOfYear =
        "e.AccountId = 1 AND e.ShownStart >= unixepoch('2021-12-31 23:00') AND e.ShownStart < unixepoch('2022-12-31 23:00')";

    /// <summary>
    /// Three result sets, which Run reads to the end and counts together. OccurredAt is compared as
    /// text, which sorts by time because TenYears writes it with datetime(). At ten uses a day, the
    /// second query yields 10 × 365 = 3650 rows.
    /// </summary>
    private const string RowsOfYear = $"""
        SELECT * FROM CalendarEvents e WHERE {EventsOfYear};
        SELECT * FROM UsageEvents WHERE AccountId = 1 AND OccurredAt >= '2021-12-31 23:00' AND OccurredAt < '2022-12-31 23:00';
        SELECT i.* FROM CalendarEvents e
            JOIN TodoLists l ON l.AccountId = 1 AND l.EventId = e.Id JOIN TodoItems i ON i.TodoListId = l.Id WHERE {EventsOfYear};
        """;

    /// <summary>Each day: seven rated events besides three that repeat, ten uses of which two choose emotions, and a list of three tasks.</summary>
    private const string TenYears = """
        CREATE TEMP TABLE Hours AS
            WITH RECURSIVE Numbers(n) AS (SELECT 0 UNION ALL SELECT n + 1 FROM Numbers WHERE n < 36529)
            SELECT n, unixepoch('2015-01-01 07:00') + n / 10 * 86400 + n % 10 * 3600 AS t FROM Numbers;
        INSERT INTO CalendarEvents (AccountId, SourceId, Title, Location, Description, Start, ShownStart, "End", AllDay, IsGap, IsAnnotated,
            PlannedEnergy, ActualEnergy, Thumb, Tags)
            SELECT 1, 1, 'Cours de chimie', 'Salle B12', '', t, t, t + 3000, 0, 0, 1, -2, -(n % 6), iif(n % 3, 'up', 'down'),
                (n % 11 + 1) || iif(n % 4, '', ',12')
            FROM Hours WHERE n % 10 < 7;
        INSERT INTO UsageEvents (AccountId, Type, Data, OccurredAt)
            SELECT 1, iif(n % 5, 'WIDGET_OPENED', 'EMOTION'),
                iif(n % 5, json_object('feature', 'Widget' || (n % 8)), json_object('value', iif(n % 3, 'Happy;Tired', 'Sad'))),
                datetime(t, 'unixepoch')
            FROM Hours;
        INSERT INTO TodoLists (AccountId, Title, EventId, Position, IsImportant)
            SELECT 1, 'Préparer le cours', Id, Id, 0 FROM CalendarEvents WHERE Id % 7 = 0;
        INSERT INTO TodoItems (TodoListId, Title, Position, IsImportant, DoneAt)
            SELECT l.Id, 'Relire les notes', value, 0, iif(value, datetime(e.Start, 'unixepoch'), NULL)
            FROM TodoLists l JOIN CalendarEvents e ON e.Id = l.EventId, json_each('[0, 1, 2]');
        """;

    public static async Task RunAsync()
    {
        var folder = Directory.CreateTempSubdirectory("tovin-").FullName;
        var host = await BackendHost.StartAsync(new() { DataFolder = folder, Address = "http://127.0.0.1:0", SampleData = false, ConfirmMailAddress = false });
        using var client = await EventsBench.SignInAsync(host.address);
        // Has to come before the script, whose events refer to tags by number: n % 11 + 1 gives 1
        // to 11, and 12 is added when 4 divides n, so n = 4 gets "5,12".
        await AddTagsAndSeriesAsync(client);
        // The whole script goes in one call, because the temporary table Hours belongs to the
        // connection that created it. Its 36530 rows are ten hours on each of 3653 days, up to the
        // end of 2024.
        Run(folder, TenYears);
        await client.GetByteArrayAsync("/api/calendar/events?from=2015-01-01&to=2024-12-31"); // makes the occurrences
        await MeasureAsync(client, folder);
        // The server has the database open, so it stops before its folder is deleted.
        await host.StopAsync();
        Directory.Delete(folder, recursive: true);
    }

    private static async Task AddTagsAndSeriesAsync(HttpClient client)
    {
        await PostAsync("/api/tags/categories", new { name = "Études", description = "" });
        for (var number = 1; number <= 12; number++)
            await PostAsync("/api/tags", new { label = $"Matière {number}", color = "#6F8FAF", energy_points = -2, category_id = 1 });
        // Three daily series at 16, 17 and 18 o'clock UTC, clear of the rated events, which start
        // between 7 and 13 o'clock and last 50 minutes.
        for (var hour = 16; hour < 19; hour++)
        {
            var start = new DateTime(2015, 1, 1, hour, 0, 0, DateTimeKind.Utc);
            var annotation = new { energy_planned_points = 1, tags = new[] { "1" } };
            await PostAsync("/api/calendar/events",
                new { title = "Promenade", start, end = start.AddMinutes(30), annotation, recurrence = new { frequency = "DAILY" } });
        }

        // A refused request throws here, so that a thinner history is never measured unnoticed.
        async Task PostAsync(string path, object body) => (await client.PostAsJsonAsync(path, body)).EnsureSuccessStatusCode();
    }

    /// <summary>Both sides take turns, so that what else the computer does meets them alike.</summary>
    private static async Task MeasureAsync(HttpClient client, string folder)
    {
        // This first report is not timed, which keeps the server's one-off work out of the
        // figures. Only indicators with at least one series count as filled.
        var filled = (await client.GetFromJsonAsync<JsonElement>(Report)).GetProperty("indicators").EnumerateObject()
            .Count(indicator => indicator.Value.GetProperty("series_keys").GetArrayLength() > 0);
        var (read, answered, rows) = (new List<double>(), new List<double>(), 0);
        for (var round = 0; round < Rounds; round++)
        {
            var watch = Stopwatch.StartNew();
            // SQLite's time includes opening the connection and preparing the statements, as Run
            // does both at each call.
            rows = Run(folder, RowsOfYear);
            read.Add(watch.Elapsed.TotalMilliseconds);
            watch.Restart();
            await client.GetByteArrayAsync(Report);
            answered.Add(watch.Elapsed.TotalMilliseconds);
        }
        // A few slow rounds out of 200 hardly move a median. Medians of 6 ms and 4 ms would print
        // 1.50.
        var ratio = answered.Median() / read.Median();
        Console.WriteLine($"  a year of ten, {filled} indicators from {rows} rows: {ratio:0.00} times the time that SQLite needs to read them (at most 2)");
    }

    /// <returns>How many rows were read.</returns>
    private static int Run(string folder, string sql)
    {
        using var connection = new SqliteConnection($"Data Source={Path.Combine(folder, "tovin.db")}");
        connection.Open();
        using var command = connection.CreateCommand();
        command.CommandText = sql;
        using var reader = command.ExecuteReader();
        var rows = 0;
        do
        {
            // GetValues fetches every column, where stepping alone would leave the values unread.
            // Each result set gets an array of its own width, while rows runs on across them.
            for (var values = new object[reader.FieldCount]; reader.Read(); rows++)
                reader.GetValues(values);
        }
        while (reader.NextResult());
        return rows;
    }
}
