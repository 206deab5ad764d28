using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Routing;
using Microsoft.Extensions.DependencyInjection;

namespace Tovin.Backend;

/// <summary>The shelves on which users sort their contacts and groups.</summary>
sealed class CategoriesFeature : Feature
{
    public override void AddServices(IServiceCollection services) => services.AddScoped<Categories>();

    public override void Map(IEndpointRouteBuilder routes)
    {
        new CategoryRoutes(Filed.Contacts).Map(routes.MapGroup("/api/me/contact-categories"));
        new CategoryRoutes(Filed.Groups).Map(routes.MapGroup("/api/me/group-categories"));
    }

    public override async Task AddSamplesAsync(Samples samples)
    {
        var (lea, categories) = (samples.Account("lea"), samples.Get<Categories>());
        var carPool = await categories.AddAsync(lea.Id, Filed.Contacts, "Covoiturage");
        carPool.Color = "#7FB7A4";
        samples.Db.Relationships.Local.First(link => link.From == lea && link.To.Pseudo == "ines").Filings.Add(new() { Category = carPool });
        await categories.AddAsync(lea.Id, Filed.Groups, "Projets");
        await samples.Db.SaveChangesAsync();
    }
}
