/*
 * Adds one sample group of each type and a chat of two, all dated 120 days back and saved
 * together. The local Add turns pseudos into seats and makes the first one owner and creator, so
 * the order of each list matters.
 */
namespace Tovin.Backend;

/// <summary>Léa's groups.</summary>
static class GroupSamples
{
    public const string Friends = "Les copains";
    public const string Class = "L2 Psychologie";
    public const string Club = "Club photo";

    public static async Task AddAsync(Samples samples)
    {
        var since = samples.Now.AddDays(-120);
        // Local holds only accounts the context already tracks, so these must be added first. The
        // dot picks "nina.rousseau" but not "lea", so nobody named by hand below is seated twice.
        var classmates = samples.Db.Accounts.Local.Select(account => account.Pseudo).Where(pseudo => pseudo.Contains('.'));
        Add(Friends, Group.Friends, ["lea", "hugo", "ines", "jade.lefort", "karim.saidi"]);
        Add(Club, Group.Thematic, ["nina.rousseau", "lea", "ines", "samir", "sacha.vidal", "zoe.aubry"]);
        var year = Add(Class, Group.Class, ["camille", "lea", "hugo", "ines", .. classmates]);
        (year.TeacherId, year.EstablishmentId) = (year.CreatedBy, samples.Account("lea").EstablishmentId);
        samples.Db.Add(Group.OfTwo(samples.Account("lea").Id, samples.Account("hugo").Id, since));
        await samples.Db.SaveChangesAsync();

        Group Add(string name, string type, string[] ownerFirst)
        {
            List<Member> members = [.. ownerFirst.Select(pseudo => new Member { AccountId = samples.Account(pseudo).Id })];
            members[0].Role = GroupRole.Owner;
            return samples.Db.Add(Group.Create(name, type, members[0].AccountId, since, members)).Entity;
        }
    }
}
