using System.Diagnostics;
using System.Net.Http.Headers;
using System.Net.Http.Json;
using System.Text.Json;
using Microsoft.Data.Sqlite;
using Tovin.Backend;

namespace Tovin.Bench;

/// <summary>
/// How long three months of a full calendar take, against the time that SQLite needs to read the same rows. Twice that time
/// is the most that may be: the rest is the check of the caller, the JSON and the way to the program.
/// </summary>
static class EventsBench
{
    private const int EventsADay = 60;
    private const int Days = 90;
    private const int Rounds = 60;
    private static readonly DateOnly First = new(2025, 1, 1);

    public static async Task RunAsync()
    {
        var folder = Directory.CreateTempSubdirectory("tovin-").FullName;
        var host = await BackendHost.StartAsync(new() { DataFolder = folder, Address = "http://127.0.0.1:0", SampleData = false, ConfirmMailAddress = false });
        using var client = await SignInAsync(host.address);
        await FillAsync(client);
        await MeasureAsync(client, folder);
        await host.StopAsync();
        Directory.Delete(folder, recursive: true);
    }

    public static async Task<HttpClient> SignInAsync(string address)
    {
        var client = new HttpClient { BaseAddress = new(address) };
        await client.PostAsJsonAsync("/register", new { pseudo = "ida", email = "ida@example.org", password = "motdepasse" });
        var answer = await client.PostAsJsonAsync("/login", new { identifier = "ida", password = "motdepasse" });
        var token = (await answer.Content.ReadFromJsonAsync<JsonElement>()).GetProperty("token").GetString();
        client.DefaultRequestHeaders.Authorization = new AuthenticationHeaderValue("Bearer", token);
        return client;
    }

    /// <summary>A third of the events repeats each day for ten years, the others stand alone.</summary>
    private static async Task FillAsync(HttpClient client)
    {
        for (var number = 0; number < EventsADay / 3; number++)
            await AddAsync(client, First, number, new { frequency = "DAILY" });
        for (var day = 0; day < Days; day++)
        {
            for (var number = EventsADay / 3; number < EventsADay; number++)
                await AddAsync(client, First.AddDays(day), number, null);
        }
    }

    private static async Task AddAsync(HttpClient client, DateOnly day, int number, object? recurrence)
    {
        var start = day.ToDateTime(new TimeOnly(7, 0), DateTimeKind.Utc).AddMinutes(number * 12);
        var answer = await client.PostAsJsonAsync("/api/calendar/events", new
        {
            title = $"Cours de psychologie sociale {number}",
            location = $"Bâtiment B, salle {number}",
            description = "Apporter le livre et les notes du cours précédent.",
            start,
            end = start.AddHours(1),
            all_day = false,
            annotation = new { color = "#6F8FAF", energy_planned_points = -3, energy_points = -2, tags = Array.Empty<string>() },
            recurrence,
        });
        answer.EnsureSuccessStatusCode();
    }

    /// <summary>Both sides take turns, so that what else the computer does meets them alike.</summary>
    private static async Task MeasureAsync(HttpClient client, string folder)
    {
        var path = $"/api/calendar/events?from={First:yyyy-MM-dd}&to={First.AddDays(Days - 1):yyyy-MM-dd}";
        await client.GetByteArrayAsync(path); // makes the occurrences
        var (read, answered, rows) = (new List<double>(), new List<double>(), 0);
        for (var round = 0; round < Rounds; round++)
        {
            var watch = Stopwatch.StartNew();
            rows = Read(folder);
            read.Add(watch.Elapsed.TotalMilliseconds);
            watch.Restart();
            await client.GetByteArrayAsync(path);
            answered.Add(watch.Elapsed.TotalMilliseconds);
        }
        Console.WriteLine($"  three months, {rows} events: answered in {answered.Median() / read.Median():0.00} times the time that SQLite needs to read them (at most 2)");
    }

    private static int Read(string folder)
    {
        using var connection = new SqliteConnection($"Data Source={Path.Combine(folder, "tovin.db")}");
        connection.Open();
        using var command = connection.CreateCommand();
        command.CommandText = "SELECT * FROM CalendarEvents WHERE AccountId = 1 AND ShownStart < $end ORDER BY ShownStart";
        command.Parameters.AddWithValue("$end", new DateTimeOffset(First.AddDays(Days).ToDateTime(TimeOnly.MinValue), TimeSpan.Zero).ToUnixTimeSeconds());
        using var reader = command.ExecuteReader();
        var values = new object[reader.FieldCount];
        var rows = 0;
        for (; reader.Read(); rows++)
            reader.GetValues(values);
        return rows;
    }
}
