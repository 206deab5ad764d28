using System.Text.Json;

namespace Tovin.Backend;

/// <summary>Three months of Léa's moods and visits to her widgets, so that every chart has something to show.</summary>
static class HomeSamples
{
    private const int DaysBack = 90;

    private static readonly string[][] Moods = [["Happy", "Neutral", "Sad"], ["Fit", "Average", "Tired"], ["Relaxed", "Tense", "Stressed"]];

    public static Task AddAsync(Samples samples)
    {
        var lea = samples.Account("lea");
        var random = Samples.Random("home");
        for (var day = samples.Today.AddDays(-DaysBack); day < samples.Today; day = day.AddDays(1))
        {
            if (random.Next(4) > 0) // the program only tells changes
                Add("EMOTION", new { value = string.Join(';', random.GetItems(Moods, 2).Distinct().Select(Choose)) });
            for (var visits = random.Next(1, 5); visits > 0; visits--)
                Add("WIDGET_OPENED", new { feature = lea.Widgets![random.Next(lea.Widgets.Count)] });

            void Add(string type, object data) => samples.Db.UsageEvents.Add(new()
            {
                AccountId = lea.Id,
                Type = type,
                Data = JsonSerializer.Serialize(data),
                OccurredAt = Days.Moment(day.ToDateTime(new TimeOnly(8, 0)).AddMinutes(random.Next(14 * 60))),
            });
        }
        samples.Db.UsageEvents.Add(new() { AccountId = lea.Id, Type = "EMOTION", Data = JsonSerializer.Serialize(new { value = lea.Emotion }), OccurredAt = samples.Now });
        return samples.Db.SaveChangesAsync();

        // Good moods come more often than bad ones.
        string Choose(string[] mood) => mood[Math.Min(random.Next(3), random.Next(3))];
    }
}
