using Microsoft.AspNetCore.Routing;

namespace Tovin.Backend;

/// <summary>Apps of others that may help.</summary>
sealed class UsefulAppsFeature : Feature
{
    private static readonly (string Theme, string Slug, string Name, string French, string English)[] Invented =
    [
        ("care", "souffle", "Souffle", "Trois minutes de respiration guidée.", "Three minutes of guided breathing."),
        ("care", "veilleuse", "Veilleuse", "Un rituel du soir pour trouver le sommeil.", "An evening routine for falling asleep."),
        ("infos", "boussole", "Boussole", "Bourses, logement et droits, pas à pas.", "Grants, housing and rights, step by step."),
        ("infos", "trajet", "Trajet calme", "Les trams et les bus les moins remplis.", "The least crowded trams and buses."),
        ("orga", "pas", "Petits pas", "Découpe un gros travail en petites étapes.", "Cuts a big piece of work into small steps."),
        ("orga", "marmite", "Marmite", "Des repas simples et leur liste de courses.", "Simple meals and their shopping list."),
        ("understand", "nuances", "Nuances", "Des mots pour dire ce que l’on ressent.", "Words for what you feel."),
        ("understand", "clair", "Clair et net", "Explique les expressions et les sous-entendus.", "Explains idioms and hidden meanings."),
    ];

    public override void Map(IEndpointRouteBuilder routes) => UsefulAppRoutes.Map(routes);

    public override async Task AddSamplesAsync(Samples samples)
    {
        foreach (var (theme, slug, name, french, english) in Invented)
        {
            samples.Db.UsefulApps.Add(new()
            {
                Theme = theme,
                Name = name,
                DescriptionFr = french,
                DescriptionEn = english,
                IconUrl = await samples.SaveFileAsync($"app-{slug}.png"),
                Url = "https://example.org/apps/" + slug,
            });
        }
        await samples.Db.SaveChangesAsync();
    }
}
