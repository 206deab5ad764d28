using Microsoft.EntityFrameworkCore;

namespace Tovin.Backend;

/// <summary>A task of Léa's last walk, done in time: whatever the weekday, her garden has all three criteria and its fountain runs.</summary>
static class WellnessSamples
{
    public static async Task AddAsync(Samples samples)
    {
        var lea = samples.Account("lea");
        var walk = await samples.Db.CalendarEvents.Where(row => row.AccountId == lea.Id && row.Series!.Title == "Promenade" && row.End <= samples.Now)
            .OrderBy(row => row.Start).LastAsync();
        samples.Db.TodoLists.Add(new()
        {
            AccountId = lea.Id,
            Title = TodoList.HiddenTitle,
            EventId = walk.Id,
            Items = [new() { Title = "Remplir la gourde", DoneAt = walk.Start }],
        });
        await samples.Db.SaveChangesAsync();
    }
}
