using Microsoft.EntityFrameworkCore;

namespace Tovin.Backend;

/// <summary>A push that has not left for its device yet.</summary>
[Index(nameof(DeviceId), nameof(IsUrgent))]
sealed class WaitingPush : IOwned
{
    public int Id { get; set; }

    public int AccountId { get; set; }

    public int DeviceId { get; set; }

    public PushDevice? Device { get; set; }

    /// <summary>As it travels.</summary>
    public string Frame { get; set; } = "";

    /// <summary>The last to give way when too many wait: no chatter pushes an alert out.</summary>
    public bool IsUrgent { get; set; }

    public DateTime EndsAt { get; set; }
}

partial class Database
{
    public DbSet<WaitingPush> WaitingPushes => Set<WaitingPush>();

    /// <summary>The devices that are switched on and whose session lasts.</summary>
    public IQueryable<PushDevice> ListeningDevices() =>
        PushDevices.Where(device => device.Enabled && Sessions.Any(session => session.Id == device.SessionId && session.EndedAt == null));
}
