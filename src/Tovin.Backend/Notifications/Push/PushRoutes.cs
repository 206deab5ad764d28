using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Http;
using Microsoft.AspNetCore.Http.HttpResults;
using Microsoft.AspNetCore.Routing;
using Microsoft.EntityFrameworkCore;

namespace Tovin.Backend;

/// <summary>An installation of the program that wants to be told things.</summary>
[Index(nameof(DeviceId), IsUnique = true)]
[Index(nameof(TokenHash))]
sealed class PushDevice : IOwned
{
    public int Id { get; set; }

    public int AccountId { get; set; }

    public int SessionId { get; set; }

    public string DeviceId { get; set; } = "";

    /// <summary>The device opens its push channel with the token itself.</summary>
    public string TokenHash { get; set; } = "";

    public bool Enabled { get; set; }
}

partial class Database
{
    public DbSet<PushDevice> PushDevices => Set<PushDevice>();
}

/// <summary>Switches pushes to a device on and off.</summary>
static class PushRoutes
{
    public static void Map(IEndpointRouteBuilder routes)
    {
        // Two registrations of one device make one row. Without it no alert arrives.
        routes.MapPost("/api/push/devices/me", RegisterAsync).InOneTransaction().WithMetadata(new Vital());
        // Open to everybody: a refused sign-off would make the program renew a session that it has just left.
        routes.MapPost("/api/push/devices/me/disable", DisableAsync).AllowAnonymous().WithMetadata(new Vital());
        // Its bearer is the token of the device, which does not lapse like that of the user.
        routes.MapGet("/api/push/channel", ListenAsync).AllowAnonymous();
    }

    internal sealed record RegisterRequest(string DeviceId, string FcmToken, string? Timezone = null);

    internal sealed record DisableRequest(string? DeviceId = null, string? FcmToken = null);

    private static async Task<NoContent> RegisterAsync(RegisterRequest request, Caller caller, Database db, PushChannels channels, AfterCommit afterCommit)
    {
        var device = await db.PushDevices.FirstOrDefaultAsync(device => device.DeviceId == request.DeviceId)
            ?? db.PushDevices.Add(new PushDevice { DeviceId = request.DeviceId.AtMost(Limits.Name) }).Entity;
        await db.WaitingPushes.Where(push => push.DeviceId == device.Id && push.AccountId != caller.Id).ExecuteDeleteAsync();
        device.AccountId = caller.Id;
        device.SessionId = caller.SessionId;
        device.TokenHash = Secret.Hash(request.FcmToken);
        device.Enabled = await db.Sessions.AnyAsync(session => session.Id == caller.SessionId && session.EndedAt == null);
        caller.Account.ZoneId = Days.FindZone(request.Timezone)?.Id;
        afterCommit.Do(() => channels.Check(known => known.Id == device.Id));
        return TypedResults.NoContent();
    }

    private static async Task<NoContent> DisableAsync(DisableRequest request, Caller? caller, Database db, PushChannels channels)
    {
        if (caller is not null)
        {
            var tokenHash = request.FcmToken is { } token ? Secret.Hash(token) : null;
            await db.PushDevices.Of(caller)
                .Where(device => device.DeviceId == request.DeviceId || device.TokenHash == tokenHash)
                .ExecuteUpdateAsync(set => set.SetProperty(device => device.Enabled, false));
            channels.Check(known => known.AccountId == caller.Id);
        }
        return TypedResults.NoContent();
    }

    private static async Task ListenAsync(HttpContext context, Database db, PushChannels channels)
    {
        var hash = Callers.BearerHash(context);
        var device = await db.ListeningDevices().AsNoTracking().FirstOrDefaultAsync(device => device.TokenHash == hash) ?? throw Failure.Unauthorized();
        if (!context.WebSockets.IsWebSocketRequest)
            throw Failure.Invalid();
        await channels.ServeAsync(context, device);
    }
}
