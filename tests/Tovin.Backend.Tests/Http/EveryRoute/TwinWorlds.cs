using Microsoft.Data.Sqlite;
using Microsoft.Extensions.DependencyInjection;
using Microsoft.Extensions.Hosting;

namespace Tovin.Backend.Tests;

/// <summary>
/// A back-end with the sample data twice. The second Léa knows nobody of the first world, where each of her rows has a twin:
/// its id is <see cref="Distance"/> lower, and its texts bear a <see cref="Mark"/>.
/// </summary>
sealed class TwinWorlds : IAsyncDisposable
{
    public const int Distance = 100_000;
    public const string Mark = "NOT-YOURS";

    /// <summary>Opens the invitation of the second world, its page for emergency contacts and Léa's page for a new password.</summary>
    public const string Token = "INVITATION";

    private readonly SqliteConnection _file;
    private readonly SqliteConnection _start = new("Data Source=:memory:");
    private readonly List<string> _tables;
    private string _version = "";

    private TwinWorlds(TestBackend backend)
    {
        Backend = backend;
        _file = new($"Data Source={Path.Combine(backend.Folder, "tovin.db")};Pooling=False");
        _file.Open();
        _start.Open();
        _file.Execute("PRAGMA synchronous = OFF; ATTACH ':memory:' AS foreigners");
        _tables = _file.Texts("SELECT name FROM sqlite_master WHERE type = 'table' AND name <> 'sqlite_sequence'");
    }

    public TestBackend Backend { get; }

    public TestCaller Lea { get; private set; } = null!;

    /// <summary>Whether anything was written since the last <see cref="Restore"/>.</summary>
    public bool HasChanged => Version != _version;

    private string Version => _file.Texts("PRAGMA data_version")[0];

    public static async Task<TwinWorlds> StartAsync()
    {
        var worlds = new TwinWorlds(await TestBackend.StartAsync(settings => settings with { SampleData = true }));
        await worlds.StopJobsAsync();
        worlds.NameFeedEvent(0);
        worlds.MakeForeign();
        await worlds.AddSamplesAsync();
        worlds.NameFeedEvent(Distance);
        worlds.Lea = await worlds.Backend.SignInAsync("lea");
        worlds._file.BackupDatabase(worlds._start);
        worlds._version = worlds.Version;
        return worlds;
    }

    /// <summary>The tables in which a row of the first world was changed or deleted.</summary>
    public List<string> FindHarm() => !HasChanged ? [] : _file.Texts(string.Join(" UNION ALL ", _tables.Select(table =>
        $"SELECT '{table}' WHERE EXISTS (SELECT * FROM foreigners.[{table}] EXCEPT SELECT * FROM main.[{table}])")));

    public void Restore()
    {
        if (HasChanged)
            _start.BackupDatabase(_file);
        _version = Version;
    }

    public ValueTask DisposeAsync()
    {
        _file.Dispose();
        _start.Dispose();
        return Backend.DisposeAsync();
    }

    /// <summary>From here on only requests write. The web server goes on until it is stopped itself.</summary>
    private async Task StopJobsAsync()
    {
        Backend.Services.GetRequiredService<IHostApplicationLifetime>().StopApplication();
        foreach (var job in Backend.Services.GetServices<IHostedService>().OfType<BackgroundService>())
            await job.StopAsync(TestContext.Current.CancellationToken);
    }

    /// <summary>Gives the first event of a feed above an id a name that a call can know.</summary>
    private void NameFeedEvent(int above) => _file.Execute(
        "UPDATE CalendarEvents SET ExternalId = 'twin' WHERE Id = (SELECT min(Id) FROM CalendarEvents WHERE ExternalId NOT NULL AND Id > $0)", above);

    private void MakeForeign()
    {
        _file.Execute($"""
            UPDATE Accounts SET Pseudo = Pseudo || '-1', PseudoKey = PseudoKey || '-1';
            DELETE FROM Invitations;
            UPDATE sqlite_sequence SET seq = {Distance}
            """);
        foreach (var table in _tables)
        {
            var isPublic = table is "Establishments" or "Campuses" or "EstablishmentDocuments" or "UsefulApps";
            foreach (var column in isPublic ? [] : _file.Texts("SELECT name FROM pragma_table_info($0, 'main')", table).Where(IsPrivateText))
                _file.Execute($"UPDATE [{table}] SET [{column}] = $0 || [{column}]", Mark);
            _file.Execute($"CREATE TABLE foreigners.[{table}] AS SELECT * FROM main.[{table}]");
        }

        static bool IsPrivateText(string column) => column is "Title" or "Name" or "Label" or "DisplayName" or "Description" or "Notes"
            or "Content" or "TextContent" or "Body" or "Email" or "Phone" or "Hobbies" or "Emotion";
    }

    private async Task AddSamplesAsync()
    {
        await using var scope = Backend.Services.CreateAsyncScope();
        var samples = ActivatorUtilities.CreateInstance<Samples>(scope.ServiceProvider);
        await using var transaction = await samples.Db.Database.BeginTransactionAsync();
        foreach (var feature in Feature.All)
            await feature.AddSamplesAsync(samples);
        samples.Db.ReferentInvites.Local.First(invite => invite.Status == ReferentInvite.Sent).TokenHash = Secret.Hash(Token);
        samples.Db.MailLinks.Add(new()
        {
            AccountId = samples.Account("lea").Id,
            Page = AccountMails.PasswordPage,
            Hash = Secret.Hash(Token),
            EndsAt = DateTime.MaxValue,
        });
        await samples.Db.SaveChangesAsync();
        await transaction.CommitAsync();
    }
}
