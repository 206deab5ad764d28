/*
 * Gives the sample account "lea" four categories with tags of positive and negative energy. The
 * local Add only tracks them, and a single save at the end writes everything. The account needs
 * its id beforehand, since that is copied as a plain number.
 */
namespace Tovin.Backend;

/// <summary>Léa's tags.</summary>
static class TagSamples
{
    public static async Task AddAsync(Samples samples)
    {
        var lea = samples.Account("lea");
        Add("Études", "Tout ce qui touche à la fac", ("Cours", "#5B7DB8", -2), ("Révisions", "#7A6FB0", -3), ("Examen", "#B0567A", -5));
        Add("Vie quotidienne", "", ("Courses", "#B8893B", -1), ("Ménage", "#8C8A5C", -1), ("Rendez-vous", "#A86A4A", -2));
        Add("Repos", "Ce qui me recharge", ("Sport", "#3F8F8A", 2), ("Nature", "#5C9A5A", 1), ("Sieste", "#6FA8C9", 3));
        Add("Social", "", ("Amis", "#D07F5E", 1), ("Famille", "#C9748F", 1));
        await samples.Db.SaveChangesAsync();

        void Add(string name, string description, params (string Label, string Color, int Energy)[] tags)
        {
            var category = new TagCategory { AccountId = lea.Id, Name = name, Description = description };
            // The category is not added by itself: EF reaches it through its tags.
            samples.Db.Tags.AddRange(tags.Select(tag => new Tag { AccountId = lea.Id, Category = category, Label = tag.Label, Color = tag.Color, Energy = tag.Energy }));
        }
    }
}
