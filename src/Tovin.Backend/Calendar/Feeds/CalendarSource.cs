using Microsoft.EntityFrameworkCore;

namespace Tovin.Backend;

/// <summary>Where events come from: the user's own calendar, or a feed of somebody else.</summary>
[Index(nameof(AccountId))]
[Index(nameof(NextSyncAt))]
sealed class CalendarSource : IOwned
{
    public const string Internal = "internal";
    public const string Feed = "ics";

    public int Id { get; set; }

    public int AccountId { get; set; }

    public string Provider { get; set; } = Feed;

    public string DisplayName { get; set; } = "";

    public string Url { get; set; } = "";

    /// <summary>The time zone from which the user gave the address: whose clocks a feed goes by that names none.</summary>
    public string? ZoneId { get; set; }

    /// <summary>Whether the feed is fetched each hour.</summary>
    public bool Enabled { get; set; } = true;

    public string? DisabledReason { get; set; }

    public string? Color { get; set; }

    public DateTime? LastSyncedAt { get; set; }

    /// <summary>Null when it is not fetched.</summary>
    public DateTime? NextSyncAt { get; set; }

    /// <summary>The address behind the last redirect.</summary>
    public string? LastEffectiveUrl { get; set; }

    public string? LastError { get; set; }

    /// <summary>Null as long as the last fetch went well.</summary>
    public DateTime? FirstFailedAt { get; set; }

    public int FailedTries { get; set; }

    /// <param name="reason">One of <see cref="Tovin.Backend.DisabledReason"/>.</param>
    public void SwitchOff(string reason) => (Enabled, DisabledReason, NextSyncAt) = (false, reason, null);
}

static class DisabledReason
{
    /// <summary>The only one that hides the events.</summary>
    public const string User = "user_disabled";
    public const string Archived = "user_archived";
    public const string Failures = "too_many_failures";
}

partial class Database
{
    public DbSet<CalendarSource> CalendarSources => Set<CalendarSource>();

    /// <summary>The source of the caller's own events, which every account has from its first call on.</summary>
    public async Task<CalendarSource> GetOwnSourceAsync(int accountId)
    {
        return await FindAsync() ?? await this.InTurnAsync(async () => await FindAsync() // two first calls make one source
            ?? CalendarSources.Add(new CalendarSource { AccountId = accountId, Provider = CalendarSource.Internal, DisplayName = "Tovin" }).Entity);

        Task<CalendarSource?> FindAsync() =>
            CalendarSources.FirstOrDefaultAsync(source => source.AccountId == accountId && source.Provider == CalendarSource.Internal);
    }
}
