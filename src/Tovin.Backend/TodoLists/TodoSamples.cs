using Microsoft.EntityFrameworkCore;

namespace Tovin.Backend;

/// <summary>Léa's lists, tasks and templates, and one list for the demo account.</summary>
static class TodoSamples
{
    public static async Task AddAsync(Samples samples)
    {
        await AddListsAsync(samples);
        AddTemplates(samples);
        await samples.Db.SaveChangesAsync();
    }

    private static async Task AddListsAsync(Samples samples)
    {
        var (db, lea, position) = (samples.Db, samples.Account("lea"), 0);
        var exam = await db.CalendarEvents.FirstAsync(row => row.AccountId == lea.Id && row.Title == "Examen de statistiques");
        var lastWeek = Days.Start(Days.Monday(samples.Today).AddDays(-7));
        var seminar = await db.CalendarEvents.Where(row => row.AccountId == lea.Id && row.Series!.Title == "TD de statistiques" && row.Start > lastWeek)
            .OrderBy(row => row.Start).FirstAsync();
        var yesterday = samples.Now.AddDays(-1);

        var revision = Add(lea, "Réviser les statistiques", 2, yesterday,
            "Relire le cours sur les moyennes", "Refaire le TD 3", "Faire une fiche sur le test t", "Refaire l’examen de l’an dernier",
            "Poser mes questions à Camille", "Vérifier la calculatrice");
        (revision.EventId, revision.Description) = (exam.Id, "Une étape par jour suffit.");
        (revision.Items[3].IsImportant, revision.Items[3].Notes) = (true, "En deux fois, avec une pause au milieu.");
        Add(lea, "Courses", 1, yesterday, "Pâtes", "Pommes", "Tisane", "Lessive");
        Add(lea, "Appartement", 0, yesterday, "Envoyer l’attestation d’assurance", "Changer l’ampoule de l’entrée", "Arroser les plantes").IsImportant = true;
        Add(lea, "Préparer le TD", 3, seminar.Start.AddHours(-15), "Lire l’énoncé", "Faire les exercices 1 et 2", "Imprimer les tableaux").EventId = seminar.Id;
        Add(lea, TodoList.HiddenTitle, 1, yesterday, "Recharger la carte de bus", "Rendre le livre à la bibliothèque", "Répondre à Inès");
        Add(samples.Account("demo"), "Pour la rentrée", 1, yesterday, "Retirer la carte d’étudiant", "Repérer les salles", "S’inscrire à la bibliothèque");

        TodoList Add(Account owner, string title, int done, DateTime doneAt, params string[] tasks) => db.TodoLists.Add(new()
        {
            AccountId = owner.Id,
            Title = title,
            Position = position++,
            Items = [.. tasks.Select((task, index) => new TodoItem { Title = task, Position = index, DoneAt = index < done ? doneAt : null })],
        }).Entity;
    }

    private static void AddTemplates(Samples samples)
    {
        Add("Sac pour la journée", "Carte d’étudiante", "Casque anti-bruit", "Gourde", "Chargeur", "Un en-cas");
        Add("Avant un examen", "Vérifier l’heure et la salle", "Préparer le sac la veille", "Régler le réveil", "Prévoir un moment calme après");
        Add(TodoTemplate.HiddenTitle, "Lancer une lessive");

        void Add(string title, params string[] tasks) => samples.Db.TodoTemplates.Add(new()
        {
            AccountId = samples.Account("lea").Id,
            Title = title,
            Items = [.. tasks.Select((task, index) => new TodoTemplateItem { Title = task, Position = index })],
        });
    }
}
