/*
 * Creates three courses under one subject and enrols everybody seated in the class chat, teacher
 * included if seated there. The class group, its chat and its members must already be tracked, as
 * they are read from the Local view.
 */
namespace Tovin.Backend;

/// <summary>The courses that Camille gives to Léa's class.</summary>
static class CourseSamples
{
    public static async Task AddAsync(Samples samples)
    {
        var year = samples.Db.Groups.Local.First(group => group.Name == GroupSamples.Class);
        var (people, since) = (year.Chat.Members.ConvertAll(member => member.AccountId), year.CreatedAt);
        var subject = new Subject { CampusId = samples.Account("lea").CampusIds[0], Code = "PSY", Name = "Psychologie" };
        Add("PSY201", "Psychologie sociale", "Groupes, normes et influence.", hasChat: true);
        Add("PSY202", "Statistiques", "Décrire des données et tester une hypothèse.", hasChat: true);
        Add("PSY203", "Méthodes d’enquête", "Du questionnaire à l’entretien.", hasChat: false);
        await samples.Db.SaveChangesAsync();

        void Add(string code, string name, string description, bool hasChat)
        {
            var course = new Course { Subject = subject, Code = code, Name = name, Description = description, TeacherId = year.TeacherId };
            if (hasChat)
            {
                // Built anew for each course, because a Member is a seat in one chat and cannot be
                // shared between two.
                var members = people.ConvertAll(id => new Member { AccountId = id, JoinedAt = since });
                course.Chat = new() { IsBroadcast = true, CreatedAt = since, UpdatedAt = since, Members = members };
            }
            // Only the enrolments are added by name; the course, its subject, chat and seats are
            // reached through them and saved along.
            samples.Db.AddRange(people.Select(id => new Enrolment { AccountId = id, Course = course, EnrolledAt = since }));
        }
    }
}
