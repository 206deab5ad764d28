/*
 * Runs a backend on a test clock and checks what reaches a device's push channel. Two accounts are
 * made before each test; registering a device gives the token that opens its channel. Pushes are
 * read one by one, so an unwanted push shows up as a wrong value in the next read. The reminder
 * tests first store events with their reminders and then move the clock past the moment they are
 * due.
 */
using System.Globalization;
using Microsoft.EntityFrameworkCore;
using Microsoft.Extensions.DependencyInjection;

namespace Tovin.Backend.Tests;

/// <summary>The push channel, the list of notifications and the reminders of events.</summary>
public sealed class PushTests : IAsyncLifetime
{
    private TestBackend _backend = null!;
    private TestCaller _ida = null!;
    private TestCaller _max = null!;

    public async ValueTask InitializeAsync()
    {
        // A hundred days in seconds, so that sign-ins outlast the jumps of the clock.
        _backend = await TestBackend.StartAsync(settings => settings with { AccessTokenSeconds = 100 * 86400 });
        (_ida, _max) = (await _backend.AddAccountAsync(), await _backend.AddAccountAsync());
    }

    public ValueTask DisposeAsync() => _backend.DisposeAsync();

    /// <summary>
    /// The device is offline while 1 alert and 101 messages come in. Of these 102 a hundred are
    /// kept: the alert, though it is the oldest, and the messages 3 to 101. Messages 1 and 2 make
    /// room.
    /// </summary>
    [Fact]
    public async Task Hundred_pushes_wait_for_their_device_come_once_and_never_crowd_out_an_alert()
    {
        var (link, chat) = (await _max.LinkAsync(_ida, "referent"), await _max.DirectChatAsync(_ida));
        await TestSocket.RegisterAsync(_ida, "laptop");
        await _max.PostAsync("/api/alerts", new { type = "lost", recipient_ids = new[] { $"rel_{link}" } }).OkAsync();
        for (var number = 1; number <= 101; number++)
            await _max.SayAsync(chat, $"{number}");

        var token = await TestSocket.RegisterAsync(_ida, "laptop"); // the next start of the program
        using var first = await TestSocket.ForPushesAsync(_backend, token);

        var alert = await first.PushAsync();
        Assert.Equal("alert", alert.Word("kind"));
        for (var number = 3; number <= 101; number++)
            Assert.Equal($"{number}", (await first.PushAsync()).Word("body"));
        // The messages are gone once sent, but the alert stays stored, so that a new connection
        // gets it again.
        await TestBackend.EventuallyAsync(() => _backend.ReadAsync(async db => await db.WaitingPushes.CountAsync() == 1));
        using var second = await TestSocket.ForPushesAsync(_backend, token); // the first may have died before the alert had arrived
        Assert.Equal("alert", (await second.PushAsync()).Word("kind"));
        // Opening the second channel with the same token has ended the first one.
        Assert.Null(await first.NextAsync());
        // The alert is let go some time after its second delivery. The clock moves a minute with
        // each try, because the wait is measured by the test clock and would not end by itself.
        await TestBackend.EventuallyAsync(() =>
        {
            _backend.Time.Advance(TimeSpan.FromMinutes(1));
            return _backend.ReadAsync(async db => !await db.WaitingPushes.AnyAsync());
        });
        // A third channel shows that the alert is really done with: the first push on it is the
        // new message.
        using var third = await TestSocket.ForPushesAsync(_backend, token);
        await _max.SayAsync(chat, "neuf");
        Assert.Equal("neuf", (await third.PushAsync()).Word("body"));

        // Another account's notification answers like one that does not exist.
        Assert.Equal(404, await _max.PostAsync($"/api/notifications/{alert.Word("notification_id")}/read").StatusAsync());
        await _ida.PostAsync($"/api/notifications/{alert.Word("notification_id")}/read").OkAsync();
        // The 102 messages of this chat share one row in the list, so one is left once the alert
        // is read.
        Assert.Equal(["message"], (await _ida.ItemsAsync("/api/notifications?unread_only=true")).Select(row => row.Word("kind")));
        await _ida.PostAsync("/api/notifications/read").OkAsync();
        Assert.Empty(await _ida.ItemsAsync("/api/notifications?unread_only=true"));
    }

