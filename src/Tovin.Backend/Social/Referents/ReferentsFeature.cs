/*
 * Plugs emergency contacts into the program by registering their services, mapping the JSON routes
 * and the invitation page, and adding sample contacts.
 */
using Microsoft.AspNetCore.Routing;
using Microsoft.Extensions.DependencyInjection;

namespace Tovin.Backend;

/// <summary>Emergency contacts, with and without an account.</summary>
sealed class ReferentsFeature : Feature
{
    public override void AddServices(IServiceCollection services)
    {
        services.AddScoped<Referents>();
        services.AddScoped<InvitePage>();
        services.AddScoped<Departure>();
    }

    public override void Map(IEndpointRouteBuilder routes)
    {
        ReferentRoutes.Map(routes);
        InvitePage.Map(routes);
    }

    public override async Task AddSamplesAsync(Samples samples)
    {
        var lea = samples.Account("lea");
        // The end lies in the past on purpose: an accepted contact stays in the list whatever the
        // date, since Referents checks only the status.
        samples.Db.Add(new ReferentInvite
        {
            AccountId = lea.Id,
            Name = "Mamie Jeanne",
            Email = "jeanne@example.org",
            Status = ReferentInvite.Accepted,
            TokenHash = Secret.Hash(Secret.Create()),
            EndsAt = samples.Now.AddDays(-150),
            Phone = "+33639980147",
        });
        // Goes through the real service, so this sample also puts an invitation mail in the
        // outbox.
        await samples.Get<Referents>().InviteAsync(lea, "Tante Claire", "claire@example.org", Referent.Caregiver);
    }
}
