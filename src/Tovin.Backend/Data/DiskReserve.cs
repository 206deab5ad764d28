namespace Tovin.Backend;

/// <summary>
/// Room on the disk for the database alone. An empty file takes it up and goes when the disk is full, so that people can still
/// sign in and save their words. Uploads leave as much free.
/// </summary>
sealed class DiskReserve(string folder)
{
    private const long Size = 8_000_000;

    /// <summary>More than one request writes.</summary>
    private const long Least = Size / 4;

    private readonly string _file = Path.Combine(folder, "server.reserve");

    /// <exception cref="StorageException">The disk is too full for a file of this length.</exception>
    public void CheckRoomFor(long length)
    {
        if (FreeBytes() < length + Size)
            throw new StorageException(StorageFault.DiskFull, folder);
    }

    public void GiveWayWhenFull()
    {
        if (FreeBytes() < Least)
            DataFolder.TryDelete(_file);
    }

    /// <summary>Takes the room again once there is plenty.</summary>
    public void Restore()
    {
        if (File.Exists(_file) || FreeBytes() < 3 * Size)
            return;
        using var file = new FileStream(_file, new FileStreamOptions { Mode = FileMode.CreateNew, Access = FileAccess.Write, PreallocationSize = Size });
        file.SetLength(Size);
    }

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
