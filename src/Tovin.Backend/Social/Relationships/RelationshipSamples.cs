namespace Tovin.Backend;

/// <summary>Who the sample people are to each other.</summary>
static class RelationshipSamples
{
    private static readonly (string From, string To, string Type, string Status, int DaysAgo)[] All =
    [
        ("lea", "hugo", LinkType.Friend, LinkStatus.Accepted, 380),
        ("lea", "ines", LinkType.Friend, LinkStatus.Accepted, 350),
        ("hugo", "ines", LinkType.Friend, LinkStatus.Accepted, 340),
        ("lea", "camille", LinkType.Teacher, LinkStatus.Accepted, 180),
        ("lea", "nadia", LinkType.Tutor, LinkStatus.Accepted, 170),
        ("lea", "paul", LinkType.Caregiver, LinkStatus.Accepted, 300),
        ("paul", "lea", LinkType.Caregiver, LinkStatus.Accepted, 300),
        ("samir", "lea", LinkType.Friend, LinkStatus.Pending, 1),
        ("lea", "julie", LinkType.Friend, LinkStatus.Pending, 3),
        ("lea", "theo", LinkType.Friend, LinkStatus.Blocked, 60),
        ("demo", "hugo", LinkType.Friend, LinkStatus.Accepted, 14),
    ];

    public static async Task AddAsync(Samples samples)
    {
        foreach (var (from, to, type, status, daysAgo) in All)
        {
            var link = new Relationship { From = samples.Account(from), To = samples.Account(to), Type = type, Status = status };
            link.IsAssigned = type == LinkType.Teacher;
            samples.Db.Add(link);
            if (status == LinkStatus.Accepted)
                await samples.Get<Links>().AnswerAsync(link, status);
            link.CreatedAt = link.UpdatedAt = samples.Now.AddDays(-daysAgo);
            link.RespondedAt = status == LinkStatus.Accepted ? link.CreatedAt : null;
        }
        await samples.Db.SaveChangesAsync();
    }
}
