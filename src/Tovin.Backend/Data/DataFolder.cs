namespace Tovin.Backend;

/// <summary>The folder with all that a back-end keeps. One back-end at a time holds it.</summary>
sealed class DataFolder : IDisposable
{
    private readonly FileStream _lock;

    private DataFolder(string root, FileStream claim)
    {
        Root = root;
        Reserve = new(root);
        _lock = claim;
    }

    public string Root { get; }

    public DiskReserve Reserve { get; }

    public string Database => Path.Combine(Root, "tovin.db");

    public string Texts => Path.Combine(Root, "texts.json");

    public string Files => Subfolder("files");

    public string Outbox => Subfolder("outbox");

    public string Voices => Subfolder("voices");

    public string Backups => Subfolder("backups");

    private static string AddressFile(string root) => Path.Combine(root, "server.address");

    /// <summary>
    /// Whoever holds the folder without an address may be a back-end that is starting, and tells it within a moment. Or it lets go: a back-end
    /// that ends, and on Windows a virus scanner.
    /// </summary>
    public static async Task<DataFolder> ClaimAsync(string root, CancellationToken cancellationToken)
    {
        if (File.Exists(root))
            throw new StorageException(StorageFault.ReadOnly, root); // a file stands where the folder belongs
        root = CreatePrivate(Path.GetFullPath(root));
        for (var tries = 1; ; tries++)
        {
            if (TryClaim(root) is { } folder)
                return folder;
            if (ReadAddress(root) is var address && (address != "" || tries > 100))
                throw new BackendInUseException(root, address);
            await Task.Delay(TimeSpan.FromMilliseconds(50), TimeProvider.System, cancellationToken);
        }
    }

    /// <summary>Tells a second back-end, which will refuse to start, where this one is.</summary>
    public void Announce(string address)
    {
        try
        {
            File.WriteAllText(AddressFile(Root), address);
        }
        catch (IOException e) when (StorageException.FaultOf(e) == StorageFault.DiskFull)
        {
            // A second back-end is refused all the same, but not told where this one is.
        }
    }

    /// <summary>Whether a back-end answers for this folder at the address.</summary>
    public static bool IsAnnounced(string root, string address) => ReadAddress(root) == address;

    /// <summary>Windows keeps a file that somebody reads: whoever deletes more than one goes on, and tries again another time.</summary>
    public static void TryDelete(string file)
    {
        try
        {
            File.Delete(file);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            // It is still there then, which is all that a caller would look at.
        }
    }

    public void Dispose()
    {
        if (_lock.SafeFileHandle.IsClosed)
            return; // the folder may belong to another back-end by now
        try
        {
            File.Delete(AddressFile(Root));
        }
        catch (DirectoryNotFoundException)
        {
            // The whole folder has been removed, and the address with it.
        }
        finally
        {
            _lock.Dispose();
        }
    }

    private string Subfolder(string name) => Directory.CreateDirectory(Path.Combine(Root, name)).FullName;

    /// <summary>Health, moods and letters are nobody else's business on a shared computer.</summary>
    private static string CreatePrivate(string path) => OperatingSystem.IsWindows()
        ? Directory.CreateDirectory(path).FullName
        : Directory.CreateDirectory(path, UnixFileMode.UserRead | UnixFileMode.UserWrite | UnixFileMode.UserExecute).FullName;

    private static DataFolder? TryClaim(string root)
    {
        FileStream? claim = null;
        try
        {
            claim = new FileStream(Path.Combine(root, "server.lock"), FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.None);
            File.Delete(AddressFile(root));
            var folder = new DataFolder(root, claim);
            folder.Reserve.GiveWayToStart();
            return folder;
        }
        catch (Exception e)
        {
            claim?.Dispose();
            if (e is IOException && StorageException.FaultOf(e) is null && File.Exists(Path.Combine(root, "server.lock")))
                return null;
            throw;
        }
    }

    private static string ReadAddress(string root)
    {
        try
        {
            return File.ReadAllText(AddressFile(root));
        }
        catch (IOException)
        {
            return "";
        }
    }
}

/// <summary>The data folder is served by another back-end, which answers at <see cref="address"/>.</summary>
public sealed class BackendInUseException(string folder, string address)
    : IOException($"The data folder {folder} is in use by the back-end at {(address == "" ? "an unknown address" : address)}.")
{
    public string address { get; } = address;
}
