using Microsoft.Extensions.DependencyInjection;

namespace Tovin.Backend;

/// <summary>Invented people and their data for an empty database. Each feature adds its share.</summary>
static class SampleData
{
    /// <summary>All or nothing: a start that was cut off leaves the database empty for the next one.</summary>
    public static async Task FillAsync(IServiceProvider services, CancellationToken cancellationToken)
    {
        if (await Database.ReadNumberAsync(services.GetRequiredService<DataFolder>(), "SELECT EXISTS (SELECT 1 FROM Accounts)", cancellationToken) == 1)
            return;
        await using var scope = services.CreateAsyncScope();
        var samples = ActivatorUtilities.CreateInstance<Samples>(scope.ServiceProvider);
        await samples.Db.InTurnAsync(async () =>
        {
            foreach (var feature in Feature.All)
                await feature.AddSamplesAsync(samples);
        });
    }
}

/// <summary>What the parts of the sample data work with.</summary>
sealed class Samples(Database db, MediaStore media, OutboxFolder outbox, BackendSettings settings, IServiceProvider services)
{
    /// <summary>Kept, because each asking for it looks through all rows made so far.</summary>
    private readonly IEnumerable<Account> _people = db.Accounts.Local;

    public Database Db => db;

    public MediaStore Media => media;

    public OutboxFolder Outbox => outbox;

    public BackendSettings Settings => settings;

    public DateTime Now { get; } = settings.Time.GetUtcNow().UtcDateTime;

    /// <summary>The day from which all others are counted.</summary>
    public DateOnly Today => Days.Of(Now);

    /// <summary>What a resource does its work with, on this same database.</summary>
    public T Get<T>() where T : notnull => services.GetRequiredService<T>();

    /// <summary>A sample person by pseudo.</summary>
    public Account Account(string pseudo) => _people.First(account => account.Pseudo == pseudo);

    /// <summary>Numbers that are the same at every first start, whatever the other parts draw.</summary>
    public static Random Random(string part) => new(part.Aggregate(17, (seed, letter) => unchecked((seed * 31) + letter)));

    /// <summary>Stores a file that came with the program.</summary>
    public Task<string> SaveFileAsync(string name, Account? owner = null) =>
        media.SaveAsync(typeof(Samples).Assembly.GetManifestResourceStream(name)!, name, owner?.Id);
}
