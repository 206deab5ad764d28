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

    protected override async Task ExecuteAsync(CancellationToken stoppingToken)
    {
        while (true)
        {
            var now = time.GetUtcNow().UtcDateTime;
            var nextMinute = Task.Delay(TimeSpan.FromTicks(TimeSpan.TicksPerMinute - (now.Ticks % TimeSpan.TicksPerMinute)), time, stoppingToken);
            await TryAsync(async services =>
            {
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
        .Where(reminder => (reminder.SeriesId != null || reminder.Event!.ShownStart > now)
            && db.Accounts.Any(account => account.Id == reminder.AccountId)
            && !db.NotificationChoices.Any(choice =>
                choice.AccountId == reminder.AccountId && choice.Type == NotificationChoice.AgendaReminder && choice.Enabled == false))
        .GroupBy(reminder => reminder.AccountId, (id, reminders) => new { id, Minutes = reminders.Max(reminder => reminder.OffsetMinutes) })
        .ToDictionaryAsync(account => account.id, account => account.Minutes, stopping);

    private static async Task RemindAsync(IServiceProvider services, int accountId, DateTime now, DateTime horizon)
    {
        var db = services.GetRequiredService<Database>();
        foreach (var item in await services.GetRequiredService<EventReader>().ReadAsync(accountId, Days.Of(now), Days.Of(horizon)))
        {
            var own = item.Annotation?.Extra?.Override;
            var isAllDay = own?.AllDay ?? item.AllDay;
            var start = isAllDay ? Days.Start(Days.Of(own?.Start ?? item.Start)) : own?.Start ?? item.Start;
            var due = item.Reminders.Select(reminder => reminder.OffsetMinutes).Where(offset => start > now && (start - now).TotalMinutes <= offset);
            foreach (var offset in due)
            {
                if (await db.SentReminders.AnyAsync(sent => sent.EventId == item.Id && sent.Start == start && sent.OffsetMinutes == offset))
                    continue;
                await using var transaction = await db.Database.BeginTransactionAsync();
                db.Add(new SentReminder { AccountId = accountId, EventId = item.Id, Start = start, OffsetMinutes = offset });
                await db.SaveChangesAsync();
                var place = own?.Location ?? item.Location;
                var notice = Notice.Reminder(item.Id, own?.Title ?? item.Title, Describe(start, isAllDay, place, now), start, isAllDay, place);
                await services.GetRequiredService<Notifier>().TellAsync(notice, accountId);
                await transaction.CommitAsync();
            }
        }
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
