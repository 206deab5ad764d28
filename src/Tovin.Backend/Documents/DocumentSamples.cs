/*
 * Gives one sample account two texts, two files and a link, spread over both contexts. The rows go
 * straight into the database, past DocumentEditor and its checks, so the list itself must keep the
 * rules: one content for each document and no name twice, which the unique index would refuse.
 */
namespace Tovin.Backend;

/// <summary>Léa's documents, one of each kind.</summary>
static class DocumentSamples
{
    public static async Task AddAsync(Samples samples)
    {
        var lea = samples.Account("lea");
        // The two files are stored while the list is being built, before any row is added. The
        // campus is the account's first, so the account must have at least one.
        Document[] documents =
        [
            new()
            {
                Name = "Numéro étudiant et urgence",
                Description = "À montrer si je ne peux pas parler",
                TextContent = "Numéro étudiant : 21904518\n\nSi je ne réponds pas, j’ai besoin de calme et d’un peu de temps. "
                    + "Merci de ne pas me toucher. Je peux écrire.\n\nÀ prévenir : Paul Moreau, mon frère.",
            },
            new()
            {
                Name = "Réserver une salle calme",
                ExternalUrl = "https://example.org/val-clair/salles",
                PreviewTitle = "Salles de travail de la bibliothèque",
                PreviewDescription = "Réservez une salle individuelle pour une à trois heures.",
            },
            new() { Name = "Carte étudiante", MediaUrl = await samples.SaveFileAsync("carte-etudiante.png", lea), MediaMime = "image/png" },
            new()
            {
                Name = "Aménagements des examens",
                Description = "À apporter à chaque épreuve",
                Context = Document.CampusInfo,
                MediaUrl = await samples.SaveFileAsync("amenagements.pdf", lea),
                MediaMime = "application/pdf",
            },
            new()
            {
                Name = "Mes coins tranquilles",
                Context = Document.CampusInfo,
                CampusId = lea.CampusIds[0],
                TextContent = "Le jardin derrière le bâtiment C.\nLe 2e étage de la bibliothèque, côté fenêtres.\nLa cafétéria avant 11 h 30.",
            },
        ];
        // Owner and time are the same for all and are set here once; a new entry in the list needs
        // neither.
        foreach (var document in documents)
            (document.AccountId, document.UpdatedAt) = (lea.Id, samples.Now);
        samples.Db.Documents.AddRange(documents);
        await samples.Db.SaveChangesAsync();
    }
}
