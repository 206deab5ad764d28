using Microsoft.AspNetCore.Routing;
using Microsoft.EntityFrameworkCore;
using Microsoft.Extensions.DependencyInjection;

namespace Tovin.Backend;

/// <summary>The answers that are kept for requests that may come again.</summary>
sealed class RepeatsFeature : Feature
{
    private static readonly TimeSpan Life = TimeSpan.FromDays(7);

    public override void AddServices(IServiceCollection services) => services.AddSingleton<Repeats>();

    public override void Map(IEndpointRouteBuilder routes) { }

    public override async Task CleanAsync(IServiceProvider services, DateTime now, CancellationToken cancellationToken)
    {
        var (answers, limit) = (services.GetRequiredService<Database>().KeptAnswers, now - Life);
        // They stand in the order of their coming, so this looks at no more than it deletes.
        var firstToKeep = await answers.OrderBy(answer => answer.Id).Where(answer => answer.At >= limit)
            .Select(answer => (int?)answer.Id).FirstOrDefaultAsync(cancellationToken);
        await answers.Where(answer => answer.Id < (firstToKeep ?? int.MaxValue)).DeleteInTurnsAsync(cancellationToken);
    }
}
