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

/// <summary>Keeps uploaded and sample files and gives them addresses like <c>/media/…/plan.pdf</c>.</summary>
sealed class MediaStore(Database db, DataFolder folder)
{
    /// <summary>Stores a file and answers its address, whose random part is its only lock.</summary>
    public async Task<string> SaveAsync(Stream content, string name, int? accountId)
    {
        name = LastPiece(name).AtMost(Limits.Name);
        var key = Secret.Create()[..32];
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
        await db.SaveChangesAsync();
        return $"/media/{key}/{Uri.EscapeDataString(name)}";
    }

    /// <summary>Deletes the file behind an address; call it when no record names it any more.</summary>
    public Task DeleteAsync(string? address) =>
        address?.Split('/') is ["", "media", var key, _] ? DeleteAsync(db.MediaFiles.Where(file => file.Key == key)) : Task.CompletedTask;

    public Task DeleteOfAsync(int accountId) => DeleteAsync(db.MediaFiles.Where(file => file.AccountId == accountId));

    public string PathOf(string key) => Path.Combine(folder.Files, key);

    /// <summary>What of a sender's file name can end an address.</summary>
    private static string LastPiece(string name)
    {
        var piece = string.Concat(name.Split('/', '\\')[^1].Where(letter => !char.IsControl(letter)));
        return piece.Trim('.', ' ') == "" ? "fichier" : piece;
    }

    private async Task DeleteAsync(IQueryable<MediaFile> files)
    {
        var keys = await files.Select(file => file.Key).ToListAsync();
        await files.ExecuteDeleteAsync();
        keys.ForEach(key => File.Delete(PathOf(key)));
    }
}
