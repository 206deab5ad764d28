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
        var users = all.FindAll(referent => referent.IsReachable);
        samples.Db.AddRange(
            new OwnAlertType { AccountId = lea.Id, Label = "Trop de bruit" },
            new AlertDefault { AccountId = lea.Id, Type = AlertType.Crisis.Key, ReferentIds = users.ConvertAll(referent => referent.Id) },
            Alert.Create(lea.Id, AlertType.Crisis, users, samples.Now.AddDays(-41)),
            Alert.Create(lea.Id, AlertType.NotWell, all, samples.Now.AddDays(-12)),
            Alert.Create(paul.Id, AlertType.NotWell, await referents.OfAsync(paul.Id), samples.Now.AddDays(-6)));
        await samples.Db.SaveChangesAsync();
    }
}
