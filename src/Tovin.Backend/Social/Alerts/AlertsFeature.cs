using Microsoft.AspNetCore.Routing;
using Microsoft.Extensions.DependencyInjection;

namespace Tovin.Backend;

/// <summary>Calls for help to a user's emergency contacts.</summary>
sealed class AlertsFeature : Feature
{
    public override void AddServices(IServiceCollection services) => services.AddScoped<AlertSender>();

    public override void Map(IEndpointRouteBuilder routes) => AlertRoutes.Map(routes);

    public override async Task AddSamplesAsync(Samples samples)
    {
        var (lea, paul, referents) = (samples.Account("lea"), samples.Account("paul"), samples.Get<Referents>());
        var all = await referents.OfAsync(lea.Id);
        var users = all.FindAll(referent => referent.Link is not null);
        samples.Db.AddRange(
            new OwnAlertType { AccountId = lea.Id, Label = "Trop de bruit" },
            new AlertDefault { AccountId = lea.Id, Type = AlertType.Crisis.Key, ReferentIds = users.ConvertAll(referent => referent.Id) },
            Sent(lea.Id, AlertType.Crisis, users, daysAgo: 41),
            Sent(lea.Id, AlertType.NotWell, all, daysAgo: 12),
            Sent(paul.Id, AlertType.NotWell, await referents.OfAsync(paul.Id), daysAgo: 6));
        await samples.Db.SaveChangesAsync();

        // Those who have the program were signed in then.
        Alert Sent(int accountId, AlertType type, List<Referent> recipients, int daysAgo) => Alert.Create(
            accountId, type, recipients.Select(to => to with { IsReachable = to.Link is not null }), samples.Now.AddDays(-daysAgo));
    }
}
