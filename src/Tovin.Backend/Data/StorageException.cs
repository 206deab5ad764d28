using Microsoft.Data.Sqlite;
using static SQLitePCL.raw;

namespace Tovin.Backend;

/// <summary>What can be wrong with a data folder that only the computer's user can put right.</summary>
public enum StorageFault
{
    /// <summary>The database cannot be read, or it has been emptied or removed.</summary>
    Damaged,
    DiskFull,
    ReadOnly,

    /// <summary>A newer version of Tovin has upgraded the database.</summary>
    NewerVersion,
}

/// <summary>The back-end cannot work with its data folder.</summary>
public sealed class StorageException(StorageFault fault, string folder, Exception? cause = null)
    : IOException(Explain(fault, Path.GetFullPath(folder)), cause)
{
    private const int UnixDiskFull = 28;
    private const int UnixReadOnly = 30;
    private const int WindowsDiskFull = unchecked((int)0x80070070);
    private const int WindowsHandleDiskFull = unchecked((int)0x80070027);
    private const int WindowsReadOnly = unchecked((int)0x80070013);

    /// <summary>SQLite's word for a full disk when it is the index of its log that finds no room.</summary>
    private const int NoRoomForIndex = SQLITE_IOERR | (19 << 8);

    public StorageFault fault { get; } = fault;

    /// <summary>The fault of the storage that lies behind an error, if any does.</summary>
    public static StorageFault? FaultOf(Exception? error) => error switch
    {
        null => null,
        StorageException known => known.fault,
        SqliteException { SqliteErrorCode: SQLITE_CORRUPT or SQLITE_NOTADB } => StorageFault.Damaged,
        SqliteException { SqliteErrorCode: SQLITE_FULL } or SqliteException { SqliteExtendedErrorCode: NoRoomForIndex } => StorageFault.DiskFull,
        SqliteException { SqliteErrorCode: SQLITE_READONLY or SQLITE_CANTOPEN } => StorageFault.ReadOnly,
        IOException { HResult: UnixDiskFull or WindowsDiskFull or WindowsHandleDiskFull } => StorageFault.DiskFull,
        IOException { HResult: UnixReadOnly or WindowsReadOnly } or UnauthorizedAccessException => StorageFault.ReadOnly,
        _ => FaultOf(error.InnerException),
    };

    private static string Explain(StorageFault fault, string folder) => fault switch
    {
        StorageFault.Damaged => $"The database tovin.db in {folder} is damaged or missing. Everything in the folder stays as it is.",
        StorageFault.DiskFull => $"The disk that holds {folder} is full.",
        StorageFault.ReadOnly => $"Nothing can be written in {folder}.",
        _ => $"A newer version of Tovin has upgraded the database in {folder}. Nothing is lost: start that version.",
    };
}
