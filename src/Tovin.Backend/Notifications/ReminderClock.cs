using System.Globalization;
using Microsoft.EntityFrameworkCore;
using Microsoft.Extensions.DependencyInjection;
using Microsoft.Extensions.Hosting;
using Microsoft.Extensions.Logging;

namespace Tovin.Backend;

/// <summary>A reminder that has gone out. An event that is moved is worth a new one.</summary>
[Index(nameof(EventId), nameof(Start), nameof(OffsetMinutes), IsUnique = true)]
sealed class SentReminder : IOwned
{
    public int Id { get; set; }

    public int AccountId { get; set; }

    public int EventId { get; set; }

    public DateTime Start { get; set; }

    public int OffsetMinutes { get; set; }
}

partial class Database
{
    public DbSet<SentReminder> SentReminders => Set<SentReminder>();
}

/// <summary>Pushes the reminders of events on the full minute. Those that fell into a pause of the server come late, unless their event has begun.</summary>
sealed class ReminderClock(IServiceScopeFactory scopes, TimeProvider time, ILogger<ReminderClock> logger) : BackgroundService
{
    /// <summary>No series is worked out further ahead than this, whatever its reminder asks.</summary>
    private const int MaxMinutesAhead = 366 * 24 * 60;

    /// <summary>By so much a clock may be put back without a reminder coming twice.</summary>
    private static readonly TimeSpan ClockSteps = TimeSpan.FromMinutes(5);

    /// <summary>By no more do whole days begin earlier or later elsewhere than in France, whose midnight they have in the database.</summary>
    private static readonly TimeSpan AroundTheWorld = TimeSpan.FromDays(1);

    protected override async Task ExecuteAsync(CancellationToken stoppingToken)
    {
        while (true)
        {
            var now = time.GetUtcNow().UtcDateTime;
            var nextMinute = Task.Delay(TimeSpan.FromTicks(TimeSpan.TicksPerMinute - (now.Ticks % TimeSpan.TicksPerMinute)), time, stoppingToken);
            await TryAsync(async services =>
            {
                await ForgetEarlyAsync(services.GetRequiredService<Database>(), now);
                foreach (var (accountId, minutes) in await FindLongestOffsetsAsync(services.GetRequiredService<Database>(), now, stoppingToken))
                {
                    stoppingToken.ThrowIfCancellationRequested();
                    await TryAsync(own => RemindAsync(own, accountId, now, now.AddMinutes(Math.Min(minutes, MaxMinutesAhead))));
                }
            });
            await nextMinute;
        }
    }

    private static Task<Dictionary<int, int>> FindLongestOffsetsAsync(Database db, DateTime now, CancellationToken stopping) => db.Reminders
        .Where(reminder => (reminder.SeriesId != null || reminder.Event!.ShownStart > now
                || (reminder.Event.AllDay && reminder.Event.ShownStart > now - AroundTheWorld))
            && db.Accounts.Any(account => account.Id == reminder.AccountId)
            && !db.NotificationChoices.Any(choice =>
                choice.AccountId == reminder.AccountId && choice.Type == NotificationChoice.AgendaReminder && choice.Enabled == false))
        .GroupBy(reminder => reminder.AccountId, (id, reminders) => new { id, Minutes = reminders.Max(reminder => reminder.OffsetMinutes) })
        .ToDictionaryAsync(account => account.id, account => account.Minutes, stopping);

    /// <summary>What went out while the clock was ahead is still to come, and must go out again in its time.</summary>
    private static async Task ForgetEarlyAsync(Database db, DateTime now)
    {
        var coming = await db.SentReminders.Where(sent => sent.Start > now).ToListAsync();
        db.RemoveRange(coming.Where(sent => sent.Start.AddMinutes(-sent.OffsetMinutes) > now + ClockSteps));
        await db.SaveChangesAsync();
    }

    private static async Task RemindAsync(IServiceProvider services, int accountId, DateTime now, DateTime horizon)
    {
        var db = services.GetRequiredService<Database>();
        var items = await services.GetRequiredService<EventReader>().ReadRemindedAsync(accountId, Days.Of(now), Days.Of(horizon + AroundTheWorld));
        var zone = Days.FindZone(await db.Accounts.Where(account => account.Id == accountId).Select(account => account.ZoneId).FirstOrDefaultAsync()) ?? Days.Zone;
        var setAt = await db.Reminders.Where(reminder => reminder.AccountId == accountId).ToDictionaryAsync(reminder => reminder.Id, reminder => reminder.SetAt);
        var sent = (await db.SentReminders.Where(sent => sent.AccountId == accountId && sent.Start > now).ToListAsync())
            .Select(sent => (sent.EventId, sent.Start, sent.OffsetMinutes)).ToHashSet();
        foreach (var item in items)
        {
            var times = item.GetShownTimes();
            times = times.AllDay ? times with { Start = Days.Start(Days.Of(times.Start)) } : times;
            var start = times.SeenFrom(zone).Start;
            foreach (var reminder in item.Reminders.Where(reminder => IsDue(start.AddMinutes(-reminder.OffsetMinutes), setAt.GetValueOrDefault(reminder.Id))))
            {
                if (start > now && sent.Add((item.Id, start, reminder.OffsetMinutes)))
                    await SendAsync(services, item, times, new() { AccountId = accountId, EventId = item.Id, Start = start, OffsetMinutes = reminder.OffsetMinutes }, now);
            }
        }

        // Whoever sets one for a time that is already over has the event before their eyes. A later time of setting comes from a clock that was ahead.
        bool IsDue(DateTime time, DateTime setAt) => time <= now && (time >= setAt || setAt > now);
    }

    private static async Task SendAsync(IServiceProvider services, EventAnswer item, EventTimes times, SentReminder sent, DateTime now)
    {
        var db = services.GetRequiredService<Database>();
        var (title, place, _) = item.GetShownWords();
        var notice = Notice.Reminder(item.Id, title!, Describe(times.Start, times.AllDay, place!, now), times, place!, until: sent.Start);
        await db.InTurnAsync(async () =>
        {
            db.Add(sent);
            await services.GetRequiredService<Notifier>().TellAsync(notice, sent.AccountId);
        });
    }

    /// <summary>Never "tomorrow": the push may wait for its device overnight.</summary>
    private static string Describe(DateTime start, bool isAllDay, string place, DateTime now)
    {
        var format = isAllDay ? "'Le' dd/MM" : Days.Of(start) == Days.Of(now) ? "HH:mm" : "'Le' dd/MM 'à' HH:mm";
        var when = Days.Clock(start).ToString(format, CultureInfo.InvariantCulture);
        return place == "" ? when : $"{when} · {place}";
    }

    private async Task TryAsync(Func<IServiceProvider, Task> act)
    {
        try
        {
            await using var scope = scopes.CreateAsyncScope();
            await act(scope.ServiceProvider);
        }
        catch (Exception e) when (e is not OperationCanceledException)
        {
            logger.LogError(e, "Reminders could not be sent");
        }
    }
}