    [Fact]
    public async Task Next_account_on_a_device_gets_nothing_of_the_former_and_a_disabled_device_is_closed()
    {
        var (_, chat) = await _ida.GroupAsync(_max);
        var idas = await TestSocket.RegisterAsync(_ida, "laptop");
        await _max.SayAsync(chat, "Pour Ida");

        // Max takes over the same device id while a push for Ida is still waiting there. His first
        // push must be the one written after the change, which shows that hers was dropped.
        var maxs = await TestSocket.RegisterAsync(_max, "laptop");
        using var channel = await TestSocket.ForPushesAsync(_backend, maxs);
        await _ida.SayAsync(chat, "Pour Max");

        Assert.Equal("Pour Max", (await channel.PushAsync()).Word("body"));
        await _max.PostAsync("/api/push/devices/me/disable", new { device_id = "laptop" }).OkAsync();
        Assert.Null(await channel.NextAsync());
        // Disabling ends the open channel and the device's token. Ida's older token stays refused,
        // and her sign-in token does not open a push channel either.
        foreach (var token in new[] { idas, maxs, _ida.SignIn.Word("token")! })
            await TestSocket.AssertRefusedAsync(TestSocket.ForPushesAsync(_backend, token));
    }

    [Fact]
    public async Task List_keeps_the_newest_two_hundred()
    {
        await using var scope = _backend.Services.CreateAsyncScope();
        for (var number = 1; number <= 202; number++)
            await scope.ServiceProvider.GetRequiredService<Notifier>().TellAsync(new("alert", $"{number}", "", []), _ida.Id);

        // The newest comes first: offset 0 is number 202, so offset 199 is number 3. That it
        // stands alone shows that 1 and 2 were dropped.
        Assert.Equal("3", Assert.Single(await _ida.ItemsAsync("/api/notifications?offset=199")).Word("title"));
    }

    /// <summary>
    /// The times fit a clock that starts at 09:30 UTC, which is 10:30 in Paris. After 45 minutes it
    /// is 10:15: "Cours" was due at 10:00 and comes late, "Commencé" has begun at 09:50, and "Trop
    /// tôt" is not due before 10:50.
    /// </summary>
    [Fact]
    [Stays("zone=Europe/Paris time=10:30", "the events stand around that hour")]
    public async Task Reminder_comes_once_an_occurrence_late_after_a_pause_but_not_for_what_has_begun_or_is_switched_off()
    {
        using var channel = await TestSocket.ForPushesAsync(_backend, await TestSocket.RegisterAsync(_ida));
        await TestSocket.RegisterAsync(_max);
        // Two separate changes, to show at the end that the second keeps what the first has set.
        await _max.PatchAsync("/api/me/notification-prefs", new { enabled = new { AgendaReminder = false } }).OkAsync();
        await _max.PatchAsync("/api/me/notification-prefs", new { times = new { AgendaReminder = "08:00" } }).OkAsync();
        await RemindAsync(_max, "Coupé", "11:00", 60);
        await RemindAsync(_ida, "Commencé", "09:50", 5);
        await RemindAsync(_ida, "Trop tôt", "11:00", 10);
        await RemindAsync(_ida, "Cours", "11:00", 60, new { frequency = "DAILY", interval = 1 });

        foreach (var pause in new[] { TimeSpan.FromMinutes(45), TimeSpan.FromMinutes(1), TimeSpan.FromDays(1) })
        {
            _backend.Time.Advance(pause);
            // Nothing is read after the single minute. A repeated reminder would be found by the
            // next read, where its start would carry the day before.
            if (pause.TotalMinutes == 1)
                continue;
            var push = await channel.PushAsync();
            // 11:00 UTC is shown as 12:00, the time in Paris.
            Assert.Equal(("agenda_reminder", "Cours", "12:00 · B12"), (push.Word("kind"), push.Word("title"), push.Word("body")));
            Assert.Equal(($"{_backend.Time.GetUtcNow():yyyy-MM-dd}T11:00:00Z", "B12"), (push.Word("start"), push.Word("place")));
            // Reminders are pushed without a row in the list of notifications, so there is no id
            // to mark as read.
            Assert.False(push.TryGetProperty("notification_id", out _));
        }

        // Two rows for the two days of "Cours", and none for Max, who has switched reminders off.
        Assert.Equal([_ida.Id, _ida.Id], await _backend.ReadAsync(db => db.SentReminders.Select(sent => sent.AccountId).ToListAsync()));
        Assert.Empty(await _ida.ItemsAsync("/api/notifications"));
        Assert.Equal("""{"enabled":{"AgendaReminder":false},"times":{"AgendaReminder":"08:00"}}""", (await _max.GetAsync("/api/me/notification-prefs")).Text);
    }

