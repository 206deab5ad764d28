namespace Tovin.Backend;

/// <summary>Two invented establishments and the documents of the first.</summary>
static class EstablishmentSamples
{
    public static async Task AddAsync(Samples samples)
    {
        var university = Place("Université du Val-Clair", "val-clair", "Clairville", "Centre", "Nord", "Santé");
        samples.Db.Establishments.AddRange(university, Place("Institut Grand-Pré", "grand-pre", "Grand-Pré", "Grand-Pré"));
        await samples.Db.SaveChangesAsync();

        EstablishmentDocument[] documents =
        [
            new() { Title = "Plan des campus", Description = "Bâtiments, arrêts de tram et lieux calmes.", ImageUrl = await samples.SaveFileAsync("plan-des-campus.png") },
            new() { Title = "Dates de l’année", Description = "Rentrées, vacances et périodes d’examens.", FileUrl = await samples.SaveFileAsync("dates-de-l-annee.pdf") },
            new()
            {
                Title = "Horaires de la bibliothèque",
                Description = "Campus Centre",
                CampusId = university.Campuses[0].Id,
                TextContent = "Lundi à jeudi : 8 h 30 – 20 h\nVendredi : 8 h 30 – 18 h\nSamedi : 10 h – 17 h\n\nLa salle du 2e étage est une salle silencieuse. Des casques antibruit se prêtent à l’accueil.",
            },
            new()
            {
                Title = "Service de santé étudiante",
                Description = "Médecins, infirmières et psychologues, sur rendez-vous et sans frais.",
                ExternalUrl = "https://example.org/val-clair/sante",
            },
            new()
            {
                Title = "Accompagnement du handicap",
                Description = "Aménagements des cours et des examens",
                TextContent = "La mission handicap prépare avec toi les aménagements dont tu as besoin : temps supplémentaire, salle à part, prise de notes, matériel.\n\nBureau 112, bâtiment A, campus Centre. Du lundi au vendredi de 9 h à 16 h 30, ou par écrit : handicap@example.org.",
            },
        ];
        foreach (var (position, document) in documents.Index())
        {
            document.EstablishmentId = university.Id;
            document.Position = position;
            document.CreatedAt = document.UpdatedAt = samples.Now;
        }
        samples.Db.EstablishmentDocuments.AddRange(documents);
        await samples.Db.SaveChangesAsync();
    }

    private static Establishment Place(string name, string slug, string city, params string[] campuses) =>
        new() { Name = name, Slug = slug, City = city, Campuses = [.. campuses.Select(campus => new Campus { Name = campus, City = city })] };
}
