using Microsoft.AspNetCore.Http;
using Microsoft.Data.Sqlite;
using Microsoft.EntityFrameworkCore;
using Microsoft.Extensions.DependencyInjection;

namespace Tovin.Backend;

/// <summary>
/// Room on the disk for the database alone. An empty file takes it up and goes when the disk is full, so that people can still
/// sign in and save their words. Uploads leave as much free. But what fills the disk may take that room too: a last part lies
/// within the database, where nothing else gets at it, and is kept for signing in and for alerts.
/// </summary>
sealed class DiskReserve(string folder)
{
    private const long Size = 8_000_000;

    /// <summary>More than one request writes.</summary>
    private const long Least = Size / 4;

    /// <summary>What the file keeps while the server runs. With that the server can start again: a new log needs some room.</summary>
    private const long ForStart = Size / 8;

    private const string MakeLastRoom = "CREATE TABLE IF NOT EXISTS LastRoom (Bytes BLOB);";

    private readonly string _file = Path.Combine(folder, "server.reserve");
    private readonly Lock _lock = new();

    /// <summary>Whether some of it has been given away since it was last whole.</summary>
    private bool _isUsed;

    /// <exception cref="StorageException">The disk is too full for a file of this length.</exception>
    public void CheckRoomFor(long length)
    {
        if (FreeBytes() < length + Size)
            throw new StorageException(StorageFault.DiskFull, folder);
    }

    public void GiveWayToStart()
    {
        if (IsNeeded())
            DataFolder.TryDelete(_file);
    }

    /// <summary>Looks at the disk before each request, and lets in what still fits.</summary>
    public async Task GuardAsync(HttpContext context, RequestDelegate next)
    {
        var isNeeded = IsNeeded();
        if (!_isUsed && !isNeeded)
        {
            await next(context);
            return;
        }
        var (db, isWriting) = (context.RequestServices.GetRequiredService<Database>(), !HttpMethods.IsGet(context.Request.Method));
        if (!isNeeded)
            await RestoreAsync(db);
        else if (TryGiveWay())
            await EmptyLogAsync(db);
        else if (isWriting)
            await (IsVital(context) ? db.Database.ExecuteSqlRawAsync(MakeLastRoom + "DELETE FROM LastRoom") : throw Failure.NotStored());
        await next(context);
        if (isWriting)
            await EmptyLogAsync(db);
    }

    /// <summary>False when only the last part is left.</summary>
    private bool TryGiveWay()
    {
        lock (_lock)
        {
            _isUsed = true;
            if (new FileInfo(_file) is not { Exists: true, Length: > ForStart })
                return false;
            using var file = new FileStream(_file, FileMode.Open);
            file.SetLength(ForStart);
            return true;
        }
    }

    /// <summary>
    /// From its beginning on, the log of the database needs no more room than it has. And what it holds must reach the
    /// database before something else takes the room for that.
    /// </summary>
    private static async Task EmptyLogAsync(Database db)
    {
        try
        {
            await db.Database.ExecuteSqlAsync($"PRAGMA wal_checkpoint");
        }
        catch (SqliteException e) when (StorageException.FaultOf(e) == StorageFault.DiskFull)
        {
            // It stays in the log, where it is as safe.
        }
    }

    /// <summary>Takes the room again once there is plenty.</summary>
    public async Task RestoreAsync(Database db)
    {
        if (FreeBytes() < 3 * Size)
            return;
        await db.Database.ExecuteSqlRawAsync(MakeLastRoom + "INSERT INTO LastRoom SELECT zeroblob({0}) WHERE NOT EXISTS (SELECT 1 FROM LastRoom)", Least);
        await EmptyLogAsync(db); // else it would take its room only when there is none left
        lock (_lock)
        {
            _isUsed = false;
            if (new FileInfo(_file) is { Exists: true, Length: Size })
                return;
            using var file = new FileStream(_file, new FileStreamOptions { Mode = FileMode.Create, Access = FileAccess.Write, PreallocationSize = Size });
            file.SetLength(Size);
        }
    }

    /// <summary>Signing in and out stands outside of <c>/api</c>.</summary>
    private static bool IsVital(HttpContext context) => !context.Request.Path.StartsWithSegments("/api") || HttpMethods.IsDelete(context.Request.Method)
        || context.GetEndpoint()?.Metadata is { } marks && (marks.GetMetadata<Vital>() is not null || marks.GetMetadata<AnsweredAnew>() is not null);

    private bool IsNeeded() => FreeBytes() < Least;

    private long FreeBytes()
    {
        try
        {
            return new DriveInfo(folder).AvailableFreeSpace;
        }
        catch (Exception e) when (e is ArgumentException or IOException or UnauthorizedAccessException)
        {
            return long.MaxValue; // Windows does not tell it of another computer's folder
        }
    }
}

/// <summary>Marks a route that must still work when nothing else fits on the disk.</summary>
sealed class Vital;
