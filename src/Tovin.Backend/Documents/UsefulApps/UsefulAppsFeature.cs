using Microsoft.AspNetCore.Routing;

namespace Tovin.Backend;

/// <summary>Apps of others that may help.</summary>
sealed class UsefulAppsFeature : Feature
{
    private static readonly (string Theme, string Slug, string Name, string French, string English, string Url)[] Known =
    [
        ("care", "psy", "Santé Psy Étudiant", "Des séances gratuites avec un psychologue.", "Free sessions with a psychologist, in France.", "https://santepsy.etudiant.gouv.fr"),
        ("care", "nuit", "Nightline", "Des étudiants à l’écoute, le soir.", "Students who listen, in the evening.", "https://www.nightline.fr"),
        ("infos", "etudiant", "Étudiant.gouv", "Aides, logement, santé : le site officiel.", "Grants, housing, health: the official French site.", "https://www.etudiant.gouv.fr"),
        ("infos", "aides", "1 jeune 1 solution", "Un calcul des aides possibles, en quelques questions.", "Finds the grants you may get, with a few questions.", "https://www.1jeune1solution.gouv.fr"),
        ("orga", "services", "Mes services étudiant", "Les démarches étudiantes au même endroit.", "French student paperwork in one place.", "https://www.messervices.etudiant.gouv.fr"),
        ("orga", "date", "Framadate", "Pour trouver une date à plusieurs.", "For finding a date that suits everyone.", "https://framadate.org"),
        ("understand", "images", "ARASAAC", "Des pictogrammes pour communiquer.", "Pictograms for communicating.", "https://arasaac.org"),
        ("understand", "sante", "SantéBD", "La santé expliquée en images.", "Health explained in pictures.", "https://santebd.org"),
    ];

    public override void Map(IEndpointRouteBuilder routes) => UsefulAppRoutes.Map(routes);

    public override async Task AddSamplesAsync(Samples samples)
    {
        foreach (var (theme, slug, name, french, english, url) in Known)
        {
            samples.Db.UsefulApps.Add(new()
            {
                Theme = theme,
                Name = name,
                DescriptionFr = french,
                DescriptionEn = english,
                IconUrl = await samples.SaveFileAsync($"app-{slug}.png"),
                Url = url,
            });
        }
        await samples.Db.SaveChangesAsync();
    }
}
