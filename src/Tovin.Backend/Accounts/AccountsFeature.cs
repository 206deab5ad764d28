using Microsoft.AspNetCore.Routing;
using Microsoft.EntityFrameworkCore;
using Microsoft.Extensions.DependencyInjection;

namespace Tovin.Backend;

/// <summary>Registering, signing in and the own profile.</summary>
sealed class AccountsFeature : Feature
{
    public static readonly TimeSpan DeletedLife = TimeSpan.FromDays(30);

    public override void AddServices(IServiceCollection services)
    {
        services.AddSingleton<GoogleTokens>();
        services.AddScoped<Sessions>();
        services.AddScoped<Accounts>();
        services.AddScoped<AccountMails>();
    }

    public override void Map(IEndpointRouteBuilder routes)
    {
        SignInRoutes.Map(routes);
        RegistrationRoutes.Map(routes);
        MeRoutes.Map(routes);
        PhoneRoutes.Map(routes);
    }

    public override Task AddSamplesAsync(Samples samples) => AccountSamples.AddAsync(samples);

    public override async Task CleanAsync(IServiceProvider services, DateTime now, CancellationToken cancellationToken)
    {
        services.GetRequiredService<RateLimits>().ForgetLapsed();
        var db = services.GetRequiredService<Database>();
        await db.AccessTokens.Where(token => token.EndsAt <= now).DeleteInTurnsAsync(cancellationToken);
        await db.MailLinks.Where(link => link.EndsAt <= now).ExecuteDeleteAsync(cancellationToken);
        await db.Sessions.Where(session => session.UsedAt < now - Sessions.UnusedLife).ExecuteDeleteAsync(cancellationToken);

        var deleted = db.Accounts.IgnoreQueryFilters().Where(account => account.DeletedAt < now - DeletedLife);
        foreach (var id in await deleted.Select(account => account.Id).ToListAsync(cancellationToken))
        {
            var own = deleted.Where(account => account.Id == id);
            if (!await ReleaseAsync(own, cancellationToken))
                continue; // a sign-in has taken it back since
            await services.GetRequiredService<MediaStore>().DeleteOfAsync(id);
            await db.DeleteOwnedAsync(id, cancellationToken);
            await own.ExecuteDeleteAsync(cancellationToken); // last, so that the next round goes on where this one was stopped
        }
    }

    /// <summary>From here on nobody finds the account to sign in, and its address and pseudo are free.</summary>
    private static async Task<bool> ReleaseAsync(IQueryable<Account> account, CancellationToken cancellationToken) =>
        await account.ExecuteUpdateAsync(
            set => set
                .SetProperty(row => row.Email, row => " " + row.Id) // what people type is trimmed, and never begins like this
                .SetProperty(row => row.PseudoKey, row => " " + row.Id)
                .SetProperty(row => row.GoogleId, (string?)null),
            cancellationToken) > 0;
}