    /// <summary>
    /// A reminder counts as sent until the clock is found to be before its due time; then the
    /// record is removed and it can come again. "Trop tard" was due at 09:00, before it was stored,
    /// so it must not come at any of the steps.
    /// </summary>
    [Fact]
    [Stays("zone=Europe/Paris time=10:30", "the events stand around that hour")]
    public async Task Reminder_comes_again_after_a_clock_that_was_ahead_and_never_for_a_time_that_was_over()
    {
        using var channel = await TestSocket.ForPushesAsync(_backend, await TestSocket.RegisterAsync(_ida));
        await RemindAsync(_ida, "Trop tard", "10:00", 60);
        await RemindAsync(_ida, "Cours", "11:00", 60);

        // From 09:30 UTC the clock is set to 10:15. The steps with their extra minute then give
        // 10:16 (sent), 09:33 (record removed) and 10:03 (sent again).
        _backend.Time.AdjustTime(_backend.Time.GetUtcNow().AddMinutes(45));
        foreach (var minutes in new[] { 0, -44, 29 }) // ahead, put right, and the true time has come
        {
            _backend.Time.AdjustTime(_backend.Time.GetUtcNow().AddMinutes(minutes));
            _backend.Time.Advance(TimeSpan.FromMinutes(1));
            if (minutes >= 0)
                Assert.Equal("Cours", (await channel.PushAsync()).Word("title"));
            else
                await TestBackend.EventuallyAsync(() => _backend.ReadAsync(async db => !await db.SentReminders.AnyAsync()));
        }
    }

    /// <summary>An hour before midnight, wherever that is, and named by its day.</summary>
    [Theory]
    [InlineData("America/Guadeloupe", "2025-03-13 04:00")]
    [InlineData("Pacific/Noumea", "2025-03-12 13:00")]
    [Stays("zone=Europe/Paris time=10:30", "the reminders come within a day from there")]
    public async Task Whole_day_begins_at_the_midnight_of_its_user(string zone, string midnight)
    {
        // The zone is given with the device, and the reminder follows it rather than the zone in
        // which the event was written.
        await _ida.PostAsync("/api/push/devices/me", new { device_id = "laptop", fcm_token = "token", timezone = zone }).OkAsync();
        using var channel = await TestSocket.ForPushesAsync(_backend, "token");
        // 23:00 UTC is midnight in Paris, so the event means 13 March. That day begins at 04:00
        // UTC in Guadeloupe and already at 13:00 UTC on the 12th in Nouméa.
        var body = new { title = "Loyer", all_day = true, start = "2025-03-12T23:00:00Z", end = "2025-03-13T23:00:00Z" };
        var id = (await _ida.PostAsync("/api/calendar/events", body).OkAsync()).GetProperty("event").Number();
        await _ida.PostAsync($"/api/calendar/events/{id}/reminders", new { offset_minutes = 60 }).OkAsync();

        var begin = DateTime.Parse(midnight, CultureInfo.InvariantCulture);
        // Stops exactly when the reminder is due, 60 minutes before the user's own midnight.
        _backend.Time.Advance(begin.AddMinutes(-60) - _backend.Time.GetUtcNow().UtcDateTime);

        // The push names the day by the stored start, while the record below holds the user's
        // midnight.
        Assert.Equal("2025-03-12T23:00:00Z", (await channel.PushAsync()).Word("day"));
        Assert.Equal(begin, await _backend.ReadAsync(db => db.SentReminders.Select(sent => sent.Start).SingleAsync()));
    }

    /// <summary>
    /// Stores an event on 12 March and a reminder that many minutes before its start. The time is
    /// UTC and has to lie before 13:00, where the event ends; without a recurrence it takes place
    /// once.
    /// </summary>
    private static async Task RemindAsync(TestCaller who, string title, string time, int minutes, object? recurrence = null)
    {
        var (start, end) = ($"2025-03-12T{time}:00Z", "2025-03-12T13:00:00Z");
        var body = new { title, location = "B12", description = "", all_day = false, start, end, recurrence };
        var id = (await who.PostAsync("/api/calendar/events", body).OkAsync()).GetProperty("event").Number();
        await who.PostAsync($"/api/calendar/events/{id}/reminders", new { offset_minutes = minutes, scope = "all" }).OkAsync();
    }
}
