using System.Collections.Concurrent;
using System.ComponentModel.DataAnnotations;
using Microsoft.EntityFrameworkCore;

namespace Tovin.Backend;

/// <summary>A stored file. On the disk it bears its key, never a name that came from outside.</summary>
[Index(nameof(AccountId))]
sealed class MediaFile
{
    [Key]
    public string Key { get; set; } = "";

    /// <summary>Null for files of everybody.</summary>
    public int? AccountId { get; set; }

    public string Name { get; set; } = "";

    public string ContentType { get; set; } = "";

    public bool OpensInBrowser { get; set; }
}

partial class Database
{
    public DbSet<MediaFile> MediaFiles => Set<MediaFile>();
}

/// <summary>
/// Keeps uploaded and sample files and gives them addresses like <c>/media/…/plan.pdf</c>. The rows say what there is: they come
/// and go in one transaction with the record that names the file, and when the request ends, its files without a row are deleted.
/// </summary>
sealed class MediaStore(Database db, DataFolder folder) : IAsyncDisposable
{
    /// <summary>Files of requests that have not ended, whose rows may still come.</summary>
    private static readonly ConcurrentDictionary<string, MediaStore> InWork = [];

    private readonly List<string> _touched = [];

    /// <summary>Stores a file and answers its address, whose random part is its only lock. Its row is saved with the caller's next changes.</summary>
    public async Task<string> SaveAsync(Stream content, string name, int? accountId)
    {
        name = LastPiece(name).AtMost(Limits.Name);
        folder.Reserve.CheckRoomFor(content.Length);
        var key = Secret.Create()[..32];
        InWork[key] = this;
        _touched.Add(key);
        var start = new byte[16];
        await using (content)
        await using (var file = new FileStream(PathOf(key), FileMode.CreateNew))
        {
            var length = await content.ReadAtLeastAsync(start, start.Length, throwOnEndOfStream: false);
            await file.WriteAsync(start.AsMemory(0, length));
            await content.CopyToAsync(file);
        }
        var kind = FileKind.Of(start, name);
        db.MediaFiles.Add(new MediaFile { Key = key, AccountId = accountId, Name = name, ContentType = kind.ContentType, OpensInBrowser = kind.OpensInBrowser });
        return $"/media/{key}/{Uri.EscapeDataString(name)}";
    }

    /// <summary>Takes away the file behind an address. Call it in the transaction that takes the address from its record.</summary>
    public Task DeleteAsync(string? address) =>
        address?.Split('/') is ["", "media", var key, _] ? DeleteAsync(db.MediaFiles.Where(file => file.Key == key)) : Task.CompletedTask;

    public Task DeleteOfAsync(int accountId) => DeleteAsync(db.MediaFiles.Where(file => file.AccountId == accountId));

    public string PathOf(string key) => Path.Combine(folder.Files, key);

    /// <summary>Deletes what a server that was killed has left, and what could not be deleted before.</summary>
    public async Task SweepAsync()
    {
        // First the files, then the work, then the rows: a file that has ended its way from one to the next meanwhile is seen there.
        var found = Directory.GetFiles(folder.Files).Select(file => Path.GetFileName(file)).Where(key => !InWork.ContainsKey(key)).ToList();
        DeleteFiles(found.Except(await db.MediaFiles.Select(file => file.Key).ToListAsync()));
    }

    public async ValueTask DisposeAsync()
    {
        if (_touched.Count == 0)
            return;
        try
        {
            DeleteFiles(_touched.Except(await db.MediaFiles.Select(file => file.Key).Where(key => EF.Parameter(_touched).Contains(key)).ToListAsync()));
        }
        finally
        {
            _touched.ForEach(key => InWork.TryRemove(key, out _));
        }
    }

    /// <summary>What of a sender's file name can end an address.</summary>
    private static string LastPiece(string name)
    {
        var piece = string.Concat(name.Split('/', '\\')[^1].Where(letter => !char.IsControl(letter)));
        return piece.Trim('.', ' ') == "" ? "fichier" : piece;
    }

    private async Task DeleteAsync(IQueryable<MediaFile> files)
    {
        _touched.AddRange(await files.Select(file => file.Key).ToListAsync());
        await files.ExecuteDeleteAsync();
    }

    private void DeleteFiles(IEnumerable<string> keys)
    {
        foreach (var key in keys)
            DataFolder.TryDelete(PathOf(key));
    }
}
