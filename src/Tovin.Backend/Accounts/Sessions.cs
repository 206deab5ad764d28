using System.Security.Cryptography;
using System.Text;
using Microsoft.EntityFrameworkCore;

namespace Tovin.Backend;

/// <summary>One sign-in on one device, known by its refresh token.</summary>
[Index(nameof(RefreshHash), IsUnique = true)]
sealed class Session : IOwned
{
    public int Id { get; set; }

    public int AccountId { get; set; }

    public string RefreshHash { get; set; } = "";

    public DateTime UsedAt { get; set; }

    public DateTime? EndedAt { get; set; }
}

/// <summary>Runs to its end even when its session is over: the program signs off its push device with it.</summary>
[Index(nameof(Hash), IsUnique = true)]
sealed class AccessToken : IOwned
{
    public int Id { get; set; }

    public int AccountId { get; set; }

    public int SessionId { get; set; }

    public string Hash { get; set; } = "";

    public DateTime EndsAt { get; set; }
}

partial class Database
{
    public DbSet<Session> Sessions => Set<Session>();

    public DbSet<AccessToken> AccessTokens => Set<AccessToken>();
}

/// <summary>Random texts that open something. Only their hashes are kept.</summary>
static class Secret
{
    public static string Create() => Convert.ToHexStringLower(RandomNumberGenerator.GetBytes(32));

    public static string Hash(string secret) => Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(secret)));
}

/// <summary>Opens, renews and ends sessions. They are ended within a transaction, and their sockets once it lasts: until then one could come back.</summary>
sealed class Sessions(Database db, OpenSockets sockets, AfterCommit afterCommit, BackendSettings settings, TimeProvider time)
{
    public static readonly TimeSpan UnusedLife = TimeSpan.FromDays(90);

    private DateTime Now => time.GetUtcNow().UtcDateTime;

    public async Task<SignInAnswer> OpenAsync(Account account)
    {
        var refreshToken = Secret.Create();
        var session = new Session { AccountId = account.Id, RefreshHash = Secret.Hash(refreshToken), UsedAt = Now };
        db.Sessions.Add(session);
        await db.SaveChangesAsync();
        return await GiveTokenAsync(session, refreshToken);
    }

    /// <summary>The refresh token stays the same, so an answer that got lost signs nobody out.</summary>
    public async Task<SignInAnswer> RenewAsync(string refreshToken)
    {
        var session = await FindAsync(refreshToken);
        if (session is not { EndedAt: null } || session.UsedAt < Now - UnusedLife)
            throw new Failure(410, "refresh_revoked", "Ta session est terminée. Reconnecte-toi.");
        session.UsedAt = Now;
        return await GiveTokenAsync(session, refreshToken);
    }

    public async Task EndAsync(string refreshToken)
    {
        if (await FindAsync(refreshToken) is not { EndedAt: null } session)
            return;
        session.EndedAt = Now;
        await db.PushDevices.Where(device => device.SessionId == session.Id).ExecuteUpdateAsync(set => set.SetProperty(device => device.Enabled, false));
        afterCommit.Do(() => sockets.Close(socket => socket.SessionId == session.Id));
    }

    /// <summary>Signs the account out everywhere, at once.</summary>
    public async Task EndAllAsync(Account account)
    {
        await db.AccessTokens.Where(token => token.AccountId == account.Id).ExecuteDeleteAsync();
        await db.PushDevices.Where(device => device.AccountId == account.Id).ExecuteDeleteAsync();
        await db.Sessions.Where(session => session.AccountId == account.Id).ExecuteDeleteAsync();
        afterCommit.Do(() => sockets.Close(socket => socket.AccountId == account.Id));
    }

    private Task<Session?> FindAsync(string refreshToken)
    {
        var hash = Secret.Hash(refreshToken);
        return db.Sessions.FirstOrDefaultAsync(session => session.RefreshHash == hash);
    }

    private async Task<SignInAnswer> GiveTokenAsync(Session session, string refreshToken)
    {
        var token = Secret.Create();
        db.AccessTokens.Add(new AccessToken
        {
            AccountId = session.AccountId,
            SessionId = session.Id,
            Hash = Secret.Hash(token),
            EndsAt = Now.AddSeconds(settings.AccessTokenSeconds),
        });
        await db.SaveChangesAsync();
        return new(token, refreshToken, settings.AccessTokenSeconds);
    }
}
