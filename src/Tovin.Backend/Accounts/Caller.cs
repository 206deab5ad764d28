using Microsoft.AspNetCore.Authorization;
using Microsoft.AspNetCore.Http;
using Microsoft.EntityFrameworkCore;
using Microsoft.Extensions.DependencyInjection;

namespace Tovin.Backend;

/// <summary>
/// The signed-in user of a request: a route simply takes it as a parameter. The account is a row of the request's
/// <see cref="Database"/>, so changes to it are saved with the others.
/// </summary>
sealed record Caller(Account Account, int SessionId)
{
    public int Id => Account.Id;

    /// <summary>Where the caller is, as each request tells anew in its header. By its clocks go the days of moods, energy, report and garden.</summary>
    public TimeZoneInfo Zone { get; init; } = Days.Zone;

    public static ValueTask<Caller?> BindAsync(HttpContext context) => ValueTask.FromResult(context.Features.Get<Caller>());
}

/// <summary>Finds out who calls, and lets only signed-in users into <c>/api</c>.</summary>
static class Callers
{
    public static async Task IdentifyAsync(HttpContext context, RequestDelegate next)
    {
        if (context.GetEndpoint() is { } endpoint && context.Request.Path.StartsWithSegments("/api"))
        {
            var caller = await FindAsync(context);
            if (caller is null && endpoint.Metadata.GetMetadata<IAllowAnonymous>() is null)
                throw Failure.Unauthorized();
            context.Features.Set(caller);
        }
        await next(context);
    }

    /// <summary>The hash of the request's bearer token; null without one.</summary>
    public static string? BearerHash(HttpContext context)
    {
        const string Scheme = "Bearer ";
        var header = context.Request.Headers.Authorization.ToString();
        return header.StartsWith(Scheme, StringComparison.OrdinalIgnoreCase) ? Secret.Hash(header[Scheme.Length..].Trim()) : null;
    }

    private static async Task<Caller?> FindAsync(HttpContext context)
    {
        if (BearerHash(context) is not { } hash)
            return null;
        var now = context.RequestServices.GetRequiredService<TimeProvider>().GetUtcNow().UtcDateTime;
        var db = context.RequestServices.GetRequiredService<Database>();
        var found = await db.AccessTokens
            .Where(token => token.Hash == hash && token.EndsAt > now)
            .Join(db.Accounts, token => token.AccountId, account => account.Id, (token, account) => new { account, token.SessionId })
            .FirstOrDefaultAsync(context.RequestAborted);
        return found is null
            ? null
            : new Caller(found.account, found.SessionId) { Zone = Days.FindZone(context.Request.Headers["Time-Zone"]) ?? Days.Zone };
    }
}
